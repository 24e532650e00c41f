import { inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { idle } from '../../platform/idle';
import { PartyRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { AfterLogin } from '../../shared/login/after-login';
import { KeptLists } from './kept-lists';

/**
 * The start-up steps of the landing page. They run once per page, since all is loaded when the user returns from a
 * chat.
 */
@Injectable()
export class StartUp {
  private readonly user = inject(UserService);
  private readonly lists = inject(KeptLists);
  private readonly afterLogin = inject(AfterLogin);
  private loadded_mainPage = false;

  constructor() {
    // The login may still be loading settings and parties when this page opens, so the page waits for them here.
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

  /** Called each time the page is entered. Returns false if the user only came back from a chat, or was logged out. */
  async enter(): Promise<boolean> {
    if (this.user.ActiveChat === 'YES' && this.loadded_mainPage) return false;
    if (this.user.live_offline === 'OFFLINE') await this.afterLogin.loadoffline();
    await this.after_login();
    return this.user.varUsr !== '';
  }

  private async after_login(): Promise<void> {
    if (this.loadded_mainPage) return;
    this.loadded_mainPage = true;
    // Only later steps need the data below, so loading it must not delay the tasks.
    await idle();
    if (await this.afterLogin.settle()) this.lists.load();
  }

  private allparty(rows: PartyRow[]): void {
    if (!rows.length) this.user.showtoast('Parties not exist.');
  }
}
