import { BrowserContext, expect, Page, Request, test } from '@playwright/test';
import { keptOffline, login } from './login';

const day = 86_400_000;
/** A day from today on, in the zone of the browser and the server. */
const inZone = (days: number, locale: string, parts: Intl.DateTimeFormatOptions = {}): string =>
  new Date(Date.now() + days * day).toLocaleDateString(locale, { timeZone: 'Asia/Kolkata', ...parts });
const inputDay = (days: number): string => inZone(days, 'en-CA');
const wireDay = (days: number): string =>
  [{ day: '2-digit' }, { month: 'short' }, { year: 'numeric' }]
    .map(part => inZone(days, 'en-US', part as Intl.DateTimeFormatOptions))
    .join('-');
async function pickDay(page: Page, days: number): Promise<void> {
  await page.getByRole('button', { name: 'Select Date' }).click();
  await page.locator('input[type="date"]').fill(inputDay(days), { force: true });
}

const task = (REMARKS: string, DD = '2 PM') => ({ SNO: REMARKS, DD, REMARKS, FOLLOWACTION: 'TASK', UNREAD: '0' });

/** Answers the day's request with one task that is named after the day, at once or when the test says so. */
async function answerDays(page: Page): Promise<Record<string, () => void>> {
  const release: Record<string, () => void> = {};
  await page.route('**/new_task_detail.php', async route => {
    const asked = new URLSearchParams(route.request().postData() ?? '').get('dt') ?? '';
    await new Promise<void>(done => (release[asked] = done));
    await route.fulfill({ json: { TASKS: [task(`Task of ${asked}`)] } }).catch(() => undefined);
  });
  return release;
}
test('shows the day that was chosen last, however late an earlier answer comes', async ({ page }) => {
  await login(page);
  await expect(page.getByText('Fix pump at west gate')).toBeVisible();
  const release = await answerDays(page);
  await pickDay(page, 1);
  await expect.poll(() => Object.keys(release)).toContain(wireDay(1));
  await expect(page.getByText('Fix pump at west gate')).toBeHidden();
  await pickDay(page, 2);
  await expect.poll(() => Object.keys(release)).toContain(wireDay(2));
  release[wireDay(2)]();
  await expect(page.getByText(`Task of ${wireDay(2)}`)).toBeVisible();
  release[wireDay(1)]();
  await page.waitForTimeout(300);
  await expect(page.getByText(`Task of ${wireDay(2)}`)).toBeVisible();
  await expect(page.getByText(`Task of ${wireDay(1)}`)).toBeHidden();
});

test('a page of today that stays open overnight goes on to the new day, a chosen day stays', async ({ page }) => {
  await login(page);
  await expect(page.getByText('Fix pump at west gate')).toBeVisible();
  const isOf = (days: number) => (request: Request) => !!request.postData()?.includes(`dt=${wireDay(days)}`);
  /** The page asks when it is shown again, unless an answer is still on its way. */
  const showsAgain = (days: number) =>
    expect(async () => {
      const asked = page.waitForRequest(isOf(days), { timeout: 1000 });
      await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
      await asked;
    }).toPass({ timeout: 10_000 });
  await page.clock.setFixedTime(Date.now() + day);
  await showsAgain(1);
  const picked = page.waitForResponse(response => isOf(0)(response.request()));
  await pickDay(page, 0);
  await picked;
  await page.clock.setFixedTime(Date.now() + 2 * day);
  await showsAgain(0);
});

test('what failed when the phone woke before its network is asked for again by itself', async ({ page }) => {
  await page.clock.install();
  await login(page);
  await expect(page.getByText('Fix pump at west gate')).toBeVisible();
  await page.route('**/save_reminder.php', route => route.abort());
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  const missing = page.getByText('The answer did not arrive.');
  await expect(missing).toBeVisible();
  await page.unroute('**/save_reminder.php');
  await page.clock.runFor(61_000);
  await expect(missing).toBeHidden();
});

async function restart(page: Page, context: BrowserContext, offline: boolean): Promise<void> {
  await context.setOffline(offline);
  await page.goto('/');
  await expect(page).toHaveURL(/new-task-in/);
}

test.describe('with kept files', () => {
  test.use({ serviceWorkers: 'allow' });

  test('starts from a remembered login, and without a network says so until a retry', async ({ page, context }) => {
    await login(page);
    await expect(page.getByText('Fix pump at west gate')).toBeVisible();
    await keptOffline(page);
    await restart(page, context, false);
    await expect(page.getByText('Fix pump at west gate')).toBeVisible();

    await restart(page, context, true);
    await expect(page.getByText('Internet not connected. Please Try again later.')).toBeVisible();
    await expect(page.getByText('There are no Tasks')).toBeHidden();
    await expect(page.getByRole('button', { name: 'Main menu' }).locator('img')).toHaveAttribute('src', /^data:image/);

    await context.setOffline(false);
    await page.getByRole('button', { name: 'Retry' }).click();
    await expect(page.getByText('Fix pump at west gate')).toBeVisible();
    await expect(page.getByText('Internet not connected')).toBeHidden();
  });
});

