import { expect, Locator, test } from '@playwright/test';
import { login, press } from './login';

const forms = [
  ['task-in', 'Remarks'],
  ['beatplan', 'Visit Day'],
  ['expenses', 'Description of bills'],
  ['resetpwd', 'Confirm Password'],
];

/** The size of a phone's window, and the height that its keyboard leaves free. */
const windows = [
  { held: 'upright', width: 390, height: 844, free: 450 },
  { held: 'sideways', width: 667, height: 375, free: 180 },
];

for (const { held, width, height, free } of windows) {
  test(`the keyboard of a phone held ${held} leaves the field in view, with its label`, async ({ page }) => {
    await login(page);
    for (const [route, label] of forms) {
      await page.setViewportSize({ width, height });
      await page.goto(`/${route}`);
      await page.getByLabel(label, { exact: true }).tap();
      await page.setViewportSize({ width, height: free });
      const field = page.locator('.field', { has: page.locator(':focus') });
      const isShown = (element: Element): boolean => {
        const { left, top, bottom } = element.getBoundingClientRect();
        return [top + 1, bottom - 1].every(y => element.contains(document.elementFromPoint(left + 20, y)));
      };
      await expect.poll(() => field.evaluate(isShown), label).toBe(true);
    }
  });
}

/** Moves the focus to the button by Tab. */
async function tabTo(button: Locator): Promise<void> {
  await button.focus();
  await button.press('Shift+Tab');
  await button.page().keyboard.press('Tab');
  await expect(button).toBeFocused();
}

test('a page that opens is announced, and Back returns the focus of a keyboard user to the opened task', async ({
  page,
}) => {
  await login(page);
  const task = page.getByRole('button', { name: 'Fix pump at west gate' });
  await tabTo(task);
  await task.press('Enter');
  await expect(page.getByRole('status').filter({ hasText: 'TSK-AMIT-1' })).toBeAttached();
  await page.getByRole('button', { name: 'Back' }).press('Enter');
  await expect(task).toBeFocused();
  await page.keyboard.press('8');
  await expect(task, "a scanner's Enter would open the task").not.toBeFocused();
});

for (const [meanwhile, keys] of [
  ['scans', [...'890123']],
  ['scrolls by an arrow key', ['ArrowDown']],
  ['presses Tab', ['Tab']],
] as const) {
  test(`a scan does not press the button of a user who taps it, ${meanwhile} and goes back`, async ({ page }) => {
    await login(page);
    await page.getByRole('button', { name: 'Fix pump at west gate' }).click();
    for (const key of keys) await page.keyboard.press(key);
    await expect(page.getByRole('status').filter({ hasText: 'TSK-AMIT-1' })).toBeAttached();
    await page.goBack();
    // A page is announced after it could have got the focus.
    await expect(page.getByRole('status').filter({ hasText: 'Velmora' })).toBeAttached();
    await page.keyboard.type('890123');
    await page.keyboard.press('Enter');
    await page.waitForTimeout(300);
    await expect(page).toHaveURL(/new-task-in/);
  });
}

test('Enter that is still held down after Back does not open the task again', async ({ page }) => {
  await login(page);
  const task = page.getByRole('button', { name: 'Fix pump at west gate' });
  await tabTo(task);
  await task.press('Enter');
  await page.getByRole('button', { name: 'Back' }).focus();
  await page.keyboard.down('Enter');
  await expect(task).toBeFocused();
  // Pressing a key that is down already repeats it.
  await page.keyboard.down('Enter');
  await page.waitForTimeout(300);
  await expect(page).toHaveURL(/new-task-in/);
});

test('an open menu returns to its button when the tablet is turned back or the keyboard is closed', async ({
  page,
}) => {
  await login(page);
  const sideways = { width: 1180, height: 820 };
  await page.setViewportSize(sideways);
  await page.getByRole('button', { name: 'Main menu' }).click();
  const menu = page.locator('app-popover');
  await expect(menu.getByRole('button', { name: 'Logout' })).toBeInViewport({ ratio: 1 });
  const beside = await menu.boundingBox();
  for (const meanwhile of [
    { width: 820, height: 1180 },
    { width: 1180, height: 400 },
  ]) {
    await page.setViewportSize(meanwhile);
    await expect(menu).toBeInViewport({ ratio: 1 });
    await page.setViewportSize(sideways);
    await expect.poll(() => menu.boundingBox()).toEqual(beside);
  }
});

test('a menu and its button stay visible at double text size', async ({ page }) => {
  await login(page);
  await page.setViewportSize({ width: 206, height: 457 });
  await press(page, 'My task');
  await expect(page.locator('ion-popover').getByRole('button').first()).toBeInViewport({ ratio: 1 });
});

test('a number field reads a spoken, typed or pasted number correctly despite its extra characters', async ({
  page,
}) => {
  await login(page);
  const keyboard = await page.context().newCDPSession(page);
  const speak = async (text: string): Promise<void> => {
    await keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length });
    await keyboard.send('Input.insertText', { text });
  };
  const paste = (text: string): Promise<void> => page.keyboard.insertText(text);
  const type = (text: string): Promise<void> => page.keyboard.type(text);
  for (const [route, label, texts, meant] of [
    ['expenses', 'Expense Amount', ['Rs. 1,250', '1250/-'], '1250'],
    ['checkin', 'Phone', ['09811000001', '+91 98110 00001'], '9811000001'],
  ] as const) {
    await page.goto(`/${route}`);
    const field = page.getByLabel(label, { exact: true });
    for (const text of texts) {
      for (const enter of [speak, paste, type]) {
        await field.fill('');
        await enter(text);
        await expect(field, text).toHaveValue(meant);
      }
    }
  }
});

test.describe('with animations', () => {
  test.use({ contextOptions: { reducedMotion: 'no-preference' } });

  test('a menu opened while the keyboard closes is fully visible', async ({ page }) => {
    await login(page);
    const closed = page.evaluate(async () => {
      const isGrowing = (): boolean => {
        const menu = document.querySelector('ion-popover:has(app-popover)')?.shadowRoot;
        const panel = menu?.querySelector<HTMLElement>('[part=content]');
        return !!panel?.offsetWidth && panel.getBoundingClientRect().width < panel.offsetWidth;
      };
      while (!isGrowing()) await new Promise(requestAnimationFrame);
      dispatchEvent(new Event('resize'));
    });
    await page.getByRole('button', { name: 'Main menu' }).click();
    await closed;
    await expect(page.locator('app-popover')).toBeInViewport({ ratio: 1 });
  });
});
