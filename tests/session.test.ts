import { BrowserContext, expect, Page, test } from '@playwright/test';
import { api, keptOffline, login, scriptsOf, tenants } from './login';

const edition = (page: Page, name: string): Promise<void> =>
  expect(page.locator('ion-app')).toHaveAttribute('data-edition', name);

async function loginRequests(context: BrowserContext, action: () => Promise<void>): Promise<number> {
  let count = 0;
  context.on('request', request => (count += request.url().endsWith('lgwebdlr.php') ? 1 : 0));
  await action();
  return count;
}

for (const [name, tenant] of Object.entries(tenants)) {
  test(`a user logs in to ${name}`, async ({ page }) => {
    await login(page, tenant);
    await edition(page, name);
  });
}

test.describe('with a service worker', () => {
  test.use({ serviceWorkers: 'allow' });

  test('a remembered login starts without asking the server, with and without a network', async ({ page, context }) => {
    await login(page);
    await keptOffline(page);
    const asked = await loginRequests(context, async () => {
      await page.goto('/login');
      await expect(page).toHaveURL(/new-task-in/);
      await context.setOffline(true);
      await page.goto('/');
      await expect(page).toHaveURL(/new-task-in/);
      await edition(page, 'TASK');
    });
    expect(asked).toBe(0);
  });

  test('the outbox opens in a browser that keeps the app', async ({ page }) => {
    await login(page);
    await keptOffline(page);
    await page.goto('/outbox');
    await expect(page.getByRole('heading', { name: 'Outbox' })).toBeVisible();
  });

  test('the app starts offline after a first visit, even without a login', async ({ page, context }) => {
    await page.goto('/');
    await page.evaluate(async () => {
      while (!(await caches.match('/'))) await new Promise(done => setTimeout(done, 100));
    });
    await context.setOffline(true);
    await page.goto('/');
    await expect(page.getByLabel('Username')).toBeVisible();
  });

  test('pages open on a device too full to keep their files', async ({ page, context }) => {
    await page.goto(`/login?id=${tenants.MARKETING}`);
    await page.evaluate(() => navigator.serviceWorker.ready);
    const device = await context.newCDPSession(page);
    await device.send('Storage.overrideQuotaForOrigin', { origin: new URL(page.url()).origin, quotaSize: 1_500_000 });
    await login(page, tenants.MARKETING);
    await page.getByRole('button', { name: 'Dashboard', exact: true }).click();
    await expect(page).toHaveURL(/dashboard/);
  });

  /** Logs in and waits for the cached app, then makes its release older than the one on the server. */
  async function keptAsItWas(page: Page, tenant?: string): Promise<void> {
    await login(page, tenant);
    await keptOffline(page);
    await page.evaluate(async () => {
      const cache = await caches.open('velmora-app');
      const start = await (await cache.match('/'))?.text();
      const headers = { 'content-type': 'text/html' };
      await cache.put('/', new Response(start?.replace(/main-[\w-]{8}/, 'main-older123'), { headers }));
    });
  }

  test('a link from a message opens even if the cached app is outdated', async ({ page }) => {
    await keptAsItWas(page);
    await page.goto('/tesmar/?id1=1&id2=RAVI&id3=ZGVtbw==');
    await expect(page).toHaveURL(/urlchat/);
  });

  for (const server of ['a server', 'a server that refuses the list of files']) {
    test(`“Update” starts the newest release of ${server}`, async ({ page, context }) => {
      await keptAsItWas(page, tenants.MARKETING);
      await page.evaluate(() => localStorage.setItem('dorvik_verno', '0'));
      if (server !== 'a server') await context.route('**/files.json', route => route.fulfill({ status: 404 }));
      await page.getByRole('button', { name: 'Dashboard', exact: true }).click();
      await page.getByRole('button', { name: 'Update' }).click();
      await expect(page).toHaveURL(/new-task-in/);
    });
  }

  test('the cached files stay complete if the server briefly lacks their list', async ({ page, context }) => {
    await login(page, tenants.MARKETING);
    await keptOffline(page);
    await context.route('**/files.json', route => route.fulfill({ contentType: 'text/plain', body: 'Not found' }));
    await page.evaluate(() => localStorage.setItem('dorvik_verno', '0'));
    await page.getByRole('button', { name: 'Dashboard', exact: true }).click();
    await expect(page.getByRole('button', { name: 'Update' })).toBeVisible();
    expect(await page.evaluate(() => caches.match('/files.json').then(Boolean))).toBe(true);
  });

  test('a new release is cached and offered only once all of its files are on the server', async ({
    page,
    context,
  }) => {
    await login(page, tenants.MARKETING);
    await keptOffline(page);
    await page.evaluate(() => localStorage.setItem('dorvik_verno', '0'));
    const [half, running] = ['chunk-coming12.js', 'chunk-running1.js'];
    const isKept = (file: string): Promise<boolean> =>
      page.evaluate(name => caches.match(name).then(Boolean), `/${file}`);
    await page.evaluate(async name => (await caches.open('velmora-app')).put(name, new Response()), `/${running}`);
    await context.route('**/files.json', route => route.fulfill({ json: ['main-coming12.js', half] }));
    await context.route('**/*-coming12.js', route => route.fulfill({ contentType: 'text/javascript', body: 'half' }));
    const looked = context.waitForEvent('response', answer => new URL(answer.url()).pathname === '/');
    await page.getByRole('button', { name: 'Dashboard', exact: true }).click();
    await looked;
    expect(await isKept(half)).toBe(false);
    await context.unrouteAll();
    await page.goBack();
    await expect(page.getByRole('button', { name: 'Update' })).toBeVisible();
    // The files of the running release stay until the update, because the user may open further pages.
    expect(await isKept(running)).toBe(true);
  });
});

