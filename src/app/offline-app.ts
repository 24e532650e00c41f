import { isDevMode } from '@angular/core';

/**
 * The service worker stores the app's files, so that the app starts and changes pages without a network. `npm run dev`
 * does without it: stored files of an earlier start don't work together with those of the next one.
 */
export function startWorker(): void {
  if (!isDevMode() && 'serviceWorker' in navigator) navigator.serviceWorker.register('sw.js').catch(() => undefined);
}

/** Tells the service worker after a login to download the files of all pages in the background. */
export async function keepAllFiles(): Promise<void> {
  if (!('serviceWorker' in navigator)) return;
  const { active } = await navigator.serviceWorker.ready;
  active?.postMessage('login');
}
