import { UserService } from '../../session/user/user.service';

/** Why a form can't be saved: the `name` of the control that the user has to change, and the text for the user. */
export type Refusal = [field: string, reason: string];

const controls = 'input, select, textarea, button';

/**
 * Tells the user why a form can't be saved, marks the field in red until it is changed, and focuses it. The name may be
 * on the control itself or on the component around it. `tell` replaces the toast.
 */
export function refuse(
  user: UserService,
  [field, reason]: Refusal,
  tell = (text: string): void => user.showtoast(text),
): void {
  tell(reason);
  user.giveWay(reason);
  forgive();
  // Dialogs follow their page in the document, so the last visible control is the one on top.
  const named = [...document.querySelectorAll<HTMLElement>(`[name="${field}"]`)].filter(isShown).at(-1);
  const control = named?.matches(controls) ? named : named?.querySelector<HTMLElement>(controls);
  if (!control) return;
  const marked = control.closest('.field') ?? control;
  marked.classList.add('refused');
  // Moves the toast up if it would cover the field.
  document.body.classList.toggle('refused-below', marked.getBoundingClientRect().bottom > innerHeight * 0.4);
  control.setAttribute('aria-invalid', 'true');
  // If the user saved with Enter, a button or list that gets the focus before the key is released would open.
  if (control.matches('button, select')) setTimeout(() => control.focus());
  else control.focus();
  for (const change of ['input', 'change', 'click']) {
    marked.addEventListener(change, () => unmark(marked), { once: true });
  }
}

/** Removes all marks, for a form that was emptied or shows another record. */
export const forgive = (): void => document.querySelectorAll('.refused').forEach(unmark);

/** Pages below the shown one are still in the document, but hidden. */
const isShown = (element: HTMLElement): boolean => element.checkVisibility?.() ?? !element.closest('.ion-page-hidden');

function unmark(marked: Element): void {
  marked.classList.remove('refused');
  document.body.classList.remove('refused-below');
  marked.parentElement?.querySelectorAll('[aria-invalid]').forEach(control => control.removeAttribute('aria-invalid'));
}
