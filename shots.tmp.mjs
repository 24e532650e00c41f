import { chromium } from '@playwright/test';
import { spawn } from 'node:child_process';
const [edition = '165', width = '1440', user = 'admin', ...steps] = process.argv.slice(2);
const port = 8190;
const server = spawn('node_modules/.bin/tsx', ['server/main.ts', '--fresh'], { env: { ...process.env, PORT: port, TZ: 'Asia/Kolkata' } });
server.stderr.on('data', d => process.stderr.write(d));
await new Promise(r => server.stdout.on('data', t => String(t).includes('ready') && r()));
const browser = await chromium.launch({ executablePath: '/usr/bin/chromium' });
try {
  const ctx = await browser.newContext({ timezoneId: 'Asia/Kolkata', viewport: { width: +width, height: +width > 800 ? 900 : 839 }, permissions: ['geolocation'], geolocation: { latitude: 28.6139, longitude: 77.209 } });
  const page = await ctx.newPage();
  page.on('console', m => ['error', 'warning'].includes(m.type()) && console.log('console:', m.text().slice(0, 400)));
  page.on('pageerror', e => console.log('pageerror:', e.message.slice(0, 600)));
  await page.goto(`http://localhost:${port}/login?id=${edition}`);
  await page.getByLabel('Username').fill(user);
  await page.getByLabel('Password').fill('demo123');
  await page.getByRole('button', { name: 'Login' }).click();
  await page.waitForURL(url => !url.pathname.includes('login'), { timeout: 60000 });
  await page.waitForTimeout(1500);
  const { run } = await import(process.env.SCRIPT);
  let n = 0;
  const shot = async name => { await page.waitForTimeout(600); await page.screenshot({ path: `/tmp/an-shots/${edition}-${width}-${name}.png` }); console.log('shot', name, page.url()); };
  await run({ page, shot, base: `http://localhost:${port}`, ctx });
} catch (e) { console.log(String(e).slice(0, 1500)); } finally { await browser.close(); server.kill(); }
