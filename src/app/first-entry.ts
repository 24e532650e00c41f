import { Router } from '@angular/router';
import { closeTop } from './close-overlay.guard';

/** What browsers know of the history; older ones don't tell. */
interface Navigation {
  currentEntry: { index: number };
  entries(): { sameDocument: boolean }[];
}

const overlays = ['Modal', 'Popover', 'Alert', 'ActionSheet'];

/**
 * Behind the first page lies what was there before the app, so Back would leave at once, whatever is open. What opens
 * there therefore gives the page a second entry in the history. Back then arrives at the first one, closes what is open
 * and returns; where nothing is open, it goes on out of the app.
 */
export function guardFirstEntry(router: Router): void {
  for (const kind of overlays) document.addEventListener(`ion${kind}WillPresent`, () => addEntry(router));
  addEventListener('popstate', event => arrive(event), { capture: true });
}

function addEntry(router: Router): void {
  // A page asks before Back leaves it: the entry that is current then belongs to the page before.
  if (router.currentNavigation()?.trigger === 'popstate') return;
  const { navigation } = window as { navigation?: Navigation };
  if (!navigation || navigation.entries()[navigation.currentEntry.index - 1]?.sameDocument) return;
  const { state } = history as { state: object | null };
  history.replaceState({ ...state, isFirst: true }, '');
  // A question may open while the page is still on its way back from the first entry.
  history.pushState({ ...state, isFirst: false }, '');
}

function arrive(event: PopStateEvent): void {
  if (!(event.state as { isFirst?: boolean } | null)?.isFirst) return;
  if (!closeTop()) return history.back();
  // The page stays, so the router has nothing to do.
  event.stopImmediatePropagation();
  history.forward();
}
