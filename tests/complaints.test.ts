import { expect, Page, test } from '@playwright/test';
import { login, pick, press, ready, scriptsOf, tenants } from './login';

interface Message {
  channel: string;
  to: string;
  text: string;
}
const outbox = async (page: Page): Promise<Message[]> =>
  (await (await page.request.get('/outbox.json')).json()) as Message[];

/** Waits for a message that contains the text, and returns the newest one. */
async function sent(page: Page, text: string): Promise<string> {
  const found = async () => (await outbox(page)).find(message => message.text.includes(text));
  await expect.poll(found).toBeDefined();
  return (await found())?.text ?? '';
}

const lost = /Internet not connected|Something went wrong/;
/** The server handles the next request, but its response gets lost. */
const loseAnswer = (page: Page, script: string): Promise<unknown> =>
  page.route(`**/${script}.php`, async route => void (await route.fetch(), await route.abort()), { times: 1 });

test.use({ actionTimeout: 15_000 });
test.slow();

test('a complaint goes from the call to the rating of its customer', async ({ page, browser }) => {
  const remark = "It drips on O'Brien's floor & carpet";
  await login(page, tenants.COMPLAINT, 'meena');
  await page.goto('/complaint-in');
  await press(page, 'Save');
  await expect(page.getByText('Please select Party.')).toBeVisible();
  await press(page, /^Select Party/);
  await page.getByRole('searchbox').fill('Lotus');
  await pick(page, 'Lotus Traders');
  await press(page, /^Current Call Type/);
  await pick(page, 'Complaint');
  const number = (await page.getByLabel('Call No').innerText()).trim();
  expect(number).toMatch(/^COM-MEENA-\d+$/);
  await press(page, /^Allocate To/);
  await pick(page, 'AMIT');
  await page.getByLabel('Complaint & Remarks').fill(remark);
  await press(page, /^Action/);
  await pick(page, 'CALL BACK');
  await press(page, 'Save');
  await expect(page.getByText('Product is missing.')).toBeVisible();
  await press(page, /Product/);
  await pick(page, 'Water purifier');
  await page.getByLabel('Problem').fill("Seal of O'Brien, 2 mm");
  // A double tap on Done must not save the complaint yet.
  await page.getByRole('button', { name: 'Done', exact: true }).dblclick({ delay: 30 });
  const refusal = { STATUS: 'ERROR', MESSAGE: 'The details were refused.' };
  await page.route('**/saveVisit_detail.php', route => route.fulfill({ json: refusal }), { times: 1 });
  await press(page, 'Save');
  await expect(page.getByText(refusal.MESSAGE)).toBeVisible();
  await press(page, 'Save');
  await expect(page.getByText('Saved Successfully.')).toBeVisible();
  await expect(page).not.toHaveURL(/complaint-in/);
  const code = /\d{6}/.exec(await sent(page, `is the code that closes complaint ${number}`))?.[0] ?? '';
  await sent(page, `[VEL] \nAlloted ${number} to AMIT Dated`);

  const technician = await (await browser.newContext()).newPage();
  await login(technician, tenants.COMPLAINT, 'amit');
  await technician.goto('/complaint-in');
  await technician.getByRole('searchbox').fill(number);
  await technician.locator('app-partylist').getByRole('button', { name: number }).click();
  await expect(technician.getByText(remark)).toBeVisible();
  await technician.getByRole('tab', { name: 'Detail' }).click();
  await expect(technician.getByText("Seal of O'Brien, 2 mm")).toBeVisible();
  await press(technician, /Work done/);
  await pick(technician, 'Part replaced');
  await press(technician, 'Done');
  await technician.getByLabel('Complaint & Remarks').fill('New seal');
  await press(technician, /^Action/);
  await pick(technician, 'CLOSE');
  await press(technician, 'Save');
  await technician.getByLabel('Enter OTP').fill('000000');
  await press(technician, 'Submit');
  await expect(technician.getByText('Invalid OTP.')).toBeVisible();
  await technician.getByLabel('Enter OTP').fill(code);
  await loseAnswer(technician, 'close_checkin');
  await press(technician, 'Submit');
  await expect(technician.getByRole('alert').filter({ hasText: lost })).toBeVisible();
  // The server has already accepted the code, so Save needs no other one, and the customer still gets the link.
  await press(technician, 'Save');
  await expect(technician).not.toHaveURL(/complaint-in/);

  const link = /http\S+/.exec(await sent(page, `complaint ${number} has been closed`))?.[0] ?? '';
  const customer = await (await browser.newContext()).newPage();
  // The browsers inside some messengers have no storage, and some of them no `BroadcastChannel` either.
  await customer.addInitScript("Object.defineProperty(window, 'localStorage', { value: null, configurable: true })");
  await customer.addInitScript('BroadcastChannel = undefined');
  await customer.goto(`${link}.`);
  await expect(customer.getByRole('heading', { name: 'Lotus Traders' })).toBeVisible();
  await press(customer, '8 of 10');
  await expect(customer.getByText('Please Enter Collected Amount and Provide feedback')).toBeVisible();
  await customer.getByLabel('Collected Amount').fill('0');
  await press(customer, '8 of 10');
  await press(customer, 'OK');
  await customer.reload();
  await expect(customer.locator('.stars .given')).toHaveCount(8);
  // A link that lost its end can't rate anything.
  await customer.goto(link.slice(0, -1));
  await expect(customer.getByText('No closed complaint was found')).toBeVisible();
  await expect(customer.getByRole('button', { name: '8 of 10' })).toHaveCount(0);
});

