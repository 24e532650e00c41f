let last: Promise<void> = Promise.resolve();

/**
 * Resolves when the browser is idle, after two seconds at the latest. Callers get their turns one after another, since
 * together they would keep a slow phone from reacting to its user.
 */
export function idle(): Promise<void> {
  const latest = Date.now() + 2000;
  last = last.then(() => nextIdle(latest));
  return last;
}

const nextIdle = (latest: number): Promise<void> =>
  new Promise(done => {
    // Safari may lack `requestIdleCallback`.
    if (!('requestIdleCallback' in window)) setTimeout(done);
    else requestIdleCallback(() => done(), { timeout: Math.max(latest - Date.now(), 1) });
  });
