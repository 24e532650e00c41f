import { expect, Page, test } from '@playwright/test';
import type { QueueKey } from '../src/session/storage';
import { login, logout, scriptsOf, tenants } from './login';

/** Puts entries into a queue, as the offline pages do, and opens Sync Data. */
async function record(page: Page, key: QueueKey, entries: object[]): Promise<void> {
  await page.evaluate(
    ([name, list]) =>
      new Promise<void>((done, failed) => {
        const opened = indexedDB.open('velmora');
        opened.onsuccess = () => {
          const change = opened.result.transaction('main', 'readwrite');
          change.objectStore('main').put(list, name);
          change.oncomplete = () => done();
          change.onerror = failed;
        };
      }),
    [key, entries] as const,
  );
  await page.goto('/syncdata');
}

const visits = ['Adel Traders', 'Kapoor Traders', 'Verma Traders'].map((PARTY, i) => ({
  PARTY,
  SNO_LOCAL: 1767580000000 + i,
  FOLLOWDT: '12-JAN-2026',
  DT: '05-JAN-2026',
  dttm: '05-JAN-2026 9:07',
}));

const queue = (page: Page, name: string) => page.getByRole('table', { name });
const upload = (page: Page) => page.getByRole('button', { name: 'Upload', exact: true });

test("a user's offline queue survives a logout and another user's login", async ({ page }) => {
  await login(page, tenants.SUPERVISOR, 'meena');
  await record(page, 'formData', visits);
  await expect(queue(page, 'Offline Check-Ins').getByText('Kapoor Traders')).toBeVisible();
  await logout(page);
  await login(page, tenants.SUPERVISOR, 'amit');
  await page.goto('/syncdata');
  await expect(page.getByText('Nothing waits for upload.')).toBeVisible();
  await logout(page);
  await login(page, tenants.SUPERVISOR, 'meena');
  await page.goto('/syncdata');
  await expect(queue(page, 'Offline Check-Ins').getByRole('row')).toHaveCount(4);
});

test('an interrupted upload that is repeated stores every visit once', async ({ page }) => {
  await login(page, tenants.SUPERVISOR, 'sunil');
  await record(page, 'formData', visits);
  let cut = false;
  await page.route('**/visitat_receipt_offline.php', async route => {
    if (cut) return route.continue();
    cut = true;
    await route.fetch();
    await route.abort();
  });
  await upload(page).click();
  await expect(page.getByText('Unable to Save Check-ins.')).toBeVisible();
  await upload(page).click();
  await expect(page.getByText('3 of 3 Check-ins saved')).toBeVisible();
  await expect(page.getByRole('row', { name: /Checkout Detail 3/ })).toBeVisible();
  await expect(queue(page, 'Offline Check-Ins')).toBeHidden();
});

test('Sync downloads every list, and keeps them without a network', async ({ page, context }) => {
  await login(page, tenants.MARKETING, 'farah');
  await page.goto('/syncdata');
  await page.getByRole('button', { name: 'Sync', exact: true }).click();
  await expect(page.getByLabel('Done')).toHaveCount(15);
  await context.setOffline(true);
  await page.getByRole('button', { name: 'Sync', exact: true }).click();
  await expect(page.getByLabel('Failed')).toHaveCount(15);
  await context.setOffline(false);
  await page.reload();
  await expect(page.getByRole('row', { name: /Party 3\d\d/ })).toBeVisible();
  await expect(page.getByLabel('Done')).toHaveCount(15);
});

test('parties upload before their visits, and a refused visit stays marked Failed', async ({ page }) => {
  await login(page, tenants.MARKETING, 'leela');
  const [visit] = visits;
  await record(page, 'formData', [
    { ...visit, PARTY: 'kapoor  traders' },
    { ...visit, SNO_LOCAL: 5, PARTY: 'Nobody' },
  ]);
  await record(page, 'partyFormData', [{ party: 'kapoor  traders', phone: '9811122233' }]);
  await upload(page).click();
  await expect(queue(page, 'Offline Parties')).toBeHidden();
  await expect(queue(page, 'Offline Check-Ins').getByRole('row', { name: /Nobody .* Failed/ })).toBeVisible();
  await expect(queue(page, 'Offline Check-Ins').getByRole('row')).toHaveCount(2);
});

