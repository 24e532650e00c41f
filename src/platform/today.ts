import { DestroyRef, inject, NgZone, signal } from '@angular/core';
import { businessDate, getFormatDt } from './dates';

const day = signal(getFormatDt(Date.now()));
const shopDay = signal(businessDate());
const followers = new Set<(ended: string) => void>();

/** The current date as 05-JAN-2026. It follows the clock while the app stays open for days. */
export const today = day.asReadonly();
/** The current date for shops and beats, whose day ends at six in the morning. */
export const businessDay = shopDay.asReadonly();

function read(): void {
  shopDay.set(businessDate());
  const [ended, now] = [day(), getFormatDt(Date.now())];
  if (now === ended) return;
  day.set(now);
  for (const follow of [...followers]) follow(ended);
}

// Phones stop timers while the app is in the background, so the date is also read when it returns.
document.addEventListener('visibilitychange', read);
setInterval(read, 60_000);

/**
 * Calls `follow` with the ended date whenever a new day begins, until the page is destroyed. A page calls this in its
 * constructor, for example to move the default dates of its form to the new day.
 */
export function onNewDay(follow: (ended: string) => void): void {
  const zone = inject(NgZone);
  const told = (ended: string): void => zone.run(() => follow(ended));
  followers.add(told);
  inject(DestroyRef).onDestroy(() => followers.delete(told));
}
