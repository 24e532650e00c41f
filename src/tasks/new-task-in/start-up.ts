import { inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { idle } from '../../platform/idle';
import { PartyRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { AfterLogin } from '../../shared/login/after-login';
import { KeptLists } from './kept-lists';

/** The start of the landing page: once for each page, since a return from a chat finds everything in its place. */
@Injectable()
export class StartUp {
  private readonly user = inject(UserService);
  private readonly lists = inject(KeptLists);
  private readonly afterLogin = inject(AfterLogin);
  private loadded_mainPage = false;

  constructor() {
    // The login loads settings and parties while this page opens; what it brings later counts as well.
    this.user
      .getlogin_loadstatus()
      .pipe(takeUntilDestroyed())
      .subscribe(status => status > 0 && this.after_login());
    this.user
      .getparty_loadinfo()
      .pipe(takeUntilDestroyed())
      .subscribe(rows => this.allparty(rows));
    this.user.passwordopen = 'XX';
  }

  /** Runs at each entry of the page. False when the user only comes back from a chat, or was logged out. */
  async enter(): Promise<boolean> {
    if (this.user.ActiveChat === 'YES' && this.loadded_mainPage) return false;
    if (this.user.live_offline === 'OFFLINE') await this.afterLogin.loadoffline();
    await this.after_login();
    return this.user.varUsr !== '';
  }

  private async after_login(): Promise<void> {
    if (this.loadded_mainPage) return;
    this.loadded_mainPage = true;
    // What only later steps need doesn't hold up the tasks.
    await idle();
    if (await this.afterLogin.settle()) this.lists.load();
  }

  private allparty(rows: PartyRow[]): void {
    if (!rows.length) this.user.showtoast('Parties not exist.');
  }
}