test('the supervisor edition uploads a queued beat plan', async ({ page, request }) => {
  const { ask } = await scriptsOf(request, 'imran', tenants.SUPERVISOR);
  const plans = async (): Promise<unknown[]> =>
    (await ask('beatPlan.php', { data: '', mode: 'LIST' })).DATA.filter(
      ({ BEATNM }: { BEATNM: string }) => BEATNM === 'Night round',
    );
  await login(page, tenants.SUPERVISOR, 'imran');
  await record(page, 'vts_beatplan', [
    { party: 'Tolstoy Books', bname: 'Night round', day: 'MON', usr: 'IMRAN', orderby: 1, entusr: 'IMRAN' },
  ]);
  await page.getByRole('button', { name: 'Upload Beat Plan' }).click();
  await expect(queue(page, 'Offline Beat Plans')).toBeHidden();
  expect(await plans()).toHaveLength(1);
});

test('a device switched off right after login still knows whose queue it holds', async ({ page }) => {
  await login(page, tenants.SUPERVISOR, 'joseph');
  await record(page, 'formData', visits);
  // The browser only writes `localStorage` to the disk seconds later, so it is lost here.
  await page.evaluate(() => localStorage.clear());
  await page.goto('/');
  await expect(page).toHaveURL(/new-task-in/);
  await logout(page);
  await login(page, tenants.SUPERVISOR, 'joseph');
  await page.goto('/syncdata');
  await expect(queue(page, 'Offline Check-Ins').getByRole('row')).toHaveCount(4);
});

test('a tab uploads nothing after another user has logged in in a second tab', async ({ page, context }) => {
  const other = await context.newPage();
  await other.goto(`/login?id=${tenants.COMPLAINT}`);
  await login(page, tenants.SUPERVISOR, 'ravi');
  await record(page, 'formData', visits);
  await expect(upload(page)).toBeVisible();
  const uploads: string[] = [];
  context.on('request', request => void (request.url().includes('_offline.php') && uploads.push(request.url())));

  await other.getByLabel('Username').fill('farah');
  await other.getByLabel('Password').fill('demo123');
  await other.keyboard.press('Enter');
  await expect(other).toHaveURL(/new-task-in/);
  await record(other, 'formData', visits.slice(0, 1));
  // The first tab continues as the user to whom the device belongs now.
  await expect(page).toHaveURL(/new-task-in/);
  await expect(page.locator('ion-app')).toHaveAttribute('data-edition', 'COMPLAINT');
  expect(uploads).toEqual([]);

  await logout(page);
  await login(page, tenants.SUPERVISOR, 'ravi');
  await page.goto('/syncdata');
  await expect(queue(page, 'Offline Check-Ins').getByRole('row')).toHaveCount(4);
});

test('a task and a message whose responses were lost are stored once', async ({ page, request }) => {
  const lost: string[] = [];
  for (const script of ['visitat_task.php', 'chatsave.php']) {
    await page.route(`**/${script}`, async route => {
      if (lost.includes(script)) return route.continue();
      lost.push(script);
      await route.fetch();
      await route.abort();
    });
  }
  const twice = async (button: string): Promise<void> => {
    const before = lost.length;
    await page.getByRole('button', { name: button, exact: true }).click();
    await expect(page.getByText('Something went wrong.').last()).toBeVisible();
    expect(lost).toHaveLength(before + 1);
    await page.getByRole('button', { name: button, exact: true }).click();
  };
  const pick = (text: string) => page.locator('app-partylist').getByText(text, { exact: true }).first().click();
  const { ask } = await scriptsOf(request, 'sunil');

  await login(page, tenants.TASK, 'sunil');
  await page.goto('/task-in');
  await page.getByRole('button', { name: /^Select Party/ }).click();
  await pick('Lotus Traders');
  await page.getByRole('button', { name: /^Allocate To/ }).click();
  await pick('SUNIL');
  await page.getByLabel('Remarks').fill('Oil the gate');
  await twice('Save');
  await expect(page.getByText('Task saved successfully')).toBeVisible();
  const { DATA } = await ask('unvSearch_new.php', { search: 'Oil the gate' });
  expect(DATA).toHaveLength(1);

  await page.goto('/new-task-in');
  await page.getByRole('button', { name: /^Oil the gate/ }).click();
  await expect(page).toHaveURL(/chat/);
  await page.getByRole('textbox', { name: 'Message' }).fill('Which oil?');
  await twice('Send');
  await expect(page.getByRole('textbox', { name: 'Message' })).toHaveValue('');
  const data = JSON.stringify({ CALLNO: { COMPLAINT_NO: DATA[0].COMPLAINT_NO } });
  const [today] = await ask('chatdet.php', { data });
  expect(today.data).toHaveLength(1);
});
