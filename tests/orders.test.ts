import { utils, write } from '@e965/xlsx';
import { expect, Page, Route, test } from '@playwright/test';
import { api, login, ready, scriptsOf, tenants } from './login';

const desktop = { viewport: { width: 1440, height: 900 }, isMobile: false, hasTouch: false };

const png = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNkYPhfDwAChwGA60e6kgAAAABJRU5ErkJggg==';
const photo = { name: 'front.png', mimeType: 'image/png', buffer: Buffer.from(png, 'base64') };

/** The party field of the visible page. Pages that were left stay in the document behind it. */
const party = (page: Page) => page.locator('[name="party"]').filter({ visible: true });

/** Opens one of the pages by its address, as the main menu would. */
async function open(page: Page, route: string, tenant = tenants.MARKETING): Promise<void> {
  await login(page, tenant, 'admin');
  await ready(page);
  await page.goto(`/${route}`);
}

async function pickParty(page: Page, name: string): Promise<void> {
  await party(page).click();
  await page.locator('app-partylist').getByRole('searchbox').fill(name);
  await page.locator('app-partylist').getByRole('button', { name }).first().click();
  await expect(party(page)).toContainText(name);
}

async function addLine(page: Page, search: string, item: string, quantity: string): Promise<void> {
  await page.getByRole('button', { name: 'Add Item' }).click();
  await page.getByRole('textbox', { name: 'Name' }).fill(search);
  await page.getByRole('textbox', { name: 'Name' }).press('Enter');
  await page.locator('app-saleord-ratej').getByRole('button', { name: item }).click();
  await page.getByRole('spinbutton', { name: 'Quantity' }).fill(quantity);
  await page.getByRole('button', { name: 'Add', exact: true }).click();
  await expect(page.locator('app-saleord-fre').getByRole('button', { name: `${item} ${quantity}` })).toBeVisible();
}

