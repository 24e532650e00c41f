import { existsSync } from 'node:fs';
import { bin, installPackages, run } from './setup.mjs';

installPackages();
run('node', ['tools/build.mjs']);
if (!existsSync('dist/index.html')) throw new Error('The build left no app in dist/.');
run(bin('tsx'), ['server/main.ts']);
