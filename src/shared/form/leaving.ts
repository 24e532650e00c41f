import { DestroyRef, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { leavesUnsaved } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';

/** Whether a page or form may be closed: `false` if not now, as during a save; 'ask' if unsaved input would be lost. */
export type MayBeLeft = boolean | 'ask';

/**
 * Optional methods of a page that are called before the user leaves it. They only answer: the caller asks the user,
 * once for all pages.
 */
export interface Leaving {
  /** Closes something within the page, such as an open panel. If it returns true, Back doesn't leave the page. */
  closesByBack?: () => boolean;
  mayBeLeft?: () => MayBeLeft;
}

let question: Promise<boolean> | undefined;

/** Asks the user once for all pages and dialogs that would be closed, also after a double tap. */
export async function agreesToLeave(user: UserService, ...answers: MayBeLeft[]): Promise<boolean> {
  if (answers.includes(false)) return false;
  if (!answers.includes('ask')) return true;
  question ??= leavesUnsaved(user).finally(() => (question = undefined));
  return question;
}

const dialogs = new Set<() => MayBeLeft>();

/**
 * For forms in a dialog, which call this in their constructor: however the dialog is closed, the user is asked first if
 * unsaved input would be lost.
 */
export function askBeforeClosing(mayBeLeft: () => MayBeLeft): void {
  const dialog = inject(IonModalToken, { optional: true });
  if (!dialog) return;
  const user = inject(UserService);
  dialog.canDismiss = () => agreesToLeave(user, mayBeLeft());
  dialogs.add(mayBeLeft);
  inject(DestroyRef).onDestroy(() => dialogs.delete(mayBeLeft));
}

/** The answers of all open dialogs. The user isn't asked. */
export const openDialogs = (): MayBeLeft[] => [...dialogs].map(mayBeLeft => mayBeLeft());
