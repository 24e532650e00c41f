import { bin, findChromium, installPackages, run } from './setup.mjs';

installPackages();
const chromium = findChromium();
run('node', ['tools/build.mjs']);
run(bin('tsx'), ['tools/bench/all.mjs'], { CHROME_PATH: chromium, TZ: 'Asia/Kolkata' });
