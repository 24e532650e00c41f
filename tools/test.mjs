import { readdirSync } from 'node:fs';
import { bin, findChromium, installPackages, run } from './setup.mjs';

/** Without a word everything is checked; with one only the unit tests and journeys that have it in their name. */
const [word] = process.argv.slice(2);
const has = (folder, ending = '.test.ts') =>
  readdirSync(folder, { recursive: true }).some(name => name.includes(word) && name.endsWith(ending));

installPackages();
const chromium = findChromium();
if (!word) {
  for (const project of ['app', 'spec', 'server']) run(bin('tsc'), ['-p', `tsconfig.${project}.json`, '--noEmit']);
  run(bin('eslint'), ['.', '--max-warnings=0']);
}
if (!word || has('src'))
  run(bin('ng'), [
    'test',
    '--no-progress',
    ...(word ? [`--include=**/*${word}*/**/*.test.ts`, `--include=**/*${word}*.test.ts`] : []),
  ]);
if (!word || has('server')) run(bin('vitest'), ['run', '--root', 'server', ...(word ? [word] : [])]);
if (word && !has('tests')) process.exit();
run('node', ['tools/build.mjs']);
run(bin('playwright'), ['test', ...(word ? [word] : [])], { CHROME_PATH: chromium });
