import { inject } from '@angular/core';
import { CanDeactivateFn, Router } from '@angular/router';
import { UserService } from '../session/user/user.service';
import { agreesToLeave } from '../shared/form/leaving';
import { PageStack } from '../shared/form/page-stack';

/** Ionic clears `presented` as soon as an overlay begins to close. */
type Overlay = HTMLIonModalElement & Pick<HTMLIonAlertElement, 'buttons'> & { presented: boolean };

/** The capture pages. They lead back to the form from which they were opened, so that form isn't lost. */
const camera = /^\/(android-)?home$/;

/**
 * Back closes an open overlay before it leaves the page. An overlay that only a choice may close stays open, and the
 * user stays on the page. Otherwise the user is asked if any page that would end has unsaved input, also a page below
 * the shown one.
 */
export const closeOverlay: CanDeactivateFn<unknown> = () => {
  const [stack, user, router] = [inject(PageStack), inject(UserService), inject(Router)];
  const navigation = router.currentNavigation();
  if (!navigation) return true;
  const shown = stack.pages.at(-1);
  const isBack = navigation.trigger === 'popstate';
  if (isBack && (closeTop() || shown?.closesByBack?.())) return false;
  // After a logout nothing is asked. The router sets `replaceUrl` for the browser's Back as well, hence `isBack`.
  if (!isBack && navigation.extras.replaceUrl) return true;
  const toCamera = camera.test(router.serializeUrl(navigation.extractedUrl));
  const ending = stack.ending(navigation).filter(page => !toCamera || page !== shown);
  return agreesToLeave(user, ...ending.map(page => page.mayBeLeft?.() ?? true));
};

const openOverlays = (): Overlay[] =>
  [...document.querySelectorAll<Overlay>('ion-modal, ion-popover, ion-alert, ion-action-sheet')].filter(
    ({ presented }) => presented,
  );

/** Closes the overlays after a logout. An alert that asks nothing stays, since it may tell why the session ended. */
export function closeAll(): void {
  for (const overlay of openOverlays()) {
    if (overlay.localName === 'ion-alert' && overlay.buttons.length < 2) continue;
    overlay.canDismiss = true;
    void overlay.dismiss();
  }
}

/** Closes the topmost overlay if Back may close it. Returns whether there was one. */
export function closeTop(): boolean {
  const top = openOverlays().at(-1);
  // An overlay that asks before it closes can be left by Back, even if a tap beside it does nothing.
  if (top && (top.backdropDismiss || typeof top.canDismiss === 'function')) void top.dismiss(undefined, 'backdrop');
  return !!top;
}
