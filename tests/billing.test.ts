import { expect, Page, test } from '@playwright/test';
import { login, tenants } from './login';

async function openCounter(page: Page): Promise<void> {
  await page.goto('/dashboard');
  // While the parties load, the tile only asks the user to wait.
  await expect(async () => {
    if (!page.url().includes('kot')) {
      await page.getByRole('button', { name: 'Sale/View Order' }).click({ timeout: 1000 });
    }
    await expect(page).toHaveURL(/kot/, { timeout: 1000 });
  }).toPass();
  await expect(page.getByRole('button', { name: 'POS1' })).toBeVisible();
}

const total = (page: Page) => page.getByLabel('Grand total');
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/** Presses Tab until the control with this name has the focus. */
async function tabTo(page: Page, name: string): Promise<void> {
  const focused = () =>
    page.evaluate(() => {
      const element = document.activeElement as HTMLInputElement | null;
      return element?.ariaLabel ?? element?.labels?.[0]?.innerText ?? element?.innerText ?? '';
    });
  for (let i = 0; i < 60 && (await focused()).trim() !== name; i++) await page.keyboard.press('Tab');
  expect((await focused()).trim()).toBe(name);
}

async function scan(page: Page, ...codes: string[]): Promise<void> {
  for (const code of codes) {
    await page.keyboard.type(code);
    await page.keyboard.press('Enter');
  }
  await page.keyboard.press('Escape');
}

/** The newest message of a channel that contains the text: a printed slip, or the notice of an order. */
const sent = async (page: Page, channel: string, text: string): Promise<string> => {
  const outbox = (await (await page.request.get('/outbox.json')).json()) as { channel: string; text: string }[];
  return outbox.find(message => message.channel === channel && message.text.includes(text))?.text ?? '';
};

test('a bill is entered and paid with the keyboard alone', async ({ page }) => {
  await login(page, tenants.DORVIK, 'ravi');
  await openCounter(page);
  await tabTo(page, 'POS1');
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'POS2' }).focus();
  await page.keyboard.press('Enter');
  await expect(button(page, 'POS2')).toBeVisible();
  await tabTo(page, 'Fast search');
  await page.keyboard.press('Enter');
  await scan(page, 'A501', 'A502', 'A503', 'A506', 'A507', 'A501');
  await tabTo(page, 'Quantity of Toor Dal Large');
  await page.keyboard.type('3');
  await tabTo(page, 'Proceed');
  const [, amount] = ((await total(page).textContent()) ?? '').trim().split(/\s/);
  await page.keyboard.press('Enter');
  await tabTo(page, 'Paid by card');
  await page.keyboard.press('Space');
  await expect(page.getByRole('dialog', { name: 'Select Bank' })).toBeVisible();
  await page.locator('app-lists').getByRole('row', { name: /HDFC/ }).press('Enter');
  await expect(page.locator('app-lists')).toHaveCount(0);
  await tabTo(page, 'Card');
  await page.keyboard.type('500');
  await expect(page.getByLabel('Cash', { exact: true })).toHaveValue((Number(amount) - 500).toFixed(2));
  await tabTo(page, 'Save');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Printed Successfully.')).toBeVisible();
  await expect(total(page)).toContainText('0.00');
  await expect(button(page, 'Fast search')).toBeFocused();
  const slip = await sent(page, 'printer', 'HDFC Bank');
  expect(slip).toContain('Toor Dal Large  3 x');
  expect(slip).toContain(`Total ${amount}`);
});

test('a discount needs its password, and never exceeds the company’s limit', async ({ page }) => {
  await login(page, tenants.DORVIK, 'meena');
  await openCounter(page);
  await button(page, 'Items').click();
  await page.locator('app-lists').getByRole('button', { name: 'Basmati Rice Small' }).click();
  // A scanner types wherever the last tap has left the focus.
  await page.keyboard.type('A502');
  await page.keyboard.press('Enter');
  await button(page, 'Done').click();
  await expect(total(page)).toContainText('143.00');
  await button(page, 'Detail of Basmati Rice Medium').click();
  await page.getByRole('tab', { name: 'Detail' }).click();
  const all = page.getByLabel('Discount(All items)');
  await expect(all).toBeDisabled();
  await page.getByLabel('Password').fill('off10');
  await page.getByLabel('Password').press('Enter');
  await expect(all).toBeFocused();
  await all.pressSequentially('25');
  await expect(all).toHaveValue('15');
  await button(page, 'Back to the bill').click();
  await expect(total(page)).toContainText('121.00');
  await button(page, 'Save').dblclick();
  await expect(page.getByText('Printed Successfully.')).toBeVisible();
  expect(await sent(page, 'messenger', 'User : MEENA')).toContain('Amount : 121.00');
  await expect(button(page, 'Save')).toBeDisabled();
});

