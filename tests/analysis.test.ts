import { read } from '@e965/xlsx';
import { expect, Page, test } from '@playwright/test';
import { readFileSync } from 'node:fs';
import { inflateSync } from 'node:zlib';
import { api, login, press, scriptsOf, tenants } from './login';

/** Opens the entries of one user since the start of the analysis, from the total of their days. */
async function openEntries(page: Page, name: string): Promise<void> {
  // Not DORVIK: the test of its reports expects a question that only appears while no distance is stored.
  await login(page, tenants.MARKETING, 'admin');
  await page.getByRole('button', { name: 'Analysis' }).click();
  const [users, days] = [page.locator('app-count-table').first(), page.locator('app-count-table').last()];
  await users.getByRole('button', { name }).click();
  await expect(days).toContainText(`( ${name} )`);
  await days.getByRole('button', { name: 'Total' }).click();
  await expect(page).toHaveURL(/partylist/);
}

test('the analysis of a month leads down to its visits, and Back keeps the period', async ({ page }) => {
  await login(page, tenants.DORVIK, 'admin');
  await page.getByRole('button', { name: 'Analysis' }).click();
  const options = page.getByRole('button', { name: 'Other Options' });
  await options.click();
  await page.locator('app-popover').getByRole('button', { name: 'Month' }).click();
  // The demo data covers three months, so the previous month is always complete.
  const before = new Date(new Date().getFullYear(), new Date().getMonth() - 1, 1);
  const month = before.toLocaleString('en', { month: 'short' }).toUpperCase();
  await page.locator('app-choices').getByRole('button', { name: month }).click();
  const from = page.locator('app-vodash output', { hasText: `01-${month}-` });
  await expect(from).toBeVisible();
  const days = page.locator('app-count-table').last();
  const day = days.locator('.lines button').nth(2);
  const [date, count] = [await day.locator('.name').innerText(), await day.locator('.number').innerText()];
  await day.click();
  await expect(page).toHaveURL(/partylist/);
  await expect(page.locator('app-visit-rows').getByText('Start of Day')).toBeVisible();
  expect(Number(count)).toBeGreaterThan(1);
  // The arrow goes back in the history, like the device's own Back, instead of adding an entry.
  const entries = await page.evaluate(() => history.length);
  await page.getByRole('button', { name: 'Back' }).click();
  await expect(from).toBeVisible();
  expect(await page.evaluate(() => history.length)).toBe(entries);
  await expect(days.getByRole('button', { name: date })).toBeVisible();
  await day.click();
  await expect(page).toHaveURL(/partylist/);
  await page.getByRole('button', { name: '360' }).click();
  await expect(page).toHaveURL(/vodashdet/);
  await page.reload();
  await page.getByRole('button', { name: 'Back' }).click();
  await expect(page).toHaveURL(/vodash$/);
  await page.getByRole('button', { name: 'Report' }).click();
  await page.getByRole('button', { name: 'WhatsApp Locations' }).click();
  await expect(page).toHaveURL(/partylist/);
  await page.reload();
  await expect(page.locator('app-locations')).toBeVisible();
});

test("a leader's first list waits until the team has loaded", async ({ page }) => {
  await page.route('**/subadmin.php', async route => {
    await new Promise(done => setTimeout(done, 1500));
    await route.continue();
  });
  await login(page, tenants.MARKETING, 'meena');
  const asked = page.waitForRequest('**/dashboard_vpfo_complaint.php');
  await page.getByRole('button', { name: 'Analysis' }).click();
  expect((await asked).postData()).toContain("subadmin=Y&subusers='AMIT'");
});

