import { manyParties } from './start.mjs';

/** Opens the expense form, and measures the time until its first field accepts letters. */
const readyToType = () =>
  new Promise(done => {
    const start = performance.now();
    history.pushState({}, '', '/expenses');
    dispatchEvent(new PopStateEvent('popstate'));
    const look = () => {
      const field = document.querySelector('input[name="merchant"]');
      field?.focus();
      if (!field || document.activeElement !== field) return requestAnimationFrame(look);
      return requestAnimationFrame(() => done(performance.now() - start));
    };
    look();
  });

const bill = 'data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==';
const manyExpenses = () =>
  Array.from({ length: 5000 }, (_, i) => ({
    ...{ SNO: String(i), USR: ['RAVI', 'AMIT', 'MEENA'][i % 3], UDT: '05-JAN-2026', VAR1: 'EXPENSE' },
    ...{ PARTY: `Merchant ${(i * 7919) % 5000}`, CTG: 'Food & Stay', AMT: i, PYMTMODE: 'Cash', REMARKS: 'Lunch' },
    IMG: bill,
  }));

/** Returns for how many milliseconds scripts have kept the page's thread busy so far. */
async function busy(devtools) {
  const { metrics } = await devtools.send('Performance.getMetrics');
  return 1000 * metrics.find(({ name }) => name === 'ScriptDuration').value;
}

export async function run({ address, print, newPage, login }) {
  const page = await newPage();
  await page.route('**/devparty.php', route => route.fulfill({ json: { data: manyParties() } }));
  await login(page, '161', 'ravi');
  await page.waitForTimeout(3000);
  const devtools = await page.context().newCDPSession(page);
  for (const [label, rate, bound] of [
    ['', 1, 300],
    [", at a phone's speed", 4, 1000],
  ]) {
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 });
    await page.goto(`${address}/new-task-in`);
    await page.waitForTimeout(3000);
    await devtools.send('Emulation.setCPUThrottlingRate', { rate });
    print(`expense form over 50,000 parties, ready to type${label}`, await page.evaluate(readyToType), bound, 'ms');
  }
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 });

  const body = JSON.stringify({ STATUS: 'success', MESSAGE: '', COUNT: 5000, EXPENSES: manyExpenses() });
  await page.route('**/expconsole.php', route => route.fulfill({ contentType: 'application/json', body }));
  await page.goto(`${address}/new-task-in`);
  await page.waitForTimeout(2000);
  const drawn = await page.evaluate(async () => {
    history.pushState({}, '', '/expconsole');
    dispatchEvent(new PopStateEvent('popstate'));
    while (!document.querySelector('app-expconsole article')) await new Promise(requestAnimationFrame);
    const shown = performance.now();
    const answer = performance.getEntriesByType('resource').findLast(({ name }) => name.endsWith('expconsole.php'));
    return shown - answer.responseEnd;
  });
  print('console with 5,000 entries, from its answer to the first screen', drawn, 300, 'ms');

  await devtools.send('Performance.enable');
  const search = page.getByRole('searchbox');
  const strokes = [];
  // Of three rounds, the fastest counts for each letter. The others may contain a garbage collection.
  for (let round = 0; round < 3; round++) {
    await search.fill('');
    for (const [i, letter] of [...'merchant77'].entries()) {
      const before = await busy(devtools);
      await page.keyboard.press(letter);
      await page.evaluate(() => new Promise(done => requestAnimationFrame(() => setTimeout(done))));
      strokes[i] = Math.min(strokes[i] ?? Infinity, (await busy(devtools)) - before);
    }
  }
  print('script of the slowest keystroke among 5,000 entries', Math.max(...strokes), 16, 'ms');
  await page.close();
}
