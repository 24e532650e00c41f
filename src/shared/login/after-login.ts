import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { idle } from '../../platform/idle';
import { pairs } from '../../platform/form';
import { wantsReload } from '../../session/login-sequence';
import { GentblGroup, GentblRow, LoginRow } from '../../session/rows';
import { SubadminReply } from '../../session/rows/dashboard';
import { Session } from '../../session/session.service';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';

/**
 * Loads what the whole app needs to know besides the login's response: the user's team, the dates that calendars offer,
 * and what the visit and party forms ask for. This happens once for each user and edition, after the first page is
 * drawn; only the team is loaded at once if a page waits for it. A reload repeats all of it.
 */
@Injectable({ providedIn: 'root' })
export class AfterLogin {
  private readonly user = inject(UserService);
  private readonly session = inject(Session);
  private readonly storage = inject(AppStorage);
  /** The user and edition for which all of it was requested. */
  private settledFor = '';
  private asked?: { whose: string; team: Promise<void> };

  constructor() {
    this.session.reloaded.subscribe(() => this.askAll(true));
    // The same user may log in again in this tab.
    this.session.ended.subscribe(() => {
      this.settledFor = '';
      this.asked = undefined;
    });
  }

  private get whose(): string {
    return this.storage.owner && `${this.storage.owner}/${this.user.app_type}`;
  }

  /** Called after every change of the page. */
  async begin(): Promise<void> {
    const { whose } = this;
    if (!whose || whose === this.settledFor) return;
    this.settledFor = whose;
    await idle();
    if (whose !== this.whose) return;
    // Asks the browser to keep the storage: a phone that is short of space might delete what waits for upload.
    void navigator.storage?.persist?.().catch(() => undefined);
    // After an update the app needs a reload, which then repeats the requests below.
    if (wantsReload() && navigator.onLine) void this.session.reload();
    this.askAll();
  }

  private askAll(anew = false): void {
    this.user.getdates(this.failed);
    this.askSubtype();
    void this.askNumbers();
    // A failure is reported by the pages that wait for the team.
    this.team(anew).catch(() => (this.asked = undefined));
  }

  /** Makes the next page request everything again. */
  private readonly failed = (): void => void (this.settledFor = '');

  // The user's team, which lists and reports include

  /** Waits for the team, which a page's lists may need. Returns false after a failure; Retry then runs `again`. */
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
    // A refusal isn't stored, or its message would appear at every start until the next login.
    if (['EXISTS', 'NOT EXISTS'].includes(answer.STATUS ?? '')) await this.storage.set('SUBADMININFO', answer);
  }

  private takeTeam({ STATUS, USERS = '', MESSAGE }: SubadminReply): void {
    const { user } = this;
    if (STATUS !== 'EXISTS' && STATUS !== 'NOT EXISTS') return user.showtoast(MESSAGE ?? '');
    user.SUBADMINYN = STATUS === 'EXISTS' ? 'Y' : 'N';
    user.SUBUSERS = STATUS === 'EXISTS' ? USERS : '';
  }

  /** Asks whether the type of a party decides if it gets follow-ups. The settings table doesn't say so. */
  private askSubtype(): void {
    const { user } = this;
    if (user.live_offline !== 'LIVE') return;
    user.getsubType('SUBTYPE').subscribe({
      next: answer => {
        const allowed = answer?.SUBTYPE as unknown;
        if (allowed === 'Y' || allowed === 'N') user.SUBTYPE_ALLOWED = allowed;
      },
      error: this.failed,
    });
  }

  /** Loads the country code, and the WhatsApp number to which users without a GPS position can send their location. */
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

  // For the two start pages, the tasks and the dashboard

  /** Returns false if the device's time zone isn't the company's. The user is then logged out. */
  async settle(): Promise<boolean> {
    const [login] = (await this.storage.get<LoginRow[]>('logininfo')) ?? [];
    if (login) this.user.timezone = login.timezone ?? '';
    if (this.user.validTimezone()) return true;
    await this.session.logout();
    return false;
  }

  /** Passes the stored settings on to the open pages, or else those that were downloaded for work without a network. */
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
