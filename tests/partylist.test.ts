import { expect, Page, test } from '@playwright/test';
import { login, tenants } from './login';

/** Opens the picker as a page of the app does. */
const openPicker = (page: Page): Promise<void> =>
  page.evaluate(() => {
    history.pushState({}, '', '/partylist');
    dispatchEvent(new PopStateEvent('popstate'));
  });

test('a party is found by scrolling or typing, and picked with the keyboard', async ({ page }) => {
  await login(page);
  await openPicker(page);
  await expect(page.getByText(/Loaded 100 of 3\d\d/)).toBeVisible();
  await page.getByRole('button', { name: 'Address' }).nth(99).scrollIntoViewIfNeeded();
  await expect(page.getByText(/Loaded 200 of 3\d\d/)).toBeVisible();

  const search = page.getByRole('searchbox');
  await expect(search).toBeFocused();
  await search.fill('modelwala h');
  await expect(page.locator('mark').first()).toHaveText('Modelwala H');
  // If Enter is held down too long, it moves to the first row, but doesn't pick it.
  await page.keyboard.down('Enter');
  await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');
  await expect(page.getByRole('button', { name: 'Modelwala H' }).first()).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL(/new-task-in/);
});

test('stored parties stay available offline, and a failed reload can be retried', async ({ page, context }) => {
  await login(page, tenants.MARKETING);
  await openPicker(page);
  const search = page.getByRole('searchbox');
  await search.fill('kap');
  const party = page.getByRole('button', { name: 'Kapoor' }).first();
  await expect(party).toBeVisible();
  await context.setOffline(true);
  await page.getByRole('button', { name: 'Reload parties' }).click();
  await expect(page.getByText('Internet not connected')).toBeVisible();
  await expect(party).toBeVisible();
  await context.setOffline(false);
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByText('Internet not connected')).toBeHidden();
  await expect(party).toBeVisible();
});
