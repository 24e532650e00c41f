import { expect, Locator, Page, test } from '@playwright/test';
import type { VisitRow } from '../src/session/rows';
import { calendar, login, scriptsOf, tenants } from './login';

const desktop = { viewport: { width: 1440, height: 900 }, isMobile: false, hasTouch: false };

const card = (page: Page, text: string) => page.locator('app-followup-rows article').filter({ hasText: text });

/** The menu of the page. On a desktop, each row has a button with this name, too. */
const more = (page: Page) => page.locator('app-followup ion-header').getByRole('button', { name: 'More', exact: true });

async function range(page: Page, name: string): Promise<void> {
  await more(page).click();
  await page.getByRole('button', { name, exact: true }).click();
  await expect(page.getByRole('heading', { name: `Follow-up (${name})` })).toBeVisible();
}

async function chooseDay(page: Page, days: number): Promise<void> {
  await page.locator('ion-modal').getByRole('button', { name: /^Date/ }).click();
  const day = new Date(Date.now() + days * 86_400_000);
  const picker = await calendar(page);
  if (day.getMonth() !== new Date().getMonth()) await picker.getByRole('button', { name: 'Next month' }).click();
  const label = day.toLocaleDateString('en-US', { weekday: 'long', month: 'long', day: 'numeric' });
  await picker
    .getByRole('button', { name: new RegExp(label) })
    .first()
    .click();
}

test('a follow-up is added, moved to next week and closed', async ({ page }) => {
  await login(page, tenants.TASK, 'ravi');
  await page.getByRole('button', { name: 'Followup' }).click();
  await page.getByRole('button', { name: 'Add Follow-up' }).first().click();
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(page.getByText('Please enter Remark.')).toBeVisible();
  await page.getByRole('textbox', { name: 'Remark' }).fill('Ask for the key & the plan');
  await page.getByRole('button', { name: 'Current Call Type' }).click();
  await page.locator('app-partylist').getByText('Service').click();
  await page.getByRole('textbox', { name: 'Enter Action' }).click();
  await page.locator('app-partylist').getByText('CALL BACK').click();
  await chooseDay(page, 0);
  await page.getByRole('button', { name: 'Save', exact: true }).dblclick();
  await expect(page.locator('app-newfollow-check')).toHaveCount(0);
  const mine = card(page, 'Ask for the key & the plan');
  await expect(mine).toHaveCount(1);

  await mine.getByRole('button', { name: 'Modify Follow-up' }).click();
  await page
    .getByRole('textbox', { name: 'Remarks' })
    .fill(['Who', 'has', 'the', 'key', 'and', 'the plan?'].join('\n'));
  await chooseDay(page, 6);
  await page.getByRole('button', { name: 'Save & Update' }).click();
  await expect(page.locator('app-editfollowup')).toHaveCount(0);
  await expect(mine).toHaveCount(0);
  await range(page, 'Next Week');
  await expect(mine).toHaveCount(1);
  // The card only shows the first lines, and the whole text after a tap.
  const text = mine.getByRole('button', { expanded: false });
  const height = async (): Promise<number> => (await mine.boundingBox())?.height ?? 0;
  const folded = await height();
  await text.click();
  await expect.poll(height).toBeGreaterThan(folded + 60);

  await mine.getByRole('button', { name: 'Modify Follow-up' }).click();
  await page.getByRole('textbox', { name: 'Enter Action' }).click();
  await page.locator('app-partylist').getByText('CLOSE', { exact: true }).click();
  await page.getByRole('textbox', { name: 'Reason' }).fill('Got both');
  await page.getByRole('button', { name: 'Save & Update' }).click();
  await expect(mine.getByText('Action : CLOSE')).toBeVisible();
  await expect(mine.getByText(/Got both/i)).toBeVisible();

  await mine.getByRole('button', { name: 'Action : CLOSE' }).click();
  const opens = page.locator('app-popover');
  const tomorrow = new Date(Date.now() + 86_400_000).toLocaleDateString('en-CA');
  await opens.getByLabel('Date').fill(tomorrow);
  await opens.getByRole('textbox', { name: 'Remarks' }).fill('Ask for the key & the plan once more');
  await opens.getByRole('button', { name: 'Update' }).click();
  await expect(mine.getByText(/once more/)).toBeVisible();
  await expect(mine.getByText(/CLOSE/)).toHaveCount(0);

  await more(page).click();
  await page.getByRole('button', { name: 'Days', exact: true }).click();
  await page.getByLabel('Start Day').fill('1000');
  await page.getByRole('button', { name: 'Done' }).click();
  await expect(page.getByRole('heading', { name: 'Follow-up (Days Based Filter)' })).toBeVisible();
  await expect(mine).toHaveCount(0);
});

