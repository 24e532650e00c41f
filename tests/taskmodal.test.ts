import { expect, Locator, Page, test } from '@playwright/test';
import { login, pick, tenants } from './login';

const modal = (page: Page): Locator => page.locator('app-addtask-modal');
const save = (page: Page): Promise<void> => modal(page).getByRole('button', { name: 'Save' }).click();

async function choose(page: Page, field: string, ...values: string[]): Promise<void> {
  await modal(page)
    .getByRole('button', { name: new RegExp(`^${field}`) })
    .click();
  for (const value of values) await pick(page, value);
}

async function newTask(page: Page, party: string): Promise<void> {
  await page.getByRole('button', { name: 'New', exact: true }).click();
  await pick(page, party);
  await expect(modal(page).getByLabel('Task Description')).toBeFocused();
}

interface Message {
  channel: string;
  to: string;
  text: string;
}

/** The messages about a task, the newest one first. */
async function outbox(page: Page, text: string): Promise<Message[]> {
  const messages = (await (await page.request.get('/outbox.json')).json()) as Message[];
  return messages.filter(message => message.text.includes(text));
}

async function editFromChat(page: Page): Promise<void> {
  await expect(page).toHaveURL(/chat/);
  await page.getByRole('button', { name: 'Task Update' }).click();
}

// In the last hour of a day, a new task is dated to tomorrow, and no chat opens.
test.beforeEach(({ context }) => context.clock.install({ time: new Date().setHours(10) }));

test('a new task reaches its assignee, and all its users are notified', async ({ page, browser }) => {
  const remark = 'R&D: test "pump" #7 + 100% of the valves';
  await login(page);
  // This party belongs to another user, who has no part in the task.
  await newTask(page, 'Crescent Traders');
  await modal(page).getByLabel('Task Description').fill(remark);
  const allocated = modal(page).getByRole('button', { name: /^Allocate To/ });
  await allocated.click();
  // The second half of a double tap must not choose anybody in the list that has just opened.
  await page.waitForTimeout(120);
  await page.mouse.down();
  await page.mouse.up();
  await pick(page, 'AMIT');
  await expect(allocated).toContainText('AMIT');
  await expect(modal(page).getByRole('button', { name: /^CC Users/ })).toBeFocused();
  await choose(page, 'CC Users', 'MEENA', 'Done');
  await choose(page, 'Task type', 'R&D');
  await save(page);
  await expect(page).toHaveURL(/chat/);
  await expect(page.getByRole('heading', { name: /RND-RAVI-\d+/ })).toBeVisible();

  const told = async (): Promise<string[]> =>
    (await outbox(page, 'of the valves')).map(({ channel, text }) => `${channel} ${/id2=(\w+)/.exec(text)?.[1] ?? ''}`);
  await expect
    .poll(async () => (await told()).sort())
    .toEqual(['mail ', 'messenger AMIT', 'messenger RAVI', 'whatsapp MEENA']);

  const other = await (await browser.newContext()).newPage();
  await login(other, tenants.TASK, 'amit');
  await other.getByLabel('Filter').selectOption('All');
  await other.getByText(remark).click();
  await editFromChat(other);
  await expect(modal(other).getByText('cannot be modified as it is allocated by RAVI')).toBeVisible();
  await expect(modal(other).getByLabel('Task Description')).toHaveValue(remark);
  await expect(modal(other).getByRole('button', { name: /Update|Close/ })).toHaveCount(0);
});

test('an incomplete, refused or unsent task stays in its form', async ({ page, context }) => {
  await login(page);
  await page.getByRole('button', { name: 'New', exact: true }).click();
  await page.locator('app-partylist').getByRole('button', { name: 'Back' }).click();
  const refusedFor = async (text: string): Promise<void> => {
    await save(page);
    await expect(page.getByText(text).last()).toBeVisible();
  };
  await refusedFor('Please select Party.');
  await modal(page).getByLabel('Select Project').press('Enter');
  await pick(page, 'Verma Traders');
  await refusedFor('Please select user to allocate task.');
  await choose(page, 'Allocate To', 'AMIT');
  await refusedFor('Please enter Remark.');
  await modal(page).getByLabel('Task Description').fill('Count the spare keys');

  await page.route('**/visitat_task.php', route => route.fulfill({ json: { status: 'Error', message: 'Not now.' } }));
  await refusedFor('Not now.');
  await page.unroute('**/visitat_task.php');
  await context.setOffline(true);
  await refusedFor('Internet not connected');
  await context.setOffline(false);
  await modal(page).getByRole('button', { name: 'Retry' }).click();
  await expect(page).toHaveURL(/chat/);
  await expect(page.getByText('Count the spare keys')).toBeVisible();
});

