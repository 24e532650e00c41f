import { bin, findChromium, installPackages, run } from './setup.mjs';

installPackages();
const chromium = findChromium();
for (const project of ['app', 'spec', 'server']) run(bin('tsc'), ['-p', `tsconfig.${project}.json`, '--noEmit']);
run(bin('eslint'), ['.', '--max-warnings=0']);
run(bin('ng'), ['test', '--no-progress']);
run(bin('vitest'), ['run', '--root', 'server']);
run('node', ['tools/build.mjs']);
run(bin('playwright'), ['test'], { CHROME_PATH: chromium });
