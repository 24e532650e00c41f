import { bin, installPackages, run } from './setup.mjs';

await installPackages();
await run(bin('tsx'), ['server/main.ts', '--reset']);
