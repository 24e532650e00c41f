import { APIRequestContext, expect, Page, test } from '@playwright/test';
import type { VisitRow } from '../src/session/rows';
import { attendanceTile, keptOffline, login, logout, mark, ready, scriptsOf, tenants } from './login';

test.use({ serviceWorkers: 'allow' });

const save = (page: Page) => page.getByRole('button', { name: 'Save', exact: true });

/** The state of a user's working day on the server, followed by their open visits. */
async function held(request: APIRequestContext, user: string): Promise<VisitRow[]> {
  const { ask } = await scriptsOf(request, user, tenants.SUPERVISOR);
  const { data, VDATA } = { ...(await ask('check_attend.php')), ...(await ask('vwlastcheckin.php')) };
  return [data, ...VDATA];
}

/** Logs in and synchronises once. After that, the device doesn't need the server. */
async function start(page: Page, user: string): Promise<void> {
  await login(page, tenants.SUPERVISOR, user);
  await ready(page);
  await keptOffline(page);
  await page.goto('/syncdata');
  await page.getByRole('button', { name: 'Sync', exact: true }).click();
  await expect(page.getByLabel('Done')).toHaveCount(7);
}

async function open(page: Page, path: string): Promise<void> {
  await page.evaluate(to => {
    history.pushState({}, '', to);
    dispatchEvent(new PopStateEvent('popstate'));
  }, path);
}

async function visit(page: Page, party: string): Promise<void> {
  await page.getByRole('button', { name: 'Select Party' }).click();
  await page.getByRole('searchbox').fill(party);
  await page.locator('app-partylist').getByRole('button', { name: party }).click();
  await page.getByLabel('Remarks').fill(`All quiet at ${party}`);
  await save(page).click();
  await expect(page).toHaveURL(/new-task-in|dashboard/);
}

test('a day recorded offline is complete on the server after its upload', async ({ page, context, request }) => {
  test.setTimeout(120_000);
  await start(page, 'joseph');
  await context.setOffline(true);
  await open(page, '/checkin-offline');
  await page.getByRole('banner').getByRole('button', { name: 'Attendance' }).click();
  await page.getByRole('button', { name: 'Start Day' }).click();
  await expect(page.getByText('Saved Successfully.')).toBeVisible();
  await visit(page, 'Tolstoy Books');

  await open(page, '/checkin-offline');
  await expect(page.getByText('Please mark Checkout of Tolstoy Books to check-in next party.')).toBeVisible();
  await expect(save(page)).toBeDisabled();
  await page.getByLabel('Remarks').fill('On the way to the next one');
  await page.locator('app-form-foot').getByRole('button', { name: 'Check-Out' }).click();
  await page.getByRole('button', { name: 'Yes' }).click();
  const checkout = page.locator('app-checkout-offline');
  await expect(checkout.getByLabel('Remarks')).toHaveValue(/JOSEPH has marked Check-Out From Tolstoy Books/);
  await checkout.getByRole('button', { name: 'Action' }).click();
  await page.locator('app-partylist').getByText('CLOSE', { exact: true }).click();
  await checkout.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(checkout).toBeHidden();
  await expect(page.getByLabel('Remarks')).toHaveValue('On the way to the next one');

  await context.clock.setFixedTime(Date.now() + 90_000);
  // Check-Out shows the same message as End Day, so it must be gone first.
  await expect(page.getByText('Saved Successfully.')).toBeHidden();
  await page.getByRole('banner').getByRole('button', { name: 'Attendance' }).click();
  await page.getByRole('button', { name: 'End Day' }).click();
  await expect(page.getByText('Saved Successfully.')).toBeVisible();

  await context.setOffline(false);
  await page.goto('/syncdata');
  await page.getByRole('button', { name: 'Upload', exact: true }).click();
  await expect(page.getByText('2 of 2 Check-ins saved')).toBeVisible();
  const [day, ...rest] = await held(request, 'joseph');
  expect(day).toMatchObject({ FOLLOWACTION: 'ATTENDANCE', PARTY: 'Head Office', OUTTIME: expect.any(String) });
  expect(rest).toEqual([]);
});

