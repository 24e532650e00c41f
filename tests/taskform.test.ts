import { expect, Page, Request, test } from '@playwright/test';
import { login, pick, press } from './login';

const searchField = (page: Page) => page.getByRole('searchbox');
const asks = (page: Page, search: string): Promise<Request> =>
  page.waitForRequest(
    request =>
      request.url().endsWith('unvSearch_new.php') &&
      new URLSearchParams(request.postData() ?? '').get('search') === search,
  );

test('a task is saved from the form, then changed, closed and opened again from the search', async ({
  page,
  context,
}) => {
  const remark = 'Paint 50% of the racks & doors #2';
  await login(page);
  await page.goto('/task-in');
  const saidToSave = async (text: string): Promise<void> => {
    await press(page, 'Save');
    await expect(page.getByText(text).last()).toBeVisible();
  };
  await saidToSave('Please select Party.');
  await press(page, /^Select Party/);
  await pick(page, 'Lotus Traders');
  await saidToSave('Please select user to allocate task.');
  await press(page, /^Allocate To/);
  await pick(page, 'AMIT');
  await press(page, /^Followup User/);
  for (const name of ['ADMIN', 'SUNIL', 'Done']) await pick(page, name);
  await saidToSave('Please enter Remark.');
  await page.getByLabel('Remarks').fill(remark);
  await context.setOffline(true);
  await saidToSave('Internet not connected');
  await context.setOffline(false);
  await press(page, 'Retry');
  await expect(page.getByText('Task saved successfully')).toBeVisible();
  await expect(page).not.toHaveURL(/task-in$(?<!new-task-in)/);

  const told = async (): Promise<unknown[]> => {
    const messages = (await (await page.request.get('/outbox.json')).json()) as { channel: string; text: string }[];
    return messages.filter(({ text }) => text.includes(`Remark : ${remark}\n Party : Lotus Traders`));
  };
  await expect.poll(async () => (await told()).length).toBe(4);

  await page.goto('/unvsearch');
  await searchField(page).fill('50% of the racks & doors #2');
  const found = page.getByRole('button', { name: 'Paint 50%' });
  await expect(found).toContainText('( TASK )');
  await found.click();
  await page.getByLabel('Task Description').fill(`${remark}, twice`);
  await press(page, 'Update');
  await expect(found).toContainText('twice');

  for (const [button, mark] of [
    ['Close', '( CLOSE )'],
    ['Open', '( TASK )'],
  ]) {
    const again = asks(page, '50% of the racks & doors #2');
    await found.click();
    await page.locator('app-addtask-modal').getByRole('button', { name: button, exact: true }).click();
    await press(page, 'Yes');
    await again;
    await expect(found).toContainText(mark);
  }
});

test('the search shows only results for the text in its field', async ({ page }) => {
  const release: Record<string, (rows: string[] | undefined) => void> = {};
  await page.route('**/unvSearch_new.php', async route => {
    const search = new URLSearchParams(route.request().postData() ?? '').get('search') ?? '';
    const rows = await new Promise<string[] | undefined>(done => (release[search] = done));
    const DATA = rows?.map(REMARKS => ({ SNO: REMARKS, REMARKS }));
    await (DATA ? route.fulfill({ json: { STATUS: 'success', DATA } }) : route.abort()).catch(() => undefined);
  });
  const answer = async (search: string, rows?: string[]): Promise<void> => {
    await expect.poll(() => Object.keys(release)).toContain(search);
    release[search](rows);
  };
  await login(page);
  await page.goto('/unvsearch');
  await expect(searchField(page)).toBeFocused();

  await page.keyboard.type('ab', { delay: 300 });
  await expect.poll(() => Object.keys(release)).toEqual(['ab']);
  await page.keyboard.type('c');
  await answer('abc', ['Task of abc']);
  await expect(page.getByText('Task of abc')).toBeVisible();
  release['ab'](['Task of ab']);
  await page.waitForTimeout(300);
  await expect(page.getByText('Task of abc')).toBeVisible();

  await page.keyboard.type('d');
  await answer('abcd');
  await expect(page.getByText('An error occurred while fetching data')).toBeVisible();
  await press(page, 'OK');
  await expect(page.getByText('Task of abc')).toBeHidden();
  await expect(searchField(page)).toHaveValue('abcd');

  await searchField(page).fill('late');
  await expect.poll(() => Object.keys(release)).toContain('late');
  await press(page, 'Clear Filter');
  release['late'](['Task of late']);
  await expect(searchField(page)).toHaveValue('');
  await page.waitForTimeout(300);
  await expect(page.getByText('Task of late')).toBeHidden();
  await expect(page.getByText('Tasks of all dates are searched')).toBeVisible();
});
