import { filter, firstValueFrom, MonoTypeOperatorFunction, Observable } from 'rxjs';
import { AppStorage, StorageFailure } from './storage';
import { forgetMasters, noMasters } from './company-masters';
import { giveQueuesTo, queueOwner } from './queues';
import { CompanyRow, ErrocrRow, ItemRow, LoginRow, PartyRow, RememberedLogin, UserImageRow } from './rows';
import { UserService } from './user/user.service';

const noPages = 'Your account has no pages in this app. Log in as another user.';
const unreadable = 'Your saved login could not be read. Please log in again.';

const refusal = (rows: ErrocrRow[]): string | undefined =>
  rows[0]?.errocr === 'error' ? (rows[0].message ?? '') : undefined;

/** Dealers and users of the web package work in other apps. */
export const hasPages = ({ agent_dealer, pkgtyp }: UserService): boolean =>
  agent_dealer !== 'DEALER' && !['WEBDEALER', 'ALL'].includes(pkgtyp);

const askedReload = (): string | undefined =>
  ['dorvik_reload', 'apk_dorvik_reload'].find(key => localStorage.getItem(key) === 'YES');

/** One way into the app: typed, remembered, or asked for by a page that reloads its settings. */
export class LoginSequence {
  usr = '';
  pwd = '';
  clicktyp: 'MANUAL' | 'AUTO' = 'MANUAL';
  /** The tenant code of the login link. */
  s_val = '';
  /** Why the login page waits, when the user can't know. */
  notice = '';
  /** "Y" while an attempt runs, and after one that got in. */
  startlogin: 'Y' | 'N' = 'N';

  private login_manual = false;
  private partiesAsked = false;

  constructor(
    private readonly user: UserService,
    private readonly storage: AppStorage,
    private readonly logout: () => Promise<void>,
  ) {}

  /** Restores the remembered login, or repeats it at the server when a reload was asked for. */
  async getstore(): Promise<void> {
    const [remembered] = (await this.storage.get<RememberedLogin[]>('login')) ?? [];
    if (!remembered) {
      if (await this.storage.has('login')) this.notice = unreadable;
      return localStorage.setItem('dorvik_reload', 'NO');
    }
    this.usr = remembered.usr;
    this.pwd = remembered.pwdnew;
    this.clicktyp = remembered.clicktype;
    const asked = askedReload();
    // Without a network the reload waits for another start, and the user works on.
    if ((!asked || !navigator.onLine) && (await this.locallogin())) return;
    const attempt = this.login();
    if (asked === 'apk_dorvik_reload') localStorage.setItem(asked, 'NO');
    await attempt;
  }

  /**
   * Goes on from the stored answers where that is all it takes; the rest is the login page's. So are missing files of
   * the page that opens next.
   */
  async restore(files: () => Promise<unknown>): Promise<void> {
    const [remembered] = (await this.storage.get<RememberedLogin[]>('login')) ?? [];
    if (!remembered || (askedReload() && navigator.onLine)) return;
    this.usr = remembered.usr;
    await this.locallogin(files);
  }

  /** Starts from the stored answers, without the server. Tells whether they are all there. */
  private async locallogin(files?: () => Promise<unknown>): Promise<boolean> {
    const [companyinfo, logininfo] = await Promise.all([
      this.storage.get<CompanyRow[]>('companyinfo'),
      this.storage.get<LoginRow[]>('logininfo'),
    ]);
    // Who has yet to choose an edition has no company.
    if (!logininfo?.length || (!companyinfo?.length && logininfo[0].app_type !== 'OPTION')) return false;
    this.user.varUsr = this.usr;
    await giveQueuesTo(queueOwner(logininfo[0].connusr ?? '', this.usr), this.storage);
    if (companyinfo) this.user.storecompglbl(companyinfo);
    this.user.storelogglbl(logininfo);
    await this.user.restoreSettings();
    await files?.();
    await this.openpage();
    this.user.allItemsList = (await this.storage.get<ItemRow[]>('productinfo')) ?? [];
    return true;
  }

