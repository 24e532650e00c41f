import { firstValueFrom, from, ObservableInput } from 'rxjs';
import { UserService } from '../../session/user/user.service';

/**
 * The answer, or nothing after a failure, which the banner shows. Its Retry runs `again`: the page's own way to ask, so
 * that a late answer is shown as well. Pass a function that stays the same (an arrow field), and it runs once however
 * often it failed, and no more once it was answered.
 */
export async function answerOf<T>(
  user: UserService,
  request: ObservableInput<T>,
  again?: () => unknown,
): Promise<T | undefined> {
  const { pathname } = location;
  const answer = await firstValueFrom(from(request)).catch(() => undefined);
  if (!answer && pathname === location.pathname) user.internetchecker(again);
  if (answer && again) user.forgetFailed(again);
  return answer || undefined;
}

/**
 * The same for a request that changes something: once it is answered, no Retry may repeat an earlier attempt. Who has
 * left the page hears of the failure, but has nothing there to repeat.
 */
export async function answerToSave<T>(
  user: UserService,
  request: ObservableInput<T>,
  again?: () => unknown,
): Promise<T | undefined> {
  const { pathname } = location;
  const answer = await firstValueFrom(from(request)).catch(() => undefined);
  if (answer) user.forgetFailedSave();
  else user.internetchecker(pathname === location.pathname ? again : undefined, 'SAVE');
  return answer || undefined;
}
