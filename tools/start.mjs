import { bin, run } from './setup.mjs';

await run('node', ['tools/build.mjs']);
await run(bin('tsx'), ['server/main.ts']);
