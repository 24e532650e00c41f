import { expect, Page, test } from '@playwright/test';
import { getDtTmNew } from '../src/platform/dates';
import { login, press, ready, scriptsOf, tenants } from './login';

const picture = {
  name: 'bill.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAIAAAACCAIAAAD91JpzAAAAEElEQVR4nGP4z8AARAwQCgAf7gP9i18U1AAAAABJRU5ErkJggg==',
    'base64',
  ),
};

async function open(page: Page, tenant: string, user: string, path: string): Promise<void> {
  await login(page, tenant, user);
  await ready(page);
  await page.goto(path);
}

async function takePhoto(page: Page): Promise<void> {
  await press(page, 'Click Picture');
  await page.locator('input[capture]').setInputFiles(picture);
  await press(page, 'Done');
  await expect(page.getByAltText('Bill')).toBeVisible();
}

async function pickCategory(page: Page, name: string): Promise<void> {
  await page.getByRole('button', { name: 'Expense Category' }).click();
  await page.locator('app-partylist').getByText(name, { exact: true }).click();
  await expect(page.locator('app-partylist')).toBeHidden();
}

test('an expense keeps its fields while a photo is taken, is stored once, and can get a photo later', async ({
  page,
  context,
  request,
}) => {
  test.setTimeout(120_000);
  await open(page, tenants.DORVIK, 'farah', '/expenses');
  const { ask } = await scriptsOf(request, 'farah', tenants.DORVIK);
  const entries = async () => (await ask('expense_view.php')).EXPENSE as Record<string, string>[];
  const before = (await entries()).length;

  await page.getByLabel('Merchant Name').fill('Hotel Sun & Moon');
  await pickCategory(page, 'Food & Stay');
  await takePhoto(page);
  await expect(page.getByLabel('Merchant Name')).toHaveValue('Hotel Sun & Moon');
  await expect(page.getByRole('button', { name: 'Expense Category Food & Stay' })).toBeVisible();
  await press(page, 'Save');
  await expect(page.getByText('Enter Amount')).toBeVisible();
  await page.getByLabel('Expense Amount').fill('1200');

  // The server stores the entry, but its response gets lost.
  await page.route(
    '**/p_expenses.php',
    async route => {
      await route.fetch();
      await route.abort();
    },
    { times: 1 },
  );
  await press(page, 'Save');
  await expect(page.getByText('Something went wrong')).toBeVisible();
  await expect(page.getByLabel('Expense Amount')).toHaveValue('1200');
  await page.getByRole('button', { name: 'Save', exact: true }).dblclick();
  await expect(page.getByText('Image saved successfully')).toBeVisible();
  await expect(page.getByLabel('Merchant Name')).toHaveValue('');
  const [newest, ...rest] = await entries();
  expect(newest).toMatchObject({ PARTY: 'Hotel Sun & Moon', CTG: 'Food & Stay', AMT: 1200, IMGL: 'EXIST' });
  expect(rest).toHaveLength(before);

  const without = rest.findIndex(({ IMGL }) => IMGL === 'NOT EXIST') + 1;
  await press(page, 'Earlier entries');
  await page.locator('app-partylist tbody tr').nth(without).click();
  await expect(page.getByRole('button', { name: 'Update' })).toBeDisabled();
  await takePhoto(page);
  await press(page, 'Update');
  await expect(page.getByRole('button', { name: 'Save', exact: true })).toBeVisible();
  expect((await entries())[without].IMGL).toBe('EXIST');

  // The next expense is another record, and doesn't replace the one saved before.
  await pickCategory(page, 'Fuel');
  await page.getByLabel('Expense Amount').fill('90');
  await page.getByLabel('Payment Mode').selectOption('Cash');
  await press(page, 'Save');
  await expect(page.getByText('Expense saved successfully')).toBeVisible();
  expect(await entries()).toHaveLength(before + 2);
  expect(context.pages()).toHaveLength(1);
});

