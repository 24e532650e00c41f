import { inject } from '@angular/core';
import { Observable } from 'rxjs';
import { UserService } from '../../session/user/user.service';
import { answerOf } from './answer';

/** What a form offers to choose from. Each list is asked for by a function of its own, which a Retry repeats. */
export abstract class AskedLists {
  protected readonly user = inject(UserService);

  protected async take<T>(ask: () => unknown, request: Observable<T>, keep: (answer: T) => void): Promise<void> {
    const answer = await answerOf(this.user, request, ask);
    if (answer) keep(answer);
  }
}

/** A list that comes empty leaves what is there. */
export const given = <T>(rows: T[] | undefined, held: T[]): T[] => (rows?.length ? rows : held);
