/** Enter in a question's field presses the button that acts, which stands last, as in any form. */
function press({ key, target }: KeyboardEvent): void {
  if (key !== 'Enter' || !(target instanceof HTMLInputElement)) return;
  const buttons = target.closest('ion-alert')?.querySelectorAll<HTMLElement>('.alert-button-group button');
  [...(buttons ?? [])].at(-1)?.click();
}

export const answerByEnter = (): void => document.addEventListener('keydown', press);

/**
 * The field for a password that isn't the user's own. Else the browser fills in his login there, and its name in a field
 * of the page below.
 */
export const passwordField = { type: 'password', attributes: { autocomplete: 'new-password' } } as const;

/** What hides the page behind it. The message of what is loading should not. */
const dialogs = ['Alert', 'Modal', 'Popover'];

/**
 * Of two dialogs that leave at once, each takes the other for one that stays. The page behind them would then remain hidden
 * from screen readers.
 */
export function showPageBehind(): void {
  const open = dialogs.map(kind => `ion-${kind.toLowerCase()}:not(.overlay-hidden)`).join();
  const show = (): void => {
    if (!document.querySelector(open)) document.querySelector('ion-router-outlet')?.removeAttribute('aria-hidden');
  };
  // And yet the kit hides it behind that message, too.
  for (const kind of [...dialogs, 'Loading']) {
    document.addEventListener(`ion${kind}DidDismiss`, () => queueMicrotask(show));
  }
}
