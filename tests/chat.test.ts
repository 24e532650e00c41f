import { APIRequestContext, Browser, expect, Locator, Page, test } from '@playwright/test';
import { login, tenants, scriptsOf } from './login';

interface Sent {
  channel: string;
  to: string;
  text: string;
}

/** Opens the chat of one of today's tasks, from the user's own tasks or from those that they allocated. */
async function openChat(page: Page, task: string, view = 'My Task'): Promise<void> {
  await page.getByRole('button', { name: 'My task' }).click();
  await page.getByRole('button', { name: `* ${view}` }).click();
  await page.getByRole('button', { name: task }).first().click();
  await expect(page).toHaveURL(/\/chat/);
}

async function write(page: Page, text: string): Promise<void> {
  await page.getByRole('textbox', { name: 'Message' }).fill(text);
  await page.getByRole('button', { name: 'Send', exact: true }).click();
  await expect(page.getByRole('textbox', { name: 'Message' })).toHaveValue('');
}

const message = (page: Page, text: string): Locator => page.locator('article', { hasText: text }).last();
const seenMark = (line: Locator): Locator => line.locator('.sent.seen');
const otherUser = async (browser: Browser): Promise<Page> => (await browser.newContext()).newPage();

const outbox = async (request: APIRequestContext, part: string): Promise<Sent | undefined> =>
  ((await (await request.get('/outbox.json')).json()) as Sent[]).find(({ text }) => text.includes(part));

test('two users talk, and each sees what the other has read', async ({ page, browser }) => {
  await login(page);
  await openChat(page, 'Fix pump at west gate');
  const title = page.locator('app-chat h1');
  await expect(title).toContainText('-');
  const number = await title.textContent();
  const creator = number?.split('-')[1].toLowerCase();
  await write(page, 'The new seal is in <b>today</b>');
  const first = message(page, 'The new seal is in today');
  await expect(seenMark(first)).toHaveCount(0);
  await first.locator('.sent').click();
  const notSeen = page.locator('h2:has-text("Not Seen By") ~ .row');
  await expect(notSeen.filter({ hasText: creator?.toUpperCase() })).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).click();

  const other = await otherUser(browser);
  await login(other, tenants.TASK, creator);
  await openChat(other, 'Fix pump at west gate', 'My Allocations');
  await message(other, 'The new seal is in today').dblclick();
  await write(other, 'Good, thank you');
  await expect(message(other, 'Good, thank you').locator('.quote')).toContainText('RAVI');

  // A double tap on Back must go back only one page.
  await page.getByRole('button', { name: 'Back' }).dblclick();
  await page.getByRole('button', { name: 'Fix pump at west gate' }).click();
  await expect(message(page, 'Good, thank you')).toBeVisible();
  await first.locator('.sent').click();
  await expect(notSeen.filter({ hasText: creator?.toUpperCase() })).toHaveCount(0);
  await page.getByRole('button', { name: 'Close' }).click();

  // The phone's keyboard leaves the thread half of the height.
  await page.setViewportSize({ width: 390, height: 450 });
  await expect(message(page, 'Good, thank you')).toBeInViewport({ ratio: 1 });
});

test('a long task text is cut in the list, and the chat keeps room for messages', async ({ page, request }) => {
  const { ask } = await scriptsOf(request, 'ravi');
  const REMARKS = Array.from({ length: 30 }, (_, i) => `Check valve ${i + 1}`).join('\n');
  const FOLLOWUP_USER = 'JOSEPH,'.repeat(150);
  await ask('visitat_task.php', { PARTY: 'Shree Traders', REMARKS, ALLOCATE_TO: 'RAVI', FOLLOWUP_USER });
  await login(page);
  const text = page.getByRole('button', { name: 'Check valve 1' }).locator('strong').first();
  expect((await text.boundingBox())?.height).toBeLessThan(100);
  await text.click();
  await expect(page.getByText('Check valve 30')).toBeVisible();
  // With the phone's keyboard open
  await page.setViewportSize({ width: 390, height: 420 });
  await expect(page.getByText('CC:')).toBeInViewport({ ratio: 1 });
  await expect(page.getByRole('textbox', { name: 'Message' })).toBeInViewport({ ratio: 1 });
});

