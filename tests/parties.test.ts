import { expect, Page, test } from '@playwright/test';
import { api, login, ready, scriptsOf, tenants } from './login';

const desktop = { viewport: { width: 1440, height: 900 }, isMobile: false, hasTouch: false };

const field = (page: Page, name: string) => page.locator(`.ion-page:not(.ion-page-hidden) [name="${name}"]`).last();

async function pick(page: Page, name: string): Promise<void> {
  await page.getByRole('button', { name: 'Search Party' }).click();
  await page.locator('app-partylist').getByRole('searchbox').fill(name);
  await page.locator('app-partylist').getByRole('button', { name }).first().click();
  await expect(field(page, 'name')).toHaveValue(name);
}

test('a party made offline is changed twice, uploaded once and found by a colleague', async ({ page, browser }) => {
  await login(page, tenants.SUPERVISOR, 'admin');
  await page.goto('/syncdata');
  await page.getByRole('button', { name: 'Sync', exact: true }).click();
  await expect(page.getByRole('row', { name: /Party 3\d\d/ })).toBeVisible();
  await expect(page.getByRole('row', { name: /Station/ })).toContainText('8');
  await page.goto('/new-party-offline');
  await field(page, 'name').fill('Sharma Cold Storage');
  await field(page, 'phone').fill('9829011402');
  await field(page, 'station').fill('Ja');
  await page.getByRole('button', { name: 'Jaipur Rajasthan' }).click();
  await expect(field(page, 'state')).toHaveValue('Rajasthan');
  await field(page, 'MODELNO0').fill('CR-450');
  await field(page, 'name').fill('kapoor hardware');
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(page.getByText('There is a party Kapoor Hardware already')).toBeVisible();
  await field(page, 'name').fill('Sharma Cold Storage');
  await page.getByRole('button', { name: 'Save', exact: true }).dblclick();
  await expect(page.getByText('Saved Successfully.')).toBeVisible();
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(page.locator('.refused')).toBeVisible();

  for (const [name, value] of [
    ['add1', 'Plot 22'],
    ['remark', 'Opens at six'],
  ]) {
    await pick(page, 'Sharma Cold Storage');
    await expect(page.locator('.refused')).toHaveCount(0);
    await expect(field(page, 'station')).toHaveValue('Jaipur');
    await field(page, name).fill(value);
    await page.getByRole('button', { name: 'Update' }).click();
    await expect(field(page, 'name')).toHaveValue('');
  }

  const sent: string[] = [];
  page.on('request', request => sent.push(request.url().split('/').at(-1) ?? ''));
  await page.goto('/syncdata');
  await page.getByRole('button', { name: 'Upload', exact: true }).click();
  await expect(page.getByText('Nothing waits for upload.')).toBeVisible({ timeout: 15_000 });
  expect(sent.filter(name => /acs.*_offline/.test(name))).toEqual([
    'acsmaster_wbdlr_offline.php',
    'acs_modification_offline.php',
  ]);

  const colleague = await (await browser.newContext({ timezoneId: 'Asia/Kolkata' })).newPage();
  const master = colleague.waitForResponse('**/devparty.php');
  await login(colleague, tenants.SUPERVISOR, 'meena');
  await (await master).finished();
  await colleague.getByRole('button', { name: 'Parties' }).click();
  await pick(colleague, 'Sharma Cold Storage');
  await expect(field(colleague, 'add1')).toHaveValue('Plot 22');
  await expect(field(colleague, 'remark')).toHaveValue('Opens at six');
  await expect(field(colleague, 'state')).toHaveValue('Rajasthan');
});

test('a new party that the server refused can be corrected and uploaded again', async ({ page }) => {
  await login(page, tenants.SUPERVISOR, 'leela');
  await page.goto('/syncdata');
  await page.getByRole('button', { name: 'Sync', exact: true }).click();
  await expect(page.getByRole('row', { name: /Station/ })).toContainText('8');
  await page.goto('/new-party-offline');
  await field(page, 'name').fill('Mango Depot');
  await field(page, 'phone').fill('1');
  await field(page, 'station').fill('Ja');
  await page.getByRole('button', { name: 'Jaipur Rajasthan' }).click();
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(page.getByText('Saved Successfully.')).toBeVisible();

  const refusal = { OLD_PARTY: 'Mango Depot', PARTY: 'Mango Depot', STATUS: 'ERROR', MESSAGE: 'The phone is wrong.' };
  const script = '**/acsmaster_wbdlr_offline.php';
  await page.route(script, route => route.fulfill({ json: { STATUS: 'success', DATA: [refusal] } }), { times: 1 });
  const upload = async () => {
    await page.goto('/syncdata');
    const sent = page.waitForRequest(script);
    await page.getByRole('button', { name: 'Upload', exact: true }).click();
    return decodeURIComponent((await sent).postData() ?? '');
  };
  const [key] = /"SAVE_KEY":"\w+"/.exec(await upload()) ?? ['no key'];
  await expect(page.getByText('The phone is wrong.')).toBeVisible();

  await page.goto('/new-party-offline');
  await pick(page, 'Mango Depot');
  await field(page, 'phone').fill('9829011402');
  await page.getByRole('button', { name: 'Update' }).click();
  await expect(field(page, 'name')).toHaveValue('');
  const corrected = await upload();
  expect(corrected).toContain('"phone":"9829011402"');
  // The server recognises the party by this key, even if its name changes.
  expect(corrected).toContain(key);
  await expect(page.getByText('Nothing waits for upload.')).toBeVisible({ timeout: 15_000 });
});

