import { Injectable } from '@angular/core';
import { Observable } from 'rxjs';
import { getDtTm12, getFormatDt, timeZone } from '../../platform/dates';
import { base64, pairs, stamp } from '../../platform/form';
import { settings } from '../../platform/settings';
import { onNewDay } from '../../platform/today';
import { CompanyRow, DealerUserRow, GentblRow, LoginRow, PartyRow, RememberedLogin } from '../rows';
import { applySettings, applyTransport, keepVisibility } from '../company-settings';
import { giveQueuesTo, queueOwner } from '../queues';
import { copyCompany, copyLogin } from './login-answers';
import { UserUtilities } from './utilities';

const hour = 3_600_000;

/** The user's state and all requests to the server, in one object that every page shares. */
@Injectable({ providedIn: 'root' })
export class UserService extends UserUtilities {
  private isClockTold = false;

  constructor() {
    super();
    // The device's clock may be changed while a page stays open.
    onNewDay(() => this.checkClock());
  }

  /** Sends the credentials: the password in base64, or unencoded once the server has answered with a secure login. */
  login(user: string, password: string, clicktyp: string, tenant: string): Observable<LoginRow[]> {
    const body = pairs({
      S: tenant || settings.tenant,
      LGUSR: user,
      LGPWD: this.securelogin === 'Y' ? password : base64(password),
      fldnm: 'CORE',
      clicktyp,
      SECUREYN: this.securelogin,
      tz: this.timezone,
    });
    return this.servicecall(body + stamp(), this.main_varUrl + 'lgwebdlr.php');
  }

  /** Encodes a password as it is remembered on the device. */
  encrdr = (password: string): string => base64(password + settings.password_suffix);

  storelogglbl([row]: LoginRow[]): void {
    this.setcompany_info([row]);
    this.varPartyArr = row;
    if (this.designation === 'DESKTOP') this.varplatform = 'core';
    // `allowed_gpssave` demands a position for each save, which doesn't apply to users who may work without one.
    if (this.allowed_withoutgps === 'Y') this.allowed_gpssave = 'N';
    this.allowedsop = this.soplink == null ? 'N' : 'Y';
    // If the company has no print path, the one that was entered on this device stays.
    if (this.base_print) localStorage.setItem('a_ERP_PRINT_IP', this.base_print);
    const second = this.major_nomac && this.lite_conn && this.lite_usr && this.lite_sync !== 'N';
    this.nomachine = second ? 'Y' : 'N';
    this.setvarParam();
    if (this.fix_party === 'Y') this.party_list_fix();
  }

  setcompany_info([row]: LoginRow[]): void {
    const wasLive = this.live_offline === 'LIVE';
    this.app_type = row.app_type ?? '';
    localStorage.setItem('app_type', this.app_type);
    copyLogin(row, this);
    if (wasLive || navigator.onLine) applyTransport(this, this.filter_gentbl('TRANSPORT ATTENDANCE CHECKIN')[0]);
    this.varUrl = this.main_varUrl + (this.db_typ === 'P' ? 'p_dorvik/p_' : '');
    // `real_app_type` stays "OPTION" after the user has chosen an edition, so that they can change it again.
    this.real_app_type = String(row['real_app_type'] ?? row.app_type ?? '');
  }

  storecompglbl = ([row]: CompanyRow[]): void => copyCompany(row, this);
  setvarCompinfo = (rows: CompanyRow[]): void => void (this.varcompInfo = rows);

  storeuserglbl(rows: DealerUserRow[]): void {
    const [row] = rows;
    localStorage.setItem('Det', JSON.stringify(rows));
    localStorage.setItem('Prty', row.PARTY ?? '');
    this.party = row.PARTY ?? undefined;
    this.varParty = row.PARTY ?? '';
    this.varGsTin = row.GSTIN ?? '';
    this.varAdd1 = row.ADD1 ?? '';
    this.varAdd2 = row.ADD2 ?? '';
    this.varAdd3 = row.ADD3 ?? '';
    this.varBgrp = row.BGRP ?? '';
    this.agent = row.AGENT ?? undefined;
    this.varTerms = row.TERMS ?? '';
    this.setvarParam();
    void this.readMinimumOrderDate(row.PARTY ?? '');
  }

