import { manyParties, store } from './start.mjs';

/** Thirty visits with a photo each, as they are queued in a day without a network. */
const queued = () =>
  Array.from({ length: 30 }, (_, i) => ({
    PARTY: 'Delta Traders 0',
    SNO_LOCAL: i + 1,
    FOLLOWACTION: 'MEETING',
    IMG: encodeURIComponent('/9j/4AAQSkZJRgABAQ'.repeat(9000)),
    DT: '05-JAN-2026',
    dttm: '05-JAN-2026 9:07',
    COUTDEVDT: '05-JAN-2026 9:40:00',
  }));

/** Opens a page, and measures the time until its remark accepts letters. */
const readyToType = path =>
  new Promise(done => {
    const start = performance.now();
    history.pushState({}, '', path);
    dispatchEvent(new PopStateEvent('popstate'));
    const look = () => {
      const field = document.querySelector('textarea[name="remark"]');
      field?.focus();
      if (!field || document.activeElement !== field) return requestAnimationFrame(look);
      return requestAnimationFrame(() => done(performance.now() - start));
    };
    look();
  });

/** Presses Save, and measures the time until the next page appears. */
const nextPage = () =>
  new Promise(done => {
    const start = performance.now();
    [...document.querySelectorAll('app-checkin-offline .main-action')].at(-1).click();
    const look = () =>
      location.pathname === '/checkin-offline' ? requestAnimationFrame(look) : done(performance.now() - start);
    look();
  });

/** Puts a photo of 12 megapixels into the camera's input, as a phone does. */
const largePhoto = async () => {
  const canvas = document.createElement('canvas');
  [canvas.width, canvas.height] = [4000, 3000];
  const context = canvas.getContext('2d');
  for (let i = 0; i < 4000; i++) {
    context.fillStyle = `hsl(${(i * 47) % 360} 60% 50%)`;
    context.fillRect((i * 131) % 4000, (i * 77) % 3000, 180, 140);
  }
  const blob = await new Promise(done => canvas.toBlob(done, 'image/jpeg', 0.9));
  const file = new DataTransfer();
  file.items.add(new File([blob], 'photo.jpg', { type: 'image/jpeg' }));
  const input = document.querySelector('input[capture]');
  input.files = file.files;
};

/** Measures the time from the choice of the photo until it appears under the crop box. */
const reduced = async () => {
  const input = document.querySelector('input[capture]');
  const start = performance.now();
  input.dispatchEvent(new Event('change'));
  while (!document.querySelector('app-crop-box img')?.complete) await new Promise(requestAnimationFrame);
  return performance.now() - start;
};

export async function run({ address, print, newPage, login }) {
  const page = await newPage();
  page.setDefaultTimeout(20_000);
  await page.route('**/devparty.php', route => route.fulfill({ json: { data: manyParties() } }));
  await login(page, '166', 'joseph');
  await page.waitForTimeout(3000);
  const devtools = await page.context().newCDPSession(page);
  const speeds = [
    ['', 1, 300],
    [", at a phone's speed", 4, 1000],
  ];
  for (const [label, rate, bound] of speeds) {
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 });
    await page.evaluate(store, ['ATTENDANCE', { status: 'Success', message: '' }]);
    await page.evaluate(store, ['CheckOutData', []]);
    const started = { PARTY: 'START OF DAY', FOLLOWACTION: 'ATTENDANCE', SNO_LOCAL: 99 };
    const today = await page.evaluate(() => {
      const [, month, day, year] = new Date().toDateString().split(' ');
      return `${day}-${month.toUpperCase()}-${year}`;
    });
    await page.evaluate(store, ['formData', [{ ...started, DT: today, dttm: `${today} 0:01` }, ...queued()]]);
    await page.goto(`${address}/new-task-in`);
    await page.waitForTimeout(3000);
    await devtools.send('Emulation.setCPUThrottlingRate', { rate });
    print(
      `check-in over 50,000 parties, ready to type${label}`,
      await page.evaluate(readyToType, '/checkin-offline'),
      bound,
      'ms',
    );

    await page.waitForTimeout(1000);
    await page.getByRole('button', { name: 'Select Party' }).click();
    await page.getByRole('searchbox').fill('Delta Traders 4');
    await page.locator('app-partylist button.row').first().click();
    await page.locator('app-partylist').waitFor({ state: 'detached' });
    await page.getByLabel('Remarks').fill('All quiet');
    print(`Save with 30 photos queued${label}`, await page.evaluate(nextPage), bound, 'ms');
  }
  await page.goto(`${address}/home`);
  await page.locator('input[capture]').waitFor({ state: 'attached' });
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  await page.evaluate(largePhoto);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  print("a photo of 12 megapixels, reduced at a phone's speed", await page.evaluate(reduced), 1000, 'ms');
  await page.close();
}
