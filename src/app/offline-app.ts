/** The service worker keeps the app's files, so that it starts and changes pages without a network. */
export function startWorker(): void {
  if ('serviceWorker' in navigator) navigator.serviceWorker.register('sw.js').catch(() => undefined);
}

/** After a login the worker fetches every page in the background. */
export async function keepAllFiles(): Promise<void> {
  if (!('serviceWorker' in navigator)) return;
  const { active } = await navigator.serviceWorker.ready;
  active?.postMessage('login');
}
