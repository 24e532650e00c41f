/** Enter in a question's field presses the button that acts, which stands last, as in any form. */
function press({ key, target }: KeyboardEvent): void {
  if (key !== 'Enter' || !(target instanceof HTMLInputElement)) return;
  const buttons = target.closest('ion-alert')?.querySelectorAll<HTMLElement>('.alert-button-group button');
  [...(buttons ?? [])].at(-1)?.click();
}

export const answerByEnter = (): void => document.addEventListener('keydown', press);
