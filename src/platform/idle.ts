/** Resolves once the page is drawn and nothing else waits; where the browser can't tell, on the next turn. */
export const idle = (): Promise<void> =>
  new Promise(done => {
    if ('requestIdleCallback' in window) requestIdleCallback(() => done(), { timeout: 2000 });
    else setTimeout(done);
  });