test("saving a follow-up keeps a colleague's changes, and a filled form asks before it closes", async ({
  page,
  request,
}) => {
  const { ask } = await scriptsOf(request, 'admin');
  await login(page, tenants.TASK, 'ravi');
  const list = page.waitForResponse('**/followup_complaint.php');
  await page.getByRole('button', { name: 'Followup' }).click();
  const { DATA } = await (await list).json();
  // Other tests look for the user's own tasks of today at the same time, so this one changes somebody else's.
  const isOthers = ({ FOLLOWACTION, ALLOCATE_TO }: VisitRow): boolean =>
    FOLLOWACTION === 'TASK' && ALLOCATE_TO !== 'RAVI';
  const { SNO: sno, PARTY, REMARKS } = DATA.find(isOthers);
  const held = async (): Promise<VisitRow> => (await ask('getvisitbysno.php', { sno }))[0];
  const change = (next_followdt: string, action: string) =>
    ask('modify_followup_manage.php', { sno, next_followdt, action, remarks: '' });
  const mine = card(page, PARTY).filter({ hasText: new RegExp(REMARKS, 'i') });
  const remark = page.getByRole('textbox', { name: 'Remarks' });

  await mine.getByRole('button', { name: 'Modify Follow-up' }).click();
  await change('05-JAN-2031', 'CALL BACK');
  await remark.fill('Ring twice');
  await page.getByRole('button', { name: 'Save & Update' }).click();
  await expect(page.locator('app-editfollowup')).toHaveCount(0);
  expect(await held()).toMatchObject({ FOLLOWDT: '05-JAN-2031', FOLLOWACTION: 'CALL BACK' });
  expect((await held()).REMARKS).toContain('Ring twice');

  await change(DATA[0].FOLLOWDT, 'TASK');
  await page.getByRole('button', { name: 'Home' }).click();
  // Until the page is gone, both pages have a bar with this button.
  await expect(page.locator('app-followup')).toHaveCount(0);
  await page.getByRole('button', { name: 'Followup' }).click();
  await mine.getByRole('button', { name: 'Modify Follow-up' }).click();
  await change(DATA[0].FOLLOWDT, 'CLOSE');
  await remark.fill('Ring again');
  await page.getByRole('button', { name: 'Save & Update' }).click();
  await expect(page.getByText('This record was closed meanwhile.')).toBeVisible();
  expect((await held()).REMARKS).not.toContain('Ring again');
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'Stay' }).click();
  await expect(remark).toHaveValue('Ring again');
  await page.goBack();
  await page.getByRole('button', { name: 'Leave' }).click();
  await expect(page.locator('app-editfollowup')).toHaveCount(0);
  await expect(mine.getByText('Action : CLOSE')).toBeVisible();
});

test("a complaint can be closed from a follow-up with its customer's code", async ({ page }) => {
  await login(page, tenants.COMPLAINT, 'amit');
  await page.getByRole('button', { name: 'Followup' }).click();
  await range(page, 'Current Month');
  const open = page.locator('app-followup-rows article').filter({ hasText: 'Action : TASK' });
  const number = await open.first().locator('.call').innerText();
  for (const [form, save] of [
    ['Add Follow-up', 'Save'],
    ['Modify Follow-up', 'Save & Update'],
  ]) {
    await open.first().getByRole('button', { name: form }).click();
    await page.getByRole('textbox', { name: 'Enter Action' }).click();
    await page.locator('app-partylist').getByText('CLOSE', { exact: true }).click();
    // The list moves the focus while it closes, which would interrupt the typing.
    await expect(page.locator('app-partylist')).toHaveCount(0);
    await page.getByRole('textbox', { name: /Remark|Reason/ }).fill('Works again');
    if (save === 'Save') await chooseDay(page, 0);
    const sent = page.waitForResponse('**/getOtp.php');
    await page.getByRole('button', { name: save, exact: true }).click();
    const [{ OTP }] = await (await sent).json();
    await page.getByPlaceholder('Enter OTP Here...').fill(String(OTP));
    // The list is requested again, and its rows are replaced.
    const renewed = page.waitForResponse('**/followup_complaint.php');
    await page.getByRole('button', { name: 'Ok', exact: true }).click();
    await expect(page.locator('ion-modal')).toHaveCount(0);
    await renewed;
  }
  const closed = page.locator('app-followup-rows article').filter({ has: page.getByText(number, { exact: true }) });
  await expect(closed).toContainText('Action : CLOSE');
});

