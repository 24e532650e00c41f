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
    const field = page.locator('.field', { has: page.locator(':focus') });
    const isShown = (element: Element): boolean => {
      const { left, top, bottom } = element.getBoundingClientRect();
      return [top + 1, bottom - 1].every(y => element.contains(document.elementFromPoint(left + 20, y)));
    };
    await expect.poll(() => field.evaluate(isShown), label).toBe(true);
  }
});