test('a day ended offline stays ended after a Sync, and its end can be uploaded afterwards', async ({
  page,
  context,
}) => {
  await start(page, 'imran');
  const upload = (): Promise<void> => page.getByRole('button', { name: 'Upload', exact: true }).click();
  await page.goto('/dashboard');
  await mark(page, 'Start Day');
  await expect(page.getByText(/^marked at/)).toBeVisible();
  await page.goto('/syncdata');
  await upload();
  await expect(page.getByText('1 of 1 Check-ins saved')).toBeVisible();
  await expect(page.getByText('Nothing waits for upload.')).toBeVisible();
  await context.clock.setFixedTime(Date.now() + 90_000);
  await page.goto('/dashboard');
  await mark(page, 'End Day');
  await expect(page.getByText('Saved Successfully.')).toBeVisible();

  await page.goto('/syncdata');
  await page.getByRole('button', { name: 'Sync', exact: true }).click();
  await expect(page.getByLabel('Done')).toHaveCount(7);
  await page.goto('/dashboard');
  await expect(attendanceTile(page)).toHaveAttribute('aria-busy', 'false');
  await expect(page.getByText(/^marked at/)).toBeHidden();
  await page.goto('/syncdata');
  await upload();
  await expect(page.getByText('Check-out saved successfully')).toBeVisible();
  await page.goto('/dashboard');
  await mark(page, 'Start Day');
});

test('pages left open overnight ask to start the new day', async ({ page, context }) => {
  await start(page, 'sunil');
  await page.goto('/dashboard');
  await mark(page, 'Start Day');
  await expect(page.getByText(/^marked at/)).toBeVisible();
  await context.clock.setFixedTime(Date.now() + 86_400_000);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(page.getByText(/^marked at/)).toBeHidden();
  await mark(page, 'Start Day');
  await expect(page.getByText(/^marked at/)).toBeVisible();

  await page.goto('/checkin-offline');
  await page.getByRole('button', { name: 'Select Party' }).click();
  await page.getByRole('searchbox').fill('Tolstoy Books');
  await page.locator('app-partylist').getByRole('button', { name: 'Tolstoy Books' }).click();
  await page.getByLabel('Remarks').fill('First round');
  await context.clock.setFixedTime(Date.now() + 2 * 86_400_000);
  await save(page).click();
  await expect(page.getByText('Please mark Attendance to save visits')).toBeVisible();

  // After an empty battery, the device's clock is wrong.
  await context.setOffline(true);
  await context.clock.setFixedTime('2000-01-01');
  await page.reload();
  await expect(page.getByText(/clock says 01-JAN-2000/)).toBeVisible();
});

test('a forgotten day can be ended offline the next morning, and the new day is not ended', async ({
  page,
  context,
}) => {
  await start(page, 'amit');
  await context.setOffline(true);
  await open(page, '/dashboard');
  await mark(page, 'Start Day');
  await expect(page.getByText(/^marked at/)).toBeVisible();
  await context.clock.setFixedTime(Date.now() + 86_400_000);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await mark(page, 'Start Day');
  const begun = await page.getByText(/^marked at/).innerText();

  await open(page, '/checkout-offline');
  const checkout = page.locator('app-checkout-offline');
  await checkout.getByLabel('Remarks').fill('Fell asleep');
  await checkout.getByRole('button', { name: 'Select Party' }).click();
  const days = page.locator('app-partylist').getByRole('row', { name: 'Head Office' });
  await expect(days).toHaveCount(2);
  await days.first().click();
  const yesterday = await page.evaluate(() => new Date(Date.now() - 86_400_000).toDateString().slice(4, 10));
  await expect(checkout.getByText(/Day Began:/)).toContainText(yesterday.replace(' 0', ' '));
  await expect(checkout.getByLabel('Remarks')).toHaveValue('Fell asleep');
  await checkout.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(page).toHaveURL(/dashboard/);
  await expect(page.getByText(/^marked at/)).toHaveText(begun);
});