test('a visit about a complaint has no task to edit, and its follow-up is closed without a code', async ({ page }) => {
  await login(page, tenants.MARKETING, 'joseph');
  await page.getByRole('button', { name: 'Followup' }).click();
  await expect(page.locator('app-followup-rows')).toBeVisible();
  const list = page.waitForResponse('**/followup.php');
  await range(page, 'Previous Month');
  const rows: VisitRow[] = (await (await list).json()).DATA;
  const isVisit = ({ COMPLAINT_NO, CURRENTCALL_TYPE, FOLLOWACTION }: VisitRow): boolean =>
    !COMPLAINT_NO && CURRENTCALL_TYPE === 'Complaint' && FOLLOWACTION !== 'CLOSE';
  const visit = page.locator('app-followup-rows article').nth(rows.findIndex(isVisit));
  await visit.getByRole('button', { name: 'Modify Follow-up' }).click();
  await expect(visit.getByRole('button', { name: 'Edit task', includeHidden: true })).toHaveCount(0);
  await page.getByRole('textbox', { name: 'Enter Action' }).click();
  await page.locator('app-partylist').getByText('CLOSE', { exact: true }).click();
  await page.getByRole('textbox', { name: 'Reason' }).fill('Works again');
  await page.getByRole('button', { name: 'Save & Update' }).click();
  await expect(page.getByText('Follow-up closed.')).toBeVisible();
});

