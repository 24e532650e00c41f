import { firstValueFrom, from, ObservableInput } from 'rxjs';
import { staysHere } from '../../platform/windows';
import { SaveReply, StatusReply } from '../../session/rows';
import { UserService } from '../../session/user/user.service';

/**
 * The server sends `null` if it has nothing to list. An empty list replaces it, and also suits callers that expect an
 * object.
 */
export const orEmpty = <T>(answer: T): T => (answer === null ? ([] as T) : answer);

/**
 * Returns the answer, or undefined after a failure, which the network banner shows. The banner's Retry runs `again`,
 * which should repeat the page's whole load, so that the page also shows the late answer. Pass the same function each
 * time (an arrow field): then it runs only once after several failures, and not at all after a later success. The Retry
 * is offered only on the page or dialog that asked.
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

/** If the server refused a save, lets its message make way for the next one. */
export function hearRefusal(user: UserService, answer: unknown): void {
  const { STATUS, status = STATUS, MESSAGE, message = MESSAGE } = answer as SaveReply & StatusReply;
  if (message && status?.toLowerCase() !== 'success') user.giveWay(message);
}

/**
 * Like `answerOf`, but for requests that save something or run an action of the user. Once one succeeds, Retry can't
 * repeat an earlier attempt. A user who has left the page or gone on there sees the failure, but is offered no Retry.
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
