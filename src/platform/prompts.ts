/** Enter in a question's field presses the button that acts, which stands last, as in any form. */
function press({ key, target }: KeyboardEvent): void {
  if (key !== 'Enter' || !(target instanceof HTMLInputElement)) return;
  const buttons = target.closest('ion-alert')?.querySelectorAll<HTMLElement>('.alert-button-group button');
  [...(buttons ?? [])].at(-1)?.click();
}

export const answerByEnter = (): void => document.addEventListener('keydown', press);

const anyOpen = 'ion-alert, ion-loading, ion-modal, ion-popover';

/**
 * Of two dialogs that leave at once, each takes the other for one that stays. The page behind them would then remain hidden
 * from screen readers.
 */
export function showPageBehind(): void {
  const show = (): void => {
    if (document.querySelector(`:is(${anyOpen}):not(.overlay-hidden)`)) return;
    document.querySelector('ion-router-outlet')?.removeAttribute('aria-hidden');
  };
  for (const kind of ['Alert', 'Loading', 'Modal', 'Popover'])
    document.addEventListener(`ion${kind}DidDismiss`, () => queueMicrotask(show));
}
