import { expect, Page, test } from '@playwright/test';
import type { QueueKey } from '../src/session/storage';
import { login, logout, tenants } from './login';

/** Puts entries into a queue, as the offline pages leave them, and opens Sync Data. */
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

test('a full queue waits for its user through a logout and another login', async ({ page }) => {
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

test('an upload that is cut off and repeated brings every visit once', async ({ page }) => {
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

test('parties go first, their visits follow, and a refused visit stays with its mark', async ({ page }) => {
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
