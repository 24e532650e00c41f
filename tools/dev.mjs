import { spawn } from 'node:child_process';
import { bin, freePort, installPackages, run, shell } from './setup.mjs';

await installPackages();
const port = await freePort('DEV_PORT', 4200);
await freePort('PORT', 8080);
const env = { ...process.env, APP_PORT: port };
const server = spawn(bin('tsx'), ['watch', 'server/main.ts'], { stdio: 'inherit', shell, env });
process.on('exit', () => server.kill());
await run(bin('ng'), ['serve', '--port', port]);
