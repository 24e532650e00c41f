import { readdirSync, writeFileSync } from 'node:fs';
import { bin, installPackages, run } from './setup.mjs';

installPackages();
// Few large files come sooner over a weak network than many small ones.
run(bin('ng'), ['build', '--progress=false'], { NG_BUILD_OPTIMIZE_CHUNKS: '1' });

// The service worker fetches these in the background, so that every page opens without a network.
const files = readdirSync('dist', { recursive: true, withFileTypes: true })
  .filter(entry => entry.isFile())
  .map(entry => `${entry.parentPath}/${entry.name}`.replace(/^dist\//, ''))
  .filter(file => /-[\w-]{8}\.(js|css)$|^assets\//.test(file));
writeFileSync('dist/files.json', JSON.stringify(files));
