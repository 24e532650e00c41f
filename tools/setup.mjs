import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, readFileSync } from 'node:fs';
import { createServer } from 'node:net';
import { join } from 'node:path';
import { isatty } from 'node:tty';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('..', import.meta.url));
process.chdir(root);

/** On Windows, npm and the programs of packages are scripts that need a shell. */
export const shell = process.platform === 'win32';

/** The commands that run now. When this process ends, each is ended by its signal. */
const running = new Map();
process.on('exit', () => running.forEach(end));
process.on('SIGTERM', () => process.exit(143));
// Sent when the terminal is closed. Under `nohup`, which keeps the commands running, the input is no terminal.
if (isatty(0)) process.on('SIGHUP', () => process.exit(129));
// Ctrl-C also reaches the running command. Unless that may be killed, it has to clean up, and this process waits for it.
let isStopped = false;
process.on('SIGINT', () => {
  isStopped = true;
  if ([...running.values()].every(signal => signal === 'SIGKILL')) process.exit(130);
});
// If only npm is ended, the shell between npm and this process ends silently. The new parent process reveals that.
const { ppid } = process;
if (process.env.npm_command) setInterval(() => process.ppid === ppid || process.exit(1), 500).unref();

/**
 * Options for commands that are ended by SIGKILL. They get a process group of their own, which is ended as a whole:
 * otherwise, the workers of a killed test run would stay forever.
 */
const asGroup = { shell, detached: !shell };

function end(signal, child) {
  if (signal !== 'SIGKILL' || shell) return void child.kill(signal);
  try {
    process.kill(-child.pid, signal);
  } catch {
    // The command has just ended by itself.
  }
}

async function statusOf(child, signal) {
  running.set(child, signal);
  const status = await new Promise((done, failed) => child.on('error', failed).on('close', done));
  running.delete(child);
  if (isStopped) process.exit(130);
  return status;
}

/** Runs a command and shows its output. If it fails, this process ends with the same exit code. */
export async function run(command, args, env = {}, output = 'inherit', signal) {
  const stdio = ['inherit', output, 'inherit'];
  const status = await statusOf(spawn(command, args, { stdio, shell, env: { ...process.env, ...env } }), signal);
  if (status !== 0) process.exit(status ?? 1);
}

/**
 * Runs commands one after the other in the background, and shows the output of each at its end. Returns those that
 * failed. A failure stops no other command, so that one run reports everything that is wrong.
 */
export async function runBeside(...commands) {
  const failed = [];
  for (const [command, args] of commands) {
    const line = [command, ...args].join(' ');
    const output = [];
    const child = spawn(command, args, { ...asGroup, stdio: ['ignore', 'pipe', 'pipe'] });
    for (const stream of [child.stdout, child.stderr]) stream.on('data', data => output.push(data));
    if ((await statusOf(child, 'SIGKILL')) !== 0) failed.push(line);
    console.log(`\n> ${line}\n${Buffer.concat(output)}`);
  }
  return failed;
}

/** The path of a program from an installed package. */
export const bin = name => join('node_modules', '.bin', name);

const packagesOf = file => JSON.parse(readFileSync(file, 'utf8')).packages;

/** Installs the packages, unless the versions of the lock file are installed already. */
export async function installPackages() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major < 20 || (major === 20 && minor < 19)) {
    console.error(`Node 20.19 or later is needed; this is ${process.version}.`);
    process.exit(1);
  }
  const installed = 'node_modules/.package-lock.json';
  const held = existsSync(installed) ? packagesOf(installed) : {};
  // Optional packages are skipped, because some belong to other systems. The times of the files say nothing: in an
  // unpacked release they are those of its creation.
  const wanted = Object.entries(packagesOf('package-lock.json')).filter(([path, { optional }]) => path && !optional);
  if (wanted.every(([path, { version }]) => held[path]?.version === version && existsSync(path))) return;
  console.log('Installing the packages …');
  const options = ['--include=dev', '--no-audit', '--no-fund', '--loglevel=error'];
  const install = spawn('npm', ['ci', ...options], { ...asGroup, stdio: 'inherit' });
  // npm must be killed. When asked to stop, it installs everything and then removes it, which breaks the next start.
  if ((await statusOf(install, 'SIGKILL')) !== 0) process.exit(1);
}

/**
 * Returns the port that the variable sets, or the usual one. A taken port is reported here, because the programs that
 * need it would hang, or not say what to do.
 */
export async function freePort(variable, usual) {
  const port = Number(process.env[variable] ?? usual);
  const server = createServer().listen(port);
  try {
    await once(server, 'listening');
  } catch {
    console.error(`Port ${port} is taken. Set another one in ${variable}.`);
    process.exit(1);
  }
  server.close();
  return port;
}

const which = name => spawnSync('which', [name], { encoding: 'utf8' }).stdout?.trim();

/** Finds the Chromium for the browser tests. The headless one comes first, as it uses a quarter less processor time. */
export function findChromium() {
  const names = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'chrome'];
  const found = process.env.CHROME_PATH || names.map(which).find(Boolean);
  if (found) return found;
  const debian = existsSync('/etc/os-release') && /^ID(_LIKE)?=.*debian/m.test(readFileSync('/etc/os-release', 'utf8'));
  if (debian && process.getuid?.() === 0) {
    spawnSync('apt-get', ['update'], { stdio: 'ignore' });
    for (const name of names.slice(0, 2)) {
      spawnSync('apt-get', ['install', '-y', '--no-install-recommends', name], { stdio: 'inherit' });
      if (which(name)) return which(name);
    }
  }
  console.error('The browser tests need Chromium. Install it, or set CHROME_PATH to its program file.');
  process.exit(1);
}