for (const [what, status] of Object.entries({ 'an error page': 502, 'a network’s login page': 200 })) {
  test(`${what} sent instead of a page’s files does not replace the app`, async ({ page }) => {
    await login(page);
    const followups = page.getByText('Followup', { exact: true });
    await followups.waitFor();
    await page.route(/\/($|followup|chunk-)/, route =>
      route.fulfill({ status, contentType: 'text/html', body: 'Hello' }),
    );
    const missed = page.waitForResponse(/chunk-/);
    await followups.click();
    await missed;
    const checked = page.waitForResponse(answer => answer.request().method() === 'HEAD');
    await followups.click();
    await checked;
    await page.waitForTimeout(500);
    await page.unrouteAll();
    await followups.click();
    await expect(page).toHaveURL(/followup/);
  });
}

test('the login page keeps the username if the next page fails to load', async ({ page }) => {
  const files: string[] = [];
  page.on('request', request => files.push(request.url()));
  await page.goto('/login');
  await expect(page.getByLabel('Username')).toBeVisible();
  const own = [...files];
  await login(page);
  await page.route(/\/chunk-/, route => (own.includes(route.request().url()) ? route.continue() : route.abort()));
  const told = page.waitForEvent('console', message => message.text().includes('dynamically imported'));
  await page.goto('/login');
  await told;
  await expect(page.getByLabel('Username')).toHaveValue('RAVI');
  await expect(page.getByText('This browser keeps nothing')).toBeHidden();
});

test('a refused login says why and lets the user try again', async ({ page }) => {
  await page.goto('/login?id=999');
  await expect(page.getByLabel('Username')).toBeVisible();
  // An app that was installed from this page starts without the code in its link.
  await page.goto('/');
  await page.getByRole('button', { name: 'Login' }).click();
  await expect(page.getByText('Please Enter Username')).toBeVisible();
  await page.getByLabel('Username').fill('ravi');
  await page.getByLabel('Password').fill('demo123');
  await page.keyboard.press('Enter');
  await expect(page.getByText('There is no company with the code 999')).toBeVisible();
  await page.goto('/login?id=161');
  await page.getByLabel('Username').fill('ravi');
  await page.getByLabel('Password').fill('wrong');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Invalid Username or Password')).toBeVisible();
  await page.getByLabel('Password').fill('demo123');
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL(/new-task-in/);
});

