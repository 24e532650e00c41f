import { expect, Page, test } from '@playwright/test';
import { askDay, attendanceTile as tile, login, mark, tenants } from './login';

/** The server stores the day of each user, so tests that mark a day need different users. */
async function openDashboard(page: Page, tenant: string, user: string): Promise<void> {
  await login(page, tenant, user);
  await page.locator('ion-loading').waitFor({ state: 'detached' });
  await page.getByRole('button', { name: 'Dashboard', exact: true }).click();
  await expect(page).toHaveURL(/dashboard/);
}

test('a day is started once, ended after its first minute, and started again', async ({ page }) => {
  await page.clock.install();
  await openDashboard(page, tenants.MARKETING, 'joseph');
  const saves: string[] = [];
  page.on('request', request => /visitat_receipt|checkout/.test(request.url()) && saves.push(request.url()));
  await mark(page, 'Start Day');
  await expect(page.getByText('Attendance marked successfully')).toBeVisible();
  await expect(tile(page)).toContainText('marked at');
  await page.clock.runFor(11_000);
  await mark(page, 'End Day');
  await expect(page.getByText('Please wait for a moment')).toBeVisible();
  expect(saves).toHaveLength(1);

  await page.clock.runFor(60_000);
  await mark(page, 'End Day');
  await expect(tile(page)).not.toContainText('marked at');
  await page.clock.runFor(11_000);
  const question = await askDay(page);
  await expect(question).toContainText('Attendance Out marked at');
  // The day is started, but the response gets lost. The second attempt finds the day started.
  await page.route('**/visitat_receipt.php', route => route.fetch().then(() => route.abort()), { times: 1 });
  await question.getByRole('button', { name: 'Start Day' }).click();
  await expect(page.getByText('Something went wrong.')).toBeVisible();
  await mark(page, 'Start Day');
  await expect(tile(page)).toContainText('marked at');
  expect(saves).toHaveLength(3);
});

test('a day can be started even if the parties failed to load at login', async ({ page }) => {
  await page.route('**/devparty.php', route => route.abort(), { times: 1 });
  await openDashboard(page, tenants.MARKETING, 'imran');
  const parties = page.waitForResponse('**/devparty.php');
  await mark(page, 'Start Day');
  await parties;
  await expect(async () => {
    await mark(page, 'Start Day');
    await expect(page.getByText('Attendance marked successfully')).toBeVisible({ timeout: 5000 });
  }).toPass();
});

test('a leave can be marked from any location, also where starting a day requires a form', async ({
  page,
  context,
}) => {
  await context.setGeolocation({ latitude: 19.07, longitude: 72.87 });
  await openDashboard(page, tenants.DORVIK, 'sunil');
  const saved = page.waitForRequest('**/*visitat_leave.php');
  await mark(page, 'Leave');
  const panel = page.locator('app-popover');
  for (const date of ['From date', 'To date']) await panel.getByLabel(date).fill('2035-01-05');
  await panel.getByRole('button', { name: 'Save' }).click();
  const fields = new URLSearchParams((await saved).postData() ?? '');
  expect([fields.get('FOLLOWACTION'), fields.get('LEAVE_FROM')]).toEqual(['ON LEAVE', '05-JAN-2035']);
  await expect(page.getByText('Leave marked successfully')).toBeVisible();
});

test('the bottom bar marks the current page, also after Stay or Back', async ({ page }) => {
  await openDashboard(page, tenants.MARKETING, 'ravi');
  const marked = page.locator('[aria-current]:visible');
  // While one page replaces another, two bars are visible.
  await expect(marked).toHaveText(['Dashboard']);
  await page.getByRole('button', { name: 'Messages' }).click();
  await page.getByLabel('Message').fill('Hello');
  await page.getByRole('button', { name: 'Followup' }).click();
  await page.getByRole('button', { name: 'Stay' }).click();
  await expect(page.locator('ion-alert')).toHaveCount(0);
  await expect(marked).toHaveCount(0);
  await page.goBack();
  await page.getByRole('button', { name: 'Leave' }).click();
  await expect(marked).toHaveText(['Dashboard']);
});

test('Back asks before it leaves a filled form, also after a reload', async ({ page }) => {
  await openDashboard(page, tenants.MARKETING, 'ravi');
  await page.getByRole('button', { name: 'Messages' }).click();
  await expect(page).toHaveURL(/sendwhatsapp/);
  await page.reload();
  const message = page.getByLabel('Message');
  await message.fill('Hello');
  for (const answer of ['Stay', 'Leave']) {
    await expect(message).toHaveValue('Hello');
    await page.goBack();
    await page.locator('ion-alert').getByRole('button', { name: answer }).click();
    await expect(page).toHaveURL(answer === 'Stay' ? /sendwhatsapp/ : /dashboard/);
  }
  await page.goBack();
  await expect(page).toHaveURL(/new-task-in/);
});

test('a tile whose page fails to load leaves the other tiles working, and opens on the second tap', async ({
  page,
}) => {
  await openDashboard(page, tenants.MARKETING, 'ravi');
  let isMissing = true;
  // The browser doesn't get the page's files, although the server has them. Firefox never requests a failed file again.
  await page.route(/chunk-/, route =>
    isMissing && route.request().resourceType() === 'script' ? route.abort() : route.continue(),
  );
  await page.route('**/expenses', route => {
    isMissing = false;
    return route.continue();
  });
  const open = (name: string): Promise<void> => page.locator('.tiles').getByRole('button', { name }).click();
  const missed = page.waitForEvent('requestfailed');
  await open('My Expense');
  await missed;
  isMissing = false;
  await open('Messages');
  await expect(page).toHaveURL(/sendwhatsapp/);
  await page.goBack();

  isMissing = true;
  await open('My Expense');
  await expect(page).toHaveURL(/expenses/);
  await expect(page.getByLabel('Description of bills')).toBeVisible();
});

test('an offline day stays in the queue across a reload, and can be ended without a network', async ({
  page,
  context,
}) => {
  await page.clock.install();
  test.slow();
  await login(page, tenants.SUPERVISOR, 'joseph');
  await page.goto('/dashboard');
  await expect(tile(page)).toHaveAttribute('aria-busy', 'false');
  await tile(page).click();
  // The tap opens the page on which the data is synchronised. Other messages may be shown before this one.
  await expect(page).toHaveURL(/syncdata/);
  await expect(page.getByText('Please Sync Data...')).toBeVisible();
  await page.getByRole('button', { name: 'Sync', exact: true }).click();
  const state = page.getByRole('row', { name: 'Attendance Status' });
  await expect(state.getByRole('gridcell', { name: '1', exact: true })).toBeVisible();
  await page.goto('/dashboard');
  await expect(tile(page)).toHaveClass(/next/);
  await context.setOffline(true);
  await mark(page, 'Start Day');
  await expect(page.getByText('Saved Successfully.')).toBeVisible();
  await expect(tile(page)).toContainText('marked at');
  await context.setOffline(false);
  await page.reload();
  await expect(tile(page)).toContainText('marked at');
  await context.setOffline(true);
  await page.clock.runFor(75_000);
  await mark(page, 'End Day');
  await expect(tile(page)).toHaveClass(/next/);

  await context.setOffline(false);
  await page.goto('/syncdata');
  await page.getByRole('button', { name: 'Upload' }).click();
  await expect(page.getByText('Nothing waits for upload.')).toBeVisible();
  await page.goto('/dashboard');
  await expect(tile(page)).toHaveClass(/next/);
});