test.describe('on a desktop', () => {
  test.use({ viewport: { width: 1440, height: 900 }, isMobile: false });

  test("a day's distances are measured once, and a corrected one is kept", async ({ page }) => {
    const posts: string[] = [];
    page.on('request', request => request.url().endsWith('upd_distance.php') && posts.push(request.url()));
    await openEntries(page, 'KAVITA');
    await page.getByRole('button', { name: '360' }).click();
    await page.getByRole('button', { name: 'Attendance', exact: true }).last().click();
    const last = page.getByRole('button', { name: 'Distance Map' }).last();
    await last.click();
    const total = page.getByRole('button', { name: /Total Distance : [1-9]/ });
    await expect(total).toBeVisible();
    expect(posts).toHaveLength(1);
    const entered = page
      .locator('app-gmap')
      .getByRole('spinbutton', { name: /^Distance to/ })
      .first();
    await entered.fill('4.5');
    await page.getByRole('button', { name: 'Save' }).click();
    await expect(page.getByText('Saved Successfully.')).toBeVisible();
    await page.getByRole('button', { name: 'Back' }).last().click();
    await last.click();
    await expect(total).toBeVisible();
    await expect(entered).toHaveValue('4.5');
    expect(posts).toHaveLength(1);

    await entered.fill('45');
    await page.getByRole('button', { name: 'Back' }).last().click();
    await page.getByRole('button', { name: 'Leave' }).click();
    await last.click();
    await expect(total).toBeVisible();
    await expect(entered).toHaveValue('4.5');
  });

  test("a day's corrected distance and manual total are kept until emptied, whichever page opens it", async ({
    page,
  }) => {
    await openEntries(page, 'IMRAN');
    await page.getByRole('button', { name: '360' }).click();
    const month = page.locator('app-vodashdet');
    const date = await month.getByTitle('View Map').last().innerText();
    await page.getByRole('button', { name: 'Attendance', exact: true }).last().click();
    await page.getByRole('row', { name: date.trim() }).getByRole('button', { name: 'Distance Map' }).click();

    const map = page.locator('app-gmap').last();
    const [way, total] = [
      map.getByRole('spinbutton', { name: /^Distance to/ }).first(),
      map.getByLabel('Manual total'),
    ];
    const save = async (answer: string): Promise<void> => {
      await map.getByRole('button', { name: 'Save' }).click();
      await expect(page.getByText(answer)).toBeVisible();
      await expect(page.getByText(answer)).toBeHidden();
    };
    const back = () => page.getByRole('button', { name: 'Back' }).last().click();
    await way.fill('-3');
    await save('Please enter kilometres, 0 or more.');
    await way.fill('50');
    await total.fill('60');
    await save('Saved Successfully.');
    await back();
    await expect(page.locator('app-attendance').getByRole('row', { name: date.trim() })).toContainText('60 km');
    await back();
    await expect(month.getByRole('row', { name: date.trim() })).toContainText('60 km');
    await month.getByRole('button', { name: date.trim() }).click();
    await expect(way).toHaveValue('50');
    await map.getByRole('button', { name: 'Refresh' }).click();
    await expect(total).toHaveValue('60');
    await total.fill('');
    await save('Saved Successfully.');
    await back();
    await month.getByRole('button', { name: date.trim() }).click();
    await expect(way).toHaveValue('50');
    await expect(total).toHaveValue('');
  });

  test('the console opens its reports as PDFs and as pages', async ({ page, context }) => {
    await login(page, tenants.DORVIK, 'admin');
    await page.getByRole('button', { name: 'Report' }).click();
    const more = async (name: string): Promise<void> => {
      await page.getByRole('button', { name: 'More' }).click();
      await page.locator('ion-popover').getByRole('button', { name, exact: true }).click();
    };
    for (const [name, script] of [
      ['General Report', 'dorvik_usrwisePdf.php'],
      ['Day End Summary (Userwise)', 'dayEndSumPdf.php'],
      ['Daily Mkt Report', 'dailyMktPdf.php'],
      ['Summary Mkt Report', 'sumMrktRprt.php'],
    ]) {
      const printed = context.waitForEvent('response', response => response.url().endsWith(script));
      const opened = context.waitForEvent('page');
      await more(name);
      expect((await printed).headers()['content-type']).toBe('application/pdf');
      await (await opened).close();
    }
    await more('Day End Report');
    await page.getByRole('button', { name: 'Yes' }).click();
    await expect(page.locator('app-dayend-report').getByText('Start of Day').first()).toBeVisible();
    await page.getByRole('button', { name: 'Back' }).last().click();
    await more('Date-wise Report');
    await expect(page.locator('app-userwiserprt h3').first()).toBeVisible();
  });
});

test("the Visit Report doesn't call a period empty if its entries failed to load", async ({ page }) => {
  await login(page, tenants.MARKETING, 'admin');
  await page.goto('/vstconsole');
  const entries = page.locator('app-vstconsole article');
  await expect(entries.first()).toBeVisible();
  await page.route('**/vstconsole.php', route => route.abort());
  await press(page, /^Period/);
  await press(page, 'Today');
  await expect(page.getByRole('button', { name: 'Retry' })).toBeVisible();
  await page.locator('app-vstconsole input').fill('a');
  await page.locator('app-vstconsole input').fill('');
  await expect(page.locator('app-vstconsole .empty')).toBeHidden();
  await expect(entries).toHaveCount(0);
  await page.unroute('**/vstconsole.php');
  await press(page, 'Retry');
  await expect(entries.first()).toBeVisible();
});

test('agents can access only their own visits and places, administrators all', async ({ request }) => {
  const [admin, ravi] = [await scriptsOf(request, 'ADMIN'), await scriptsOf(request, 'RAVI')];
  const all = (await admin.ask('dashboard_vpfo_complaint.php')).VISITS;
  const own = (await ravi.ask('dashboard_vpfo_complaint.php', { visituser: 'ALL' })).VISITS;
  expect(own.length).toBeGreaterThan(0);
  expect(own.length).toBeLessThan(all.length);
  const foreign = all.find((row: { SNO: string }) => !own.some(({ SNO }: { SNO: string }) => SNO === row.SNO));
  const asked = { party: foreign.PARTY, complaint_no: foreign.COMPLAINT_NO };
  expect((await admin.ask('dashboard_vpfo_complaint.php', asked)).VISITS).toHaveLength(1);
  expect((await ravi.ask('dashboard_vpfo_complaint.php', asked)).VISITS).toEqual([]);

  const places = await admin.ask('view_social_locations.php');
  const data = JSON.stringify(places.find(({ USR }: { USR: string }) => USR !== 'RAVI'));
  const named = await ravi.ask('save_social_party.php', { data, party: 'Kapoor', remarks: 'Here' });
  expect(named.STATUS).toBe('error');
});

