import { expect, test } from '@playwright/test';
import { login } from './login';

test('the strip stands at the foot of a phone and marks the page', async ({ page }) => {
  await login(page);
  const strip = page.getByRole('navigation');
  const home = strip.getByRole('button', { name: 'Task Dashboard' });
  await expect(home).toHaveAttribute('aria-current', 'page');
  const [bar, height] = [await strip.boundingBox(), page.viewportSize()?.height];
  expect(bar && bar.y + bar.height).toBe(height);
  await home.click();
  await expect(page).toHaveURL(/new-task-in/);
});
