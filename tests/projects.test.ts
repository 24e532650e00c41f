import { expect, Route, test } from '@playwright/test';
import { calendar, login, pick, press, scriptsOf, tenants } from './login';

test.use({ actionTimeout: 15_000 });
test.slow();

/** A picture with a single red pixel. */
const picture = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8DwHwAFBQIAX8jx0gAAAABJRU5ErkJggg==',
  'base64',
);

/** The position of a finger. */
interface Touched {
  x: number;
  y: number;
  id?: number;
}

test('a project goes from its allocation to a closed milestone', async ({ page, browser }) => {
  await login(page, tenants.PROJECT);
  await page.goto('/checkinproject');
  await press(page, /^Select Party/);
  await page.getByRole('searchbox').fill('River');
  await pick(page, 'Riverside Office Tower');
  await press(page, /^Current Call Type/);
  await pick(page, 'CIVIL');
  await expect(page.getByRole('checkbox', { name: 'Foundation laid' })).toBeDisabled();
  await press(page, /^Allocate To/);
  await pick(page, 'AMIT');
  await press(page, 'Save');
  await expect(page.getByText('Your Data is Already Saved.')).toBeVisible();
  await press(page, /^Current Call Type/);
  await pick(page, 'HANDOVER');
  await page.getByRole('checkbox', { name: 'Final inspection' }).check();
  await press(page, 'Save');
  await expect(page).not.toHaveURL(/checkinproject/);

  const worker = await (await browser.newContext()).newPage();
  await login(worker, tenants.PROJECT, 'amit');
  await worker.goto('/checkinproject');
  await press(worker, /^Select Party/);
  await worker.locator('app-partylist').getByRole('button', { name: 'ROT-HANDOVER-1' }).click();
  await expect(worker.getByText('1#Final inspection')).toBeVisible();
  await worker.getByLabel('Remarks').fill('Lift & stairs checked');
  const date = worker.getByRole('button', { name: /^Date/ });
  await date.click();
  await (await calendar(worker)).locator('button:not([disabled])').filter({ hasText: /^\d+$/ }).last().click();
  await expect(worker.locator('app-calendar')).toBeHidden();
  const chosen = await date.innerText();
  await press(worker, 'Click Picture');
  await worker.locator('input[capture]').setInputFiles({ name: 'lift.png', mimeType: 'image/png', buffer: picture });
  await press(worker, 'Crop');
  await press(worker, 'Done');
  await expect(worker.getByLabel('Remarks')).toHaveValue('Lift & stairs checked');
  await expect(worker.getByRole('button', { name: 'View Image' })).toBeVisible();
  await expect(date).toHaveText(chosen, { useInnerText: true });
  await press(worker, 'Save');
  await expect(worker).not.toHaveURL(/checkinproject/);

  await worker.goto('/viewprojectstatus');
  await worker.getByRole('switch', { name: 'Cards' }).click();
  const tower = worker.locator('app-project-columns').filter({ hasText: 'Riverside' });
  await expect(tower.locator('.doing')).toContainText('ROT-HANDOVER-1');
  await expect(tower).not.toContainText('ROT-HANDOVER-2');
  const card = tower.locator('.doing article').filter({ hasText: 'ROT-HANDOVER-1' });
  await card.getByRole('button', { name: /^Close Task/ }).click();
  await press(worker, 'Yes');
  await expect(tower.locator('.closed')).toContainText('ROT-HANDOVER-1');
  await worker.getByRole('button', { name: 'ROT-HANDOVER-1', exact: true }).click();
  await expect(worker.locator('app-projectdetail')).toContainText('Lift & stairs checked');
});

