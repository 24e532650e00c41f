import { bin, findChromium, run } from './setup.mjs';

const chromium = findChromium();
await run('node', ['tools/build.mjs']);
await run(bin('tsx'), ['tools/bench/all.mjs', ...process.argv.slice(2)], { CHROME_PATH: chromium, TZ: 'Asia/Kolkata' });