  /** One attempt at the server. A press while one runs does nothing. */
  async login(): Promise<void> {
    if (this.startlogin !== 'N') return;
    this.startlogin = 'Y';
    this.notice = '';
    let entered = false;
    try {
      entered = await this.attempt();
    } catch (failure) {
      if (failure instanceof StorageFailure) throw failure;
      this.user.internetchecker(() => this.login(), 'SAVE');
    } finally {
      if (!entered) this.startlogin = 'N';
    }
  }

  private async attempt(): Promise<boolean> {
    if (this.s_val) localStorage.setItem('S', this.s_val);
    this.usr = this.usr.trim();
    if (!this.usr) return this.stop('Please Enter Username');
    if (!this.pwd) return this.stop('Please Enter Password');
    const typed = this.clicktyp === 'MANUAL';
    const password = typed ? this.pwd.toUpperCase() : this.pwd;
    this.user.varUsr = this.usr.toUpperCase();
    const tenant = this.user.tenant();
    localStorage.setItem('S', tenant);

    const answer = await this.waitFor(this.user.login(this.user.varUsr, password, this.clicktyp, tenant));
    const refused = refusal(answer);
    if (refused !== undefined) {
      this.user.showtoast(refused);
      if (this.user.calledlogin) await this.logout();
      return false;
    }
    this.login_manual = true;
    const [row] = answer;
    this.user.timezone = row.timezone ?? '';
    localStorage.setItem('real_app_type', row.app_type ?? '');
    if (!this.user.validTimezone()) return false;

    this.user.storelogglbl(answer);
    const sent = row.securelogin === 'Y' ? (row.newencr ?? '') : password;
    const login = this.remembered(sent, typed && row.securelogin === 'Y' && row.newlogin === 'Y');
    if (row.app_type === 'OPTION') {
      await this.enter({ login, logininfo: answer, companyinfo: undefined });
      await this.openpage();
      return true;
    }
    const company = await firstValueFrom(this.user.compinfo());
    const closed = refusal(company);
    if (closed !== undefined) return this.refuse(closed);
    await this.enter({ login, logininfo: answer, companyinfo: company });
    this.user.setvarCompinfo(company);
    this.user.storecompglbl(company);
    this.loadPictures();
    localStorage.setItem('DEALER_DASH', 'Y');
    return row.agent_dealer === 'DEALER' ? this.loadDealer(row, typed, sent) : this.createAgent();
  }

  /** From here on the device is this user's. Until then whoever worked before would come back at the next start. */
  private async enter(entries: Record<string, unknown>): Promise<void> {
    const owner = queueOwner(this.user.varCusr, this.user.varUsr);
    const isOther = owner !== this.storage.owner;
    if (isOther) forgetMasters(this.user);
    await giveQueuesTo(owner, this.storage, isOther ? { ...noMasters, ...entries } : entries);
  }

  private stop(message: string): false {
    this.user.showtoast(message);
    return false;
  }

  private async waitFor<T>(answer: Observable<T>): Promise<T> {
    await this.user.showLoading();
    const loading = this.user._loading;
    try {
      return await firstValueFrom(answer);
    } finally {
      void loading?.dismiss();
    }
  }

  private remembered(password: string, asIssued: boolean): RememberedLogin[] {
    const pwd = asIssued ? password : this.user.encrdr(password);
    return [{ usr: this.user.varUsr, pwd, pwdnew: password.toUpperCase(), clicktype: 'AUTO' }];
  }

  /** Drops an answer that comes when its user has left: the next one must not get another company's lists. */
  private whileHere<T>(): MonoTypeOperatorFunction<T> {
    const { owner } = this.storage;
    return filter(() => owner === this.storage.owner);
  }

  private refuse(message: string): false {
    this.user.errtoast(message, false);
    return false;
  }

  /** The pictures of the company's users come when they come. */
  private loadPictures(): void {
    const answer = this.user.p_service<{ users?: UserImageRow[] }>('users_image.php');
    answer.pipe(this.whileHere()).subscribe({
      next: ({ users }) => {
        if (users?.length) void this.storage.set('userImages', users);
        else this.user.showtoast('No Images Found...');
      },
      error: () => undefined,
    });
  }