test('projects with the same short name share no task numbers', async ({ page }) => {
  const { ask } = await scriptsOf(page.request, 'admin', tenants.PROJECT);
  const annex = { party: 'River Annex', gstin: 'ROT', territory: 'CONSTRUCTION', station: 'New Delhi', state: 'DELHI' };
  await ask('acsmaster_wbdlr.php', { data: JSON.stringify(annex) });
  await login(page, tenants.PROJECT);
  await page.goto('/checkinproject');
  await press(page, /^Select Party/);
  await page.getByRole('searchbox').fill('River');
  await pick(page, 'River Annex');
  await press(page, /^Current Call Type/);
  await pick(page, 'DESIGN');
  await press(page, /^Allocate To/);
  await pick(page, 'SUNIL');
  await page.getByRole('checkbox', { name: 'Site survey' }).check();
  await press(page, 'Save');
  await expect(page).not.toHaveURL(/checkinproject/);
  const told = async () => (await page.request.get('/outbox.json')).text();
  await expect.poll(told).toContain('ROT-DESIGN-3');
});

test('a new choice of milestones replaces one whose response was lost', async ({ page }) => {
  const { ask } = await scriptsOf(page.request, 'ravi', tenants.PROJECT);
  const taken = async (type: string): Promise<string[]> => {
    const { detail } = await ask('checkproject.php', { PARTY: 'Cold Store, West Gate' });
    const rows = detail as Record<'NAME' | 'CTYPE' | 'COMPLAINT_NO', string>[];
    return rows.filter(({ CTYPE, COMPLAINT_NO }) => CTYPE === type && COMPLAINT_NO).map(({ NAME }) => NAME);
  };
  await login(page, tenants.PROJECT);
  await page.goto('/checkinproject');
  await press(page, /^Select Party/);
  await page.getByRole('searchbox').fill('Cold');
  await pick(page, 'Cold Store, West Gate');
  await press(page, /^Current Call Type/);
  await pick(page, 'HANDOVER');
  await press(page, /^Allocate To/);
  await pick(page, 'SUNIL');
  const [first, second] = [page.locator('.milestone').nth(0), page.locator('.milestone').nth(1)];
  await first.getByRole('checkbox').check();
  const lose = (route: Route): Promise<void> => route.fetch().then(() => route.abort());
  await page.route('**/visitat_project.php', lose, { times: 1 });
  await press(page, 'Save');
  await expect(page.getByRole('alert')).toBeVisible();
  expect(await taken('HANDOVER')).toHaveLength(1);
  await first.getByRole('checkbox').uncheck();
  await second.getByRole('checkbox').check();
  const name = (await second.getByRole('checkbox').getAttribute('aria-label')) ?? '';
  await press(page, 'Save');
  await expect(page).not.toHaveURL(/checkinproject/);
  expect(await taken('HANDOVER')).toEqual([name]);
});

test('dropping a card closes its milestone, but a drag interrupted by a call or second finger does not', async ({
  page,
}) => {
  await login(page, tenants.PROJECT, 'admin');
  const closed: string[] = [];
  await page.route('**/close_checkin.php', route => {
    closed.push(route.request().postData() ?? '');
    return route.fulfill({ json: { STATUS: 'error', MESSAGE: 'Not today' } });
  });
  await page.goto('/viewprojectstatus');
  await page.getByRole('switch', { name: 'Cards' }).click();
  const card = page.locator('.doing article:not(.cdk-drag-disabled)').last();
  const hand = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel', ...touchPoints: Touched[]) =>
    hand.send('Input.dispatchTouchEvent', { type, touchPoints });
  const drag = async (): Promise<Touched> => {
    await card.evaluate(element => element.scrollIntoView({ block: 'center' }));
    const place = await card.boundingBox();
    if (!place) throw new Error('The card is not on screen.');
    const [x, y] = [place.x + place.width / 2, place.y + place.height - 30];
    await touch('touchStart', { x, y });
    await page.waitForTimeout(450);
    for (const way of [10, 30, 60]) await touch('touchMove', { x, y: y + way });
    await expect(page.locator('.cdk-drag-dragging')).toBeVisible();
    return { x, y: y + 60 };
  };
  await drag();
  await touch('touchCancel');
  await expect(page.locator('.cdk-drag-dragging')).toBeHidden();
  const first = await drag();
  const second = { x: first.x - 90, y: first.y - 90, id: 1 };
  await touch('touchStart', { ...first, id: 0 }, second);
  await touch('touchEnd', second);
  await expect(page.locator('.cdk-drag-dragging')).toBeHidden();
  await touch('touchEnd');
  expect(closed).toEqual([]);
  await drag();
  await touch('touchEnd');
  await expect(page.getByText('Not today')).toBeVisible();
  expect(closed).toHaveLength(1);
});

