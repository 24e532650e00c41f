import { readdirSync } from 'node:fs';
import { bin, findChromium, freePort, installPackages, run, runBeside } from './setup.mjs';

/** `npm test` checks everything. With a word, such as `npm test chat`, it only runs the tests with it in their path. */
const [word] = process.argv.slice(2);
const named = word ? [word] : [];
const has = (folder, ending = '.test.ts') =>
  readdirSync(folder, { recursive: true }).some(name => name.includes(word) && name.endsWith(ending));

if (word && !['src', 'server', 'tests'].some(folder => has(folder))) {
  console.error(`No test has "${word}" in its name.`);
  process.exit(1);
}
// The tests expect numbers in English format, whatever the machine's language is.
process.env.LC_ALL = 'C.UTF-8';
await installPackages();
const chromium = findChromium();
const browserTests = !word || has('tests');
if (browserTests) await freePort('TEST_PORT', 8099);
const when = (wanted, ...commands) => (wanted ? commands : []);
const types = ['app', 'spec', 'server'].map(project => [bin('tsc'), ['-p', `tsconfig.${project}.json`, '--noEmit']]);
const units = word ? [`--include=**/*${word}*/**/*.test.ts`, `--include=**/*${word}*.test.ts`] : [];
const results = await Promise.all([
  runBeside(...when(!word, ...types, [bin('eslint'), ['.', '--max-warnings=0']])),
  runBeside(...when(!word || has('src'), [bin('ng'), ['test', '--no-progress', ...units]])),
  runBeside(
    ...when(browserTests, ['node', ['tools/build.mjs']]),
    ...when(!word || has('server'), [bin('vitest'), ['run', '--root', 'server', ...named]]),
  ),
]);
const failed = results.flat();
if (failed.length) {
  console.error(`These checks failed. Their output is above.\n${failed.join('\n')}`);
  process.exit(1);
}
// At other signals, Playwright would leave its server running.
if (browserTests) await run(bin('playwright'), ['test', ...named], { CHROME_PATH: chromium }, 'inherit', 'SIGINT');
