import { manyParties } from './start.mjs';

/** Opens a page as a link does, without reloading the app. */
const open = (page, path) =>
  page.evaluate(to => {
    history.pushState({}, '', to);
    dispatchEvent(new PopStateEvent('popstate'));
  }, path);

/** Returns for how many milliseconds scripts have kept the page's thread busy so far. */
async function busy(devtools) {
  const { metrics } = await devtools.send('Performance.getMetrics');
  return 1000 * metrics.find(({ name }) => name === 'ScriptDuration').value;
}

export async function run({ address, print, newPage, login }) {
  const page = await newPage();
  await page.route('**/devparty.php', route => route.fulfill({ json: { data: manyParties() } }));
  await login(page);
  await page.waitForTimeout(3000);
  // The app is started again, so that it reads the parties from the storage.
  await page.goto(`${address}/login`);
  await page.waitForURL(/new-task-in/);
  await page.waitForTimeout(2000);

  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Performance.enable');
  const rows = page.locator('app-partylist button.row');
  const opened = [];
  for (let i = 0; i < 3; i++) {
    opened.push(
      await page.evaluate(async () => {
        const start = performance.now();
        history.pushState({}, '', '/partylist');
        dispatchEvent(new PopStateEvent('popstate'));
        while (!document.querySelector('app-partylist button.row')) await new Promise(requestAnimationFrame);
        return performance.now() - start;
      }),
    );
    await rows.nth(99).waitFor();
    if (i < 2) {
      await open(page, '/new-task-in');
      await page.locator('app-partylist').waitFor({ state: 'detached' });
    }
  }
  print('party picker opens over 50,000 parties', Math.max(...opened), 300, 'ms');

  const search = page.getByRole('searchbox');
  const strokes = [];
  // Of three rounds, the fastest counts for each letter. The others may contain a garbage collection.
  for (let round = 0; round < 3; round++) {
    await search.fill('');
    for (const [i, letter] of [...'delta traders 77'].entries()) {
      const before = await busy(devtools);
      await page.keyboard.press(letter === ' ' ? 'Space' : letter);
      await page.evaluate(() => new Promise(done => requestAnimationFrame(() => setTimeout(done))));
      strokes[i] = Math.min(strokes[i] ?? Infinity, (await busy(devtools)) - before);
    }
  }
  print('script of the slowest keystroke', Math.max(...strokes), 16, 'ms');

  await devtools.send('HeapProfiler.collectGarbage');
  const { usedSize } = await devtools.send('Runtime.getHeapUsage');
  print('heap with the picker open', usedSize / 1e6, 150, 'MB');
}