test('an offline bill waits until its user uploads it', async ({ page, context }) => {
  await login(page, tenants.DORVIK, 'joseph');
  await page.goto('/syncdata');
  await button(page, 'Sync').click();
  await expect(page.getByLabel('Done')).toHaveCount(15);
  await openCounter(page);
  await context.setOffline(true);
  await button(page, 'Fast search').click();
  await scan(page, 'A501');
  await button(page, 'Save').click();
  await expect(page.getByText('Saved Successfully.')).toBeVisible();
  await expect(total(page)).toContainText('0.00');
  await context.setOffline(false);
  await button(page, 'View Orders').click();
  await button(page, 'Online').click();
  await button(page, 'Offline').click();
  await button(page, 'Refresh').click();
  await expect(page.getByRole('region', { name: 'Orders' })).toContainText('42.00');
  await page.goto('/syncdata');
  await expect(page.getByRole('treegrid', { name: 'Offline Orders' })).toContainText('42.00');
  await button(page, 'Upload Orders').click();
  await expect(page.getByText('Saved Successfully')).toBeVisible();
  await expect(page.getByRole('treegrid', { name: 'Offline Orders' })).toBeHidden();
});

test('an order from a beat visit keeps its party, and returns to the beat', async ({ page }) => {
  await login(page, tenants.DORVIK, 'ravi');
  const openBeat = async () => {
    await page.getByRole('button', { name: 'Select Beat' }).click();
    await page.locator('app-lists').getByText('Janpath MON').click();
  };
  const shop = page.locator('article', { hasText: 'Tolstoy Books' });
  await page.goto('/beatvisit');
  await openBeat();
  await shop.getByRole('button', { name: 'ORDER' }).click();
  await expect(page.getByRole('heading', { name: 'Tolstoy Books' })).toBeVisible();
  await button(page, 'Fast search').click();
  await scan(page, 'A501');
  // After a page of the bottom bar, and after a reload, it is still the same order.
  for (const way of ['Dashboard', 'Followup'] as const) {
    await page.getByRole('button', { name: way }).click();
    await expect(page).not.toHaveURL(/kot/);
    await page.goBack();
    await expect(page.getByRole('heading', { name: 'Tolstoy Books' })).toBeVisible();
    await expect(total(page)).toContainText('42.00');
    await page.reload();
    await expect(page.getByRole('heading', { name: 'Tolstoy Books' })).toBeVisible();
  }
  await button(page, 'Save').click();
  await expect(page).toHaveURL(/beatvisit/);
  await openBeat();
  await expect(shop).toContainText(/\d\d-[A-Z]{3}-\d{4} \d/);
  expect(await sent(page, 'messenger', 'Party : Tolstoy Books')).toContain('Amount : 42.00');
});

test('a bill survives other pages and a reload, and takes a new product', async ({ page }, { retry }) => {
  // The server accepts each name only once.
  const product = `Counter Bell ${retry + 1}`;
  await login(page, tenants.DORVIK, 'admin');
  await openCounter(page);
  // The first product has batches, so its detail sheet opens. The next scan must still add a product.
  await page.keyboard.type('A508');
  await page.keyboard.press('Enter');
  await expect(page.getByLabel('Batch No')).toHaveValue(/L-/);
  await scan(page, 'A501', 'A502');
  await expect(page.getByTitle('Items', { exact: true }).first()).toHaveText('3');
  const before = Number((await total(page).innerText()).replace(/[^\d.]/g, ''));
  await page.getByRole('button', { name: 'Followup' }).click();
  await expect(page).toHaveURL(/followup/);
  await openCounter(page);
  await expect(total(page)).toContainText(`${before}.00`);
  await button(page, 'Add product').click();
  await expect(page).toHaveURL(/productmaster/);
  await page.getByLabel('Product Name').fill(product);
  await page.getByRole('spinbutton', { name: 'Rate', exact: true }).fill('500');
  for (const name of ['Group', 'Category', 'Units', 'HSN']) {
    await page.getByRole('button', { name }).click();
    const choices = page.locator('ion-modal');
    await choices.getByRole('row').last().click();
    await expect(choices).toHaveCount(0);
  }
  await button(page, 'Save').click();
  await expect(page.getByText('Saved successfully')).toBeVisible();
  await page.goBack();
  await expect(total(page)).toContainText(`${before}.00`);
  await page.reload();
  await expect(total(page)).toContainText(`${before}.00`);
  await button(page, 'Fast search').click();
  await page.keyboard.type(product);
  await expect(page.getByText('Result (1)')).toBeVisible();
  // An Enter right after the last letter would be taken for the end of a scanned code.
  await page.waitForTimeout(100);
  await scan(page, '');
  const bells = page.getByLabel(`Quantity of ${product.toUpperCase()}`);
  await expect(bells).toHaveValue('1');
  // A tap selects the number, so that typing replaces it.
  await bells.click();
  await page.keyboard.type('3');
  await expect(bells).toHaveValue('3');
  await button(page, 'Save').click();
  await expect(total(page)).toContainText('\u00a00.00');
  const slip = await sent(page, 'printer', product.toUpperCase());
  expect(slip.match(/ x /g)).toHaveLength(4);
  await page.reload();
  await expect(total(page)).toContainText('\u00a00.00');
});
