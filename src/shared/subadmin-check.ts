import { DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { finalize } from 'rxjs';
import { pairs } from '../platform/form';
import { SubadminReply } from '../session/rows/dashboard';
import { AppStorage } from '../session/storage';
import { UserService } from '../session/user/user.service';

/** Finds out, once for each login, whether the user leads others. Lists and reports then cover them as well. */
@Injectable()
export class SubadminCheck {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly gone = inject(DestroyRef);

  async subadmin(): Promise<void> {
    if (this.user.agent_dealer === 'ADMIN') {
      Object.assign(this.user, { call_subadmin: 'NO', SUBADMINYN: 'ADMIN' });
      return;
    }
    const stored = await this.storage.get<SubadminReply>('SUBADMININFO');
    if (stored) return this.set_subadmin_data(stored);
    if (this.user.live_offline !== 'LIVE' && !navigator.onLine) return;
    if (this.gone.destroyed || this.user.call_subadmin === 'YES') return;
    this.user.call_subadmin = 'YES';
    this.user
      .subadmin<SubadminReply>(pairs({ type: 'CHECKSUBADMIN', loggedinuser: this.user.varUsr }))
      .pipe(
        takeUntilDestroyed(this.gone),
        finalize(() => (this.user.call_subadmin = 'NO')),
      )
      .subscribe({
        next: answer => this.keep(answer),
        error: () => this.user.internetchecker(() => this.subadmin()),
      });
  }

  /** A refusal isn't kept, or it would greet the user until the next login. */
  private keep(answer: SubadminReply): void {
    if (['EXISTS', 'NOT EXISTS'].includes(answer.STATUS ?? '')) void this.storage.set('SUBADMININFO', answer);
    this.set_subadmin_data(answer);
  }

  private set_subadmin_data({ STATUS, USERS = '', MESSAGE }: SubadminReply): void {
    if (STATUS === 'EXISTS') Object.assign(this.user, { SUBADMINYN: 'Y', SUBUSERS: USERS });
    else if (STATUS === 'NOT EXISTS') this.user.SUBADMINYN = 'N';
    else if (STATUS) this.user.showtoast(MESSAGE ?? '');
  }
}