test("a complaint closes with the customer's code, and opens again", async ({ page }) => {
  await login(page);
  await newTask(page, 'Shree Traders');
  await modal(page).getByLabel('Task Description').fill('Lift stops between floors');
  await choose(page, 'Allocate To', 'MEENA');
  await choose(page, 'Task type', 'Complaint');
  await save(page);

  const message = page.getByRole('textbox', { name: 'Message' });
  await message.fill('It stops on the third');
  await editFromChat(page);
  await modal(page).getByRole('button', { name: 'Close' }).click();
  await page.getByRole('button', { name: 'Stay', exact: true }).click();
  await modal(page).getByRole('button', { name: 'Back' }).click();
  await expect(message).toHaveValue('It stops on the third');
  await editFromChat(page);
  await modal(page).getByRole('button', { name: 'Close' }).click();
  await page.getByRole('button', { name: 'Leave', exact: true }).click();
  await page.getByRole('button', { name: 'Yes' }).click();
  const code = page.getByPlaceholder('Enter OTP Here...');
  await code.fill('12');
  await page.getByRole('button', { name: 'Ok' }).click();
  await expect(page.getByText('Invalid OTP')).toBeVisible();
  const number = await modal(page).getByLabel('Task No').innerText();
  const [sent] = await outbox(page, `closes complaint ${number}`);
  await code.fill(/^\d+/.exec(sent.text)?.[0] ?? '');
  await code.press('Enter');
  await expect(page).toHaveURL(/new-task-in/);

  await page.getByRole('button', { name: 'My task' }).click();
  await page.getByText('* My Allocations').click();
  await page.getByRole('button', { name: /Lift stops.*Closed/ }).click();
  await editFromChat(page);
  await expect(modal(page).getByText('Closed by RAVI')).toBeVisible();
  const open = modal(page).getByRole('button', { name: 'Open', exact: true });
  const refused = { STATUS: 'error', MESSAGE: 'Not now.' };
  await page.route('**/opencheckin.php', route => route.fulfill({ json: refused }), { times: 1 });
  await open.click();
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect(page.getByText('Not now.')).toBeVisible();
  // The form is unlocked now, but opening the task doesn't save its text.
  await modal(page).getByLabel('Task Description').fill('Lift stops again');
  await open.click();
  await page.getByRole('button', { name: 'Leave', exact: true }).click();
  await expect(page.getByText('Task opened.')).toBeVisible();
  const told = async (): Promise<unknown[]> =>
    (await outbox(page, `Complaint No :${number}`)).map(({ to, text }) => [to, /has been \w+/.exec(text)?.[0]]);
  await expect.poll(told).toEqual([
    [sent.to, 'has been opened'],
    [sent.to, 'has been closed'],
  ]);
});

test('a task open on two devices keeps the changes made on both, until one of them closes it', async ({
  page,
  browser,
}) => {
  const desk = await (await browser.newContext()).newPage();
  await login(page);
  await newTask(page, 'Kapoor Traders');
  await modal(page).getByLabel('Task Description').fill('Order the spare seals');
  await choose(page, 'Allocate To', 'RAVI');
  await save(page);
  await login(desk);
  await desk.getByText('Order the spare seals').click();
  await editFromChat(desk);
  await editFromChat(page);
  const update = (device: Page): Promise<void> => modal(device).getByRole('button', { name: 'Update' }).click();

  await choose(page, 'Allocate To', 'MEENA');
  await update(page);
  await expect(modal(page)).toHaveCount(0);
  const text = modal(desk).getByLabel('Task Description');
  await text.fill('Order the spare seals today');
  await update(desk);
  await expect(modal(desk)).toHaveCount(0);
  await editFromChat(page);
  await expect(modal(page).getByLabel('Task Description')).toHaveValue('Order the spare seals today');
  await expect(modal(page).getByRole('button', { name: /^Allocate To/ })).toContainText('MEENA');

  await editFromChat(desk);
  await text.fill('Order the spare seals by noon');
  await modal(page).getByRole('button', { name: 'Close' }).click();
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect(page).toHaveURL(/new-task-in/);
  await update(desk);
  await expect(desk.getByText('This record was closed meanwhile.')).toBeVisible();
  await expect(text).toHaveValue('Order the spare seals by noon');
});