test('an order of three lines is changed, saved once and found in both lists', async ({ page, request }) => {
  await open(page, 'dashboard');
  await page.getByRole('button', { name: 'Sale/View Order' }).click();
  const department = page.getByRole('combobox', { name: 'Department' });
  await department.selectOption({ index: 2 });
  const chosen = await department.inputValue();
  await addLine(page, 'toor', 'Toor Dal Small', '2');
  await addLine(page, 'honey', 'Honey Medium', '1');
  await addLine(page, 'A591', 'Green Tea Small', '3');
  // "Add Item" has the focus again, so that Enter opens the next line.
  await expect(async () => {
    await page.keyboard.press('Enter');
    await expect(page).toHaveURL(/saleord-fre2/, { timeout: 1000 });
  }).toPass();
  await page.goBack();
  const lines = page.locator('app-saleord-fre .line');
  await expect(department).toHaveValue(chosen);
  await lines.filter({ hasText: 'Honey' }).getByRole('button').first().click();
  // A changed name means another product, until the search for it is cancelled.
  const facts = page.locator('app-saleord-fre2 dl');
  const name = page.getByRole('textbox', { name: 'Name' });
  await expect(facts).toContainText(/Code\s*\d/);
  await name.fill('Honey Gift Box');
  await expect(facts).toContainText(/Code\s*–/);
  await name.press('Enter');
  await page.locator('app-saleord-ratej').getByRole('button', { name: 'Back' }).click();
  await expect(name).toHaveValue('Honey Medium');
  await page.getByRole('spinbutton', { name: 'Quantity' }).fill('-3');
  await page.getByRole('button', { name: 'Add', exact: true }).click();
  await expect(page.getByText('Enter Quantity')).toBeVisible();
  await page.getByRole('spinbutton', { name: 'Quantity' }).fill('5');
  await page.getByRole('button', { name: 'Add', exact: true }).click();
  await expect(lines.nth(1)).toContainText('Honey Medium');
  await expect(lines).toHaveCount(3);

  // The phone's Back asks before the lines are lost. So does the bottom bar of a page that covers the order.
  await page.goBack();
  await page.getByRole('button', { name: 'Stay' }).click();
  await expect(page).toHaveURL(/saleord-fre/);
  await page.getByRole('button', { name: 'View Orders' }).click();
  await page.locator('app-saleord-view').getByRole('button', { name: 'Followup' }).click();
  await page.getByRole('button', { name: 'Stay' }).click();
  await expect(page.locator('ion-alert')).toHaveCount(0);
  await page.goBack();
  await expect(page).toHaveURL(/saleord-fre$/);
  await expect(lines).toHaveCount(3);
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Please Select Party')).toBeVisible();
  await pickParty(page, 'Lotus Steel');
  // The response to the first attempt gets lost. The order stays in the form, and is only stored once.
  let attempts = 0;
  await page.route(`**${api}wd_slord.php`, async route => {
    if (attempts++) return route.continue();
    await route.fetch();
    await route.abort();
  });
  await page.getByRole('button', { name: 'Save' }).dblclick();
  await expect(page.getByText('Some error occurred in service')).toBeVisible();
  await expect(lines).toHaveCount(3);
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Saved successfully')).toBeVisible();
  await expect(lines).toHaveCount(0);
  await expect(page.getByLabel('Byer Order No.')).toBeFocused();
  expect(attempts).toBe(2);

  // The party's next order is another record, and doesn't replace the one saved before.
  await pickParty(page, 'Lotus Steel');
  await addLine(page, 'A591', 'Green Tea Small', '7');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(lines).toHaveCount(0);
  await pickParty(page, 'Lotus Steel');
  await page.getByRole('button', { name: 'View Orders' }).click();
  await expect(page.getByRole('button', { name: 'View Detail' })).toBeVisible();
  await expect(page.locator('app-saleord-fre')).toBeHidden();
  await pickParty(page, 'Lotus Steel');
  await page.getByRole('button', { name: 'View Detail' }).click();
  await expect(page.locator('app-saleord-view').getByText('Honey Medium')).toBeVisible();
  await page.goBack();
  await expect(page.locator('app-saleord-fre')).toBeVisible();
  await expect(lines).toHaveCount(0);
  await page.goBack();
  await expect(page).toHaveURL(/dashboard/);

  await page.goto('/viewsaleord');
  const order = page.locator('app-viewsaleord').getByRole('button', { name: 'Lotus Steel' });
  await expect(order).toHaveCount(2);
  await order.first().click();
  await expect(page.locator('app-viewsaleord').getByText('Q# 5')).toBeVisible();
  const mails = (await (await request.get('/outbox.json')).json()) as { channel: string; text: string }[];
  expect(mails.filter(({ channel, text }) => channel === 'mail' && text.includes('Lotus Steel'))).toHaveLength(2);
});

