import { UserService } from '../../session/user/user.service';

/** Why a form can't be saved as it stands: the `name` of the control that is to blame, and what the user is told. */
export type Refusal = [field: string, reason: string];

const controls = 'input, select, textarea, button';

/**
 * Tells the user why a form is refused, marks the field in red until it is changed, and puts the focus there. The name
 * may stand on the control itself or on the component around it. `tell` says the reason in another way.
 */
export function refuse(
  user: UserService,
  [field, reason]: Refusal,
  tell = (text: string): void => user.showtoast(text),
): void {
  tell(reason);
  user.giveWay(reason);
  forgive();
  // A dialog comes after the page that it covers.
  const named = [...document.querySelectorAll<HTMLElement>(`[name="${field}"]`)].filter(isShown).at(-1);
  const control = named?.matches(controls) ? named : named?.querySelector<HTMLElement>(controls);
  if (!control) return;
  const marked = control.closest('.field') ?? control;
  marked.classList.add('refused');
  // The message must not hide what it is about.
  document.body.classList.toggle('refused-below', marked.getBoundingClientRect().bottom > innerHeight * 0.4);
  control.setAttribute('aria-invalid', 'true');
  // Enter would press a button, or open a list, that has the focus before the key is up.
  if (control.matches('button, select')) setTimeout(() => control.focus());
  else control.focus();
  for (const change of ['input', 'change', 'click']) {
    marked.addEventListener(change, () => unmark(marked), { once: true });
  }
}

/** Takes the marks back: the form was emptied, or shows something else. */
export const forgive = (): void => document.querySelectorAll('.refused').forEach(unmark);

/** The pages below the shown one are still there. */
const isShown = (element: HTMLElement): boolean => element.checkVisibility?.() ?? !element.closest('.ion-page-hidden');

function unmark(marked: Element): void {
  marked.classList.remove('refused');
  document.body.classList.remove('refused-below');
  marked.parentElement?.querySelectorAll('[aria-invalid]').forEach(control => control.removeAttribute('aria-invalid'));
}
