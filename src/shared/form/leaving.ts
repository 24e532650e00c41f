import { DestroyRef, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { leavesUnsaved } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';

/** Whether a page or form may end: not while it saves, and only after a question where something would be lost. */
export type MayBeLeft = boolean | 'ask';

/** What a page may say when its user leads elsewhere. It only tells: who asks it opens the question, once for all. */
export interface Leaving {
  /** It may have something of its own to close before Back leaves it. */
  closesByBack?: () => boolean;
  mayBeLeft?: () => MayBeLeft;
}

let question: Promise<boolean> | undefined;

/** Asks the user once for everything that would end, also when he taps twice. */
export async function agreesToLeave(user: UserService, ...answers: MayBeLeft[]): Promise<boolean> {
  if (answers.includes(false)) return false;
  if (!answers.includes('ask')) return true;
  question ??= leavesUnsaved(user).finally(() => (question = undefined));
  return question;
}

const dialogs = new Set<() => MayBeLeft>();

/** Called by a form that opens as a dialog, while it is made: however it is closed, it asks as a page would. */
export function askBeforeClosing(mayBeLeft: () => MayBeLeft): void {
  const dialog = inject(IonModalToken, { optional: true });
  if (!dialog) return;
  const user = inject(UserService);
  dialog.canDismiss = () => agreesToLeave(user, mayBeLeft());
  dialogs.add(mayBeLeft);
  inject(DestroyRef).onDestroy(() => dialogs.delete(mayBeLeft));
}

/** What the open dialogs say, without a question. */
export const openDialogs = (): MayBeLeft[] => [...dialogs].map(mayBeLeft => mayBeLeft());
