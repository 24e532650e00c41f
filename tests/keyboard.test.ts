import { expect, test } from '@playwright/test';
import { login } from './login';

const forms = [
  ['task-in', 'Remarks'],
  ['beatplan', 'Visit Day'],
  ['expenses', 'Description of bills'],
  ['resetpwd', 'Confirm Password'],
];

test("a phone's keyboard leaves the field in view, with its label, above Save", async ({ page }) => {
  await login(page);
  for (const [route, label] of forms) {
    await page.setViewportSize({ width: 390, height: 844 });
    await page.goto(`/${route}`);
    await page.getByLabel(label, { exact: true }).tap();
    await page.setViewportSize({ width: 390, height: 450 });
    const save = page.getByRole('button', { name: 'Save' });
    const field = page.locator('.field', { has: page.locator(':focus') });
    await expect(async () => {
      const [covering, covered] = [await save.boundingBox(), await field.boundingBox()];
      expect(covered!.y, label).toBeGreaterThan(56);
      expect(covered!.y + covered!.height, label).toBeLessThan(covering!.y);
    }).toPass({ timeout: 5000 });
  }
});
