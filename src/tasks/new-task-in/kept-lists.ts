import { DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { map, Observable } from 'rxjs';
import { pairs } from '../../platform/form';
import { AppStorage } from '../../session/storage';
import { StatusReply, UserListRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';

interface EmailReply extends StatusReply {
  IDS?: { USR: string; EMAIL: string }[];
}

interface KeptList {
  key: string;
  /** An answer without rows leaves what is stored. */
  ask: () => Observable<unknown[] | undefined>;
  /** Without it tasks can't be numbered or told of, so the user hears of a failure. */
  needed?: boolean;
}

/** Whether a message can reach a user. */
const isReachable = ({ EXPTYP, TELE_ID, PHONE }: UserListRow): boolean =>
  Boolean((EXPTYP === 'T' && TELE_ID) || (EXPTYP === 'W' && PHONE));

/** The lists that the task modal and the notices read from the storage. */
@Injectable()
export class KeptLists {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly gone = inject(DestroyRef);
  private readonly missing = new Set<KeptList>([
    {
      key: 'Task_calltype',
      ask: () => this.user.get_Gentvlvstlist().pipe(map(({ CURRENT_CALL_TYPE }) => CURRENT_CALL_TYPE)),
      needed: true,
    },
    {
      key: 'Task_Telegrams',
      ask: () => this.user.gettelegram('TELEGRAM CHATID').pipe(map(lists => lists['TASK TELEGRAM'])),
      needed: true,
    },
    { key: 'userList', ask: () => this.getUserList() },
    { key: 'Task_Emails', ask: () => this.getEmails() },
  ]);

  /** Asks for what has not been answered yet; silently where nobody waits for it. */
  load(byItself = false): void {
    for (const list of this.missing) {
      // After a logout nothing of the last user may be written any more.
      const answer = list.ask().pipe(takeUntilDestroyed(this.gone));
      answer.subscribe({
        next: rows => {
          this.missing.delete(list);
          if (rows?.length) void this.storage.set(list.key, rows);
        },
        error: () => list.needed && !byItself && this.user.internetchecker(() => this.load()),
      });
    }
  }

  private getUserList(): Observable<UserListRow[] | undefined> {
    const company = pairs({ company: this.user.varCompany, type: 'VIEW' });
    return this.user
      .subadmin(company)
      .pipe(map(({ STATUS, DATA }) => (STATUS === 'success' ? DATA?.filter(isReachable) : undefined)));
  }

  private getEmails(): Observable<EmailReply['IDS']> {
    return this.user.p_service<EmailReply>('getEmail.php').pipe(
      map(({ STATUS, MESSAGE, IDS }) => {
        if (STATUS !== 'SUCCESS') this.user.showtoast(MESSAGE ?? 'Error While fetching Emails');
        return STATUS === 'SUCCESS' ? IDS : undefined;
      }),
    );
  }
}