test.describe('on a desktop', () => {
  test.use(desktop);

  test('the list shows the range chosen last, and can be filtered, sorted and expanded', async ({ page }) => {
    await login(page, tenants.COMPLAINT, 'admin');
    await page.getByRole('button', { name: 'Followup' }).click();
    const rows = page.locator('app-followup-rows tbody tr');
    await expect(rows.first()).toBeVisible();
    const todayText = await rows.first().locator('td:nth-child(4)').innerText();

    let late: (() => void) | undefined;
    await page.route('**/followup_complaint.php', async route => {
      if (late) return route.continue();
      await new Promise<void>(done => (late = done));
      await route.continue().catch(() => undefined);
    });
    await page.getByRole('button', { name: 'Refresh' }).click();
    await expect.poll(() => !!late).toBe(true);
    await range(page, 'Current Month');
    await expect(rows.filter({ hasNotText: new RegExp(todayText, 'i') }).first()).toBeVisible();
    late?.();

    await page.getByRole('button', { name: 'Followup', exact: true }).first().click();
    const dates = (await rows.locator('td:nth-child(4)').allInnerTexts()).map(text => Date.parse(text));
    expect(dates).toEqual([...dates].sort((a, b) => a - b));
    await page.getByRole('button', { name: 'Allocate By' }).click();
    await page.locator('app-partylist').getByRole('row', { name: 'MEENA' }).click();
    await expect(page.locator('app-partylist')).toHaveCount(0);
    const found = await rows.count();
    await rows.first().getByRole('button', { name: 'Click here to Open Chat' }).click();
    await expect(page).toHaveURL(/chat/);
    const renewed = page.waitForResponse('**/followup_complaint.php');
    await page.goBack();
    await (await renewed).finished();
    await expect(rows).toHaveCount(found);
    expect(new Set(await rows.locator('td:nth-child(6)').allInnerTexts())).toEqual(new Set(['Meena']));
    await page.getByRole('button', { name: 'Expand All' }).click();
    await expect(page.getByRole('button', { name: 'Modify Follow-up' }).first()).toBeVisible();

    const pending = page.getByRole('button', { name: /^Pending/ });
    const count = Number((await pending.innerText()).match(/\d+/));
    await pending.click();
    await expect.poll(() => rows.count()).toBeGreaterThanOrEqual(Math.min(count, 30));
  });

  test('a failed refresh is shown at the row to which the user returns in a long list', async ({ page }) => {
    await page.setViewportSize({ width: 1440, height: 600 });
    await login(page, tenants.COMPLAINT, 'admin');
    await page.getByRole('button', { name: 'Followup' }).click();
    const last = page.locator('app-followup-rows tbody tr').nth(25);
    await last.getByRole('button', { name: 'Click here to Open Chat' }).click();
    await expect(page).toHaveURL(/chat/);
    await page.route('**/followup_complaint.php', route => route.abort(), { times: 1 });
    await page.goBack();
    await expect(page.getByText('The answer did not arrive.')).toBeInViewport();
    const renewed = page.waitForResponse('**/followup_complaint.php');
    await page.getByRole('button', { name: 'Retry' }).click();
    await renewed;
    await expect(page.getByText('The answer did not arrive.')).toHaveCount(0);
    await expect(last).toBeInViewport();

    // A chat leads back to the tab "Today", but a failure doesn't take the rows of the previous tab away.
    const pending = page.getByRole('button', { name: /^Pending/ });
    await pending.click();
    await last.getByRole('button', { name: 'Click here to Open Chat' }).click();
    await expect(page).toHaveURL(/chat/);
    await page.route('**/followup_complaint.php', route => route.abort(), { times: 1 });
    await page.goBack();
    await expect(page.getByText('The answer did not arrive.')).toBeVisible();
    await expect(last).toBeAttached();
    await expect(pending).toHaveClass('chosen');

    // The rows of the previous range must not stay below the heading of the new one.
    await page.route('**/followup_complaint.php', route => route.abort(), { times: 1 });
    await range(page, 'Current Month');
    await expect(page.getByText('The answer did not arrive.')).toBeVisible();
    await expect(page.locator('app-followup-rows')).toHaveCount(0);
    await page.getByRole('button', { name: 'Retry' }).click();
    await expect(last).toBeAttached();

    // A request that the server refuses doesn't mean that the list is empty.
    const refusal = { STATUS: 'error', MESSAGE: 'Not available now' };
    await page.route('**/followup_complaint.php', route => route.fulfill({ json: refusal }), { times: 1 });
    await range(page, 'Next Week');
    await expect(page.getByText(refusal.MESSAGE)).toBeVisible();
    await expect(page.getByText('Nothing to follow up here')).toHaveCount(0);
  });

  test('a tap expands a row, and its dialog keeps the focused field above its buttons', async ({ page }) => {
    await page.setViewportSize({ width: 1440, height: 600 });
    await login(page, tenants.COMPLAINT, 'admin');
    await page.getByRole('button', { name: 'Followup' }).click();
    await page.locator('app-followup-rows .task').getByRole('button').first().click();
    await page.getByRole('button', { name: 'Modify Follow-up' }).click();
    await page.getByRole('textbox', { name: 'Remarks' }).focus();
    await page.keyboard.press('Tab');
    const field = page.getByRole('textbox', { name: 'Enter Manager Instruction' });
    await expect(field).toBeFocused();
    const top = async (target: Locator): Promise<number> => (await target.boundingBox())?.y ?? 0;
    const save = await top(page.getByRole('button', { name: 'Save & Update' }));
    await expect.poll(async () => save - (await top(field))).toBeGreaterThan(20);
  });

  test('on a tablet, cards can be sorted, filtered and expanded like the table', async ({ page }) => {
    await page.setViewportSize({ width: 820, height: 1100 });
    await login(page, tenants.COMPLAINT, 'admin');
    await page.getByRole('button', { name: 'Followup' }).click();
    await range(page, 'Current Month');
    const cards = page.locator('app-followup-rows article');
    await page.locator('app-card-tools').getByRole('button', { name: 'Followup' }).click();
    const dates = (await cards.locator('.next').allInnerTexts()).map(text => Date.parse(text));
    expect(dates).toEqual([...dates].sort((a, b) => a - b));
    await page.getByRole('button', { name: 'Allocate By' }).click();
    await page.locator('app-partylist').getByRole('row', { name: 'MEENA' }).click();
    await expect(cards.filter({ hasNotText: 'Allocated By MEENA' })).toHaveCount(0);
    await page.getByRole('button', { name: 'Expand All' }).click();
    await expect(cards.first().getByRole('link')).toHaveAttribute('href', /^tel:/);
    const printed = page.context().waitForEvent('response', answer => answer.url().endsWith('complaint_singlepdf.php'));
    await cards.first().getByRole('button', { name: 'Print' }).click();
    expect((await printed).headers()['content-type']).toBe('application/pdf');
  });
});
