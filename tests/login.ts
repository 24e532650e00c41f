import { APIRequestContext, expect, Locator, Page } from '@playwright/test';

/** Tenant codes of the demo companies. */
export const tenants = {
  TASK: '161',
  COMPLAINT: '162',
  PROJECT: '163',
  MARKETING: '164',
  DORVIK: '165',
  SUPERVISOR: '166',
  OPTION: '167',
};

export async function login(page: Page, tenant = tenants.TASK, user = 'ravi'): Promise<void> {
  await page.goto(`/login?id=${tenant}`);
  await page.getByLabel('Username').fill(user);
  await page.getByLabel('Password').fill('demo123');
  await page.getByRole('button', { name: 'Login' }).click();
  await expect(page).toHaveURL(/new-task-in/);
}

export async function logout(page: Page): Promise<void> {
  await page.goto('/new-task-in');
  await page.getByRole('button', { name: 'Main menu' }).click();
  await page.locator('app-popover').getByRole('button', { name: 'Logout' }).click();
  await page.getByRole('button', { name: 'Yes', exact: true }).click();
  await expect(page).toHaveURL(/login/);
}

/**
 * Waits until the calendar shows its month, and returns it. Playwright scrolls to what it presses. Before the calendar
 * is ready, that would move the months, and the press would hit a day of the next one.
 */
export async function calendar(page: Page): Promise<Locator> {
  const days = page.locator('app-calendar ion-datetime');
  await expect(days).toHaveClass(/datetime-ready/);
  await page.waitForTimeout(400);
  return days;
}

export const attendanceTile = (page: Page): Locator =>
  page.locator('app-dashboard').getByRole('button', { name: /^Attendance/ });

/** Taps the Attendance tile until its question appears. The tile ignores taps while the app checks the working day. */
export async function askDay(page: Page): Promise<Locator> {
  const question = page.locator('ion-alert');
  await expect(async () => {
    // Fails if the question of the previous tap has appeared late and covers the tile.
    await attendanceTile(page)
      .click({ timeout: 1000 })
      .catch(() => undefined);
    await expect(question).toBeVisible({ timeout: 2000 });
  }).toPass();
  return question;
}

/** Marks the working day on the dashboard. */
export async function mark(page: Page, choice: string): Promise<void> {
  const question = await askDay(page);
  await question.getByRole('button', { name: choice }).click();
}

/** Waits until the service worker has cached every file of the app, which it downloads after a login. */
export const keptOffline = (page: Page): Promise<void> =>
  page.evaluate(async () => {
    const cache = await caches.open('velmora-app');
    while (!(await cache.match('/files.json'))) await new Promise(done => setTimeout(done, 100));
  });

export const api = '/tesmar/api/';

/** Logs in without a page, and returns a function that calls the server's scripts as this user. */
export async function scriptsOf(request: APIRequestContext, user: string, tenant = tenants.TASK) {
  const credentials = { S: tenant, LGUSR: user, LGPWD: Buffer.from('demo123').toString('base64') };
  const [login] = await (await request.post(`${api}lgwebdlr.php`, { form: credentials })).json();
  const connection = { CNSTR: login.connstr, USR: login.connusr };
  return {
    ask: async (script: string, form: Record<string, string> = {}) =>
      (await request.post(api + script, { form: { ...connection, ...form } })).json(),
    connection,
  };
}

/** Waits until the login has stored its lists, which a page needs when it is opened by its address. */
export async function ready(page: Page): Promise<void> {
  await expect
    .poll(() =>
      page.evaluate(async () => {
        const stored = await new Promise<IDBValidKey[]>(done => {
          const opened = indexedDB.open('velmora');
          opened.onsuccess = () => {
            const keys = opened.result.transaction('main').objectStore('main').getAllKeys();
            keys.onsuccess = () => done(keys.result);
          };
        });
        return ['PARTYLIST', 'GENTBL_ONLINE'].every(key => stored.includes(key));
      }),
    )
    .toBe(true);
}

/** Presses the button with this name. */
export const press = (page: Page, name: string | RegExp): Promise<void> =>
  page.getByRole('button', { name, exact: true }).click();

/** Picks a row of the open list. */
export const pick = (page: Page, text: string): Promise<void> =>
  page.locator('app-partylist').getByText(text, { exact: true }).first().click();
