import { store } from './start.mjs';

const count = 500;

/** Five hundred visits with a photo each, as they are queued in a week without a network. */
const manyVisits = () =>
  Array.from({ length: count }, (_, i) => ({
    CONN: '&CNSTR=abc&USR=def',
    PARTY: 'Adel Traders',
    SNO_LOCAL: Date.now() + i,
    REMARKS: `Visit ${i}`,
    IMG: encodeURIComponent('/9j/4AAQSkZJRgABAQ'.repeat(2200)),
    DT: '05-JAN-2026',
    dttm: '05-JAN-2026 9:07',
    FOLLOWDT: '12-JAN-2026',
  }));

function watchBlocks() {
  window.blocks = [0];
  new PerformanceObserver(list => window.blocks.push(...list.getEntries().map(({ duration }) => duration))).observe({
    entryTypes: ['longtask'],
  });
}

/** The open visits that the server sent after the upload. */
const openVisits = () =>
  new Promise(done => {
    const opened = indexedDB.open('velmora');
    opened.onsuccess = () => {
      const read = opened.result.transaction('main').objectStore('main').get('OnlineCheckOutData');
      read.onsuccess = () => done(read.result?.VDATA.map(({ SNO_LOCAL }) => SNO_LOCAL) ?? []);
    };
  });

export async function run({ address, print, newPage, login }) {
  const page = await newPage();
  await login(page, '166', 'joseph');
  await page.evaluate(store, ['formData', manyVisits()]);
  await page.goto(`${address}/syncdata`);
  const upload = page.getByRole('button', { name: 'Upload', exact: true });
  await upload.waitFor();
  await page.waitForTimeout(1000);
  await page.evaluate(watchBlocks);
  await upload.click();
  // Found by its text instead of its role: computing the names of hundreds of rows would keep the page busy.
  await page.locator('.masters tr', { hasText: `Checkout Detail${count}` }).waitFor({ timeout: 60_000 });
  const arrived = await page.evaluate(openVisits);
  const once = new Set(arrived).size;
  print(`upload of ${count} visits: missing or doubled`, count - once + (arrived.length - once), 0, 'visits');
  // Up to 200 ms, a tap still seems to be answered at once.
  print('longest block of the page meanwhile', await page.evaluate(() => Math.max(...window.blocks)), 200, 'ms');
}
