import { defineConfig, devices } from '@playwright/test';

// The journeys count days as the browser and the server do, whatever the hour where they run.
const timezoneId = (process.env['TZ'] = 'Asia/Kolkata');
// An office's proxy knows nothing of this machine's own server.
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
  // A busy machine may miss a moment; the report still names what needed a second try.
  retries: 1,
  forbidOnly: !!process.env['CI'],
  reporter: 'list',
  use: {
    ...devices['Pixel 7'],
    ...browser,
    baseURL: `http://localhost:${port}`,
    timezoneId,
    // Pages change at once: while one slides over the other, both have the controls that a journey names.
    contextOptions: { reducedMotion: 'reduce' },
    permissions: ['geolocation'],
    geolocation: { latitude: 28.6139, longitude: 77.209 },
    // A worker fetches the whole release into each new browser: only journeys that need kept files allow it.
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
