import { expect, test } from '@playwright/test';
import { login } from './login';

test('the bottom bar touches the bottom edge and marks the page', async ({ page }) => {
  await login(page);
  const strip = page.getByRole('navigation');
  const home = strip.getByRole('button', { name: 'Home' });
  await expect(home).toHaveAttribute('aria-current', 'page');
  const [bar, height] = [await strip.boundingBox(), page.viewportSize()?.height];
  expect(bar && bar.y + bar.height).toBe(height);
  await home.click();
  await expect(page).toHaveURL(/new-task-in/);

  await page.route('**/*.js', async route => {
    await new Promise(done => setTimeout(done, 1000));
    await route.continue();
  });
  await strip.getByRole('button', { name: 'Search' }).click();
  await expect(page.getByRole('progressbar', { name: 'Loading' })).toBeVisible();
  await expect(page).toHaveURL(/unvsearch/);
  await expect(page.getByRole('progressbar', { name: 'Loading' })).toHaveCount(0);
});

test('a double tap opens one menu, and Back closes it before it leaves the app', async ({ page }) => {
  await login(page);
  const menus = page.locator('app-popover');
  await page.getByRole('button', { name: 'Main menu' }).dblclick();
  await expect(menus.getByRole('button', { name: 'Logout' })).toBeVisible();
  await page.evaluate(() => history.back());
  await expect(menus).toHaveCount(0);
  await expect(page).toHaveURL(/new-task-in/);
  await page.evaluate(() => history.back());
  await expect(page).toHaveURL('about:blank');
});

test('a filled task form asks before it is left', async ({ page }) => {
  await login(page);
  await page.goto('/task-in');
  const remark = page.getByLabel('Remarks');
  await remark.fill('Seal is worn');
  await page.getByRole('button', { name: 'Task Dashboard' }).click();
  await page.getByRole('button', { name: 'Stay' }).click();
  await expect(remark).toHaveValue('Seal is worn');
  await page.getByRole('button', { name: 'Back' }).click();
  await page.getByRole('button', { name: 'Leave' }).click();
  await expect(page).toHaveURL(/new-task-in/);
});

test('a form asks at every Back, also after the user chose Stay', async ({ page }) => {
  await login(page);
  await page.getByRole('button', { name: 'Parties' }).click();
  const remark = page.locator('app-newparty [name="remark"]');
  await remark.fill('Closed on Mondays');
  for (let time = 0; time < 3; time++) {
    await page.evaluate(() => history.back());
    await page.getByRole('button', { name: 'Stay' }).click();
    await expect(page.locator('ion-alert')).toHaveCount(0);
    // The browser has already gone back. The page restores its own address a moment later.
    await expect(page).toHaveURL(/newparty/);
  }
  await expect(remark).toHaveValue('Closed on Mondays');
  await page.evaluate(() => history.back());
  await page.getByRole('button', { name: 'Leave' }).click();
  await expect(page).toHaveURL(/new-task-in/);
});
