import { defineConfig, devices } from '@playwright/test';

// The tests, the browser and the server share a time zone, so that they agree on the day wherever they run.
const timezoneId = (process.env['TZ'] = 'Asia/Kolkata');
// A company's proxy can't reach the server on this machine.
process.env['no_proxy'] = 'localhost';
const port = Number(process.env['TEST_PORT'] ?? 8099);
const browser = { launchOptions: { executablePath: process.env['CHROME_PATH'] ?? '/usr/bin/chromium' } };

export default defineConfig({
  testDir: 'tests',
  timeout: 120_000,
  expect: { timeout: 10_000 },
  fullyParallel: true,
  // Some cores stay free for the server and the browsers' own processes.
  workers: '75%',
  // A test may fail only because the machine is busy. The report still names the tests that needed a second try.
  retries: 1,
  forbidOnly: !!process.env['CI'],
  reporter: 'list',
  use: {
    ...devices['Pixel 7'],
    ...browser,
    baseURL: `http://localhost:${port}`,
    timezoneId,
    // Pages change without an animation. During one, both pages contain the controls that a test looks for.
    contextOptions: { reducedMotion: 'reduce' },
    permissions: ['geolocation'],
    geolocation: { latitude: 28.6139, longitude: 77.209 },
    // The service worker downloads the whole release into each new browser, so only tests that need it allow it.
    serviceWorkers: 'block',
    trace: 'on-first-retry',
  },
  webServer: {
    command: 'node --import tsx server/main.ts --fresh',
    env: { PORT: String(port), TZ: timezoneId },
    url: `http://localhost:${port}/login`,
    reuseExistingServer: false,
  },
});
