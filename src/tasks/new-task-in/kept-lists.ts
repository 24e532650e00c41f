import { DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Observable } from 'rxjs';
import { AppStorage } from '../../session/storage';
import { askForList, CompanyLists } from '../../session/user/company-lists';
import { UserService } from '../../session/user/user.service';

/** Without these tasks can't be numbered or told of, so the user hears of a failure. */
const needed: (keyof CompanyLists)[] = ['Task_calltype', 'Task_Telegrams'];

/** The lists that the task modal and the notices read from the storage. */
@Injectable()
export class KeptLists {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly gone = inject(DestroyRef);
  private missing = new Set<keyof CompanyLists>();

  constructor() {
    this.outdate();
  }

  /** The next load asks for all lists, as when somebody may have been made reachable since. */
  outdate(): void {
    this.missing = new Set(Object.keys(askForList) as (keyof CompanyLists)[]);
  }

  /** Asks for what has not been answered yet; silently where nobody waits for it. */
  readonly load = (byItself = false): void => {
    this.user.forgetFailed(this.again);
    for (const key of this.missing) {
      // After a logout nothing of the last user may be written any more.
      const answer: Observable<unknown[] | undefined> = askForList[key](this.user);
      answer.pipe(takeUntilDestroyed(this.gone)).subscribe({
        next: rows => {
          this.missing.delete(key);
          if (rows?.length) void this.storage.set(key, rows);
        },
        error: () => needed.includes(key) && !byItself && this.user.internetchecker(this.again),
      });
    }
  };
  private readonly again = (): void => this.load();
}
