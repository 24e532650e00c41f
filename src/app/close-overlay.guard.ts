import { inject } from '@angular/core';
import { CanDeactivateFn, Router } from '@angular/router';
import { UserService } from '../session/user/user.service';
import { agreesToLeave } from '../shared/form/leaving';
import { PageStack } from '../shared/form/page-stack';

/** The kit clears `presented` as soon as an overlay begins to leave. */
type Overlay = HTMLIonModalElement & Pick<HTMLIonAlertElement, 'buttons'> & { presented: boolean };

/** The camera gives the form back from which it was opened. */
const camera = /^\/(android-)?home$/;

/**
 * Back closes what lies over the page before it leaves the page. What only a choice may close stays, and so does the page.
 * Every page that would end says whether something would be lost, those below the shown one too.
 */
export const closeOverlay: CanDeactivateFn<unknown> = () => {
  const [stack, user, router] = [inject(PageStack), inject(UserService), inject(Router)];
  const navigation = router.currentNavigation();
  if (!navigation) return true;
  const shown = stack.pages.at(-1);
  const isBack = navigation.trigger === 'popstate';
  if (isBack && (closeTop() || shown?.closesByBack?.())) return false;
  // After a logout there is nothing left to stay for. The router marks the browser's way back in the same manner.
  if (!isBack && navigation.extras.replaceUrl) return true;
  const toCamera = camera.test(router.serializeUrl(navigation.extractedUrl));
  const ending = stack.ending(navigation).filter(page => !toCamera || page !== shown);
  return agreesToLeave(user, ...ending.map(page => page.mayBeLeft?.() ?? true));
};

const openOverlays = (): Overlay[] =>
  [...document.querySelectorAll<Overlay>('ion-modal, ion-popover, ion-alert, ion-action-sheet')].filter(
    ({ presented }) => presented,
  );

/** After a logout: nothing is asked any more. An alert that only tells something stays, since it may say why. */
export function closeAll(): void {
  for (const overlay of openOverlays()) {
    if (overlay.localName === 'ion-alert' && overlay.buttons.length < 2) continue;
    overlay.canDismiss = true;
    void overlay.dismiss();
  }
}

/** Whether something lay over the page. */
export function closeTop(): boolean {
  const top = openOverlays().at(-1);
  // One that asks before it closes can be left by Back even where a slip beside it does nothing.
  if (top && (top.backdropDismiss || typeof top.canDismiss === 'function')) void top.dismiss(undefined, 'backdrop');
  return !!top;
}
