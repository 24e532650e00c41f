const products = Array.from({ length: 20_000 }, (_, i) => ({
  ...{ CODE: String(i + 1), ALTCODE: `A${i + 1}`, NAME: `Product ${i % 97} ${i + 1}`, RATE: '12.50', UNIT: 'PCS' },
  ...{ CTG: `CATEGORY ${i % 10}`, GRP: 'FOOD', HSNTRSNO: '1006', BARCODE: String(8_900_000_000 + i) },
}));

/** Presses a control, and measures the time until something is drawn. */
const pressed = (page, control, drawn) =>
  page.evaluate(
    async ([control, drawn]) => {
      const start = performance.now();
      document.querySelector(control).click();
      while (!document.querySelector(drawn)) await new Promise(requestAnimationFrame);
      return performance.now() - start;
    },
    [control, drawn],
  );

/** Measures the time from the end of a response until something of it is drawn. */
async function answered(page, script, json, drawn, act) {
  await page.route(`**/${script}`, route => route.fulfill({ json }));
  await page.evaluate(
    ([script, drawn]) => {
      window.drawnAfter = new Promise(done => {
        new PerformanceObserver(async list => {
          const answer = list.getEntries().find(({ name }) => name.includes(script));
          if (!answer) return;
          while (!document.querySelector(drawn)) await new Promise(requestAnimationFrame);
          done(performance.now() - answer.responseEnd);
        }).observe({ type: 'resource' });
      });
    },
    [script, drawn],
  );
  await act();
  return page.evaluate(() => window.drawnAfter);
}

/** Returns for how many milliseconds scripts have kept the page's thread busy so far. */
async function busy(devtools) {
  const { metrics } = await devtools.send('Performance.getMetrics');
  return 1000 * metrics.find(({ name }) => name === 'ScriptDuration').value;
}

export async function run({ address, print, newPage, login }) {
  const page = await newPage();
  await page.setViewportSize({ width: 1280, height: 860 });
  await page.route('**/P_item_list.php', route => route.fulfill({ json: products }));
  await login(page, '164', 'admin');
  await page.waitForTimeout(4000);

  await page.goto(`${address}/productmaster`);
  const select = '[aria-label="Select Product"]';
  await page.locator(select).waitFor();
  await page.waitForTimeout(2000);
  const opened = [];
  for (let i = 0; i < 3; i++) {
    opened.push(await pressed(page, select, 'app-partylist tbody tr'));
    await page.waitForTimeout(800);
    if (i < 2) await page.locator('app-partylist').getByRole('button', { name: 'Back' }).click();
    if (i < 2) await page.locator('app-partylist').waitFor({ state: 'detached' });
  }
  // The fastest opening counts, because the first one also downloads the list's code.
  print('"Select Product" opens over 20,000 products', Math.min(...opened), 300, 'ms');

  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Performance.enable');
  const search = page.locator('app-partylist').getByRole('searchbox');
  const strokes = [];
  for (let round = 0; round < 3; round++) {
    await search.fill('');
    for (const [i, letter] of [...'product 77'].entries()) {
      const before = await busy(devtools);
      await page.keyboard.press(letter === ' ' ? 'Space' : letter);
      await page.evaluate(() => new Promise(done => requestAnimationFrame(() => setTimeout(done))));
      strokes[i] = Math.min(strokes[i] ?? Infinity, (await busy(devtools)) - before);
    }
  }
  print('script of its slowest keystroke', Math.max(...strokes), 16, 'ms');

  const groups = Array.from({ length: 10 }, (_, group) => ({
    REMARK: `CATEGORY ${group}`,
    DETAIL: products.slice(group * 2000, group * 2000 + 2000).map(({ CODE, ...rest }) => ({ ...rest, ICODE: CODE })),
  }));
  await page.route('**/P_reqallctg.php', route => route.fulfill({ json: { STATUS: 'success', DATA: groups } }));
  await page.goto(`${address}/preorders`);
  await page.locator('[name="party"]').click();
  await page.locator('app-partylist button.row').first().click();
  await page.locator('app-partylist').waitFor({ state: 'detached' });
  await page.waitForTimeout(1000);
  print(
    'the checklist of 20,000 items opens',
    await pressed(page, '[name="checklist"]', 'app-item-checklist label'),
    300,
    'ms',
  );

  await page.goto(`${address}/saleord-fre`);
  const sheet = { name: 'order.csv', mimeType: 'text/csv', buffer: Buffer.from('CODE,QUANTITY\n1,2\n') };
  await page.waitForTimeout(2500);
  const imported = [];
  for (const start of [0, 2000, 4000]) {
    const DATA = products.slice(start, start + 2000).map(row => ({ ...row, QUANTITY: 2, AMT: 25 }));
    const first = `[aria-label="Delete ${DATA[0].NAME}"]`;
    imported.push(
      await answered(page, 'xls-products.php', { DATA, ERR_DATA: [] }, first, () =>
        page.getByLabel('Import').setInputFiles(sheet),
      ),
    );
    await page.evaluate(() => performance.clearResourceTimings());
  }
  print('2,000 imported lines stand after their answer', Math.min(...imported), 300, 'ms');

  await page.getByRole('button', { name: 'Add Item' }).click();
  await page.waitForURL(/fre2/);
  await page.waitForTimeout(800);
  const times = [];
  for (let i = 0; i < 3; i++) {
    times.push(
      await answered(page, 'wd_products.php', products.slice(0, 1000), 'app-saleord-ratej button.row', async () => {
        await page.locator('[name="NAME"]').fill('product');
        await page.locator('[name="NAME"]').press('Enter');
      }),
    );
    await page.waitForTimeout(800);
    await page.locator('app-saleord-ratej').getByRole('button', { name: 'Back' }).click();
    await page.locator('app-saleord-ratej').waitFor({ state: 'detached' });
    await page.evaluate(() => performance.clearResourceTimings());
  }
  print('1,000 found items stand after their answer', Math.min(...times), 300, 'ms');
  await page.context().close();
}