test('a collection opened from the check-in gets a number, and the check-in then shows its amount', async ({
  page,
  request,
}) => {
  test.setTimeout(120_000);
  const { ask } = await scriptsOf(request, 'leela', tenants.MARKETING);
  const now = getDtTmNew(Date.now());
  const visit = { PARTY: 'Regal Opticals', DT: now.split(' ')[0], dttm: now, FOLLOWACTION: 'VISIT AGAIN' };
  expect(await ask('visitat_receipt.php', visit)).toMatchObject({ status: 'Success' });

  await open(page, tenants.MARKETING, 'leela', '/checkin');
  // A collection isn't stored without its number, whose first request fails here.
  await page.route('**/expense_sequence.php', route => route.abort(), { times: 1 });
  await page.getByRole('button', { name: /^Collection/ }).click();
  await expect(page).toHaveURL(/expenses/);
  await expect(page.getByRole('heading', { name: 'Enter Collection' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Customer Name' })).toContainText('Regal Opticals');
  await page.getByLabel('Collection Amount').fill('250');
  await page.getByLabel('Payment Mode').selectOption('Cheque');
  await press(page, 'Save');
  await expect(page.getByText('Select Sequence')).toBeVisible();
  await page.getByRole('button', { name: 'Sequence' }).click();
  await page.locator('app-partylist').getByText('CHQ', { exact: true }).click();
  const number = /CHQ-LEELA-(\d+)/;
  await expect(page.getByRole('button', { name: 'Sequence' })).toContainText(number);
  await expect(page.getByLabel('Description of bills')).toHaveValue('Cheque Received for 250');
  await press(page, 'Save');
  await expect(page).toHaveURL(/checkin/);
  await expect(page.getByRole('button', { name: /^Collection \(Rs. 250.00\)/ })).toBeVisible();
});

test('a collection is stored once if the phone closes the app during the save, and its visit is kept', async ({
  page,
  context,
  request,
}) => {
  test.setTimeout(120_000);
  const { ask } = await scriptsOf(request, 'sunil', tenants.MARKETING);
  await open(page, tenants.MARKETING, 'sunil', '/checkin');
  await page.getByRole('button', { name: 'Select Party' }).click();
  await page.getByRole('searchbox').fill('Regal Opticals');
  await page.locator('app-partylist').getByRole('button', { name: 'Regal Opticals' }).click();
  await page.getByLabel('Remarks').fill('Wants 20 frames');
  await page.getByRole('button', { name: /^Collection/ }).click();
  await page.getByLabel('Collection Amount').fill('431');
  await page.getByRole('button', { name: 'Sequence' }).click();
  await page.locator('app-partylist').getByText('CHQ', { exact: true }).click();
  await page.route('**/*expenses.php', async route => void (await route.fetch()));
  const stored = async () => (await ask('expense_view.php')).EXPENSE.filter(({ AMT }: { AMT: number }) => AMT === 431);
  await press(page, 'Save');
  await expect.poll(async () => (await stored()).length).toBe(1);
  await page.evaluate(async () => {
    Object.defineProperty(document, 'hidden', { value: true });
    document.dispatchEvent(new Event('visibilitychange'));
    // Waits until the forms are stored.
    await navigator.locks.request('velmora-lists', () => undefined);
  });
  await page.close();

  const next = await context.newPage();
  await next.goto('/expenses');
  const said = next.getByText('The app was closed while this was being saved.');
  await expect(said).toBeVisible();
  // A tap closes the message, and doesn't press anything behind it.
  await next.evaluate(() => document.addEventListener('click', () => (document.title = 'Pressed'), { once: true }));
  const { x, y } = (await said.boundingBox()) ?? { x: 0, y: 0 };
  // While the message is still opening, a tap is meant for the page.
  await next.waitForTimeout(600);
  await next.mouse.click(x + 5, y + 5);
  await expect(said).toHaveCount(0, { timeout: 3000 });
  await expect(next).not.toHaveTitle('Pressed');
  await expect(next.getByRole('button', { name: 'Customer Name' })).toContainText('Regal Opticals');
  await press(next, 'Save');
  await expect(next).toHaveURL(/checkin/);
  await expect(next.getByLabel('Remarks')).toHaveValue('Wants 20 frames');
  expect(await stored()).toHaveLength(1);
});

test('a manager searches and prints all expenses of a month', async ({ page }) => {
  test.setTimeout(120_000);
  await page.setViewportSize({ width: 1440, height: 900 });
  await open(page, tenants.MARKETING, 'admin', '/expconsole');
  const month = new Date().toLocaleString('en', { month: 'short' }).toUpperCase();
  await press(page, 'Month');
  await press(page, month);
  await expect(page.getByText(`From : 01-${month}`)).toBeVisible();
  const rows = page.locator('tbody tr');
  await expect(rows.first()).toBeVisible();
  await page.getByRole('searchbox').fill('sunil');
  await expect(rows.filter({ hasNotText: 'SUNIL' })).toHaveCount(0);

  await press(page, 'Reports');
  const printed = page.waitForEvent('popup');
  const pdf = page.context().waitForEvent('response', response => response.url().endsWith('expensePdf.php'));
  await press(page, 'Userwise Pdf Report');
  await printed;
  expect((await pdf).headers()['content-type']).toBe('application/pdf');

  await press(page, 'Reports');
  const file = page.waitForEvent('download');
  await press(page, 'Datewise Xls Report');
  expect((await file).suggestedFilename()).toBe('Datewise_Exls_Report.xlsx');
});

test('a category in the expense chart opens its entries', async ({ page }) => {
  await open(page, tenants.TASK, 'ravi', '/expdash');
  await expect(page.getByText(/Total Amount : ₹\s620.00/)).toBeVisible();
  const chart = page.locator('canvas[aria-label="Travel and expenses"]');
  await chart.click({ position: { x: 60, y: 200 }, trial: true });
  const { width, height } = (await chart.boundingBox()) ?? { width: 0, height: 0 };
  // The chart is a ring, so the click goes to its left edge instead of the empty middle.
  await chart.click({ position: { x: width * 0.14, y: height * 0.45 } });
  await expect(page).toHaveURL(/expdashdet/);
  await expect(page.getByText('[Ctg : Fuel ]')).toBeVisible();
  await expect(page.getByRole('cell', { name: 'Shree Fuels' })).toBeVisible();
  await expect(page.locator('tfoot')).toContainText('620.00');
});

test('an expense form left open overnight gets the new date, and is cleared only after a confirmation', async ({
  page,
}) => {
  await page.clock.install({ time: new Date('2030-01-05T21:00') });
  await open(page, tenants.DORVIK, 'farah', '/expenses');
  const [merchant, date] = [page.getByLabel('Merchant Name'), page.getByRole('button', { name: /^Date/ })];
  await merchant.fill('Hotel Sun');
  await expect(date).toContainText('05-JAN-2030');
  await page.clock.fastForward('12:00:00');
  await expect(date).toContainText('06-JAN-2030');

  await press(page, 'New entry');
  await press(page, 'Stay');
  await expect(merchant).toHaveValue('Hotel Sun');
  await press(page, 'New entry');
  await press(page, 'Leave');
  await expect(merchant).toHaveValue('');
  await press(page, 'New entry');
  await expect(page.locator('ion-alert')).toHaveCount(0);

  // An entry whose response got lost may be stored already, so it keeps its date.
  await pickCategory(page, 'Food & Stay');
  await page.getByLabel('Expense Amount').fill('120');
  await page.getByLabel('Payment Mode').selectOption('Cash');
  await page.route('**/p_expenses.php', route => route.abort(), { times: 1 });
  await press(page, 'Save');
  await expect(page.getByText('Something went wrong')).toBeVisible();
  await page.clock.fastForward('24:00:00');
  await expect(date).toContainText('06-JAN-2030');
});
