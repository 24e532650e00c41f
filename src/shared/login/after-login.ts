import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { idle } from '../../platform/idle';
import { pairs } from '../../platform/form';
import { askSubtype } from '../../session/company-settings';
import { wantsReload } from '../../session/login-sequence';
import { GentblGroup, GentblRow, LoginRow } from '../../session/rows';
import { SubadminReply } from '../../session/rows/dashboard';
import { Session } from '../../session/session.service';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';

/**
 * What the whole app needs to know of a user and his company beyond the login's answers: whom he leads, the days that
 * calendars offer, and what the visit and party forms ask for. It is asked once for each user and edition, when the first
 * page is drawn, or at once where a page waits for it; a reload asks again.
 */
@Injectable({ providedIn: 'root' })
export class AfterLogin {
  private readonly user = inject(UserService);
  private readonly session = inject(Session);
  private readonly storage = inject(AppStorage);
  /** For whom all of it was asked. */
  private settledFor = '';
  private asked?: { whose: string; team: Promise<void> };

  constructor() {
    this.session.reloaded.subscribe(() => this.askAll(true));
    // The same user may come back in this tab.
    this.session.ended.subscribe(() => {
      this.settledFor = '';
      this.asked = undefined;
    });
  }

  private get whose(): string {
    return this.storage.owner && `${this.storage.owner}/${this.user.app_type}`;
  }

  /** Runs at each change of the page. */
  async begin(): Promise<void> {
    const { whose } = this;
    if (!whose || whose === this.settledFor) return;
    this.settledFor = whose;
    await idle();
    if (whose !== this.whose) return;
    // Else a phone that is short of room may drop what waits for its upload.
    void navigator.storage?.persist?.().catch(() => undefined);
    // An update of the app asks for it. What the reload brings is asked again then.
    if (wantsReload() && navigator.onLine) void this.session.reload();
    this.askAll();
  }

  private askAll(anew = false): void {
    this.user.getdates(this.failed);
    askSubtype(this.user, this.failed);
    void this.askNumbers();
    // A page that waits for it tells of a failure.
    this.team(anew).catch(() => (this.asked = undefined));
  }

  /** The next page asks once more. */
  private readonly failed = (): void => void (this.settledFor = '');

  // Whom the user leads: lists and reports then cover them as well

  /** For a page whose lists depend on it. False after a failure, which the page's banner repeats with `again`. */
  async knowsTeam(again: () => unknown): Promise<boolean> {
    this.user.forgetFailed(again);
    if (this.user.SUBADMINYN) return true;
    this.user.call_subadmin = 'YES';
    try {
      await this.team();
      return true;
    } catch {
      this.asked = undefined;
      this.user.internetchecker(again);
      return false;
    } finally {
      this.user.call_subadmin = 'NO';
    }
  }

  private team(anew = false): Promise<void> {
    const { whose } = this;
    if (anew || this.asked?.whose !== whose) this.asked = { whose, team: this.askTeam(anew) };
    return this.asked.team;
  }

  private async askTeam(anew = false): Promise<void> {
    const { user, whose } = this;
    if (user.agent_dealer === 'ADMIN') {
      user.SUBADMINYN = 'ADMIN';
      return;
    }
    const stored = await this.storage.get<SubadminReply>('SUBADMININFO');
    if (stored) this.takeTeam(stored);
    if (stored && !anew) return;
    if (user.live_offline !== 'LIVE' && !navigator.onLine) return;
    const request = user.subadmin<SubadminReply>(pairs({ type: 'CHECKSUBADMIN', loggedinuser: user.varUsr }));
    const answer = await firstValueFrom(request);
    if (whose !== this.whose) return;
    this.takeTeam(answer);
    // A refusal isn't kept, or it would greet the user until the next login.
    if (['EXISTS', 'NOT EXISTS'].includes(answer.STATUS ?? '')) await this.storage.set('SUBADMININFO', answer);
  }

  private takeTeam({ STATUS, USERS = '', MESSAGE }: SubadminReply): void {
    const { user } = this;
    if (STATUS !== 'EXISTS' && STATUS !== 'NOT EXISTS') return user.showtoast(MESSAGE ?? '');
    user.SUBADMINYN = STATUS === 'EXISTS' ? 'Y' : 'N';
    user.SUBUSERS = STATUS === 'EXISTS' ? USERS : '';
  }

  /** The number to which a user without a position can send one. */
  private async askNumbers(): Promise<void> {
    const { user, whose } = this;
    if (user.live_offline !== 'LIVE') return;
    const ask = (TYPE: string): Promise<GentblRow[]> =>
      firstValueFrom(user.p_service<GentblRow[]>('getcommon_gentbl.php', pairs({ TYPE }))).catch(() => {
        this.failed();
        return [];
      });
    const [numbers, countries] = await Promise.all([ask('WHATSAPP NO'), ask('COUNTRYCODE')]);
    if (whose !== this.whose) return;
    if (numbers?.length === 1) user.whatspp_no = numbers[0].NAME ?? '';
    const country = countries?.find(({ NAME }) => NAME === user.timezone);
    if (country) user.countrycode = country.PRODISC ?? '';
  }

  // What the start pages, the tasks and the dashboard, settle themselves

  /** False where the device is set to another time zone than the company's: then the user was logged out. */
  async settle(): Promise<boolean> {
    const [login] = (await this.storage.get<LoginRow[]>('logininfo')) ?? [];
    if (login) this.user.timezone = login.timezone ?? '';
    if (this.user.validTimezone()) return true;
    await this.session.logout();
    return false;
  }

  /** Tells the open pages of the settings. Those that were downloaded for work without a network stand in for them. */
  async loadoffline(): Promise<void> {
    const online = await this.storage.get<GentblRow[]>('GENTBL_ONLINE');
    if (online?.length) return this.user.setgentbl_info(online);
    const groups = await this.storage.get<GentblGroup[]>('GENTBL');
    if (!groups) return;
    const rows = groups.flatMap(({ DATA }) => DATA ?? []);
    this.user.setgentbl_info(rows);
    await this.storage.set('GENTBL_ONLINE', rows);
  }
}
