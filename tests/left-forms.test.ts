import { expect, Page, test } from '@playwright/test';
import { login, ready, tenants } from './login';

/** The phone closes the app behind another one. */
async function close(page: Page): Promise<void> {
  await page.evaluate(async () => {
    Object.defineProperty(document, 'hidden', { value: true });
    document.dispatchEvent(new Event('visibilitychange'));
    // By then the forms are stored.
    await navigator.locks.request('velmora-lists', () => undefined);
  });
  await page.close();
}

test("a beat's visit comes back where the app is opened again, and to another one only with what was entered", async ({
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
  // The form has begun by then.
  await expect(page.getByRole('button', { name: /^Current Call Type/ })).toContainText('Service');
  await expect(shown).toBeHidden();
  await page.goto('/checkin');
  await expect(shown).toBeVisible();
  await visit('New range shown');
  await fromDashboard();
  await expect(page.getByLabel('Remarks')).toHaveValue('New range shown');
});

test('an expense that was typed before midnight comes back after it, with the new day', async ({ page, context }) => {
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
