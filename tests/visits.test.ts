import { APIRequestContext, BrowserContext, expect, Page, test } from '@playwright/test';
import { getDtTmNew } from '../src/platform/dates';
import type { BeatRow } from '../src/session/rows/visits';
import { askDay, calendar, login, mark, ready, scriptsOf, tenants } from './login';

const picture = {
  name: 'shop.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAIAAAACCAIAAAD91JpzAAAAEElEQVR4nGP4z8AARAwQCgAf7gP9i18U1AAAAABJRU5ErkJggg==',
    'base64',
  ),
};

/** All messages that were sent through the company's messenger. */
const outbox = async (request: APIRequestContext): Promise<string> => (await request.get('/outbox')).text();

async function takePhoto(page: Page, button: string): Promise<void> {
  await page.getByRole('button', { name: button }).click();
  await page.locator('input[capture]').setInputFiles(picture);
  await page.getByRole('button', { name: 'Done' }).click();
  await expect(page.getByRole('button', { name: /View Image|Click/ }).first()).toBeVisible();
}

async function pickParty(page: Page, name: string): Promise<void> {
  await page.getByRole('button', { name: 'Select Party' }).click();
  await page.getByRole('searchbox').fill(name);
  await page.locator('app-partylist').getByRole('button', { name }).click();
  await expect(page.getByText(/Inside \(/)).toBeVisible();
}

async function pick(page: Page, field: string, value: string): Promise<void> {
  await page.getByRole('button', { name: field, exact: true }).click();
  await page.locator('app-partylist').getByText(value, { exact: true }).click();
  await expect(page.locator('app-partylist')).toBeHidden();
}

async function pickToday(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Date', exact: true }).click();
  await (await calendar(page)).locator('button.calendar-day-today').click();
  await expect(page.locator('app-calendar')).toBeHidden();
}

const save = (page: Page) => page.getByRole('button', { name: 'Save', exact: true });
const markDay = async (page: Page, choice: string): Promise<void> => {
  // An impatient second tap must not ask again.
  await page.getByRole('banner').getByRole('button', { name: 'Attendance' }).dblclick();
  await page.getByRole('button', { name: choice }).click();
};
/** Moves the clock on, because a day can't be ended in the minute in which it began. */
const later = (context: BrowserContext) => context.clock.setFixedTime(Date.now() + 90_000);

// A route handler that still waits when a test ends would make it fail.
test.afterEach(({ page }) => page.unrouteAll({ behavior: 'ignoreErrors' }));

test('a working day records transport, meter readings, a visit with a photo, and its end', async ({
  page,
  request,
  context,
}) => {
  test.setTimeout(120_000);
  await login(page, tenants.DORVIK, 'sunil');
  await ready(page);
  await page.goto('/dashboard');
  await mark(page, 'Start Day');
  await pick(page, 'Mode of Transport', 'CAR');
  await page.getByLabel('Initial Meter Reading').fill('1200');
  // The phone closes the app while its camera is open. When the user starts the day again, the same form returns.
  await page.getByRole('button', { name: 'Click Meter' }).click();
  await expect(page).toHaveURL(/home/);
  await page.goto('/dashboard');
  await mark(page, 'Start Day');
  await expect(page.getByLabel('Initial Meter Reading')).toHaveValue('1200');
  await takePhoto(page, 'Click Meter');
  await expect(page.getByLabel('Initial Meter Reading')).toHaveValue('1200');
  await save(page).click();
  await expect(page.getByText('Attendance marked successfully')).toBeVisible();

  await page.goto('/checkin');
  await pickParty(page, 'Regal Opticals');
  await page.getByLabel('Remarks').fill('Ordered 5 frames & lenses');
  await page.getByLabel('Product Pitched').fill('Filter');
  await pick(page, 'Action', 'VISIT AGAIN');
  await pickToday(page);
  await save(page).click();
  await expect(page.getByText('Please Add image')).toBeVisible();
  await takePhoto(page, 'Click Picture');
  await expect(page.getByLabel('Remarks')).toHaveValue('Ordered 5 frames & lenses');
  await save(page).dblclick();
  await expect(page.getByText('Check-In saved successfully')).toBeVisible();
  expect(await outbox(request)).toContain('Ordered 5 frames &amp; lenses');

  await page.goto('/checkout');
  await page.getByRole('button', { name: 'Select Party' }).click();
  await expect(page.locator('app-partylist').getByText('Regal Opticals')).toHaveCount(1);
  await page.locator('app-partylist').getByText('Regal Opticals').click();
  await expect(page.getByLabel('Remarks')).toHaveValue(/SUNIL has marked Check-Out From Regal Opticals/);
  // The remark contains the time at which the user leaves, however long the page was open.
  await later(context);
  const now = await page.evaluate(() => `${new Date().getHours()}:${new Date().getMinutes()}`);
  await save(page).click();
  await expect(page.getByText('Check-Out saved successfully')).toBeVisible();
  await expect.poll(() => outbox(request)).toContain(`Check-Out From Regal Opticals at ${now}`);

  await page.goto('/checkin');
  await markDay(page, 'End Day');
  await expect(page.getByRole('heading', { name: 'Mark Day End' })).toBeVisible();
  await page.getByLabel('Final Meter Reading').fill('1242');
  await expect(page.getByText('42', { exact: true })).toBeVisible();
  await page.getByLabel('Booked Order').fill('1');
  await page.getByLabel('Booked pcs.').fill('5');
  await takePhoto(page, 'Click Meter');
  await save(page).click();
  await expect(page.getByText('Day ended successfully')).toBeVisible();
  await page.goto('/checkin');
  await page.getByRole('banner').getByRole('button', { name: 'Attendance' }).click();
  await expect(page.getByText('Attendance Out marked at')).toBeVisible();
});

test('a leave is saved with its dates and a photo taken after a reload', async ({ page, request }) => {
  await login(page, tenants.DORVIK, 'farah');
  await ready(page);
  await page.goto('/checkin');
  await markDay(page, 'Leave');
  const today = await page.evaluate(() => new Date().toLocaleDateString('sv'));
  await page.getByLabel('From date').fill(today);
  await page.getByLabel('To date').fill(today);
  await page.locator('app-popover').getByRole('button', { name: 'Save' }).click();
  await page.getByRole('button', { name: 'Click Picture' }).click();
  await expect(page).toHaveURL(/home/);
  await page.reload();
  await page.locator('input[capture]').setInputFiles(picture);
  await page.getByRole('button', { name: 'Crop' }).click();
  await page.evaluate(() => {
    const { put } = IDBObjectStore.prototype;
    IDBObjectStore.prototype.put = () => {
      IDBObjectStore.prototype.put = put;
      throw new DOMException('The device is full.', 'QuotaExceededError');
    };
  });
  await page.getByRole('button', { name: 'Done' }).click();
  await expect(page.getByText(/the storage of this device is full/)).toBeVisible();
  await page.getByRole('button', { name: 'Done' }).dblclick();
  await expect(page.getByLabel('Remarks')).toHaveValue(/FARAH is on Leave/);
  await save(page).click();
  await expect(page.getByText('Leave marked successfully')).toBeVisible();
  await expect.poll(() => outbox(request)).toMatch(/FARAH has marked Leave of \d\d-[A-Z]{3}-\d{4}/);
});

test('a beat visit counts in its beat, and only once after a lost response', async ({ page, request }) => {
  const { ask } = await scriptsOf(request, 'ravi', tenants.MARKETING);
  const beat: { DATA: BeatRow[] } = await ask('beatvisit.php');
  const party = beat.DATA.find(row => row.BEATNM === 'Janpath MON' && !row.VISIT_CNT)?.PARTYNM ?? '';
  await login(page, tenants.MARKETING, 'ravi');
  await ready(page);
  await page.goto('/checkin');
  // Once the day is saved, the page must not wait for the response to its next request.
  await page.route('**/visitat_receipt.php', async route => {
    await page.route('**/check_attend.php', () => undefined);
    await route.continue();
  });
  await markDay(page, 'Start Day');
  await expect(page.getByText('Attendance marked successfully')).toBeVisible();
  await page.getByRole('button', { name: 'Select Party' }).click({ timeout: 5000 });
  await expect(page.locator('app-partylist')).toBeVisible();
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  await page.goto('/beatvisit');
  await page.getByRole('button', { name: 'Select Beat' }).click();
  await page.locator('app-lists').getByText('Janpath MON').click();
  await expect(page.getByLabel('Visited')).toHaveText(/^\d\/7$/);
  const before = parseInt(await page.getByLabel('Visited').innerText());
  await page.locator('article', { hasText: party }).getByRole('button', { name: 'VISIT' }).click();
  await expect(page.locator('app-checkin').getByText(party)).toBeVisible();
  await page.getByLabel('Remarks').fill('New range shown');
  // After a look at another page, the user returns to the visit of the beat.
  await page.getByRole('button', { name: 'Sale Order' }).click();
  await expect(page).toHaveURL(/saleord-fre/);
  await page.goBack();
  await expect(page.locator('app-saleord-fre')).toBeHidden();
  await expect(page.locator('app-checkin').getByRole('button', { name: 'Back' })).toBeVisible();
  await page.getByLabel('Product Pitched').fill('Filter');
  await pick(page, 'Action', 'VISIT AGAIN');
  await pickToday(page);
  await page.route(
    '**/visitat_receipt.php',
    async route => {
      await route.fetch();
      await route.abort();
    },
    { times: 1 },
  );
  await page.getByRole('button', { name: 'Save Visit' }).click();
  await expect(page.getByText('Something went wrong.')).toBeVisible();
  // With another action it is still the same visit.
  await page.getByRole('button', { name: /^Action/ }).click();
  await page.locator('app-partylist').getByText('CALL BACK', { exact: true }).click();
  await pickToday(page);
  await page.getByRole('button', { name: 'Save Visit' }).click();
  await expect(page).toHaveURL(/beatvisit/);
  await page.getByRole('button', { name: 'Select Beat' }).click();
  await page.locator('app-lists').getByText('Janpath MON').click();
  await expect(page.getByLabel('Visited')).toHaveText(`${before + 1}/7`);
});

test('a party added for a call is visited, not another one with the same phone', async ({ page, request }) => {
  const { ask } = await scriptsOf(request, 'joseph', tenants.MARKETING);
  const data = JSON.stringify({ party: 'Walia Sweets', phone: '9811077001' });
  expect(await ask('acsmaster_wbdlr.php', { data })).toMatchObject({ STATUS: 'success' });
  await login(page, tenants.MARKETING, 'joseph');
  await ready(page);
  await page.goto('/checkin');
  await page.getByRole('button', { name: /^Lead Status/ }).click();
  await page.getByRole('row', { name: '9700011122' }).click();
  await page.locator('app-newparty').getByLabel('Name').fill('Walia Bakery');
  await expect(page.locator('app-newparty').getByLabel('Phone')).toHaveValue('9700011122');
  await page.locator('app-newparty').getByLabel('Phone').fill('9811077001');
  await save(page).click();
  await expect(page.locator('app-checkin').getByText('Walia Bakery')).toBeVisible();
});

test('a visit is kept while its day starts, and never overwrites a start with a lost response', async ({
  page,
  request,
}) => {
  await login(page, tenants.MARKETING, 'sunil');
  await ready(page);
  await page.goto('/checkin');
  await pickParty(page, 'Regal Opticals');
  await page.getByLabel('Remarks').fill('Wants new frames');
  let lost = 0;
  await page.route('**/visitat_receipt.php', async route => {
    if (lost++) return route.continue();
    await route.fetch();
    await route.abort();
  });
  await markDay(page, 'Start Day');
  await expect(page.getByText('Something went wrong.')).toBeVisible();
  await expect(page.getByLabel('Remarks')).toHaveValue(/^Attendance marked by SUNIL/);
  await save(page).click();
  await expect(page.getByText('Please Mark Timeout')).toBeVisible();
  await expect(page.locator('app-checkin').getByText('Regal Opticals')).toBeVisible();
  await expect(page.getByLabel('Remarks')).toHaveValue('Wants new frames');

  await page.getByRole('navigation').getByText('Followup').click();
  await page.getByRole('button', { name: 'Stay' }).click();
  await page.getByLabel('Product Pitched').fill('Filter');
  await pick(page, 'Action', 'VISIT AGAIN');
  await pickToday(page);
  await page.getByRole('button', { name: /^Save/ }).click();
  await expect(page.getByText('Check-In saved successfully')).toBeVisible();
  const { ask } = await scriptsOf(request, 'sunil', tenants.MARKETING);
  const { VDATA } = await ask('vwlastcheckin.php');
  expect(VDATA.map(({ FOLLOWACTION }: { FOLLOWACTION: string }) => FOLLOWACTION).sort()).toEqual([
    'ATTENDANCE',
    'VISIT AGAIN',
  ]);
});

test('an order and a collection from a visit go to its party, and the visit is kept until given up', async ({
  page,
  request,
}) => {
  const { ask } = await scriptsOf(request, 'amit', tenants.MARKETING);
  const now = getDtTmNew(Date.now());
  const visit = { PARTY: 'Tolstoy Books', DT: now.split(' ')[0], dttm: now, FOLLOWACTION: 'VISIT AGAIN' };
  expect(await ask('visitat_receipt.php', visit)).toMatchObject({ status: 'Success' });
  await login(page, tenants.MARKETING, 'amit');
  await ready(page);
  await page.goto('/checkin');
  const [checkin, order] = [page.locator('app-checkin'), page.locator('app-saleord-fre')];
  await expect(checkin.getByText('Tolstoy Books')).toBeVisible();
  await pickParty(page, 'Regal Opticals');
  await page.getByLabel('Remarks').fill('Wants new frames');
  await page.getByRole('button', { name: 'Sale Order' }).click();
  await expect(page).toHaveURL(/saleord-fre/);
  await expect(order.getByText('Regal Opticals').first()).toBeVisible();

  const leave = page.locator('ion-alert');
  await order.getByRole('navigation').getByText('Dashboard').click();
  await leave.getByRole('button', { name: 'Stay' }).click();
  await expect(leave).toBeHidden();
  await expect(page).toHaveURL(/saleord-fre/);
  await page.goBack();
  await expect(checkin.getByText('Regal Opticals')).toBeVisible();
  await expect(page.getByLabel('Remarks')).toHaveValue('Wants new frames');
  await page.getByRole('button', { name: 'Collection' }).click();
  await expect(checkin).toBeHidden();
  await page.getByLabel('Collection Amount').fill('500');
  await takePhoto(page, 'Click Picture');
  await page.getByLabel('Description of bills').fill('For May');
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(page).toHaveURL(/checkin/);
  await expect(checkin.getByText('Regal Opticals')).toBeVisible();
  await expect(page.getByLabel('Remarks')).toHaveValue('Wants new frames');
  await page.getByRole('button', { name: 'Sale Order' }).click();
  await order.getByRole('navigation').getByText('Dashboard').click();
  await leave.getByRole('button', { name: 'Leave' }).click();
  await expect(page).toHaveURL(/dashboard/);
  await expect(leave).toBeHidden();
});

test('a remark for one open visit is kept while another is checked out', async ({ page, request }) => {
  const { ask } = await scriptsOf(request, 'leela', tenants.MARKETING);
  const now = getDtTmNew(Date.now());
  for (const PARTY of ['Adel Traders', 'Tolstoy Books', 'Regal Opticals']) {
    const visit = { PARTY, DT: now.split(' ')[0], dttm: now, FOLLOWACTION: 'VISIT AGAIN' };
    expect(await ask('visitat_receipt.php', visit)).toMatchObject({ status: 'Success' });
  }
  await login(page, tenants.MARKETING, 'leela');
  await ready(page);
  await page.goto('/checkout');
  const remark = page.getByLabel('Remarks');
  const choose = async (party: string): Promise<void> => {
    await page.getByRole('button', { name: /^Select Party/ }).click();
    // An earlier visit to this party may be open, too.
    await page.locator('app-partylist').getByText(party, { exact: true }).last().click();
  };
  await choose('Adel Traders');
  await remark.fill('Closed on Mondays');
  await choose('Tolstoy Books');
  await remark.fill('Wants the new catalogue');
  await choose('Regal Opticals');
  await expect(remark).toHaveValue(/Check-Out From Regal Opticals/);
  // Another device has closed one of the visits.
  const { VDATA } = await ask('vwlastcheckin.php');
  const { SNO } = VDATA.findLast(({ PARTY }: { PARTY: string }) => PARTY === 'Adel Traders');
  expect(await ask('checkout.php', { SNO, typ: 'CHECKOUT' })).toMatchObject({ status: 'Success' });
  await save(page).click();
  await expect(page.getByText('Check-Out saved successfully')).toBeVisible();
  await expect(remark).toHaveValue('Closed on Mondays');
  await save(page).click();
  await expect(remark).toHaveValue('Wants the new catalogue');
  await save(page).click();
  await expect(page).toHaveURL(/dashboard/);
});

test('a check-out adds no follow-up if the company wants none', async ({ page, request }) => {
  const { ask } = await scriptsOf(request, 'leela', tenants.DORVIK);
  const now = getDtTmNew(Date.now());
  const [today] = now.split(' ');
  const { sno } = await ask('visitat_receipt.php', { PARTY: 'Tolstoy Books', DT: today, dttm: now });
  await page.route(/lgwebdlr|gentbl_online/, async route => {
    const response = await route.fetch();
    const body = (await response.text())
      .replace('"followdt":"Y"', '"followdt":"N"')
      .replaceAll(/("FOLLOW \w+","PRODISC":)"Y"/g, '$1"N"');
    await route.fulfill({ response, body });
  });
  await login(page, tenants.DORVIK, 'leela');
  await ready(page);
  await page.goto('/checkout');
  await page.getByRole('button', { name: 'Select Party' }).click();
  await page.locator('app-partylist').getByText('Tolstoy Books').click();
  await save(page).click();
  await expect(page.getByText('Check-Out saved successfully')).toBeVisible();
  const { DATA } = await ask('followup.php', { type: '', fdt: today, tdt: today });
  expect(DATA.map(({ SNO }: { SNO: string }) => SNO)).not.toContain(sno);
});

test('a check-out waits for settings that arrive late, and proposes their follow-up', async ({ page, request }) => {
  const { ask } = await scriptsOf(request, 'leela', tenants.DORVIK);
  const now = getDtTmNew(Date.now());
  await ask('visitat_receipt.php', { PARTY: 'Regal Opticals', DT: now.split(' ')[0], dttm: now });
  await page.route('**/p_gentbl_online.php', async route => {
    const response = await route.fetch();
    const body = (await response.text())
      .replace('"NAME":"CALL BACK"', '"NAME":"CALL BACK","YREGISTER":"Y"')
      .replaceAll(/("FOLLOW \w+","PRODISC":)"Y"/g, '$1"N"');
    await page.getByText('settings are still on their way').waitFor();
    await route.fulfill({ response, body });
  });
  await login(page, tenants.DORVIK, 'leela');
  await page.goto('/checkout');
  await page.getByRole('button', { name: 'Select Party' }).click();
  await page.locator('app-partylist').getByText('Regal Opticals').click();
  await save(page).click();
  await expect(page.getByRole('button', { name: 'Action' })).toContainText('CALL BACK');
  await save(page).click();
  await expect(page.getByText('Check-Out saved successfully')).toBeVisible();
});

test('a day begins at the base party, even if the settings failed to load after the login', async ({ page }) => {
  await page.route('**/gentbl_online.php', route => route.abort());
  await login(page, tenants.MARKETING, 'amit');
  await page.goto('/dashboard');
  const question = await askDay(page);
  await page.unroute('**/gentbl_online.php');
  const started = page.waitForRequest('**/visitat_receipt.php');
  await question.getByRole('button', { name: 'Start Day' }).click();
  expect((await started).postData()).toContain('PARTY=Head%20Office');
});

test('a check-in gets the only party of a user, even if the party list arrives late', async ({ page, request }) => {
  const { ask } = await scriptsOf(request, 'leela', tenants.DORVIK);
  const [{ PARTY }] = (await ask('devparty.php')).data;
  await page.route('**/lgwebdlr.php', async route => {
    const response = await route.fetch();
    await route.fulfill({ response, body: (await response.text()).replace('"fix_party":"N"', '"fix_party":"Y"') });
  });
  const field = page.getByRole('button', { name: 'Select Party' });
  await page.route('**/devparty.php', async route => {
    await field.waitFor();
    await route.continue();
  });
  await login(page, tenants.DORVIK, 'leela');
  await page.goto('/checkin');
  await expect(field).toContainText(PARTY);
});

test('an open visit is checked out before the next one, even if the party list arrives late', async ({
  page,
  request,
}) => {
  const { ask } = await scriptsOf(request, 'meena', tenants.MARKETING);
  const now = getDtTmNew(Date.now());
  await ask('visitat_receipt.php', { PARTY: 'Tolstoy Books', DT: now.split(' ')[0], dttm: now });
  await page.route('**/gentbl_online.php', async route => {
    const response = await route.fetch();
    const rows = [...(await response.json()), { TYPE: 'CHECKOUT MANADATORY', NAME: 'Y' }];
    await route.fulfill({ response, json: rows });
  });
  const list = page.locator('app-partylist');
  await page.route('**/devparty.php', async route => {
    await list.waitFor();
    await route.continue();
  });
  await login(page, tenants.MARKETING, 'meena');
  await page.goto('/checkin');
  await page.getByRole('button', { name: 'Select Party' }).click();
  const known = page.waitForResponse('**/getcurrent_party_detail.php');
  await expect(list.getByText('Adel Traders')).toBeVisible();
  await known;
  await list.getByText('Adel Traders').click();
  await expect(page.locator('ion-alert')).toContainText('Please mark Checkout of Tolstoy Books');
});

test('a new beat plan never overwrites one whose response was lost', async ({ page, request }) => {
  const { ask } = await scriptsOf(request, 'admin', tenants.DORVIK);
  await login(page, tenants.DORVIK, 'admin');
  await page.goto('/beatplan');
  await page.route('**/p_beatPlan.php', async route => {
    if (!/Adel.*mode=SAVE/.test(route.request().postData() ?? '')) return route.continue();
    await route.fetch();
    await route.abort();
  });
  for (const party of ['Adel Traders', 'Kapoor Traders']) {
    await page.locator('select[name=day]').selectOption('SUNDAY');
    await page.getByLabel('Beat Name').fill('Round the lake');
    await page.getByLabel('Party Name').fill(party);
    await page.locator('input[name=usr]').fill('SUNIL');
    await save(page).click();
    await expect(page.getByText(/Something went wrong|Saved successfully/).last()).toBeVisible();
  }
  await expect(page.getByText('Saved successfully')).toBeVisible();
  const { DATA } = (await ask('beatPlan.php', { data: '', mode: 'LIST' })) as { DATA: BeatRow[] };
  const made = DATA.filter(({ BEATNM }) => BEATNM === 'Round the lake').map(({ PARTYNM }) => PARTYNM);
  expect(made).toEqual(['Adel Traders', 'Kapoor Traders']);
});

test('two managers change one beat plan, and both changes are kept', async ({ page, request }) => {
  const { ask } = await scriptsOf(request, 'admin', tenants.DORVIK);
  const plans = async () => ((await ask('beatPlan.php', { data: '', mode: 'LIST' })) as { DATA: BeatRow[] }).DATA;
  await login(page, tenants.DORVIK, 'admin');
  const loaded = page.waitForResponse('**/p_beatPlan.php');
  await page.goto('/beatplan');
  await loaded;
  const [plan] = await plans();
  const other = {
    sno: plan.SNO,
    bname: plan.BEATNM,
    party: plan.PARTYNM,
    usr: plan.USERNM,
    day: plan.ENTDAY,
    orderby: 8,
  };
  await ask('beatPlan.php', { data: JSON.stringify({ ...other, visitday: 5 }), mode: 'UPDATE' });
  await page.getByRole('button', { name: 'Select Beat Plan' }).click();
  await page
    .locator('app-partylist')
    .getByText(plan.PARTYNM ?? '')
    .first()
    .click();
  await expect(page.getByLabel('Order By')).toHaveValue('8');
  await ask('beatPlan.php', { data: JSON.stringify({ ...other, visitday: 6 }), mode: 'UPDATE' });
  await page.getByLabel('Order By').fill('9');
  await page.getByRole('button', { name: 'Update' }).click();
  await expect(page.getByText('Updated successfully')).toBeVisible();
  expect((await plans())[0]).toMatchObject({ ORDER_BY: '9', VISIT_DAY: '6' });
});

/** Gives the party at which days begin its former name in the next response of a script, as before it was renamed. */
const keepFormerName = (page: Page, script: string): Promise<unknown> =>
  page.route(
    `**/${script}.php`,
    async route => {
      const response = await route.fetch();
      await route.fulfill({ response, body: (await response.text()).replaceAll('Head Office', 'Old Office') });
    },
    { times: 1 },
  );

test('a day can start at a renamed party, and keeps the visit entered meanwhile', async ({ page }) => {
  await keepFormerName(page, 'gentbl_online');
  await login(page, tenants.MARKETING, 'farah');
  await ready(page);
  await page.goto('/checkin');
  let answer = (): void => undefined;
  const entered = new Promise<void>(done => (answer = done));
  await page.route('**/lgwebdlr.php', async route => void (await entered, await route.continue()));
  await markDay(page, 'Start Day');
  await page.getByRole('button', { name: /^Action/ }).click();
  await page.locator('app-partylist').getByText('CALL BACK', { exact: true }).click();
  await pickParty(page, 'Regal Opticals');
  await page.getByLabel('Remarks').fill('Wants new frames');
  // This request follows when the settings and the parties have arrived.
  const renewed = page.waitForResponse('**/getdata_dates.php');
  answer();
  await renewed;
  await expect(page.getByLabel('Remarks')).toHaveValue('Wants new frames');
  await markDay(page, 'Start Day');
  await expect(page.getByText('Attendance marked successfully')).toBeVisible();
  await expect(page.locator('app-checkin').getByText('Regal Opticals')).toBeVisible();
});

test('the complaint page finds a renamed party instead of creating another', async ({ page }) => {
  await keepFormerName(page, 'devparty');
  await login(page, tenants.COMPLAINT, 'meena');
  await ready(page);
  await page.goto('/complaint-in');
  await pick(page, 'Action', 'ATTENDANCE');
  await expect(page.locator('app-complaint-in').getByText('Head Office')).toBeVisible();
});
