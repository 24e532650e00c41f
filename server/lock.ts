import { mkdirSync, rmSync } from 'node:fs';
import { connect, createServer } from 'node:net';
import { join, resolve } from 'node:path';

/** Whether a process listens on this socket. */
const answers = (path: string): Promise<boolean> =>
  new Promise(done => {
    const call = connect(path, () => {
      call.destroy();
      done(true);
    });
    call.on('error', () => done(false));
  });

/**
 * Locks a folder for this process, or returns false if another one uses it. The lock is a socket, since that stops
 * answering even when its process is killed.
 */
export async function takeFolder(folder: string): Promise<boolean> {
  mkdirSync(folder, { recursive: true });
  // Windows has named pipes instead of socket files, and they need this prefix.
  const path = process.platform === 'win32' ? join('\\\\.\\pipe', resolve(folder)) : join(folder, 'lock');
  if (await answers(path)) return false;
  rmSync(path, { force: true });
  await new Promise<void>((done, failed) => {
    createServer(call => call.destroy())
      .on('error', failed)
      .listen(path, done)
      .unref();
  });
  return true;
}