test('a complaint is read, answered and closed through its shared link', async ({ page, browser, request }) => {
  await login(page, tenants.COMPLAINT);
  await openChat(page, 'Send quotation for 40 pcs');
  await write(page, 'Dear customer, we come & look at noon');
  await expect.poll(async () => (await outbox(request, 'we come & look at noon'))?.channel).toBe('whatsapp');
  const notice = await outbox(request, 'we come & look at noon');

  const customer = await otherUser(browser);
  await customer.goto(notice?.text.match(/https?:\S+/)?.[0] ?? '');
  await expect(message(customer, 'we come & look at noon')).toBeVisible();
  await write(customer, 'The pump is running again');
  await expect(message(customer, 'The pump is running again')).toBeVisible();
  // The user who works on the complaint is told about the customer's answer.
  await expect.poll(() => outbox(request, 'RAVI (Banyan Traders)')).toMatchObject({ channel: 'messenger' });

  await customer.getByRole('button', { name: 'Close Task' }).dblclick();
  await customer.getByRole('button', { name: 'Yes' }).click();
  const code = customer.getByPlaceholder('Enter OTP Here...');
  await code.fill('1');
  await customer.getByRole('button', { name: 'Ok' }).click();
  await expect(customer.getByText('Invalid OTP')).toBeVisible();
  await code.fill((await outbox(request, 'is the code that closes'))?.text.split(' ')[0] ?? '');
  await customer.getByRole('button', { name: 'Ok' }).click();
  await expect(customer.getByText('CLOSED', { exact: true })).toBeVisible();
  await expect(customer.getByRole('textbox', { name: 'Message' })).toHaveCount(0);
  await expect.poll(() => outbox(request, 'has been closed by')).toBeTruthy();

  // The phone's own Back reloads the list, too.
  await page.goBack();
  await page.getByRole('button', { name: /^Send quotation for 40 pcs.*Closed/ }).click();
  await expect(message(page, 'The pump is running again')).toBeVisible();
  await expect(page.getByRole('textbox', { name: 'Message' })).toHaveCount(0);
});

test('a task link opens only its own task, and only for its user', async ({ page, request }) => {
  const { ask, connection } = await scriptsOf(request, 'ravi', tenants.PROJECT);
  const { DATA: tasks } = await ask('task_detail.php', { mode: 'MY TASK' });
  const [{ COMPLAINT_NO: id1, USR: giver, REMARKS }, other] = tasks;
  const { DATA: marks } = await ask('task_linkmarks.php', { taskno: id1 });
  const { MARK: id4 } = marks.find(({ USR }: { USR: string }) => USR === 'RAVI');
  const open = (changed: Record<string, string> = {}) =>
    page.goto(`/tesmar/?${new URLSearchParams({ id1, id2: 'RAVI', id3: connection.USR, id4, ...changed })}`);

  await open();
  await expect(page.getByText(REMARKS)).toBeVisible();
  await expect(page.getByRole('textbox', { name: 'Message' })).toBeVisible();
  const others: Record<string, string>[] = [{ id1: other.COMPLAINT_NO }, { id2: giver }, { id4: '' }];
  for (const changed of others) {
    await open(changed);
    await expect(page.getByText('Please ask for a new one.')).toBeVisible();
    await expect(page.getByRole('textbox', { name: 'Message' })).toHaveCount(0);
  }
});

test('a reminder is posted in the chat, mailed and listed', async ({ page, request }) => {
  await login(page, tenants.MARKETING);
  await openChat(page, 'Collect pending cheque');
  await page.getByRole('button', { name: 'Add Reminder' }).click();
  await page.getByRole('button', { name: 'Reminder For' }).click();
  await page.locator('app-partylist').getByText('RAVI').click();
  await page.getByRole('button', { name: 'Done' }).click();
  await page.getByRole('textbox', { name: 'Date' }).pressSequentially('12312030');
  await page.getByLabel('Time').fill('23:59');
  // The phone's keyboard covers the lower half.
  await page.setViewportSize({ width: 412, height: 480 });
  await expect(page.getByLabel('Description')).toBeInViewport({ ratio: 1 });
  await page.getByLabel('Description').fill('Take the receipt book along');
  await page.getByRole('button', { name: 'Set Reminder' }).click();
  await expect(message(page, 'RAVI has set a reminder Take the receipt book along for RAVI')).toContainText(
    '31-Dec-2030 11:59 PM',
  );
  await page.getByRole('button', { name: 'More' }).click();
  await page.getByRole('button', { name: 'View Reminder' }).click();
  await expect(page.locator('app-reminders article', { hasText: 'Take the receipt book along' }).first()).toBeVisible();
  await expect.poll(async () => (await outbox(request, 'subject: Take the receipt'))?.to).toContain('ravi');
});
