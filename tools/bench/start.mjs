import { filter, sort_data } from '../../src/platform/rows.ts';

/** Fifty thousand parties, as a large company stores them. */
export const manyParties = () =>
  Array.from({ length: 50_000 }, (_, i) => ({
    PARTY: `${['Delta', 'Kapoor', 'Adel', 'Verma'][i % 4]} Traders ${(i * 7919) % 50_000}`,
    CODEC: String(i),
    ADD1: `${i} Market Lane`,
    ADD2: 'Near City Mall',
    STATION: ['Delhi', 'Pune', 'Surat'][i % 3],
    STATE: 'Delhi',
    PHONE: `98${String(20011223 + i)}`,
    EMAIL: `party${i}@example.com`,
    AGENT: 'RAVI',
    REMARK: null,
  }));

const timed = action => {
  const start = performance.now();
  action();
  return performance.now() - start;
};
const best = action => Math.min(...Array.from({ length: 5 }, () => timed(action)));

export async function run({ address, print, newPage, login }) {
  const columns = ['PARTY', 'CODEC', 'ADD1', 'ADD2', 'STATION', 'STATE', 'PHONE', 'EMAIL', 'AGENT'];
  const rows = manyParties();
  print(
    'sort_data on 50,000 parties',
    best(() => sort_data([...rows], 'PARTY', 'string', true)),
    60,
    'ms',
  );
  print(
    'filter on 50,000 parties, nine columns',
    best(() => filter(rows, columns, 'zzz')),
    40,
    'ms',
  );

  const first = await newPage();
  const devtools = await first.context().newCDPSession(first);
  let received = 0;
  await devtools.send('Network.enable');
  devtools.on('Network.loadingFinished', ({ encodedDataLength }) => (received += encodedDataLength));
  await first.goto(`${address}/login`, { waitUntil: 'networkidle' });
  print('first visit of the login page', received / 1000, 260, 'kB');

  const page = await newPage();
  await login(page);
  await page.waitForFunction(async () => (await caches.open('velmora-app').then(cache => cache.keys())).length > 20);
  await page.evaluate(store, ['PARTYLIST', rows]);
  await (await page.context().newCDPSession(page)).send('Emulation.setCPUThrottlingRate', { rate: 4 });
  const starts = [];
  for (let i = 0; i < 3; i++) {
    await page.goto(`${address}/login`);
    await page.waitForURL(/new-task-in/);
    await page.locator('app-new-task-in h1').first().waitFor();
    // Usable is when the page answers a tap, not when it is painted.
    starts.push(await page.evaluate(() => new Promise(idle => requestIdleCallback(() => idle(performance.now())))));
  }
  print('start with a remembered login and 50,000 parties, slow phone', Math.min(...starts), 1500, 'ms');
}

/** Puts a list where the app stores it; runs in the page. */
export function store([key, rows]) {
  return new Promise((done, failed) => {
    const opened = indexedDB.open('velmora');
    opened.onsuccess = () => {
      const change = opened.result.transaction('main', 'readwrite');
      change.objectStore('main').put(rows, key);
      change.oncomplete = done;
      change.onerror = failed;
    };
  });
}
