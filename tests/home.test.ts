import { BrowserContext, expect, Page, Request, test } from '@playwright/test';
import { keptOffline, login } from './login';

const day = 86_400_000;
/** Formats the date that is so many days from today, in the time zone of the browser and the server. */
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

/** Answers the request of each day with one task, named after the day, once the test calls that day's function. */
async function answerDays(page: Page): Promise<Record<string, () => void>> {
  const release: Record<string, () => void> = {};
  await page.route('**/new_task_detail.php', async route => {
    const asked = new URLSearchParams(route.request().postData() ?? '').get('dt') ?? '';
    await new Promise<void>(done => (release[asked] = done));
    await route.fulfill({ json: { TASKS: [task(`Task of ${asked}`)] } }).catch(() => undefined);
  });
  return release;
}
test('the home page shows the day chosen last, also if a response is late', async ({ page }) => {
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

test('a home page left open overnight moves to the new day, but keeps a chosen day', async ({ page }) => {
  await login(page);
  await expect(page.getByText('Fix pump at west gate')).toBeVisible();
  const isOf = (days: number) => (request: Request) => !!request.postData()?.includes(`dt=${wireDay(days)}`);
  /** The page requests its day when it is shown again, unless a response is still on its way. */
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

test('a request that fails while the phone wakes up is retried automatically', async ({ page }) => {
  await page.clock.install();
  await login(page);
  await expect(page.getByText('Fix pump at west gate')).toBeVisible();
  await page.route('**/save_reminder.php', route => route.abort());
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  const missing = page.getByText('The answer did not arrive.');
  await expect(missing).toBeVisible();
  await page.unroute('**/save_reminder.php');
  // The app retries each minute, but not while the tasks are being refreshed.
  await expect(async () => {
    await page.clock.runFor(61_000);
    await expect(missing).toBeHidden({ timeout: 1000 });
  }).toPass();
});

async function restart(page: Page, context: BrowserContext, offline: boolean): Promise<void> {
  await context.setOffline(offline);
  await page.goto('/', { waitUntil: 'commit' });
  // Some versions of Chromium, such as 143 and 149, forget the setting when a service worker serves the page.
  await context.setOffline(false);
  await context.setOffline(offline);
  await expect(page).toHaveURL(/new-task-in/);
}

test.describe('with a service worker', () => {
  test.use({ serviceWorkers: 'allow' });

  test('a remembered login opens the home page, with Retry if there is no network', async ({ page, context }) => {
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

test('Retry loads a page whose files failed to load, also at the start', async ({ page, context, request }) => {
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

test('moving a reminder to another day notifies the users of its task', async ({ page, context, request }) => {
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

test("the home page refreshes when the device's Back button leaves a chat", async ({ page }) => {
  await login(page);
  await page.getByText('Fix pump at west gate').click();
  await expect(page).toHaveURL(/chat/);
  const refreshed = page.waitForRequest('**/new_task_detail.php');
  await page.goBack();
  await refreshed;
  await expect(page.locator('app-chat')).toHaveCount(0);

  // After a reload, the chat doesn't know its task. This page replaces it, and Back doesn't return to the chat.
  await page.getByText('Fix pump at west gate').click();
  await expect(page.locator('app-chat article, app-chat .empty').first()).toBeVisible();
  await page.reload();
  await expect(page).toHaveURL(/new-task-in/);
  await page.goBack();
  await page.goBack();
  await expect(page).not.toHaveURL(/new-task-in|chat/);
});

test('a search keeps its text, results and focus during a refresh', async ({ page }) => {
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
  // The overlay that is shown while the parties load has the focus.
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

  // The refresh still runs, but doesn't move the focus. Otherwise a phone's keyboard would open every minute.
  await search.blur();
  const refreshed = page.waitForRequest('**/task_detail.php');
  await page.clock.runFor(125_000);
  await refreshed;
  await page.clock.runFor(200);
  await expect(search).not.toBeFocused();
});