test("on an iPhone's home screen the app starts with its company's login, and shares files", async ({ page }) => {
  await page.addInitScript(() => {
    const share = async ({ files }: { files: File[] }): Promise<void> => console.log(files[0].name);
    Object.defineProperties(navigator, { standalone: { value: true }, share: { value: share } });
  });
  await login(page, tenants.MARKETING, 'admin');
  // The link to a closed complaint has an `id`, too, but that isn't the code of a company.
  await page.goto('/fdk?id=7');
  await expect(page.locator('link[rel=manifest]').first()).toHaveAttribute('href', /login%3Fid%3D164/);
  await page.goto('/newparty');
  await page.getByRole('button', { name: 'Download Excel' }).click();
  await page.locator('app-party-sheet-panel').getByRole('button', { name: 'Download Excel' }).click();
  const isShared = async (name: string): Promise<void> => {
    const shared = page.waitForEvent('console', message => message.text() === name);
    await page.getByRole('button', { name: 'Save or send' }).click();
    await shared;
  };
  await isShared('Parties.xlsx');
  await page.goto('/vstconsole');
  await page.getByRole('button', { name: 'More' }).click();
  await page.locator('ion-popover').getByRole('button', { name: 'Daily Mkt Report' }).click();
  await isShared('dailyMktPdf.pdf');
});

test('the server refuses an unknown script by name', async ({ request }) => {
  const { connection } = await scriptsOf(request, 'ravi');
  for (const name of ['nothing.php', 'constructor']) {
    const answer = await request.post(api + name, { form: connection });
    expect([answer.status(), (await answer.json()).MESSAGE]).toEqual([404, `The service has no script ${name}.`]);
  }
});

test.describe('a device in another time zone', () => {
  test.use({ timezoneId: 'Europe/Paris' });
  test('is told which zone to set', async ({ page }) => {
    await page.goto('/login?id=161');
    await page.getByLabel('Username').fill('ravi');
    await page.getByLabel('Password').fill('demo123');
    await page.keyboard.press('Enter');
    await expect(page.getByText("set to 'Europe/Paris'. Kindly change it to 'Asia/Kolkata' to proceed.")).toBeVisible();
    await expect(page).toHaveURL(/login/);
  });
});

test('a dealer is told that the app has no pages for dealers', async ({ page }) => {
  await page.goto('/login?id=161');
  await page.getByLabel('Username').fill('dealer1');
  await page.getByLabel('Password').fill('demo123');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Your account has no pages in this app')).toBeVisible();
  await page.reload();
  await expect(page.getByText('Your account has no pages in this app')).toBeVisible();
  await expect(page.getByLabel('Username')).toHaveValue('');
  await page.goto('/new-task-in');
  await expect(page.getByText('Your account has no pages in this app')).toBeVisible();
});

test('a user of several editions changes to another one and keeps it after a restart', async ({ page }) => {
  await login(page, tenants.OPTION);
  await page.goto('/app-opt');
  await page.getByRole('button', { name: 'MARKETING' }).click();
  await expect(page).toHaveURL(/new-task-in/);
  await edition(page, 'MARKETING');
  await page.goto('/login');
  await expect(page).toHaveURL(/new-task-in/);
  await edition(page, 'MARKETING');
});

test('a user of a single edition cannot switch editions', async ({ page }) => {
  await login(page);
  await page.goto('/app-opt');
  await expect(page).toHaveURL(/new-task-in/);
  await edition(page, 'TASK');
});

test('if the server ends a login, a filled form closes without asking, and the login page says why', async ({
  page,
}) => {
  const team = (): Promise<unknown> =>
    page.waitForRequest(request => !!request.postData()?.includes('type=CHECKSUBADMIN'));
  await Promise.all([team(), login(page)]);
  const pick = (text: string): Promise<void> =>
    page.locator('app-partylist').getByText(text, { exact: true }).first().click();
  await page.getByRole('button', { name: 'New', exact: true }).click();
  await pick('Crescent Traders');
  const form = page.locator('app-addtask-modal');
  await form.getByLabel('Task Description').fill('Call the plumber');
  await form.getByRole('button', { name: /^Allocate To/ }).click();
  await pick('AMIT');
  await page.route('**/visitat_task.php', route => route.fulfill({ status: 401 }));
  const refusal = [{ errocr: 'error', message: 'Invalid Username or Password' }];
  await page.route('**/lgwebdlr.php', route => route.fulfill({ json: refusal }), { times: 1 });
  await form.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Your login has ended: Invalid Username or Password')).toBeVisible();
  await expect(page.locator('ion-modal, ion-alert')).toHaveCount(0);

  // After a new login in the same tab, the user's team is requested again.
  await page.getByLabel('Username').fill('ravi');
  await page.getByLabel('Password').fill('demo123');
  await Promise.all([team(), page.keyboard.press('Enter')]);
});
