import { inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter } from 'rxjs';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { AfterLogin } from '../../shared/login/after-login';
import { CurrentParty } from '../../shared/party/current-party';
import { bringParties } from '../../shared/party/find-party';
import { PartyPosition } from '../../shared/party/party-position';
import { VersionCheck } from '../../shared/login/version-check';
import { DayState } from './day-state';

/** What an installed app was built as. */
const installed = { showverno: '16.11.23:1', apk_hardcversion: '4' };

/** What the dashboard settles before its tiles lead anywhere. */
@Injectable()
export class DashboardStart {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly afterLogin = inject(AfterLogin);
  private readonly version = inject(VersionCheck);
  private readonly day = inject(DayState);
  private readonly place = inject(PartyPosition);
  private readonly current = inject(CurrentParty);

  /** "SUCCESS" once the party master is there, be it empty: a new company has yet to add its first party. */
  checkpartycall: '' | 'SUCCESS' = '';
  private after_login_var = false;
  private partiesAsked = false;

  constructor() {
    this.user.passwordopen = 'XX';
    this.storage.written
      .pipe(
        filter(({ key, value }) => key === 'PARTYLIST' && !!value),
        takeUntilDestroyed(),
      )
      .subscribe(() => (this.checkpartycall = 'SUCCESS'));
    // The login may still bring its settings while this page opens.
    this.user
      .getlogin_loadstatus()
      .pipe(takeUntilDestroyed())
      .subscribe(status => status > 0 && this.enter());
    this.user
      .getgentbl_info()
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.after_login_var && this.set_gentbl_dashboard());
  }

  /** Runs at each entry: whoever comes back finds the day as it stands now. */
  async enter(): Promise<void> {
    const { user } = this;
    user.ATTENDANCE_DASH = 'N';
    user.backfrom = '';
    user.backfromparty = '';
    user.expense_variables = [];
    if (this.after_login_var) {
      void this.day.checkattd();
      return this.version.getversion(installed);
    }
    this.after_login_var = true;
    void this.findParties();
    if (!(await this.afterLogin.settle())) return;
    void this.place.getLocation();
    if (user.varUsr.toUpperCase() === 'KELDO') await this.forceDesktop();
    // The settings that these bring start the rest.
    if (user.live_offline !== 'LIVE' && (await this.storage.has('GENTBL'))) await this.afterLogin.loadoffline();
    else this.set_gentbl_dashboard();
    await this.version.getversion(installed);
  }

  private async forceDesktop(): Promise<void> {
    this.user.varplatform = 'core';
    await this.storage.set('platform_type', 'browser');
  }

  private async findParties(): Promise<void> {
    if (await this.storage.has('PARTYLIST')) this.checkpartycall = 'SUCCESS';
  }

  /** The first tap that needs the parties asks for them. */
  readonly loadParties = async (): Promise<void> => {
    if (this.partiesAsked) return;
    this.partiesAsked = true;
    await bringParties(this.user, this.loadParties);
    this.partiesAsked = false;
  };

  private set_gentbl_dashboard(): void {
    void this.day.checkattd();
    void this.current.getcurrent_party();
  }
}
