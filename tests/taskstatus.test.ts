import { expect, Page, Request, test } from '@playwright/test';
import { login, scriptsOf, tenants } from './login';

const desktop = { viewport: { width: 1440, height: 900 }, isMobile: false, hasTouch: false };

const fieldsOf = (request: Request): URLSearchParams => new URLSearchParams(request.postData() ?? '');
const texts = (page: Page): Promise<string[]> => page.locator('app-task-table .task strong').allInnerTexts();

async function report(page: Page, name: string): Promise<void> {
  await page.getByRole('button', { name: 'Reports' }).click();
  await page.getByRole('button', { name }).click();
}

test('a task is changed twice from its card, and the list shows the second change', async ({ page }) => {
  await login(page, tenants.TASK, 'admin');
  await page.getByRole('button', { name: 'Status' }).click();
  const card = page.locator('app-partylist');
  const text = page.locator('app-addtask-modal').getByLabel('Task Description');
  await page.locator('app-card-list').getByRole('button', { name: 'Repair cold room door' }).first().click();
  for (const [before, after] of [
    ['Repair cold room door', 'Repair both doors'],
    ['Repair both doors', 'Repair both doors today'],
  ]) {
    await card.getByRole('button', { name: 'Edit task' }).click();
    await expect(text).toHaveValue(before);
    await text.fill(after);
    await page.getByRole('button', { name: 'Update', exact: true }).click();
    await expect(card.getByRole('heading', { name: after, exact: true })).toBeVisible();
  }
  await card.getByRole('button', { name: 'Back' }).click();
  await expect(page.getByRole('button', { name: 'Repair both doors today' })).toBeVisible();
});

test.describe('on a tablet', () => {
  test.use({ ...desktop, viewport: { width: 820, height: 1100 } });

  test('the cards can be sorted and filtered, and cover the whole date range', async ({ page }) => {
    await login(page, tenants.TASK, 'admin');
    const range = page.waitForRequest('**/taskStatus.php');
    // The button is tapped before the response with the range of all tasks arrives.
    await page.route('**/taskUsrMinDt.php', async route => {
      await page.getByRole('button', { name: 'Get Data' }).click();
      await page.unroute('**/taskUsrMinDt.php');
      await route.continue().catch(() => undefined);
    });
    await page.getByRole('button', { name: 'Status' }).click();
    const asked = fieldsOf(await range);
    expect(asked.get('fdt')).not.toBe(asked.get('tdt'));

    const dates = page.locator('app-task-table dl div:first-child dd');
    const over = page.getByRole('button', { name: 'Target Over' });
    await over.click();
    await over.click();
    await expect(over).toHaveAttribute('aria-pressed', 'true');
    const days = (await dates.allInnerTexts()).map(Date.parse);
    expect(days[0]).toBe(Math.min(...days));

    const filter = page.getByRole('button', { name: 'Project / Department' });
    await filter.click();
    await page.locator('app-lists tbody tr').first().click();
    await expect(filter).toHaveAttribute('aria-pressed', 'true');
    expect(new Set(await page.locator('app-task-table .party').allInnerTexts()).size).toBe(1);
  });
});

