import { bin, installPackages, run } from './setup.mjs';

installPackages();
run(bin('tsx'), ['server/main.ts', '--reset']);
