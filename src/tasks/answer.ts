import { firstValueFrom, Observable } from 'rxjs';
import { UserService } from '../session/user/user.service';

/** The answer, or nothing after a failure, which the banner shows. Its Retry learns from the kind what to repeat. */
export async function answerOf<T>(
  user: UserService,
  request: Observable<T>,
  kind: 'SELECT' | 'INSERT',
): Promise<T | undefined> {
  const answer = await firstValueFrom(request).catch(() => undefined);
  if (answer) {
    // What was saved has found the network again.
    if (kind === 'INSERT') user.netstatus = '';
    return answer;
  }
  user.servicecalltype = kind;
  user.internetchecker();
  return undefined;
}
