import { Router } from '@angular/router';
import { closeTop } from './close-overlay.guard';

/** The part of the browser's Navigation API that is needed here. Older browsers don't have it. */
interface Navigation {
  currentEntry: { index: number };
  entries(): { sameDocument: boolean }[];
}

const overlays = ['Modal', 'Popover', 'Alert', 'ActionSheet'];

/**
 * The history entry before the app's first page isn't the app's own, so Back would leave the app at once, even with a
 * dialog open. Therefore a dialog that opens on the first page adds a second entry for this page. Back then arrives at
 * the first entry, where the app closes the dialog and returns to the second one. If no dialog is open, it goes on out
 * of the app.
 */
export function guardFirstEntry(router: Router): void {
  for (const kind of overlays) document.addEventListener(`ion${kind}WillPresent`, () => addEntry(router));
  addEventListener('popstate', event => arrive(event), { capture: true });
}

function addEntry(router: Router): void {
  // While Back leaves a page, that page may open a question, but the current entry already belongs to the page before.
  if (router.currentNavigation()?.trigger === 'popstate') return;
  const { navigation } = window as { navigation?: Navigation };
  if (!navigation || navigation.entries()[navigation.currentEntry.index - 1]?.sameDocument) return;
  const { state } = history as { state: object | null };
  history.replaceState({ ...state, isFirst: true }, '');
  // Resets `isFirst`, which `state` contains if a question opens before the page has returned from the first entry.
  history.pushState({ ...state, isFirst: false }, '');
}

function arrive(event: PopStateEvent): void {
  if (!(event.state as { isFirst?: boolean } | null)?.isFirst) return;
  if (!closeTop()) return history.back();
  // The page stays the same, so the router must not handle this event.
  event.stopImmediatePropagation();
  history.forward();
}