test('every visit is stored once if the browser dies while uploading thirty photos', async ({ context, request }) => {
  const first = await context.newPage();
  await start(first, 'farah');
  const photo = 'A'.repeat(60_000);
  const visits = Array.from({ length: 30 }, (_, i) => ({
    PARTY: 'Tolstoy Books',
    FOLLOWACTION: 'MEETING',
    IMG: photo,
    SNO_LOCAL: 1767580000000 + i,
    DT: '05-JAN-2026',
    dttm: '05-JAN-2026 9:07',
  }));
  await first.evaluate(
    list =>
      new Promise<void>(done => {
        const opened = indexedDB.open('velmora');
        opened.onsuccess = () => {
          const change = opened.result.transaction('main', 'readwrite');
          change.objectStore('main').put(list, 'formData');
          change.oncomplete = () => done();
        };
      }),
    visits,
  );
  await first.reload();
  let portions = 0;
  await context.route('**/visitat_receipt_offline.php', async route => {
    portions++;
    await route.fetch();
    if (portions === 2) await first.close();
    else await route.continue().catch(() => undefined);
  });
  await first.getByRole('button', { name: 'Upload', exact: true }).click();
  await expect.poll(() => first.isClosed()).toBe(true);
  await context.unrouteAll({ behavior: 'ignoreErrors' });

  const second = await context.newPage();
  await second.goto('/syncdata');
  await second.getByRole('button', { name: 'Upload', exact: true }).click();
  await expect(second.getByRole('table', { name: 'Offline Check-Ins' })).toBeHidden();
  expect(await held(request, 'farah')).toHaveLength(31);
});

test('records of two tabs are both kept, and hidden from the next user', async ({ page, context }) => {
  await start(page, 'leela');
  const other = await context.newPage();
  await page.goto('/checkin-offline');
  await other.goto('/checkin-offline');
  for (const tab of [page, other]) {
    await tab.getByRole('banner').getByRole('button', { name: 'Attendance' }).click();
    await tab.getByRole('button', { name: 'Leave' }).click();
    const today = await tab.evaluate(() => new Date().toLocaleDateString('sv'));
    await tab.getByLabel('From date').fill(today);
    await tab.getByLabel('To date').fill(today);
  }
  const saves = [page, other].map(tab => tab.locator('app-popover').getByRole('button', { name: 'Save' }).click());
  await Promise.all(saves);
  for (const tab of [page, other]) await expect(tab).toHaveURL(/new-task-in|dashboard/);
  await other.close();
  const queue = page.getByRole('table', { name: 'Offline Check-Ins' }).getByRole('row');
  await page.goto('/syncdata');
  await expect(queue).toHaveCount(3);
  await logout(page);
  await login(page, tenants.SUPERVISOR, 'sunil');
  await page.goto('/syncdata');
  await expect(page.getByText('Nothing waits for upload.')).toBeVisible();
  await logout(page);
  await login(page, tenants.SUPERVISOR, 'leela');
  await page.goto('/syncdata');
  await expect(queue).toHaveCount(3);
});

test('an app update keeps a day that was started offline', async ({ page, context }) => {
  await start(page, 'sunil');
  await context.setOffline(true);
  await open(page, '/dashboard');
  await mark(page, 'Start Day');
  await expect(page.getByText('Saved Successfully.')).toBeVisible();
  await context.setOffline(false);
  await page.evaluate(() => localStorage.setItem('dorvik_reload', 'YES'));
  const reloaded = page.waitForResponse('**/users_image.php');
  await page.goto('/');
  await expect(page).toHaveURL(/new-task-in/);
  await reloaded;
  await expect.poll(() => page.evaluate(() => localStorage.getItem('dorvik_reload'))).toBe('NO');
  await page.goto('/dashboard');
  await mark(page, 'End Day');
});
