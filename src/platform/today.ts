import { DestroyRef, inject, NgZone, signal } from '@angular/core';
import { businessDate, getFormatDt } from './dates';

const day = signal(getFormatDt(Date.now()));
const shopDay = signal(businessDate());
const followers = new Set<(ended: string) => void>();

/** 05-JAN-2026, also in an app that stands open for days. */
export const today = day.asReadonly();
/** The same of shops and beats, whose day ends in the early morning. */
export const businessDay = shopDay.asReadonly();

function read(): void {
  shopDay.set(businessDate());
  const [ended, now] = [day(), getFormatDt(Date.now())];
  if (now === ended) return;
  day.set(now);
  for (const follow of [...followers]) follow(ended);
}

// Phones stop an app's timers while it sleeps.
document.addEventListener('visibilitychange', read);
setInterval(read, 60_000);

/** Called by a page while it is made: whenever another day has begun, what stood on the ended one can move on. */
export function onNewDay(follow: (ended: string) => void): void {
  const zone = inject(NgZone);
  const told = (ended: string): void => zone.run(() => follow(ended));
  followers.add(told);
  inject(DestroyRef).onDestroy(() => followers.delete(told));
}
