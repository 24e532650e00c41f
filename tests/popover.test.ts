import { expect, Page, test } from '@playwright/test';
import { login, tenants } from './login';

async function choose(page: Page, entry: string): Promise<void> {
  await page.getByRole('button', { name: 'Main menu' }).click();
  await page.locator('app-popover').getByRole('button', { name: entry }).click();
}

test('the main menu opens without a network, and explains the icons', async ({ page, context }) => {
  await login(page);
  await page.waitForLoadState('networkidle');
  await context.setOffline(true);
  await choose(page, 'Information');
  await expect(page.getByText('Task Status + Performance')).toBeVisible();
  await page.getByRole('button', { name: 'App Options' }).click();
  await expect(page.locator('app-popover')).toHaveCount(0);
});

test('the main menu opens Sync Data and Change Mode', async ({ page }) => {
  await login(page, tenants.OPTION);
  await choose(page, 'Sync Data');
  await expect(page).toHaveURL(/syncdata/);
  // As long as the menu is open, Back would only close it.
  await expect(page.locator('app-popover')).toHaveCount(0);
  await page.goBack();
  await choose(page, 'Change Mode');
  await expect(page).toHaveURL(/app-opt/);
  await expect(page.locator('app-popover')).toHaveCount(0);
});

test('Reload Settings closes the menu and logs in again, and Logout asks first', async ({ page }) => {
  await login(page);
  const again = page.waitForRequest(/lgwebdlr\.php/);
  const parties = page.waitForResponse(/devparty\.php/);
  await choose(page, 'Reload Settings');
  await again;
  await parties;
  await expect(page.locator('app-popover, ion-loading')).toHaveCount(0);

  await choose(page, 'Logout');
  await expect(page.getByText('Do you really want to logout?')).toBeVisible();
  await page.getByRole('button', { name: 'No', exact: true }).click();
  await expect(page.locator('ion-alert')).toHaveCount(0);
  await page.locator('app-popover').getByRole('button', { name: 'Logout' }).click();
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect(page).toHaveURL(/login/);
  await expect(page.getByLabel('Username')).toHaveValue('');
  await expect(page.locator('app-popover')).toHaveCount(0);
});
