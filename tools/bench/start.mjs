import { filter, sort_data } from '../../src/platform/rows.ts';
import { weakNetwork } from '../weak-network.mjs';

/** Fifty thousand parties, as many as a large company has. */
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
  print('first visit of the login page', received / 1000, 250, 'kB');

  await firstSteps(address, print, newPage);

  const page = await newPage();
  await login(page);
  await page.evaluate(filesAreKept);
  await page.evaluate(store, ['PARTYLIST', rows]);
  await slowDown(page);
  const starts = [];
  for (let i = 0; i < 3; i++) {
    await page.goto(`${address}/login`, { waitUntil: 'commit' });
    starts.push(await page.evaluate(usable, home));
  }
  print('start with a remembered login and 50,000 parties, slow phone', Math.min(...starts), 1500, 'ms');
}

const fields = 'app-login .field';
const home = 'app-new-task-in h1';
const rounds = 9;

const slowDown = async page =>
  (await page.context().newCDPSession(page)).send('Emulation.setCPUThrottlingRate', { rate: 4 });

const median = figures => figures.toSorted((a, b) => a - b)[figures.length >> 1];

/** Measures the first steps of a new user, at a quarter of this machine's speed and over a weak network. */
async function firstSteps(address, print, newPage) {
  const network = await weakNetwork(address);
  const times = { paint: [], second: [], typed: [], remembered: [] };
  for (let round = 0; round < rounds; round++) {
    const first = await newPage();
    const open = async page => {
      await slowDown(page);
      await page.goto(network.address, { waitUntil: 'commit' });
      return page;
    };
    await open(first);
    await first.evaluate(usable, fields);
    times.paint.push(await first.evaluate(() => performance.getEntriesByName('first-paint')[0].startTime));
    await first.waitForTimeout(2000);

    const second = await open(await first.context().newPage());
    await first.close();
    times.second.push(await second.evaluate(usable, fields));
    // At the speed of a thumb
    await second.getByLabel('Username').pressSequentially('ravi', { delay: 150 });
    await second.getByLabel('Password').pressSequentially('demo123', { delay: 150 });
    const pressed = await second.evaluate(() => performance.now());
    await second.keyboard.press('Enter');
    times.typed.push((await second.evaluate(usable, home)) - pressed);
    await network.atFullSpeed(() => second.evaluate(filesAreKept));

    const third = await open(await second.context().newPage());
    await second.close();
    times.remembered.push(await third.evaluate(usable, home));
    await third.context().close();
  }
  network.close();
  print('slow phone, weak network: first paint', median(times.paint), 700, 'ms');
  print('login fields usable at the second visit', median(times.second), 1100, 'ms');
  print('home page usable after a typed login', median(times.typed), 1500, 'ms');
  print('home page usable with a remembered login', median(times.remembered), 1200, 'ms');
}

/** Measures the time until an element is visible and the page can answer a tap. Runs in the page. */
const usable = selector =>
  new Promise(done => {
    const look = () => {
      const isShown = document.querySelector(selector)?.checkVisibility({ opacityProperty: true });
      if (!isShown) return requestAnimationFrame(look);
      return requestIdleCallback(() => done(performance.now()));
    };
    look();
  });

/** Waits until the service worker has cached every file of the release. Runs in the page. */
const filesAreKept = async () => {
  const cache = await caches.open('velmora-app');
  while (!(await cache.match('files.json'))) await new Promise(done => setTimeout(done, 100));
};

/** Writes a list to the app's storage. Runs in the page. */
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
