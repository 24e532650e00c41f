import { inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { AppStorage } from '../../session/storage';
import { GentblGroup, LoginRow, PartyRow } from '../../session/rows';
import { Session } from '../../session/session.service';
import { UserService } from '../../session/user/user.service';
import { PartyPosition } from '../../shared/party-position';
import { KeptLists } from './kept-lists';

/** What the landing page does for the whole app: it settles the time zone, the company's settings and the party count. */
@Injectable()
export class StartUp {
  private readonly user = inject(UserService);
  private readonly session = inject(Session);
  private readonly storage = inject(AppStorage);
  private readonly lists = inject(KeptLists);
  private readonly position = inject(PartyPosition);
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
    if (this.user.live_offline === 'OFFLINE') await this.loadoffline();
    await this.after_login();
    return this.user.varUsr !== '';
  }

  private async after_login(): Promise<void> {
    if (this.loadded_mainPage) return;
    this.loadded_mainPage = true;
    const [login] = (await this.storage.get<LoginRow[]>('logininfo')) ?? [];
    if (login) this.user.timezone = login.timezone ?? '';
    if (!this.user.validTimezone()) return this.session.logout();
    this.lists.load();
    this.user.getdates();
    void this.position.getLocation();
  }

  /** Takes the settings that were downloaded for work without a network. */
  private async loadoffline(): Promise<void> {
    const groups = await this.storage.get<GentblGroup[]>('GENTBL');
    if (!groups) return;
    const rows = groups.flatMap(({ DATA }) => DATA ?? []);
    this.user.setgentbl_info(rows);
    await this.storage.set('GENTBL_ONLINE', rows);
  }

  private allparty(rows: PartyRow[]): void {
    if (!rows.length) this.user.showtoast('Parties not exist.');
  }
}
