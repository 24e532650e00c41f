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

/** The version with which the installed app was built. */
const installed = { showverno: '16.11.23:1', apk_hardcversion: '4' };

/** Loads what the dashboard and its tiles need: settings, parties, position, the working day and the open visit. */
@Injectable()
export class DashboardStart {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly afterLogin = inject(AfterLogin);
  private readonly version = inject(VersionCheck);
  private readonly day = inject(DayState);
  private readonly place = inject(PartyPosition);
  private readonly current = inject(CurrentParty);

  /** "SUCCESS" once the party master is on the device. It may be empty, since new companies have no parties yet. */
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
    // The page may open while the login is still loading the settings.
    this.user
      .getlogin_loadstatus()
      .pipe(takeUntilDestroyed())
      .subscribe(status => status > 0 && this.enter());
    this.user
      .getgentbl_info()
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.after_login_var && this.set_gentbl_dashboard());
  }

  /** Called each time the page is entered, so that it shows the current state of the day. */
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
    // `loadoffline` publishes the stored settings, and the subscription above then calls `set_gentbl_dashboard`.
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

  /** Loads the party list. Called when the user taps a tile that needs it. */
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