test('a complaint whose response was lost is neither duplicated nor overwritten by the next', async ({ page }) => {
  const fill = async (party: string, remark: string): Promise<void> => {
    await press(page, /^Select Party/);
    await page.getByRole('searchbox').fill(party);
    await pick(page, party);
    await press(page, /^Current Call Type/);
    await pick(page, 'R&D');
    await press(page, /^Allocate To/);
    await pick(page, 'SUNIL');
    await page.getByLabel('Complaint & Remarks').fill(remark);
    await press(page, /^Action/);
    await pick(page, 'CALL BACK');
  };
  const isLost = page.getByRole('alert').filter({ hasText: lost });

  await login(page, tenants.COMPLAINT, 'meena');
  await page.goto('/complaint-in');
  await fill('Lotus Traders', 'It hums');
  const number = (await page.getByLabel('Call No').innerText()).trim();
  await loseAnswer(page, 'visitat_complaint');
  await press(page, 'Save');
  await expect(isLost).toBeVisible();
  await page.getByLabel('Complaint & Remarks').fill('It hums at night');
  await press(page, 'Save');
  await expect(page).not.toHaveURL(/complaint-in/);
  await sent(page, `Alloted ${number} to SUNIL`);

  await page.goto('/complaint-in');
  await fill('Anand Traders', 'It smells');
  await loseAnswer(page, 'visitat_complaint');
  await press(page, 'Save');
  await expect(isLost).toBeVisible();
  await fill('Coastal Interiors', 'It leaks');
  await press(page, 'Save');
  await expect(page).not.toHaveURL(/complaint-in/);

  const { ask } = await scriptsOf(page.request, 'sunil', tenants.COMPLAINT);
  const { data } = (await ask('devparty_complaint.php')) as { data: Record<'PARTY' | 'REMARKS', string>[] };
  const own = data.filter(({ REMARKS }) => REMARKS.startsWith('It '));
  expect(own.map(({ PARTY, REMARKS }) => `${PARTY}: ${REMARKS}`).sort()).toEqual([
    'Anand Traders: It smells',
    'Coastal Interiors: It leaks',
    'Lotus Traders: It hums at night',
  ]);
});

test('a started complaint survives a failed list, a new party and midnight, and asks before it is left', async ({
  page,
}, { retry }) => {
  // The server accepts each name only once.
  const party = `Zenith Bakery ${retry + 1}`;
  await login(page, tenants.COMPLAINT, 'meena');
  await ready(page);
  await page.route('**/markVstList.php', route => route.abort());
  await page.goto('/complaint-in');
  await page.getByLabel('Complaint & Remarks').fill('It hums');
  await expect(page.getByRole('button', { name: 'Retry' })).toBeVisible();
  await page.unroute('**/markVstList.php');
  await press(page, 'Retry');
  await press(page, /^Action/);
  await pick(page, 'CALL BACK');
  await press(page, /^Select Party/);
  await press(page, 'Add party');
  await expect(page).toHaveURL(/newparty/);
  await page.getByLabel('Complainant Name').fill(party);
  await page.locator('app-newparty').getByRole('button', { name: 'Save', exact: true }).click();
  await expect(page.getByText('Saved successfully')).toBeVisible();
  await press(page, 'Back');
  await expect(page.getByLabel('Complaint & Remarks')).toHaveValue('It hums');
  await press(page, /^Select Party/);
  await page.getByRole('searchbox').fill(party);
  await pick(page, party);
  await press(page, 'Followup');
  await press(page, 'Stay');
  await expect(page.getByLabel('Complaint & Remarks')).toHaveValue('It hums');
  const tomorrow = new Date(Date.now() + 86_400_000);
  const asked = page.waitForRequest('**/check_attend.php');
  await page.clock.setFixedTime(tomorrow);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  const day = String(tomorrow.getDate()).padStart(2, '0');
  await expect(page.getByRole('button', { name: /^Date/ })).toContainText(new RegExp(`${day}-[A-Z]{3}-`));
  await asked;
});

