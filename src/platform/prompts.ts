/** Lets Enter in the field of an alert press its last button, the one that confirms. */
function press({ key, target }: KeyboardEvent): void {
  if (key !== 'Enter' || !(target instanceof HTMLInputElement)) return;
  const buttons = target.closest('ion-alert')?.querySelectorAll<HTMLElement>('.alert-button-group button');
  [...(buttons ?? [])].at(-1)?.click();
}

export const answerByEnter = (): void => document.addEventListener('keydown', press);

/**
 * A field for a password that isn't the user's login. Without this `autocomplete`, the browser would fill in the login
 * password here, and the login name in a field of the page below.
 */
export const passwordField = { type: 'password', attributes: { autocomplete: 'new-password' } } as const;

/** Overlays that hide the page behind them from screen readers. The loading message should not be one of them. */
const dialogs = ['Alert', 'Modal', 'Popover'];

/**
 * Shows the page to screen readers again once no dialog is open. Ionic does this itself, but not when two dialogs close
 * at the same time: each takes the other for one that stays.
 */
export function showPageBehind(): void {
  const open = dialogs.map(kind => `ion-${kind.toLowerCase()}:not(.overlay-hidden)`).join();
  const show = (): void => {
    if (!document.querySelector(open)) document.querySelector('ion-router-outlet')?.removeAttribute('aria-hidden');
  };
  // Ionic also hides the page behind the loading message.
  for (const kind of [...dialogs, 'Loading']) {
    document.addEventListener(`ion${kind}DidDismiss`, () => queueMicrotask(show));
  }
}
