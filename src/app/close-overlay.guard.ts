import { inject } from '@angular/core';
import { CanDeactivateFn, ChildrenOutletContexts, Router } from '@angular/router';

/** The kit clears `presented` as soon as an overlay begins to leave. */
type Overlay = HTMLIonModalElement & { presented: boolean };

interface Leaving {
  /** A page may have something of its own to close before Back leaves it. */
  closesByBack?: () => boolean;
  /** Or ask first, whichever way the user leaves. */
  mayBeLeft?: () => boolean | Promise<boolean>;
}

/** Back closes what lies over the page before it leaves the page. What only a choice may close stays, and so does the page. */
export const closeOverlay: CanDeactivateFn<unknown> = () => {
  // Of a route that is loaded late the router hands over no page.
  const { outlet } = inject(ChildrenOutletContexts).getContext('primary') ?? {};
  const page = outlet?.isActivated ? (outlet.component as Leaving) : undefined;
  const leaving = inject(Router).currentNavigation();
  const isBack = leaving?.trigger === 'popstate';
  if (isBack && (closeTop() || page?.closesByBack?.())) return false;
  // After a logout there is nothing left to stay for. The router marks the browser's way back in the same manner.
  return (!isBack && !!leaving?.extras.replaceUrl) || (page?.mayBeLeft?.() ?? true);
};

/** Whether something lay over the page. */
export function closeTop(): boolean {
  const overlays = document.querySelectorAll<Overlay>('ion-modal, ion-popover, ion-alert, ion-action-sheet');
  const top = [...overlays].filter(({ presented }) => presented).at(-1);
  // One that asks before it closes can be left by Back even where a slip beside it does nothing.
  if (top && (top.backdropDismiss || typeof top.canDismiss === 'function')) void top.dismiss(undefined, 'backdrop');
  return !!top;
}