test.describe('on a desktop', () => {
  test.use(desktop);

  test('an imported spreadsheet replaces the lines, and its invalid row is shown', async ({ page }) => {
    await open(page, 'saleord-fre');
    await addLine(page, 'toor', 'Toor Dal Small', '2');
    const file = 'server/demo/order-sample.xlsx';
    const lines = page.locator('app-saleord-fre .line');

    const empty = utils.book_new(utils.json_to_sheet([], { header: ['CODE', 'QUANTITY'] }));
    const buffer = write(empty, { type: 'buffer' }) as Buffer;
    await page.getByLabel('Import').setInputFiles({ name: 'empty.xlsx', mimeType: '', buffer });
    await expect(page.getByText('This file has no rows.')).toBeVisible();
    await page.route('**/xls-products.php', route => route.abort(), { times: 1 });
    await page.getByLabel('Import').setInputFiles(file);
    await expect(page.getByText('Some error occurred in service')).toBeVisible();
    await expect(lines).toHaveCount(1);

    let send: (() => void) | undefined;
    await page.route('**/xls-products.php', route => (send = () => void route.continue()), { times: 1 });
    await page.getByLabel('Import').setInputFiles(file);
    // No other page can be opened now, because the question would then appear over it.
    await expect.poll(() => !!send).toBe(true);
    await expect(page.getByRole('button', { name: 'View Orders' })).toBeDisabled();
    send?.();
    await page.getByRole('button', { name: 'Keep' }).click();
    await expect(lines).toHaveCount(1);
    await page.getByLabel('Import').setInputFiles(file);
    await page.getByRole('button', { name: 'Replace' }).click();
    await expect(page.getByRole('heading', { name: 'Invalid Data List [1/7]' })).toBeVisible();
    await expect(page.getByRole('row', { name: 'A9001' })).toContainText('Item not found');
    await page.getByRole('button', { name: 'Ok', exact: true }).click();
    await expect(lines).toHaveCount(6);
    await expect(lines.first()).toContainText('Basmati Rice Small');
  });

  test('a new product gets a photo, survives a reload and is sold', async ({ page, request }) => {
    // A colleague takes the code that the form proposes.
    await open(page, 'productmaster');
    const code = page.getByRole('textbox', { name: 'Code', exact: true });
    await expect(code).toHaveValue(/^8\d\d$/);
    const proposed = Number(await code.inputValue());
    const { ask } = await scriptsOf(request, 'ADMIN', tenants.MARKETING);
    const other = {
      ccode: proposed,
      name: 'Other',
      unit: 'PCS',
      grp: 'FOOD',
      ctg: 'OILS',
      rate: 5,
      hsn: '1006',
      type1: 'F',
    };
    expect(await ask('products_save.php', { mode: 'NEW', data: JSON.stringify(other) })).toMatchObject({
      STATUS: 'success',
    });

    await page.getByRole('textbox', { name: 'Product Name' }).fill('Kokum Syrup');
    await page.getByRole('spinbutton', { name: 'Rate' }).fill('12.5');
    const choices = { Group: 'FOOD', Category: 'DRINKS', Units: 'PCS', HSN: '0902' };
    for (const [field, value] of Object.entries(choices)) {
      await page.getByRole('button', { name: field, exact: true }).click();
      await page.locator('app-partylist').getByRole('row', { name: value }).first().click();
      await expect(page.locator('app-partylist')).toHaveCount(0);
    }
    await page.getByRole('button', { name: 'Save', exact: true }).click();
    await expect(page.getByText(`The code ${proposed} is taken.`)).toBeVisible();
    await page.getByRole('button', { name: 'OK', exact: true }).click();
    await expect(code).not.toHaveValue(String(proposed));
    const given = await code.inputValue();
    await page.getByRole('button', { name: 'Save', exact: true }).dblclick();
    await expect(page.getByText('Saved successfully')).toBeVisible();
    await expect(code).not.toHaveValue(given);

    await page.reload();
    await page.getByRole('button', { name: 'Select Product' }).click();
    await page.locator('app-partylist').getByRole('searchbox').fill('kokum');
    await page.locator('app-partylist').getByRole('row', { name: 'KOKUM SYRUP' }).click();
    await expect(code).toHaveValue(given);
    // A colleague has changed the price in the meantime. The next Update must not change it back.
    const priced = { ...other, ccode: given, name: 'Kokum Syrup', rate: 15 };
    expect(await ask('products_save.php', { mode: 'OLD', data: JSON.stringify(priced) })).toMatchObject({
      STATUS: 'success',
    });
    await page.getByRole('textbox', { name: 'Altcode' }).fill('KOKUM-1');
    await page.getByRole('button', { name: 'HSN', exact: true }).click();
    await page.locator('app-partylist').getByRole('row', { name: '0902' }).first().click();
    // The device stores the colleague's change, but its storage is full when this one follows.
    await page.evaluate(() => {
      const { put } = IDBObjectStore.prototype;
      let writes = 0;
      IDBObjectStore.prototype.put = function (value, key) {
        if (key === 'productinfo' && ++writes === 2) throw new DOMException('Full', 'QuotaExceededError');
        return put.call(this, value, key);
      };
    });
    await page.getByRole('button', { name: 'Update' }).click();
    await expect(page.getByText('Saved successfully')).toBeVisible();
    await page.getByRole('button', { name: 'Select Product' }).click();
    await page.locator('app-partylist').getByRole('searchbox').fill('kokum');
    await page.locator('app-partylist').getByRole('row', { name: 'KOKUM SYRUP' }).click();
    await expect(page.getByRole('spinbutton', { name: 'Rate' })).toHaveValue('15');
    await expect(page.getByRole('textbox', { name: 'Altcode' })).toHaveValue('KOKUM-1');
    await page.getByLabel('Choose photo 2').setInputFiles(photo);
    await expect(page.getByText('Image uploaded sucessfully.')).toBeVisible();
    await page.reload();
    await page.getByRole('button', { name: 'Select Product' }).click();
    await page.locator('app-partylist').getByRole('searchbox').fill('kokum');
    await page.locator('app-partylist').getByRole('row', { name: 'KOKUM SYRUP' }).click();
    await expect(page.getByRole('button', { name: 'Photo 2' }).locator('img')).toHaveAttribute(
      'src',
      new RegExp(`${given}-2`),
    );

    await page.goto('/saleord-fre');
    await addLine(page, 'kokum', 'KOKUM SYRUP', '2');
  });
});