  private async loadDealer(row: LoginRow, typed: boolean, password: string): Promise<boolean> {
    const encoded = typed && row.securelogin !== 'Y' ? this.user.encrdr(password) : password;
    const dealer = await firstValueFrom(this.user.usrdet(this.user.varUsr, encoded, password.length));
    const refused = refusal(dealer);
    if (refused !== undefined) return this.refuse(refused);
    await this.storage.set('userdata', dealer);
    this.user.storeuserglbl(dealer);
    this.showNoPages();
    return false;
  }

  /** The items where the edition sells, else none. Nothing is handed back where the way in stays closed. */
  async loadItems(): Promise<ItemRow[] | undefined> {
    const { sale_order, compliance_yn, live_offline, app_type } = this.user;
    const sells = sale_order === 'Y' || compliance_yn === 'Y';
    if (!sells || live_offline !== 'LIVE' || !['DORVIK', 'MARKETING'].includes(app_type)) return [];
    const items = await firstValueFrom(this.user.k_item('', '', ''));
    if (Array.isArray(items)) return items;
    this.user.showtoast(items.MESSAGE ?? '');
    return undefined;
  }

  private async createAgent(): Promise<boolean> {
    const items = await this.loadItems();
    if (!items) return false;
    if (items.length) {
      this.user.allItemsList = items;
      await this.storage.set('productinfo', items);
    }
    await this.openpage();
    return true;
  }

  /** Opens the landing page, unless a page asked for the reload and stays. */
  async openpage(): Promise<void> {
    if (!hasPages(this.user)) return this.showNoPages();
    const stay = this.user.calledlogin !== '';
    this.user.calledlogin = '';
    if (!stay) {
      localStorage.setItem('V_CRED', 'YES');
      await this.user.navCtrl.navigateRoot('/new-task-in', { replaceUrl: true });
    }
    await this.getonlineparties();
  }

  private showNoPages(): void {
    this.notice = noPages;
    this.usr = '';
    this.pwd = '';
    this.clicktyp = 'MANUAL';
    this.startlogin = 'N';
  }

  /** Loads the settings table and the party master, once for each login object, unless they are stored already. */
  async getonlineparties(): Promise<void> {
    if (this.partiesAsked || this.notice) return;
    this.partiesAsked = true;
    const stored = await this.storage.has('PARTYLIST');
    this.user.setlogin_loadstatus(1);
    const asked = localStorage.getItem('dorvik_reload') === 'YES' && navigator.onLine;
    if (stored && !asked && !this.login_manual) return;
    localStorage.setItem('dorvik_reload', 'NO');
    this.getgentbl();
    // People work on while they load; a party picker waits for the same answer.
    this.user.showtoast('Loading Parties');
    this.user
      .callpartyList()
      .pipe(this.whileHere())
      .subscribe({
        next: answer => {
          setTimeout(() => this.user.setlogin_loadstatus(2), 500);
          if (Array.isArray(answer)) void this.noParties(answer);
          else void this.keepParties(answer.data ?? []);
        },
        error: () => undefined,
      });
  }

  private async noParties([row]: ErrocrRow[]): Promise<void> {
    if (!row?.errocr) return;
    if (row.errocr === 'error') {
      this.user.showtoast('Party master not found. Try to Reload Settings or Please contact Brennick.');
    }
    await this.storage.set('PARTYLIST', []);
  }

  private async keepParties(rows: PartyRow[]): Promise<void> {
    setTimeout(() => this.user.setparty_loadstatus(rows), 100);
    await this.storage.set('PARTYLIST', rows);
  }

  private getgentbl(): void {
    const answer = this.user.callgentbl_online();
    answer.pipe(this.whileHere()).subscribe({
      next: rows => {
        if (!rows?.length) return;
        this.user.setgentbl_info(rows);
        void this.storage.set('GENTBL_ONLINE', rows);
      },
      error: () => undefined,
    });
  }
}
