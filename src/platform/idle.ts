let last: Promise<void> = Promise.resolve();

/**
 * Resolves once the page is drawn and nothing else waits, after two seconds at the latest. Whoever asks gets an idle time
 * of his own, one after the other: together they would keep a slow phone from answering its user.
 */
export function idle(): Promise<void> {
  const latest = Date.now() + 2000;
  last = last.then(() => nextIdle(latest));
  return last;
}

const nextIdle = (latest: number): Promise<void> =>
  new Promise(done => {
    // Where the browser can't tell, on the next turn.
    if (!('requestIdleCallback' in window)) setTimeout(done);
    else requestIdleCallback(() => done(), { timeout: Math.max(latest - Date.now(), 1) });
  });