test('a picture is saved to the named product or category, not to an earlier one', async ({ page }) => {
  await open(page, 'upldimg');
  const list = page.locator('app-partylist');
  const pick = (name: string) => list.getByRole('row', { name }).first().click();
  const closeList = async () => (await list.getByRole('row').nth(1).waitFor(), page.goBack());
  const picture = page.locator('app-upldimg form img');
  const saveWithPicture = async (name: string) => {
    await expect(page.getByLabel('Name')).toHaveValue(name);
    await page.getByLabel('Image').setInputFiles(photo);
    await expect(page.getByText('Image uploaded successfully.')).toBeVisible();
    await page.getByRole('button', { name: 'Save' }).click();
    await expect(page.getByText('Updated Successfully')).toBeVisible();
    await closeList();
    await expect(list).toHaveCount(0);
  };
  await page.getByRole('button', { name: 'List' }).click();
  await pick('Basmati Rice Small');
  await saveWithPicture('Basmati Rice Small');
  await page.getByLabel('Image').setInputFiles(photo);
  await expect(page.getByText('Enter Name.')).toBeVisible();

  await page.getByRole('button', { name: 'Category' }).click();
  await pick('OILS');
  await saveWithPicture('OILS');
  await page.getByRole('button', { name: 'List' }).click();
  await pick('OILS');
  await expect(picture).toHaveAttribute('src', /OILS\.png/);
  // The picture of a category must not be used for a product, even if the category was picked before.
  await page.getByRole('button', { name: 'Product' }).click();
  await closeList();
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('There is no product OILS.')).toBeVisible();
});