test('a page whose files do not come is asked for again, also at the start', async ({ page, context, request }) => {
  await login(page);
  await expect(page.getByText('Fix pump at west gate')).toBeVisible();
  await context.setOffline(true);
  await page.getByRole('button', { name: 'View Reminder' }).click();
  await expect(page.getByText('The answer did not arrive.')).toBeVisible();
  await page.getByText('Followup', { exact: true }).click();
  await expect(page.getByText('Internet not connected. Please Try again later.')).toBeVisible();
  await context.setOffline(false);
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(page).toHaveURL(/followup/);

  const start = await (await request.get('/')).text();
  const isMissing = (url: URL): boolean => /chunk-/.test(url.pathname) && !start.includes(url.pathname.slice(1));
  await page.route(isMissing, route => route.abort());
  await page.goto('/new-task-in');
  await expect(page.getByText('The answer did not arrive.')).toBeVisible();
  await page.unrouteAll();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByText('Fix pump at west gate')).toBeVisible();
});

test('moves a reminder to another day and tells the task’s users', async ({ page, context, request }) => {
  await login(page);
  await page.getByRole('button', { name: 'View Reminder' }).click();
  const card = page.locator('article').first();
  const text = await card.locator('strong').innerText();
  await card.getByRole('button', { name: 'Edit' }).click();
  const form = page.locator('app-reminder-edit');
  await form.getByLabel('Date').fill(inputDay(1));
  await form.getByLabel('Time').fill('16:45');
  await context.setOffline(true);
  await form.getByRole('button', { name: 'Set Reminder' }).click();
  await expect(form.getByText('Internet not connected')).toBeVisible();
  await context.setOffline(false);
  await form.getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByText('Reminder changed successfully')).toBeVisible();
  await page.getByRole('button', { name: 'Next' }).click();
  await expect(page.locator('article', { hasText: '16:45' })).toContainText(text);
  await expect
    .poll(async () => await (await request.get('/outbox.json')).text())
    .toContain(`RAVI has reset a reminder ${text} for RAVI scheduled at ${wireDay(1)} 04:45 PM`);
});

test('is refreshed after a chat that was left by the device’s own back button', async ({ page }) => {
  await login(page);
  await page.getByText('Fix pump at west gate').click();
  await expect(page).toHaveURL(/chat/);
  const refreshed = page.waitForRequest('**/new_task_detail.php');
  await page.goBack();
  await refreshed;
  await expect(page.locator('app-chat')).toHaveCount(0);

  // A reloaded chat doesn't know its task. It gives way to this page, and Back doesn't lead to it again.
  await page.getByText('Fix pump at west gate').click();
  await expect(page.locator('app-chat article, app-chat .empty').first()).toBeVisible();
  await page.reload();
  await expect(page).toHaveURL(/new-task-in/);
  await page.goBack();
  await page.goBack();
  await expect(page).not.toHaveURL(/new-task-in|chat/);
});

test('a search keeps its text, its hits and the focus, whatever comes meanwhile', async ({ page }) => {
  const listed = (SNO: string, REMARKS: string, UNREAD: string) => ({
    SNO,
    REMARKS,
    UNREAD,
    FOLLOWUPDT: '05-JAN-2026',
  });
  const DATA = [listed('1', 'Pump east', '0'), listed('2', 'Cheque', '0'), listed('3', 'Pump west', '2')];
  await page.route('**/task_detail.php', route => route.fulfill({ json: { DATA } }));
  await page.clock.install();
  const parties = page.waitForResponse('**/devparty.php');
  await login(page);
  // Its overlay holds the focus.
  await parties;
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await page.getByLabel('Filter').selectOption('ALL');
  const search = page.getByRole('searchbox', { name: 'Search' });
  const rows = page.locator('app-task-list strong');
  await expect(rows).toHaveText(['Pump west', 'Pump east', 'Cheque']);
  await page.clock.runFor(200);
  await expect(search).toBeFocused();

  await search.fill('pump');
  await page.clock.runFor(125_000);
  await expect(search).toHaveValue('pump');
  await expect(rows).toHaveText(['Pump east', 'Pump west']);
  await page.getByRole('button', { name: 'Unread first' }).click();
  await expect(rows).toHaveText(['Pump east', 'Pump west']);
  await page.getByRole('button', { name: 'Unread first' }).click();
  await expect(rows).toHaveText(['Pump west', 'Pump east']);
  await search.fill('');
  await expect(rows).toHaveText(['Pump east', 'Cheque', 'Pump west']);

  // The refresh runs again, but takes no focus: a phone's keyboard would open each minute.
  await search.blur();
  const refreshed = page.waitForRequest('**/task_detail.php');
  await page.clock.runFor(125_000);
  await refreshed;
  await page.clock.runFor(200);
  await expect(search).not.toBeFocused();
});
