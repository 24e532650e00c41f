import { expect, test } from '@playwright/test';
import { login, tenants } from './login';

for (const [edition, tenant] of Object.entries(tenants)) {
  test(`a user logs in to ${edition}`, async ({ page }) => {
    await login(page, tenant);
    await expect(page.locator('ion-app')).toHaveAttribute('data-edition', edition);
  });
}
