import { bin, run } from './setup.mjs';

run('node', ['tools/build.mjs']);
run(bin('tsx'), ['server/main.ts']);
