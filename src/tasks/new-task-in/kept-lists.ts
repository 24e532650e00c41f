import { DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Observable } from 'rxjs';
import { AppStorage } from '../../session/storage';
import { askForList, CompanyLists } from '../../session/user/company-lists';
import { UserService } from '../../session/user/user.service';

/**
 * Tasks can't be numbered, nor their users notified, without these lists. So the user is told if they can't be loaded.
 */
const needed: (keyof CompanyLists)[] = ['Task_calltype', 'Task_Telegrams'];

/** Downloads the lists that the task modal and the notifications read from the storage. */
@Injectable()
export class KeptLists {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly gone = inject(DestroyRef);
  private missing = new Set<keyof CompanyLists>();

  constructor() {
    this.outdate();
  }

  /** Makes the next `load` request all lists again, e.g. because a colleague's contact data has changed. */
  outdate(): void {
    this.missing = new Set(Object.keys(askForList) as (keyof CompanyLists)[]);
  }

  /** Requests the lists that haven't arrived yet. An automatic refresh (`byItself`) shows no error if that fails. */
  readonly load = (byItself = false): void => {
    this.user.forgetFailed(this.again);
    for (const key of this.missing) {
      // The requests end with the page, so that nothing of this user is stored after a logout.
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
