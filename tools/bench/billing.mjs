const count = 20_000;

const manyItems = () =>
  Array.from({ length: count }, (_, i) => ({
    CODE: String(i + 1),
    NAME: `${['Copper wire', 'Ball valve', 'Led bulb', 'Pump seal'][i % 4]} ${i + 1}`,
    ALTCODE: `A${i + 1}`,
    SAVICTG: `890${1_000_000 + i}`,
    ...{ RATE: '100', SGST: '9', CGST: '9', VATPERCENT: '0', WOUTREQ: 'Y', UNIT: 'PCS' },
    ...{ HSNTRSNO: '8544', RATELIST: 'RETAIL', CTG: `Category ${i % 10}` },
  }));

/** Measures the time from an action until the screen shows its result. Runs in the page. */
function measure([action, ...given]) {
  const total = () => document.querySelector('app-kot .total')?.textContent;
  const find = text => {
    const field = document.querySelector('app-fast-search input');
    field.value = text;
    field.dispatchEvent(new Event('input', { bubbles: true }));
  };
  const until = async shown => {
    const start = performance.now();
    while (!shown() && performance.now() - start < 5000) await new Promise(requestAnimationFrame);
    return performance.now() - start;
  };
  const actions = {
    async pick(text) {
      const before = total();
      document.querySelector('app-kot .fast').click();
      await until(() => document.querySelector('app-fast-search input'));
      find(text);
      await until(() => document.querySelector('app-fast-search td button'));
      const start = performance.now();
      document.querySelector('app-fast-search td button').click();
      await until(() => total() && total() !== before);
      return performance.now() - start;
    },
    async count(quantity) {
      const before = total();
      const field = document.querySelector('app-bill-lines .quantity input');
      field.value = quantity;
      field.dispatchEvent(new Event('change', { bubbles: true }));
      return until(() => total() !== before);
    },
    async next(text) {
      const start = performance.now();
      document.dispatchEvent(new KeyboardEvent('keyup', { key: 'c', code: 'KeyC', altKey: true }));
      await actions.pick(text);
      return performance.now() - start;
    },
  };
  return actions[action](...given);
}

const busy = async devtools => {
  const { metrics } = await devtools.send('Performance.getMetrics');
  return 1000 * metrics.find(({ name }) => name === 'ScriptDuration').value;
};

export async function run({ address, print, newPage, login }) {
  const page = await newPage();
  await page.route('**/*P_item_list.php', route => route.fulfill({ json: manyItems() }));
  await login(page, '165');
  await page.waitForTimeout(3000);
  await page.goto(`${address}/kot`);
  await page.getByRole('button', { name: 'POS1' }).waitFor();
  await page.waitForTimeout(2000);
  await page.keyboard.press('Alt+c');

  // Adds a hundred lines as a scanner does.
  await page.getByRole('button', { name: 'Fast search' }).click();
  for (let i = 1; i <= 100; i++) {
    await page.getByLabel('Search items').fill(`890${1_000_000 + i * 7}`);
    await page.keyboard.press('Enter');
  }
  await page.keyboard.press('Escape');

  const least = async (...steps) => {
    const times = [];
    for (const step of steps) times.push(await page.evaluate(measure, step));
    return Math.min(...times);
  };
  print(
    'a pick until line and total show',
    await least(['pick', '8901000001'], ['pick', '8901000002'], ['pick', '8901000003']),
    50,
    'ms',
  );
  print('a quantity until line and total show', await least(['count', 5], ['count', 6], ['count', 7]), 50, 'ms');

  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Performance.enable');
  await page.getByRole('button', { name: 'Fast search' }).click();
  const strokes = [];
  for (let round = 0; round < 3; round++) {
    await page.getByLabel('Search items').fill('');
    for (const [i, letter] of [...'ball valve 77'].entries()) {
      const before = await busy(devtools);
      await page.keyboard.press(letter === ' ' ? 'Space' : letter);
      await page.evaluate(() => new Promise(done => requestAnimationFrame(() => setTimeout(done))));
      strokes[i] = Math.min(strokes[i] ?? Infinity, (await busy(devtools)) - before);
    }
  }
  print('script of the slowest keystroke in the fast search', Math.max(...strokes), 16, 'ms');
  await page.keyboard.press('Escape');

  // These requests never get a response: the next bill must not wait for them.
  await page.route(/P_departlist|P_pos_/, () => undefined);
  const next = await least(['next', '8901000011'], ['next', '8901000012'], ['next', '8901000013']);
  print('from a clear to the first pick of the next bill', next, 100, 'ms');
}
