import { spawn } from 'node:child_process';
import { bin, installPackages, run } from './setup.mjs';

installPackages();
const server = spawn(bin('tsx'), ['watch', 'server/main.ts'], { stdio: 'inherit' });
process.on('exit', () => server.kill());
run(bin('ng'), ['serve', '--port', process.env.DEV_PORT ?? '4200']);
