import { inject } from '@angular/core';
import { CanDeactivateFn, Router } from '@angular/router';

/** The kit clears `presented` as soon as an overlay begins to leave. */
type Overlay = HTMLIonModalElement & { presented: boolean };

/** A page may have something of its own to close before it is left. */
interface Closing {
  closesByBack?: () => boolean;
}

/** Back closes what lies over the page before it leaves the page. What only a choice may close stays, and so does the page. */
export const closeOverlay: CanDeactivateFn<Closing | null> = page => {
  if (inject(Router).currentNavigation()?.trigger !== 'popstate') return true;
  const overlays = document.querySelectorAll<Overlay>('ion-modal, ion-popover, ion-alert, ion-action-sheet');
  const top = [...overlays].filter(({ presented }) => presented).at(-1);
  if (top?.backdropDismiss) void top.dismiss(undefined, 'backdrop');
  return !top && !page?.closesByBack?.();
};
