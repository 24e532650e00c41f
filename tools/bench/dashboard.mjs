import { manyParties } from './start.mjs';

/** Measures the time from the tap in the main menu until the Attendance tile shows the state of the day. */
export async function run({ address, print, newPage, login }) {
  const page = await newPage();
  await page.route('**/devparty.php', route => route.fulfill({ json: { data: manyParties() } }));
  await login(page, '164');
  await page.waitForTimeout(3000);
  // The app is started again, so that it reads the parties from the storage.
  await page.goto(`${address}/login`);
  await page.waitForURL(/new-task-in/);
  await page.waitForTimeout(3000);
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  await page.getByRole('button', { name: 'Main menu' }).click();
  await page.locator('app-popover').getByText('Dashboard').waitFor();
  await page.waitForTimeout(1000);
  const answered = await page.evaluate(async () => {
    const start = performance.now();
    const entry = [...document.querySelectorAll('app-popover .row')].find(row => row.textContent.includes('Dashboard'));
    entry.click();
    const frame = () => new Promise(requestAnimationFrame);
    const tile = () => document.querySelector('app-dashboard .tile.next, app-dashboard .tile:has(.dot)');
    while (!tile()?.textContent.includes('Attendance')) await frame();
    return performance.now() - start;
  });
  print('dashboard: tiles that answer, over 50,000 parties', answered, 1000, 'ms');
}
