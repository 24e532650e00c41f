import { chromium } from '@playwright/test';
import { spawn } from 'node:child_process';
import { readdirSync } from 'node:fs';
import { freePort } from '../setup.mjs';

const port = await freePort('TEST_PORT', 8098);
const address = `http://localhost:${port}`;
const server = spawn('node_modules/.bin/tsx', ['server/main.ts', '--fresh'], { env: { ...process.env, PORT: port } });
const browser = await chromium.launch({ executablePath: process.env.CHROME_PATH });
let missed = 0;

/** Prints a figure with its bound, and counts it if it is missed. */
function print(what, figure, bound, unit) {
  const kept = figure <= bound;
  missed += kept ? 0 : 1;
  console.log(`${kept ? 'ok  ' : 'MISS'} ${what}: ${Math.round(figure * 10) / 10} ${unit} (at most ${bound})`);
}

/** Opens a page in a new phone-sized browser that uses the server's time zone. */
async function newPage() {
  const context = await browser.newContext({
    timezoneId: process.env.TZ,
    viewport: { width: 412, height: 839 },
    // Without a position, each save would wait for one.
    permissions: ['geolocation'],
    geolocation: { latitude: 28.6139, longitude: 77.209 },
  });
  // A browser records only 250 requests, but long benches make more.
  await context.addInitScript(() => performance.setResourceTimingBufferSize(5000));
  return context.newPage();
}

async function login(page, tenant = '161', user = 'ravi') {
  await page.goto(`${address}/login?id=${tenant}`);
  await page.getByLabel('Username').fill(user);
  await page.getByLabel('Password').fill('demo123');
  await page.keyboard.press('Enter');
  await page.waitForURL(/new-task-in/);
}

try {
  await new Promise(ready => server.stdout.on('data', text => String(text).includes('ready') && ready()));
  const only = process.argv[2];
  for (const file of readdirSync('tools/bench').filter(name => name !== 'all.mjs' && (!only || name.includes(only)))) {
    const { run } = await import(`./${file}`);
    await run({ address, print, newPage, login });
  }
} finally {
  await browser.close();
  server.kill();
}
process.exitCode = missed ? 1 : 0;
