import { Router } from '@angular/router';
import { closeTop, openOverlays } from './close-overlay.guard';

/** What browsers know of the history; older ones don't tell. */
interface Navigation {
  currentEntry: { index: number };
  entries(): { sameDocument: boolean }[];
}

/** The first page's two entries, while something is open there. */
type Twin = 'FIRST' | 'SECOND' | undefined;
const twinOf = (state: unknown): Twin => (state as { twin?: Twin } | null)?.twin;
const markAs = (twin: Twin): void => history.replaceState({ ...(history.state as object | null), twin }, '');

const overlays = ['Modal', 'Popover', 'Alert', 'ActionSheet'];
/** A panel that closes often opens the next one, or another page. */
const pause = 300;
/** The second entry is being left, without the user's doing. */
let dropping = false;

/**
 * Behind the first page lies what was there before the app, so Back would leave at once, whatever is open. What opens
 * there therefore gives the page a second entry in the history, for as long as it is open. Back then arrives at the
 * first one and closes what is open.
 */
export function guardFirstEntry(router: Router): void {
  const dropSoon = () => setTimeout(() => dropEntry(router), pause);
  for (const kind of overlays) {
    document.addEventListener(`ion${kind}WillPresent`, () => addEntry(router));
    document.addEventListener(`ion${kind}DidDismiss`, dropSoon);
  }
  addEventListener(
    'popstate',
    event => {
      const twin = twinOf(event.state);
      if (twin === 'FIRST') arriveAtFirst(event);
      else if (twin) dropSoon();
    },
    { capture: true },
  );
}

function addEntry(router: Router): void {
  // A page asks before Back leaves it: the entry that is current then belongs to the page before.
  if (router.currentNavigation()?.trigger === 'popstate') return;
  const { navigation } = window as { navigation?: Navigation };
  if (!navigation || navigation.entries()[navigation.currentEntry.index - 1]?.sameDocument) return;
  markAs('FIRST');
  history.pushState({ ...(history.state as object), twin: 'SECOND' satisfies Twin }, '');
}

/** Once nothing is open, one Back leaves the app again. */
function dropEntry(router: Router): void {
  if (dropping || twinOf(history.state) !== 'SECOND' || openOverlays().length || router.currentNavigation()) return;
  dropping = true;
  history.back();
}

function arriveAtFirst(event: PopStateEvent): void {
  const isOpen = !dropping && closeTop();
  // The page stays, so the router has nothing to do.
  if (dropping || isOpen) event.stopImmediatePropagation();
  if (isOpen) return history.forward();
  markAs(undefined);
  if (!dropping) history.back();
  dropping = false;
}
