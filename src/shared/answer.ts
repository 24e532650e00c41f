import { firstValueFrom, from, ObservableInput } from 'rxjs';
import { UserService } from '../session/user/user.service';

/**
 * The answer, or nothing after a failure, which the banner shows. Its Retry runs `again`: the page's own way to ask, so
 * that a late answer is shown as well.
 */
export async function answerOf<T>(
  user: UserService,
  request: ObservableInput<T>,
  again?: () => unknown,
): Promise<T | undefined> {
  const answer = await firstValueFrom(from(request)).catch(() => undefined);
  if (!answer) user.internetchecker(again);
  return answer || undefined;
}

/** The same for a request that changes something: once it is answered, no Retry may repeat an earlier attempt. */
export async function answerToSave<T>(
  user: UserService,
  request: ObservableInput<T>,
  again?: () => unknown,
): Promise<T | undefined> {
  const answer = await firstValueFrom(from(request)).catch(() => undefined);
  if (answer) user.forgetFailedSave();
  else user.internetchecker(again, 'SAVE');
  return answer || undefined;
}