test.describe('on a desktop', () => {
  test.use({ viewport: { width: 1440, height: 900 }, isMobile: false, hasTouch: false });

  test('dragging a card closes its milestone, for other users too', async ({ page, browser }) => {
    const other = await (await browser.newContext()).newPage();
    await login(other, tenants.PROJECT, 'amit');
    await other.goto('/viewprojectstatus');
    await other.getByRole('switch', { name: 'Cards' }).click();
    await expect(other.getByRole('button', { name: 'Close Task CSW-FITOUT-1' })).toBeVisible();
    await login(page, tenants.PROJECT, 'admin');
    await page.goto('/viewprojectstatus');
    await page.getByRole('switch', { name: 'Cards' }).click();
    const store = page.locator('app-project-columns').filter({ hasText: 'Cold Store' });
    const card = store.locator('.doing article');
    const place = await card.boundingBox();
    if (!place) throw new Error('The card is not on screen.');
    await page.mouse.move(place.x + 60, place.y + place.height - 12);
    await page.mouse.down();
    await page.mouse.move(place.x + 300, place.y + 60, { steps: 5 });
    await page.mouse.up();
    await expect(page.getByText('Closed Successfully')).toBeVisible();
    await expect(store.locator('.closed')).toContainText('CSW-FITOUT-1');

    // A user who opened the board earlier still sees the task in its old place, until they touch it.
    await press(other, 'Close Task CSW-FITOUT-1');
    await press(other, 'Yes');
    await expect(other.getByText('This task is closed already.')).toBeVisible();
    await expect(other.locator('.closed')).toContainText(['CSW-FITOUT-1']);
  });
});

test('the project dashboard reloads a failed date range, and keeps chosen dates', async ({ page }) => {
  await login(page, tenants.PROJECT, 'admin');
  let answer: (() => void) | undefined;
  await page.route('**/taskUsrMinDt.php', async route => {
    await new Promise<void>(done => (answer = done));
    await route.fulfill({ json: { DATA: [{ MINDT: '05-JAN-2020', MAXDT: '05-JAN-2040' }] } });
  });
  await page.route('**/taskUsrMinDt.php', route => route.abort(), { times: 1 });
  await page.goto('/productdash');
  await expect(page.getByText('Something went wrong.')).toBeVisible();
  await press(page, 'Get Data');
  await expect.poll(() => !!answer).toBe(true);
  const from = page.getByRole('button', { name: /^From Date/ });
  await from.click();
  const day = new Date().getDate() === 15 ? 16 : 15;
  await (await calendar(page)).getByRole('button', { name: new RegExp(` ${day}$`) }).click();
  await expect(from).toContainText(`${day}-`);
  const asked = page.waitForRequest('**/projectDash.php');
  answer?.();
  expect(new URLSearchParams((await asked).postData() ?? '').get('fdt')).toMatch(`${day}-`);
  await expect(from).toContainText(`${day}-`);
});

test('a project dashboard without a date range does not report "no tasks" before it loads them', async ({ page }) => {
  await login(page, tenants.PROJECT, 'admin');
  await page.route('**/taskUsrMinDt.php', route => route.fulfill({ json: { STATUS: 'error' } }));
  await page.goto('/productdash');
  const offer = page.getByRole('paragraph').getByRole('button', { name: 'Get Data' });
  await expect(offer).toBeVisible();
  await expect(page.getByText('No tasks of this range.')).toBeHidden();
  const asked = page.waitForRequest('**/projectDash.php');
  await offer.click();
  await asked;
  await expect(offer).toBeHidden();
});