test('a late GPS position is set only on the party that requested it', async ({ page }) => {
  await page.addInitScript(() => {
    const answers: (() => void)[] = [];
    const coords = { latitude: 12.5, longitude: 77.5 };
    const getCurrentPosition = (found: (position: object) => void) => void answers.push(() => found({ coords }));
    Object.defineProperty(navigator, 'geolocation', { value: { getCurrentPosition } });
    Object.assign(window, { answerAll: () => answers.splice(0).forEach(answer => answer()) });
  });
  const answerAll = () => page.evaluate(() => (window as unknown as { answerAll: () => void }).answerAll());
  const location = page.getByRole('button', { name: /^Location/ });
  const shown = location.locator('output');
  await login(page, tenants.TASK, 'admin');
  await page.goto('/new-party-offline');
  await location.click();
  await expect(page.getByText('Fetching Location..')).toBeVisible();
  await pick(page, 'Anand Traders');
  const own = await shown.innerText();
  expect(own).toMatch(/\d, \d/);
  await answerAll();
  await expect(page.getByText('Fetching Location..')).toHaveCount(0);
  await expect(shown).toHaveText(own);
  await location.click();
  await page.getByRole('button', { name: 'Move' }).click();
  await page.getByRole('button', { name: 'Update' }).click();
  await page.getByRole('button', { name: 'Wait' }).click();
  await answerAll();
  await expect(shown).toHaveText('12.5, 77.5');
});

test("two managers change one user's stations, and both changes are kept", async ({ page, request }) => {
  const { ask } = await scriptsOf(request, 'ADMIN');
  const give = (state: string) => ask('usermarking.php', { agent: 'SUNIL', state, type: 'both' });
  await give('Pune');
  await give('Surat');
  await login(page, tenants.TASK, 'admin');
  await page.goto('/partymarking');
  await page.getByRole('button', { name: 'All users' }).click();
  await page.getByRole('row', { name: 'SUNIL' }).click();
  await page.getByLabel('Pune').uncheck();
  await give('Kochi');
  // A station that was only just added, with a comma in its name
  await ask('savedfstate.php', { type: 'STATION', state: 'Kerala', station: 'Fort, Kochi' });
  await give('Fort, Kochi');
  await page.getByRole('button', { name: 'Save' }).click();
  // As long as the page doesn't know the new station, it reads the name as two stations.
  await expect(page.getByRole('checkbox')).toHaveCount(3);
  await expect(page.getByLabel('Kochi', { exact: true })).toBeChecked();
  await page.getByLabel('Fort, Kochi').uncheck();
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByRole('checkbox')).toHaveCount(2);
  const { USR_STATES } = await ask('party_gentbl.php');
  expect(USR_STATES).toContainEqual({ AGENT: 'SUNIL', STATE: 'Surat,Kochi' });
});

test('a device too full for the party list still saves a new party and opens other pages', async ({ page }, {
  retry,
}) => {
  await login(page, tenants.TASK, 'admin');
  await ready(page);
  await page.goto('/newparty');
  await page.evaluate(() => {
    const put = IDBObjectStore.prototype.put;
    IDBObjectStore.prototype.put = function (value: unknown, key?: IDBValidKey) {
      if (key === 'PARTYLIST') throw new DOMException('full', 'QuotaExceededError');
      return put.call(this, value, key);
    };
  });
  await field(page, 'name').fill(`Full Moon ${retry + 1}`);
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(page.getByText('Saved successfully')).toBeVisible();
  await expect(field(page, 'name')).toHaveValue('');
  await page.getByRole('button', { name: 'Followup' }).click();
  await expect(page).toHaveURL(/followup/);
});