test('the working day is begun from the complaint page, and ended on the dashboard', async ({ page, context }) => {
  await login(page, tenants.COMPLAINT, 'meena');
  await ready(page);
  await page.goto('/complaint-in');
  await page.getByLabel('Complaint & Remarks').fill('It hums');
  await press(page, 'Attendance');
  await press(page, 'Start Day');
  await expect(page.getByText('Attendance marked successfully')).toBeVisible();
  // The complaint stays on the screen, and the page knows that the day was started.
  await expect(page.getByLabel('Complaint & Remarks')).toHaveValue('It hums');
  await press(page, 'Attendance');
  await expect(page.getByText(/Attendance marked at \d/)).toBeVisible();
  await expect(page.getByRole('button', { name: 'End Day' })).toBeVisible();
  // A day can't be ended in its first minute.
  await context.clock.setFixedTime(Date.now() + 90_000);
  await page.goto('/dashboard');
  const tile = page.getByRole('button', { name: /^Attendance/ });
  await expect(tile).toContainText('marked at');
  await tile.click();
  await press(page, 'End Day');
  await expect(page.getByText('Day ended successfully')).toBeVisible();
});

test('a complaint is saved only once its questions and message settings have loaded', async ({ page }) => {
  await login(page, tenants.COMPLAINT, 'admin');
  await ready(page);
  const questions = /compdet_gentbl|list_parameters/;
  await page.route(questions, route => route.abort());
  await page.goto('/complaint-in');
  await press(page, /^Select Party/);
  await page.getByRole('searchbox').fill('Lotus');
  await pick(page, 'Lotus Traders');
  await press(page, /^Current Call Type/);
  await pick(page, 'Complaint');
  await press(page, /^Allocate To/);
  await pick(page, 'AMIT');
  await page.getByLabel('Complaint & Remarks').fill('It rattles');
  await press(page, /^Action/);
  await pick(page, 'CALL BACK');
  await press(page, 'Save');
  await expect(page.getByText('It is not saved yet.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Retry' })).toBeVisible();
  await page.unroute(questions);
  await press(page, 'Save');
  await expect(page.getByText('Product is missing.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Retry' })).toBeHidden();
  await press(page, /Product/);
  await pick(page, 'Air cooler');
  await page.getByLabel('Problem').fill('Loose fan');
  await press(page, 'Done');
  let number = '';
  // Another test may have taken the number in the meantime. The form then shows the next one.
  await expect(async () => {
    if (!page.url().includes('complaint-in')) return;
    number = (await page.getByLabel('Call No').innerText()).trim();
    await press(page, 'Save');
    await expect(page).not.toHaveURL(/complaint-in/, { timeout: 5000 });
  }).toPass();
  await sent(page, `is the code that closes complaint ${number}`);
});