  private async readMinimumOrderDate(party: string): Promise<void> {
    const loading = await this.showLoading();
    this.minbilldt(party).subscribe({
      next: answer => {
        void loading.dismiss();
        const date = answer?.[0]?.ORDER_MINDT;
        this.varMinOrdDt = date && date !== 'undefined' ? date : this.varSdate;
      },
      error: () => {
        void loading.dismiss();
        this.errtoast('Error while calling service order_mindt', false);
      },
    });
  }

  /** Whether the device is set to the company's time zone; otherwise the user is told what to change. */
  validTimezone(wanted = this.timezone): boolean {
    if (settings.timezone_exempt.includes(this.varUsr) || !wanted) return true;
    const guess = timeZone();
    const zone = guess.toLowerCase() === 'asia/calcutta' ? 'Asia/Kolkata' : guess;
    if (!zone) {
      void this.showAlert(undefined, 'Could not validate Date/Time Settings');
      return false;
    }
    if (zone.toLowerCase() === wanted.toLowerCase()) return true;
    const change = `Your current timezone is set to '${zone}'. Kindly change it to '${wanted}' to proceed.`;
    void this.showAlert('Timezone', change);
    return false;
  }

  /**
   * Warns the user, once, if the device's date is behind the server's, as after an empty battery. Records with a wrong
   * date would be missing on lists and in reports.
   */
  checkClock(): void {
    // Nobody is logged in on the login page and the pages for customers, so no visits or tasks are recorded there.
    if (!this.storage.owner) return;
    const [now, known] = [Date.now(), Date.parse(localStorage.getItem('SERVICE_TIME') ?? '')];
    const isBehind = known > now + hour && getFormatDt(known) !== getFormatDt(now);
    if (isBehind && !this.isClockTold) {
      const clocks = `This device's clock says ${getDtTm12(now)}, but it is past ${getDtTm12(known)}.`;
      void this.showAlert(undefined, `${clocks} Please set it, or what you save gets a wrong date.`);
    }
    this.isClockTold = isBehind;
  }

  /** Restores the user of a page that was opened by its address. Without a remembered login, the login page opens. */
  async getstore(): Promise<void> {
    const [remembered] = (await this.storage.get<RememberedLogin[]>('login')) ?? [];
    if (remembered) this.varUsr = remembered.usr;
    if (remembered?.clicktype === 'AUTO') return this.locallogin();
    await this.navCtrl.navigateRoot('/login', { replaceUrl: true });
  }

  /** Restores the stored login responses. If some are missing, the login page opens and requests them. */
  async locallogin(): Promise<void> {
    if (await this.restoreAnswers(this.varUsr)) this.setlogin_loadstatus(1);
    else await this.navCtrl.navigateRoot('/login', { replaceUrl: true });
  }

  /** Restores the user's state from the stored login responses. Returns false if some are missing. */
  async restoreAnswers(usr: string): Promise<boolean> {
    const [companyinfo, logininfo] = await Promise.all([
      this.storage.get<CompanyRow[]>('companyinfo'),
      this.storage.get<LoginRow[]>('logininfo'),
    ]);
    // Users who haven't chosen an edition yet have no company.
    if (!logininfo?.length || (!companyinfo?.length && logininfo[0].app_type !== 'OPTION')) return false;
    this.varUsr = usr;
    await giveQueuesTo(queueOwner(logininfo[0].connusr ?? '', usr), this.storage);
    if (companyinfo) this.storecompglbl(companyinfo);
    this.storelogglbl(logininfo);
    await this.restoreSettings();
    return true;
  }

  setlogin_loadstatus = (status: number): void => this.loadedlogin.next(status);
  getlogin_loadstatus = (): Observable<number> => this.loadedlogin.asObservable();
  setgentbl_info(rows: GentblRow[]): void {
    applySettings(this, rows);
    void keepVisibility(this);
    this.gentbl_online_status.next(rows);
  }

  async restoreSettings(): Promise<void> {
    const rows = await this.storage.get<GentblRow[]>('GENTBL_ONLINE');
    if (rows) applySettings(this, rows);
  }

  getgentbl_info = (): Observable<GentblRow[]> => this.gentbl_online_status.asObservable();
  setparty_loadstatus = (rows: PartyRow[]): void => this.party_online_status.next(rows);
  getparty_loadinfo = (): Observable<PartyRow[]> => this.party_online_status.asObservable();
}
