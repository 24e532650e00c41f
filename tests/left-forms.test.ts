import { expect, Page, test } from '@playwright/test';
import { login, ready, tenants } from './login';

/** Simulates a phone that closes the app while another app is in front. */
async function close(page: Page): Promise<void> {
  await page.evaluate(async () => {
    Object.defineProperty(document, 'hidden', { value: true });
    document.dispatchEvent(new Event('visibilitychange'));
    // Waits until the forms are stored.
    await navigator.locks.request('velmora-lists', () => undefined);
  });
  await page.close();
}

test('an interrupted beat visit returns with its page, and from the dashboard only if it has text', async ({
  page,
  context,
}) => {
  await login(page, tenants.MARKETING, 'ravi');
  await ready(page);
  const party = 'Connaught Stationers';
  const visit = async (remark = ''): Promise<void> => {
    const beat = await context.newPage();
    await beat.goto('/beatvisit');
    await beat.getByRole('button', { name: 'Select Beat' }).click();
    await beat.locator('app-lists').getByText('Janpath MON').click();
    await beat.locator('article', { hasText: party }).getByRole('button', { name: 'VISIT' }).click();
    await expect(beat.locator('app-checkin').getByText(party)).toBeVisible();
    await beat.getByLabel('Remarks').fill(remark);
    await close(beat);
  };
  const shown = page.locator('app-checkin').getByText(party);
  const fromDashboard = async (): Promise<void> => {
    await page.goto('/dashboard');
    await page.getByRole('button', { name: /^Check-In/ }).click();
  };

  await visit();
  await fromDashboard();
  // Waits until the form has its default values.
  await expect(page.getByRole('button', { name: /^Current Call Type/ })).toContainText('Service');
  await expect(shown).toBeHidden();
  await page.goto('/checkin');
  await expect(shown).toBeVisible();
  await visit('New range shown');
  await fromDashboard();
  await expect(page.getByLabel('Remarks')).toHaveValue('New range shown');
});

test('an expense typed before midnight is restored after it with the new date', async ({ page, context }) => {
  await context.clock.install({ time: new Date('2030-01-05T23:50') });
  await login(page, tenants.DORVIK, 'farah');
  await ready(page);
  const night = await context.newPage();
  await night.goto('/expenses');
  await night.getByLabel('Merchant Name').fill('Hotel Sun');
  await expect(night.getByRole('button', { name: /^Date/ })).toContainText('05-JAN-2030');
  await close(night);
  await context.clock.setSystemTime(new Date('2030-01-06T00:20'));
  await page.goto('/expenses');
  await expect(page.getByLabel('Merchant Name')).toHaveValue('Hotel Sun');
  await expect(page.getByRole('button', { name: /^Date/ })).toContainText('06-JAN-2030');
});
