import { firstValueFrom, from, ObservableInput } from 'rxjs';
import { staysHere } from '../../platform/windows';
import { SaveReply, StatusReply } from '../../session/rows';
import { UserService } from '../../session/user/user.service';

/** The service writes `null` where it has nothing to list. Whoever expects an object finds nothing in an empty list, too. */
export const orEmpty = <T>(answer: T): T => (answer === null ? ([] as T) : answer);

/**
 * The answer, or nothing after a failure, which the banner shows. Its Retry runs `again`: the page's own way to ask, so
 * that a late answer is shown as well. Pass a function that stays the same (an arrow field), and it runs once however
 * often it failed, and no more once it was answered. It waits with the page or dialog that asked.
 */
export async function answerOf<T>(
  user: UserService,
  request: ObservableInput<T>,
  again?: () => unknown,
): Promise<T | undefined> {
  const { failures } = user;
  const answer = await firstValueFrom(from(request))
    .then(orEmpty)
    .catch(() => undefined);
  if (answer && again) user.forgetFailed(again);
  if (answer) return answer;
  user.missLoad(failures, again);
  return undefined;
}

/** What the service says to a save that it doesn't take gives way to the next message. */
export function hearRefusal(user: UserService, answer: unknown): void {
  const { STATUS, status = STATUS, MESSAGE, message = MESSAGE } = answer as SaveReply & StatusReply;
  if (message && status?.toLowerCase() !== 'success') user.giveWay(message);
}

/**
 * The same for each request of what the user does, as a save: once it is answered, no Retry may repeat an earlier
 * attempt. Who has left the page, or gone on there, hears of the failure, but has nothing to repeat.
 */
export async function answerToSave<T>(
  user: UserService,
  request: ObservableInput<T>,
  again?: () => unknown,
): Promise<T | undefined> {
  const isHere = staysHere();
  const answer = await user.whileSaving(firstValueFrom(from(request)).catch(() => undefined));
  if (answer) {
    user.forgetFailedSave();
    hearRefusal(user, answer);
  } else user.internetchecker(isHere() ? again : undefined, 'ACTION');
  return answer || undefined;
}
