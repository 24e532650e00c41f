import { DestroyRef, inject, NgZone, signal } from '@angular/core';
import { getFormatDt } from './dates';

const day = signal(getFormatDt(Date.now()));
const followers = new Set<() => void>();

/** 05-JAN-2026, also in an app that stands open for days. */
export const today = day.asReadonly();

function read(): void {
  const now = getFormatDt(Date.now());
  if (now === day()) return;
  day.set(now);
  for (const follow of [...followers]) follow();
}

// Phones stop an app's timers while it sleeps.
document.addEventListener('visibilitychange', read);
setInterval(read, 60_000);

/** Called by a page while it is made: whenever another day has begun, what stood on the old one can move on. */
export function onNewDay(follow: () => void): void {
  const zone = inject(NgZone);
  const told = (): void => zone.run(follow);
  followers.add(told);
  inject(DestroyRef).onDestroy(() => followers.delete(told));
}