test('each spreadsheet gets a unique file name, and a report is a PDF', async ({ request }) => {
  const { ask, connection } = await scriptsOf(request, 'RAVI');
  const data = JSON.stringify([{ DT: '05-JAN-2026', PARTY: 'Kapoor & Sons', REMARKS: '=1+1' }]);
  const names = [
    await ask('task_excel_with_pending.php', { data }),
    await ask('task_excel_with_pending.php', { data }),
  ];
  expect(names[0]).toMatch(/^[\w-]+\.xlsx$/);
  expect(names[0]).not.toBe(names[1]);
  const file = await request.get(`${api}download.php?file=${names[0]}`);
  expect(file.headers()['content-disposition']).toBe('attachment; filename="Report.xlsx"');
  expect(read(await file.body()).Sheets['Sheet1']['A2']).toMatchObject({ t: 'n', w: '05-Jan-2026' });
  expect((await request.get(`${api}download.php?file=../server.json`)).status()).toBe(404);

  const small = { cnstr: connection.CNSTR, cnusr: connection.USR, t1data: data, filename: 'My Pendency' };
  const status = await request.post(`${api}taskStatus_excel.php`, { form: small });
  expect(await status.json()).toMatch(/^My_Pendency-\w+\.xlsx$/);
  expect((await request.post(`${api}taskStatus_excel.php`, { form: { t1data: data } })).status()).toBe(401);

  const visit = {
    USR: 'RAVI',
    PRODUCT: 'Pump',
    INTIME: '9:00',
    OUTTIME: '9:20',
    FOLLOWDT: '06-JAN-2026',
    AMT: '875.25',
  };
  const way = { FOLLOWACTION: 'CALL BACK', DIST_MTR: 5, DISTANCE_AMT: 20 };
  const task = { COMPLAINT_NO: 'TSK-1', ALLOCATE_TO: 'AMIT', TARGET_DT: '07-JAN-2026', CLOSE_DT: '08-JAN-2026' };
  const data1 = JSON.stringify([{ DT: '05-JAN-2026', PARTY: 'Kapoor', REMARKS: 'Paid', ...visit, ...way }, task]);
  const report = await request.post('/dorvik/TCPDF/reports/dorvik_usrwisePdf.php', { form: { data1 } });
  expect(report.headers()['content-type']).toBe('application/pdf');
  const paper = await report.body();
  expect(paper.toString('latin1')).toMatch(/^%PDF-/);
  // A task among the visits has columns of its own, but the payments must still be printed.
  expect(inflateSync(paper.subarray(paper.indexOf('stream') + 7)).toString('latin1')).toContain('(875.25)');
});

test('a PDF report draws names that its fonts lack, and is downloaded if windows are blocked', async ({ page }) => {
  await page.addInitScript(() => (window.open = () => null));
  await page.route('**/taskDashAll.php', async route => {
    const response = await route.fetch();
    await route.fulfill({ response, body: (await response.text()).replaceAll('"MEENA"', '"मीना"') });
  });
  await login(page, tenants.TASK, 'admin');
  await page.getByRole('button', { name: 'Tasks Dashboard' }).click();
  await page.getByRole('button', { name: 'Summary', exact: true }).click();
  await expect(page.getByRole('button', { name: 'मीना' })).toBeVisible();
  const saved = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Summary PDF Report' }).click();
  expect((await saved).suggestedFilename()).toBe('Summary Report.pdf');
  expect(readFileSync(await (await saved).path(), 'latin1')).toContain('/Subtype /Image');
});

test('messages reach the outbox unchanged', async ({ request }) => {
  const { ask } = await scriptsOf(request, 'RAVI');
  const MSG = 'R&D + 50% \n \nhttps://app/?id1=TSK-1&id2=RAVI';
  await ask('task_wmsg.php', { arr: JSON.stringify([{ NAME: 'RAVI', PHONE: '98 11', MSG }]) });
  const { VISITS } = await ask('vstconsole.php');
  const { SNO: sno, PHONE, COMPLAINT_NO: complaint_no } = VISITS.find((row: { PHONE?: string }) => row.PHONE);
  const otp = { type: 'OTP', sendsms: 'Y', sendwhatsapp: 'N', sno, complaint_no };
  expect(await ask('dorvik_sms.php', { data: JSON.stringify(otp) })).toEqual({ SMS: 'SUCCESS' });
  const outbox = await (await request.get('/outbox.json')).json();
  expect(outbox).toContainEqual(expect.objectContaining({ channel: 'whatsapp', to: '98 11', text: MSG }));
  expect(outbox).toContainEqual(
    expect.objectContaining({ channel: 'sms', to: PHONE, text: expect.stringContaining(complaint_no) }),
  );
});
