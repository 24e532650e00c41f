import { mkdirSync, rmSync } from 'node:fs';
import { connect, createServer } from 'node:net';
import { join, resolve } from 'node:path';

/** Whether a process answers there. */
const answers = (path: string): Promise<boolean> =>
  new Promise(done => {
    const call = connect(path, () => {
      call.destroy();
      done(true);
    });
    call.on('error', () => done(false));
  });

/**
 * Takes a folder for this process, unless another one works in it. The lock is a socket: a process that is gone, killed
 * or not, answers no more and so holds nobody up.
 */
export async function takeFolder(folder: string): Promise<boolean> {
  mkdirSync(folder, { recursive: true });
  // Windows has its sockets in a folder of their own.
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