test('a checklist is defined, and done on its weekday', async ({ page }) => {
  const today = new Date().toLocaleDateString('en', { weekday: 'long', timeZone: 'Asia/Kolkata' }).toUpperCase();
  await login(page, tenants.MARKETING, 'admin');
  await page.goto('/compliance');
  await press(page, 'All tasks');
  const list = await page
    .locator('article', { hasText: today.slice(0, 3) })
    .first()
    .locator('p')
    .innerText();
  await press(page, 'Close');
  await page.getByLabel('Day').selectOption(today);
  await page.getByLabel('List Name').fill(list.split(' · ')[0]);
  await page.getByLabel('Task Name').fill('Read the meter & note it');
  await press(page, /User$/);
  await pick(page, 'RAVI');
  await page.getByLabel('Equipment').fill('Torch');
  await page.getByLabel('Shift').selectOption('Night');
  await press(page, 'Save');
  await expect(page.getByText('Please Select Order by')).toBeVisible();
  await press(page, 'Followup');
  await press(page, 'Stay');
  await page.getByLabel('Order By').fill('9');
  await press(page, 'Save');
  await expect(page.getByText('Saved Successfully')).toBeVisible();

  // Two people change different fields of the same task.
  await press(page, 'Modify a task');
  await page.getByRole('searchbox').fill('Read the meter');
  await pick(page, 'Read the meter & note it');
  await expect(page.getByLabel('Equipment')).toHaveValue('Torch');
  const { ask } = await scriptsOf(page.request, 'admin', tenants.MARKETING);
  type Task = Record<'SNO' | 'PARTYNM' | 'BEATNM' | 'ENTDAY' | 'USERNM' | 'ORDER_BY' | 'EQUIPMENT' | 'SHIFT', string>;
  const stored = async (): Promise<Task> => {
    const { DATA } = (await ask('compliance_save.php', { mode: 'LIST' })) as { DATA: Task[] };
    return DATA.find(({ PARTYNM }) => PARTYNM === 'Read the meter & note it') as Task;
  };
  const { SNO: sno, PARTYNM: tname, BEATNM: lname, ENTDAY: day, USERNM: usr, ORDER_BY: orderby } = await stored();
  const other = { sno, tname, lname, day, usr, orderby, equipment: 'Torch, pen', shift: 'Night' };
  await ask('compliance_save.php', { mode: 'UPDATE', data: JSON.stringify([other]) });
  await page.getByLabel('Shift').selectOption('Morning');
  await press(page, 'Update');
  await expect(page.getByText('Updated successfully')).toBeVisible();
  expect(await stored()).toMatchObject({ EQUIPMENT: 'Torch, pen', SHIFT: 'Morning' });

  await press(page, 'Dashboard');
  await press(page, 'Main menu');
  await press(page, 'More');
  await press(page, 'Tasks Done');
  const task = page.locator('article', { hasText: 'Read the meter & note it' });
  const percent = page.locator('.percent');
  await expect(percent).toHaveText('20%');
  await task.getByPlaceholder('Allocate To').fill('Night team');
  await press(page, 'Followup');
  await press(page, 'Stay');
  await task.getByRole('button', { name: 'Done', exact: true }).click();
  await expect(percent).toHaveText('40%');
  await expect(task.getByPlaceholder('Allocate To')).toHaveValue('Night team');
  // A user who only reopens the task keeps what a colleague has written in the meantime.
  await ask('compliance_done.php', { type: 'UPDATE', val: 'Y', sno, allocate_to: 'Day team' });
  await task.getByRole('button', { name: 'Reopen', exact: true }).click();
  await expect(percent).toHaveText('20%');
  await expect(task.getByPlaceholder('Allocate To')).toHaveValue('Day team');
  const photos = task.getByRole('button', { name: /^Photos of/ });
  await photos.click();
  await expect(page.getByRole('dialog').getByRole('button', { name: 'Close' })).toBeFocused();
  await expect(page.getByRole('dialog').getByRole('img')).toHaveCount(1);
  await page.goBack();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(page).toHaveURL(/compliancedone/);
  await expect(photos, "a scanner's Enter doesn't open the photos again").not.toBeFocused();
  // On the next morning, the page shows the checklist of the new day.
  const weekday = page.getByText(today.slice(0, 3), { exact: true });
  await expect(weekday).toBeVisible();
  await page.clock.setFixedTime(new Date(Date.now() + 86_400_000));
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(weekday).toBeHidden();
});
