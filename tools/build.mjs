import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { promisify } from 'node:util';
import { brotliCompress } from 'node:zlib';
import { bin, installPackages, run } from './setup.mjs';

await installPackages();
console.log('Building the app …');
// The output is hidden, because it lists files that are joined below. Errors and warnings are still shown.
await run(bin('ng'), ['build', '--progress=false'], {}, 'ignore');
const { joinFiles } = await import('./join-files.mjs');
await joinFiles('dist', 'app-new-task-in');

// The service worker downloads these files in the background, so that every page opens without a network.
const files = readdirSync('dist', { recursive: true, withFileTypes: true })
  .filter(entry => entry.isFile())
  .map(entry => `${entry.parentPath}/${entry.name}`.replaceAll('\\', '/').replace(/^dist\//, ''))
  .filter(file => /-[\w-]{8}\.(js|css)$|^assets\//.test(file));
writeFileSync('dist/files.json', JSON.stringify(files));

// Compresses the files once and as much as possible, instead of at each request.
const packs = readdirSync('dist')
  .filter(file => /\.(js|css|html|json)$/.test(file))
  .map(async file => writeFileSync(`dist/${file}.br`, await promisify(brotliCompress)(readFileSync(`dist/${file}`))));
await Promise.all(packs);