test.describe('on a desktop', () => {
  test.use(desktop);

  test('a status list is sorted, filtered and printed as shown', async ({ page, context, request }) => {
    await login(page, tenants.TASK, 'admin');
    await page.getByRole('button', { name: 'Status' }).click();
    await expect(page.getByRole('row', { name: 'Fix pump at west gate' }).first()).toBeVisible();
    const all = await texts(page);

    const over = page.locator('tbody td:nth-child(7)');
    const sortOver = page.getByRole('columnheader', { name: 'Over' }).first().getByRole('button');
    await sortOver.click();
    await sortOver.click();
    await expect(over.first()).toHaveText(/[1-9]/);
    const days = (await over.allInnerTexts()).map(Number);
    expect(days).toEqual([...days].sort((a, b) => b - a));
    await page.getByText('Inactive', { exact: true }).click();
    await expect.poll(async () => (await texts(page)).length).toBeLessThan(all.length);
    const shown = await texts(page);

    const printed = context.waitForEvent('request', sent => sent.url().endsWith('taskStatusPdf.php'));
    await report(page, 'Pdf Report');
    const rows = JSON.parse(fieldsOf(await printed).get('DATA') ?? '') as { REMARKS: string }[];
    expect(rows.map(({ REMARKS }) => REMARKS)).toEqual(shown);

    const file = page.waitForEvent('download');
    await report(page, 'Excel Report');
    expect((await file).suggestedFilename()).toBe('My_Pendency.xlsx');

    await report(page, 'E-Mail');
    await expect(page.getByText('E-Mail Sent Successfully')).toBeVisible();
    await page.getByRole('button', { name: 'OK' }).click();
    const outbox = (await (await request.get('/outbox.json')).json()) as { to: string; text: string }[];
    const mail = outbox.find(({ text }) => text.startsWith('Tasks of ADMIN'));
    expect(mail?.text.split('\n').slice(1)).toEqual(
      shown.map((text, i) => expect.stringContaining(`${i + 1}. ${text}`)),
    );

    await page.getByRole('button', { name: 'Project / Department' }).click();
    const project = page.locator('app-lists tbody tr').first();
    const name = await project.locator('td').last().innerText();
    await project.click();
    await expect(page.locator('app-lists')).toHaveCount(0);
    const parties = await page.locator('app-task-table .party').allInnerTexts();
    expect(new Set([...parties, `(${name})`]).size).toBe(1);
  });

  test('the list shows the user chosen last, even if an older response comes later', async ({ page }) => {
    await login(page, tenants.TASK, 'admin');
    const release: Record<string, () => void> = {};
    await page.route('**/taskStatus.php', async route => {
      const usr = fieldsOf(route.request()).get('usr') ?? '';
      await new Promise<void>(done => (release[usr] = done));
      const PENDING_DATA = [{ REMARKS: `Task of ${usr}`, USR: usr }];
      await route.fulfill({ json: { PENDING_DATA } }).catch(() => undefined);
    });
    await page.getByRole('button', { name: 'Status' }).click();
    await expect.poll(() => Object.keys(release)).toEqual(['ADMIN']);
    await page.getByRole('button', { name: 'Filter by User' }).click();
    await page.locator('app-partylist').getByRole('row', { name: 'MEENA' }).click();
    await expect.poll(() => Object.keys(release)).toEqual(['ADMIN', 'MEENA']);
    release['MEENA']();
    await expect(page.getByText('Task of MEENA')).toBeVisible();
    release['ADMIN']();
    await page.waitForTimeout(300);
    await expect(page.getByText('Task of MEENA')).toBeVisible();
    await expect(page.getByRole('heading', { name: 'Task Status (MEENA)' })).toBeVisible();
  });
});

test('the counts open their tasks, and the summary of all users is printed', async ({ page, context }) => {
  await login(page, tenants.TASK, 'admin');
  await page.getByRole('button', { name: 'Tasks Dashboard' }).click();
  const pending = page.locator('app-taskdash').getByRole('button', { name: 'Pending' });
  const count = Number((await pending.innerText()).match(/\d+/));
  expect(count).toBeGreaterThan(0);
  await pending.click();
  await expect(page.locator('app-taskdash-det article')).toHaveCount(count);
  await page.locator('app-taskdash-det').getByRole('button', { name: 'Back' }).click();

  await page.getByRole('button', { name: 'Summary', exact: true }).click();
  await page.getByRole('button', { name: 'MEENA' }).click();
  await expect(page.getByText(/Last Read : MEENA on \d/)).toBeVisible();
  const shown = page.waitForEvent('popup');
  const printed = context.waitForEvent('response', response => response.url().startsWith('blob:'));
  await page.getByRole('button', { name: 'Summary PDF Report' }).click();
  await shown;
  expect((await printed).headers()['content-type']).toBe('application/pdf');
});

test("only administrators see others' tasks, and a list is mailed only to its user", async ({ request }) => {
  const [admin, ravi] = [await scriptsOf(request, 'ADMIN'), await scriptsOf(request, 'RAVI')];
  const asked = { fdt: '01-JAN-2021', tdt: '31-DEC-2099', usr: 'MEENA' };
  for (const script of ['taskStatus.php', 'taskDashboard.php', 'taskUsrMinDt.php']) {
    expect((await ravi.ask(script, asked)).STATUS).toBe('error');
    expect((await admin.ask(script, asked)).STATUS).toBeUndefined();
  }
  expect((await ravi.ask('taskDashAll.php', asked)).STATUS).toBe('error');
  const [{ PENDING_CNT, NEW_TASK_CNT, NEW_CHAT_DETAILS }] = (await ravi.ask('taskDashboard.php', { ...asked, usr: '' }))
    .COUNTS_DATA;
  expect([PENDING_CNT, NEW_TASK_CNT > 0, NEW_CHAT_DETAILS[0].NEWCHATDET.length > 0]).toEqual([0, true, true]);

  const form = { usr: 'RAVI', to: 'stranger@elsewhere.example', data: '[]' };
  expect((await request.post('/mail/tesmar/taskStatusMail.php', { form })).status()).toBe(403);
});