test('a requisition is filled from a category, saved, reopened and changed', async ({ page, request }) => {
  await open(page, 'preorders');
  await page.getByRole('button', { name: 'Select Category' }).click();
  await expect(page.getByText('Select Party', { exact: true })).toBeVisible();
  await pickParty(page, 'Lotus Steel');
  /** Picks a category. Its items only arrive when the returned function is called. */
  const pickSlowly = async (category: string) => {
    let send = (): void => undefined;
    const held = new Promise<void>(done => (send = done));
    await page.getByRole('button', { name: 'Select Category' }).click();
    const card = page.getByRole('button', { name: category });
    await card.waitFor();
    await page.route('**/P_reqcat.php', async route => (await held, route.continue()), { times: 1 });
    await card.click();
    return async () => {
      const items = page.waitForResponse('**/P_reqcat.php');
      send();
      await (await items).finished();
    };
  };
  // If the items of a category arrive late, they must not replace what was entered in the meantime.
  const oils = await pickSlowly('OILS');
  await page.getByRole('button', { name: 'All Category' }).click();
  await page.getByRole('checkbox', { name: 'Toor Dal Small' }).check();
  await page.getByRole('checkbox', { name: 'Toor Dal Large' }).check();
  await page.getByRole('button', { name: 'Done' }).click();
  await oils();
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(page.getByText('Enter Quantity for Toor Dal Large')).toBeVisible();
  await page.getByRole('button', { name: 'Less Toor Dal Large' }).click();
  await page.getByRole('spinbutton', { name: 'Rate of Toor Dal Small' }).fill('12.5');
  await page.getByRole('spinbutton', { name: 'Quantity of Toor Dal Small' }).fill('2');
  await page.getByRole('button', { name: 'More Toor Dal Small' }).click();
  await expect(page.getByLabel('Items').getByText('37.50')).toBeVisible();
  const save = page.getByRole('button', { name: 'Save', exact: true });
  // The requisition is stored, but its response gets lost. The one of the next party must be a new one.
  await page.route('**/P_reqsave.php', async route => (await route.fetch(), route.abort()), { times: 1 });
  await save.click();
  await expect(page.getByText('Some error occurred in service')).toBeVisible();
  await pickParty(page, 'Neelam Traders');
  await save.dblclick();
  await expect(page.getByText(/Requisition \d+ saved successfully/)).toBeVisible();

  const callUp = async () => {
    await page.getByRole('button', { name: 'View Order' }).click();
    await page.locator('app-lists').getByRole('row').nth(1).click();
  };
  await callUp();
  await expect(page.locator('[name="party"]')).toContainText('Neelam Traders');
  // A colleague changes the requisition in the meantime.
  const { ask } = await scriptsOf(request, 'ADMIN', tenants.MARKETING);
  const [{ REQBL }] = (await ask('P_viewreq.php', { type: 'LIST', deptcode: 'FOOD' })).BILLS;
  const { DT: dt, NAME: party } = (await ask('P_viewreq.php', { type: 'DET', dxindbl: REQBL })).REQ_LIST[0];
  const i_data = [{ icode: '504', name: 'Toor Dal Small', rate: 12.5, qnty: 9, unit: 'PCS' }];
  const changed = { billstatus: 'OLD', indbl: REQBL, deptcode: 'FOOD', dt, party, i_data };
  expect(await ask('P_reqsave.php', { data: JSON.stringify([changed]) })).toMatchObject({ STATUS: 'success' });
  await page.getByRole('button', { name: 'More Toor Dal Small' }).click();
  await save.click();
  await expect(page.getByText('This requisition was changed meanwhile. Nothing was saved.')).toBeVisible();
  await callUp();
  // While the other requisition is loading, the one that was given up can't be changed or saved.
  const late = async (route: Route) => (await page.waitForTimeout(500), route.continue());
  await page.route('**/P_viewreq.php', late, { times: 1 });
  await page.getByRole('button', { name: 'Leave' }).click();
  await page.getByRole('button', { name: 'More Toor Dal Small' }).click();
  await save.click();
  await expect(page.locator('[name="party"]')).not.toContainText('Neelam Traders');

  // The user has only looked at the checklist and entered nothing, so the items of the category still appear.
  await page.getByRole('button', { name: 'Refresh' }).click();
  await pickParty(page, 'Lotus Steel');
  const spices = await pickSlowly('SPICES');
  await page.getByRole('button', { name: 'All Category' }).click();
  await page.getByRole('button', { name: 'Done' }).click();
  await spices();
  await expect(page.getByLabel('Items').getByText('Cumin Small')).toBeVisible();

  await page.goto('/vieworders');
  for (const [name, row] of [
    ['Lotus Steel', '504 12.50 3 37.50'],
    ['Neelam Traders', '504 12.50 10 125.00'],
  ]) {
    const saved = page.locator('app-vieworders article').filter({ hasText: name });
    await expect(saved).toHaveCount(1);
    await saved.getByRole('button').click();
    await expect(saved.getByRole('row', { name: row })).toBeVisible();
  }
  const file = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Download' }).click();
  expect((await file).suggestedFilename()).toBe('Requisitions.xlsx');
});
