import { connect, createServer } from 'node:net';

const latency = 150;
/** 1.6 Mbit/s in bytes per millisecond. */
const rate = 200;
const piece = 4096;

/**
 * Simulates a weak network in front of the server: each response is delayed, and all share a narrow line. The browser's
 * own throttling would leave out the downloads of its service worker. While `atFullSpeed` waits, everything is passed
 * on at once.
 */
export async function weakNetwork(address) {
  let free = 0;
  let isWeak = true;
  const line = createServer({ noDelay: true }, client => {
    const server = connect(Number(new URL(address).port), 'localhost');
    const waiting = [];
    const late = (size, action) => {
      waiting.push(action);
      if (!isWeak) return setTimeout(() => waiting.shift()());
      free = Math.max(free, performance.now()) + size / rate;
      // Two timers of the same millisecond may fire in any order, but the bytes must keep theirs.
      return setTimeout(() => waiting.shift()(), free + latency - performance.now());
    };
    client.pipe(server);
    server.on('data', data => {
      for (let at = 0; at < data.length; at += piece) {
        const part = data.subarray(at, at + piece);
        late(part.length, () => client.writable && client.write(part));
      }
    });
    server.on('end', () => late(0, () => client.end()));
    for (const [one, other] of [
      [client, server],
      [server, client],
    ])
      one.on('error', () => other.destroy());
  });
  await new Promise(ready => line.listen(0, 'localhost', ready));
  const atFullSpeed = async wait => {
    isWeak = false;
    await wait();
    isWeak = true;
  };
  return { address: `http://localhost:${line.address().port}`, atFullSpeed, close: () => line.close() };
}