test('a reply keeps changes that others made meanwhile, and is refused if the complaint was closed', async ({
  page,
}) => {
  const { ask } = await scriptsOf(page.request, 'admin', tenants.COMPLAINT);
  const worker = await scriptsOf(page.request, 'sunil', tenants.COMPLAINT);
  const complaints = async () => (await worker.ask('devparty_complaint.php')).data as Record<string, string>[];
  const [{ COMPLAINT_NO = '', PARTY = '' }] = (await complaints()).filter(({ OTP }) => !OTP);
  const stored = async () => (await worker.ask('getvisitbysno.php', { complaint_no: COMPLAINT_NO }))[0];
  const reply = (FOLLOWACTION: string, FOLLOWDT: string): Promise<unknown> =>
    ask('visitat_complaint.php', { COMPLAINT_NO, PARTY, REMARKS: 'Away', GEN_COMPNO: 'N', FOLLOWACTION, FOLLOWDT });
  const open = async (): Promise<void> => {
    await page.goto('/complaint-in');
    const known = page.waitForResponse('**/getvisitbysno.php');
    await page.getByRole('searchbox').fill(COMPLAINT_NO);
    await page.locator('app-partylist').getByRole('button', { name: COMPLAINT_NO }).click();
    await known;
    await page.getByLabel('Complaint & Remarks').fill('Nobody opened');
  };

  await reply('CALL BACK', '');
  await login(page, tenants.COMPLAINT, 'sunil');
  await open();
  await reply('MEETING', '05-JAN-2037');
  await press(page, 'Save');
  await expect(page).not.toHaveURL(/complaint-in/);
  expect(await stored()).toMatchObject({ FOLLOWDT: '05-JAN-2037', FOLLOWACTION: 'MEETING' });

  await open();
  // A user who continues a complaint sees what others have written in it.
  await expect(page.getByText(/Away\s+Nobody opened/)).toBeVisible();
  const { OTP } = (await ask('getOtp.php', { complaint_no: COMPLAINT_NO, phone: '1' }))[0];
  await ask('close_checkin.php', { complaint_no: COMPLAINT_NO, action: 'CLOSE', OTP });
  await press(page, 'Save');
  await expect(page.getByText('This record was closed meanwhile.')).toBeVisible();
  await expect(page.getByLabel('Complaint & Remarks')).toHaveValue('Nobody opened');
});

test('the customer of a closed complaint is told its details, even if the user may only read them', async ({
  page,
}) => {
  const { ask } = await scriptsOf(page.request, 'farah', tenants.COMPLAINT);
  const { data } = (await ask('devparty_complaint.php')) as { data: Record<string, string>[] };
  const { COMPLAINT_NO = '', OTP = '', CTYPE = '' } = data.find(row => row['OTP'] && row['CTYPE']) ?? {};
  await login(page, tenants.COMPLAINT, 'farah');
  await page.goto('/complaint-in');
  await page.getByRole('searchbox').fill(COMPLAINT_NO);
  await page.locator('app-partylist').getByRole('button', { name: COMPLAINT_NO }).click();
  await page.getByLabel('Complaint & Remarks').fill('Repaired');
  await press(page, /^Action/);
  await pick(page, 'CLOSE');
  await press(page, 'Save');
  await page.getByLabel('Enter OTP').fill(OTP);
  const message = page.waitForRequest('**/dorvik_sms.php');
  await press(page, 'Submit');
  const told = JSON.parse(new URLSearchParams((await message).postData() ?? '').get('data') ?? '');
  expect(told).toMatchObject({ type: 'close', complaint_no: COMPLAINT_NO });
  expect(told.com_detail).toContainEqual(expect.objectContaining({ NAME: 'TYPE', FVALUE: CTYPE }));
});

test('a reply keeps the date set by a manager if the company hides that field', async ({ page }) => {
  const { ask } = await scriptsOf(page.request, 'admin', tenants.COMPLAINT);
  const worker = await scriptsOf(page.request, 'farah', tenants.COMPLAINT);
  const { data } = (await worker.ask('devparty_complaint.php')) as { data: Record<string, string>[] };
  const { COMPLAINT_NO = '', PARTY = '' } = data.find(({ OTP }) => !OTP) ?? {};
  const reply = { COMPLAINT_NO, PARTY, REMARKS: 'Later', GEN_COMPNO: 'N', FOLLOWACTION: 'CALL BACK' };
  await ask('visitat_complaint.php', { ...reply, FOLLOWDT: '05-JAN-2037' });
  await page.route('**/lgwebdlr.php', async route => {
    const response = await route.fetch();
    const [login, ...rest] = await response.json();
    await route.fulfill({ response, json: [{ ...login, followdt: 'N' }, ...rest] });
  });
  await login(page, tenants.COMPLAINT, 'farah');
  await page.goto('/complaint-in');
  await page.getByRole('searchbox').fill(COMPLAINT_NO);
  await page.locator('app-partylist').getByRole('button', { name: COMPLAINT_NO }).click();
  await page.getByLabel('Complaint & Remarks').fill('Nobody opened');
  await press(page, 'Save');
  await expect(page).not.toHaveURL(/complaint-in/);
  const [stored] = await worker.ask('getvisitbysno.php', { complaint_no: COMPLAINT_NO });
  expect(stored.REMARKS).toContain('Nobody opened');
  expect(stored.FOLLOWDT).toBe('05-JAN-2037');
});
