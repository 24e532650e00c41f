import { inject } from '@angular/core';
import { Observable } from 'rxjs';
import { UserService } from '../../session/user/user.service';
import { answerOf } from './answer';

/**
 * Base class for the lists of choices in a form. Each list is loaded by its own function, so that Retry can repeat it
 * alone.
 */
export abstract class AskedLists {
  protected readonly user = inject(UserService);

  protected async take<T>(ask: () => unknown, request: Observable<T>, keep: (answer: T) => void): Promise<void> {
    const answer = await answerOf(this.user, request, ask);
    if (answer) keep(answer);
  }
}

/** Returns the loaded rows, or `held` if none came. */
export const given = <T>(rows: T[] | undefined, held: T[]): T[] => (rows?.length ? rows : held);