test.describe('on a desktop', () => {
  test.use(desktop);

  test('a party is renamed and saved without losing other fields', async ({ page, request }) => {
    const { ask } = await scriptsOf(request, 'ADMIN');
    const parties = async () => (await ask('devparty.php')).data as Record<string, string>[];
    const before = (await parties()).find(({ PARTY }) => PARTY === 'Lotus Steel');
    await login(page, tenants.TASK, 'admin');
    await page.getByRole('button', { name: 'Parties' }).click();
    await pick(page, 'Lotus Steel');

    await page.getByRole('button', { name: 'Change Party Name' }).click();
    await page.getByPlaceholder('Enter Password').fill('wrong');
    await page.getByRole('button', { name: 'Okay' }).click();
    await expect(page.locator('ion-alert')).toHaveCount(0);
    await page.getByRole('button', { name: 'Change Party Name' }).click();
    await page.getByPlaceholder('Enter Password').fill('Demo123');
    await page.getByRole('button', { name: 'Okay' }).click();
    await page.getByRole('textbox', { name: 'New Party Name' }).fill('Lotus & Sons Steel');
    await page.locator('app-popover').getByRole('button', { name: 'Save' }).click();
    await expect(field(page, 'name')).toHaveValue('Lotus & Sons Steel');

    await field(page, 'remark').fill('Pays on time');
    await page.getByRole('button', { name: 'Update' }).click();
    await expect(page).toHaveURL(/new-task-in/);
    const after = (await parties()).find(({ PARTY }) => PARTY === 'Lotus & Sons Steel');
    expect(after).toMatchObject({ ...before, PARTY: 'Lotus & Sons Steel', REMARK: 'Pays on time' });
  });

  test('two people change different fields of one party, and both are kept', async ({ page, request }) => {
    const { ask } = await scriptsOf(request, 'ADMIN');
    await login(page, tenants.TASK, 'admin');
    await page.getByRole('button', { name: 'Parties' }).click();
    await pick(page, 'Kapoor Hardware');
    const data = JSON.stringify({ party: 'Kapoor Hardware', phone: '9829011402' });
    expect(await ask('acs_modification.php', { data })).toMatchObject({ STATUS: 'success' });
    await field(page, 'remark').fill('Closed on Mondays');
    await page.getByRole('button', { name: 'Update' }).click();
    await expect(page).toHaveURL(/new-task-in/);
    const rows = (await ask('devparty.php')).data as Record<string, string>[];
    const held = { PHONE: '9829011402', REMARK: 'Closed on Mondays' };
    expect(rows.find(({ PARTY }) => PARTY === 'Kapoor Hardware')).toMatchObject(held);
  });

  test('a new party form starts empty, and a lost response causes no duplicate', async ({ page, request }) => {
    await login(page, tenants.TASK, 'admin');
    await page.getByRole('button', { name: 'Parties' }).click();
    await pick(page, 'Adel Motors');
    await page.getByRole('button', { name: 'Search Party' }).click();
    await page.locator('app-partylist').getByRole('button', { name: /add/i }).first().click();
    await expect(field(page, 'name')).toHaveValue('');
    await field(page, 'name').fill('Rose Garden');
    await page.getByRole('button', { name: 'Followup' }).click();
    await page.getByRole('button', { name: 'Stay' }).click();
    await field(page, 'phone').fill('98290');
    await page.getByRole('button', { name: 'Save', exact: true }).click();
    await expect(page.getByText('Please Enter Correct Number')).toBeVisible();
    await expect(field(page, 'phone')).toHaveAttribute('aria-invalid', 'true');
    await field(page, 'phone').fill('9829011402');

    let cut = false;
    await page.route(`**${api}acsmaster_wbdlr.php`, async route => {
      if (cut) return route.continue();
      cut = true;
      await route.fetch();
      await route.abort();
    });
    await page.getByRole('button', { name: 'Save', exact: true }).click();
    await expect(page.getByText('Something went wrong.')).toBeVisible();
    await expect(field(page, 'name')).toHaveValue('Rose Garden');
    await page.getByRole('button', { name: 'Save', exact: true }).click();
    await expect(page.getByText('Saved successfully')).toBeVisible();
    await expect(field(page, 'name')).toHaveValue('');

    const { ask } = await scriptsOf(request, 'ADMIN');
    const { data } = await ask('devparty.php');
    expect(data.filter(({ PARTY }: { PARTY: string }) => PARTY === 'Rose Garden')).toHaveLength(1);
    await pick(page, 'Rose Garden');
  });
});
