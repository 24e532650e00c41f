import { HttpErrorResponse } from '@angular/common/http';
import { firstValueFrom, Observable } from 'rxjs';
import { AppStorage, StorageFailure } from './storage';
import { forgetMasters, noMasters } from './company-masters';
import { changedParties } from './offline/newer-here';
import { giveQueuesByLogin, giveQueuesTo, inTurn, queueOwner } from './queues';
import { ErrocrRow, ItemRow, LoginRow, RememberedLogin, UserImageRow } from './rows';
import { askForList, CompanyLists } from './user/company-lists';
import { UserService } from './user/user.service';

const noPages = 'Your account has no pages in this app. Log in as another user.';
const unreadable = 'Your saved login could not be read. Please log in again.';

const refusal = (rows: ErrocrRow[]): string | undefined =>
  rows[0]?.errocr === 'error' ? (rows[0].message ?? '') : undefined;

/** Dealers and users of the web package have no pages here, because they work in other apps. */
export const hasPages = ({ agent_dealer, pkgtyp }: UserService): boolean =>
  agent_dealer !== 'DEALER' && !['WEBDEALER', 'ALL'].includes(pkgtyp);

const reloadKeys = ['dorvik_reload', 'apk_dorvik_reload'];
/** Whether a reload is due: it was requested by an app update or by the user, and hasn't succeeded yet. */
export const wantsReload = (): boolean => reloadKeys.some(key => localStorage.getItem(key) === 'YES');
const reloadDone = (): void => reloadKeys.forEach(key => localStorage.setItem(key, 'NO'));

/** Keeps the edition that the user chose after the login, with its company's connection data. */
function inChosenEdition(row: LoginRow, stored?: LoginRow): LoginRow {
  if (stored?.['real_app_type'] !== 'OPTION' || stored.app_type === 'OPTION') return row;
  const { connstr, connusr, app_type, real_app_type } = stored;
  return { ...row, connstr, connusr, app_type, real_app_type };
}

/** Thrown when a response arrives after the user logged out or switched to another edition. */
class Outdated extends Error {}

/** Logs a user in, with typed or remembered credentials, and reloads everything that a login downloads. */
export class LoginSequence {
  usr = '';
  pwd = '';
  clicktyp: 'MANUAL' | 'AUTO' = 'MANUAL';
  /** The tenant code of the login link. */
  s_val = '';
  /** Tells the user why the login page is shown, for example that the session has ended. */
  notice = '';
  /** "Y" while an attempt runs and after a successful one, so that pressing the button again does nothing. */
  startlogin: 'Y' | 'N' = 'N';

  private login_manual = false;
  private overlay?: HTMLIonLoadingElement;
  private partiesAsked = false;

  constructor(
    private readonly user: UserService,
    private readonly storage: AppStorage,
    private readonly logout: (reason: string) => Promise<void>,
  ) {}

  /** Restores the remembered login from the stored responses, or logs in again if some of them are missing. */
  async getstore(): Promise<void> {
    const [remembered] = (await this.storage.get<RememberedLogin[]>('login')) ?? [];
    if (!remembered) {
      if (await this.storage.has('login')) this.notice = unreadable;
      return localStorage.setItem('dorvik_reload', 'NO');
    }
    this.usr = remembered.usr;
    this.pwd = remembered.pwdnew;
    this.clicktyp = remembered.clicktype;
    if (!(await this.locallogin())) await this.login();
  }

  /**
   * Restores the remembered login if all responses are stored; otherwise the login page opens and takes care of it.
   * `files` loads the next page: if that fails, the login page opens, too.
   */
  async restore(files?: () => Promise<unknown>): Promise<void> {
    const [remembered] = (await this.storage.get<RememberedLogin[]>('login')) ?? [];
    if (!remembered) return;
    this.usr = remembered.usr;
    await this.locallogin(files);
  }

  /** Opens the app with the stored responses, without a request. Returns false if some of them are missing. */
  private async locallogin(files?: () => Promise<unknown>): Promise<boolean> {
    if (!(await this.user.restoreAnswers(this.usr))) return false;
    await files?.();
    await this.openpage();
    this.user.allItemsList = (await this.storage.get<ItemRow[]>('productinfo')) ?? [];
    return true;
  }

  /** Logs in at the server. Does nothing while another attempt is running. */
  async login(): Promise<void> {
    if (this.startlogin !== 'N') return;
    this.startlogin = 'Y';
    this.notice = '';
    let entered = false;
    try {
      entered = await this.attempt();
    } catch (failure) {
      if (failure instanceof StorageFailure) throw failure;
      this.user.internetchecker(() => this.login(), 'ACTION');
    } finally {
      this.user.entering = '';
      this.endWait();
      if (!entered) this.startlogin = 'N';
    }
  }

  private async attempt(): Promise<boolean> {
    this.usr = this.usr.trim();
    if (!this.usr) return this.stop('Please Enter Username');
    if (!this.pwd) return this.stop('Please Enter Password');
    const typed = this.clicktyp === 'MANUAL';
    const password = typed ? this.pwd.toUpperCase() : this.pwd;
    this.user.varUsr = this.usr.toUpperCase();
    const tenant = this.s_val || this.user.tenant();

    this.overlay = await this.user.showLoading();
    const answer = await firstValueFrom(this.user.login(this.user.varUsr, password, this.clicktyp, tenant));
    // The network banner of an earlier attempt would cover the message.
    this.user.forgetFailedSave();
    const refused = refusal(answer);
    if (refused !== undefined) {
      this.user.showtoast(refused);
      return false;
    }
    this.login_manual = true;
    const [row] = answer;
    if (!this.user.validTimezone(row.timezone ?? '')) return false;
    this.user.entering = tenant;
    localStorage.setItem('real_app_type', row.app_type ?? '');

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
    void this.loadPictures().catch(() => undefined);
    localStorage.setItem('DEALER_DASH', 'Y');
    return row.agent_dealer === 'DEALER' ? this.loadDealer(row, typed, sent) : this.createAgent();
  }

  /** Makes the user the owner of this device. Until then, a restart of the app would restore the previous user. */
  private async enter(entries: Record<string, unknown>): Promise<void> {
    const owner = queueOwner(this.user.varCusr, this.user.varUsr);
    const isOther = owner !== (await this.storage.holder());
    if (isOther) forgetMasters(this.user);
    const tenant = this.user.tenant();
    const brought = isOther ? { ...noMasters, ...entries } : entries;
    await giveQueuesByLogin(`${tenant}/${this.user.app_type}`, owner, this.storage, brought);
    localStorage.setItem('S', tenant);
    reloadDone();
  }

  private stop(message: string): false {
    this.user.showtoast(message);
    return false;
  }

  private endWait(): void {
    void this.overlay?.dismiss();
    this.overlay = undefined;
  }

  private remembered(password: string, asIssued: boolean): RememberedLogin[] {
    const pwd = asIssued ? password : this.user.encrdr(password);
    return [{ usr: this.user.varUsr, pwd, pwdnew: password.toUpperCase(), clicktype: 'AUTO' }];
  }

  /** Identifies the user and the edition, to notice when one of them changes during a request. */
  private get here(): string {
    return `${this.storage.owner}/${this.user.app_type}`;
  }

  /**
   * Waits for a response, but throws `Outdated` if the user or the edition has changed meanwhile. Otherwise the next
   * user would get another company's lists.
   */
  private async whileHere<T>(answer: Observable<T>): Promise<T> {
    const { here } = this;
    const outdated = (): void => {
      if (here !== this.here) throw new Outdated();
    };
    try {
      const value = await firstValueFrom(answer);
      outdated();
      return value;
    } catch (failure) {
      outdated();
      throw failure;
    }
  }

  /**
   * Stores a downloaded list, unless another user or edition takes over the storage at this moment: they would keep this
   * company's list.
   */
  private keep(key: string, list: () => unknown): Promise<void> {
    const { here } = this;
    return inTurn(async () => {
      if (here === this.here) await this.storage.set(key, await list());
    });
  }

  private refuse(message: string): false {
    this.user.errtoast(message, false);
    return false;
  }

  /** Downloads the pictures of the company's users. The login doesn't wait for them. */
  async loadPictures(): Promise<void> {
    const { users } = await this.whileHere(this.user.p_service<{ users?: UserImageRow[] }>('users_image.php'));
    if (users?.length) await this.storage.set('userImages', users);
    else this.user.showtoast('No Images Found...');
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

  /** Downloads the products if the edition sells any. Returns undefined if the server refuses: then the login fails. */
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
    if (items.length) await this.keepItems(items);
    await this.openpage();
    return true;
  }

  /** Opens the landing page, or explains on the login page that the user has no pages. */
  async openpage(): Promise<void> {
    this.endWait();
    if (!hasPages(this.user)) return this.showNoPages();
    localStorage.setItem('V_CRED', 'YES');
    await this.user.navCtrl.navigateRoot('/new-task-in', { replaceUrl: true });
    await this.getonlineparties();
  }

  private showNoPages(): void {
    this.notice = noPages;
    this.usr = '';
    this.pwd = '';
    this.clicktyp = 'MANUAL';
    this.startlogin = 'N';
  }

  /** Tells the open page that the user is logged in and downloads missing lists, once for each `LoginSequence`. */
  async getonlineparties(): Promise<void> {
    if (this.partiesAsked || this.notice) return;
    this.partiesAsked = true;
    this.user.setlogin_loadstatus(1);
    await this.loadMissing();
  }

  /**
   * Downloads the settings table and the party master: always after a login at the server, and after a restored login
   * if they aren't stored. That happens if the user opened a page by its address while they were still loading.
   */
  async loadMissing(): Promise<void> {
    const lacks = async (key: string): Promise<boolean> => this.login_manual || !(await this.storage.has(key));
    // The user can work during the downloads. A party picker that opens meanwhile waits for the same response.
    // Check-in and check-out wait for the settings, so a damaged stored list isn't enough.
    if (!this.user.hasSettings || (await lacks('GENTBL_ONLINE'))) void this.askSettings();
    if (await lacks('PARTYLIST'))
      void this.loadParties()
        .then(() => this.user.setlogin_loadstatus(2))
        .catch(() => undefined);
  }

  /** Without the settings, buttons are missing and limits don't apply, so every page offers to request them again. */
  private readonly askSettings = async (): Promise<void> => {
    try {
      await this.loadSettings();
    } catch (failure) {
      if (failure instanceof Outdated || failure instanceof StorageFailure) return;
      // A reload may have brought the settings while this request was still waiting.
      if (!this.user.hasSettings) this.user.missing.add(this.askSettings);
    }
  };

  private async loadSettings(): Promise<void> {
    const rows = await this.whileHere(this.user.callgentbl_online());
    this.user.hasSettings = true;
    if (!rows?.length) return;
    this.user.setgentbl_info(rows);
    await this.keep('GENTBL_ONLINE', () => rows);
  }

  private async loadParties(): Promise<void> {
    this.user.showtoast('Loading Parties');
    const answer = await this.whileHere(this.user.callpartyList());
    if (!Array.isArray(answer)) {
      const rows = answer.data ?? [];
      setTimeout(() => this.user.setparty_loadstatus(rows), 100);
      return this.keep('PARTYLIST', async () => (await changedParties(this.storage))(rows));
    }
    if (!answer[0]?.errocr) return;
    if (answer[0].errocr === 'error') {
      this.user.showtoast('Party master not found. Try to Reload Settings or Please contact Brennick.');
    }
    await this.storage.set('PARTYLIST', []);
  }

  // The reload

  /**
   * Downloads everything that a login brings again, while the user goes on working. Each response replaces its own
   * entry in the storage; the other entries stay. Returns whether everything has arrived.
   */
  async reload(): Promise<boolean> {
    try {
      const [login] = (await this.storage.get<RememberedLogin[]>('login')) ?? [];
      const [stored] = (await this.storage.get<LoginRow[]>('logininfo')) ?? [];
      if (!login) return this.stop(unreadable);
      const tenant = this.user.tenant();
      const answer = await this.whileHere(this.user.login(login.usr, login.pwdnew, 'AUTO', tenant));
      const refused = refusal(answer);
      if (refused !== undefined) return await this.leave(`Your login has ended: ${refused}`);
      if (!this.user.validTimezone(answer[0].timezone ?? '')) return await this.leave();
      await this.takeLogin(tenant, inChosenEdition(answer[0], stored), login.pwdnew, stored);
      const lists = [this.loadSettings(), this.loadParties(), this.loadPictures(), this.loadTaskLists()];
      if (this.user.app_type !== 'OPTION') lists.push(this.loadCompany());
      await Promise.all(lists);
      reloadDone();
      return true;
    } catch (failure) {
      if (failure instanceof Outdated) return false;
      if (failure instanceof HttpErrorResponse && failure.status === 401) return this.leave('Your login has ended.');
      throw failure;
    }
  }

  private async leave(reason = ''): Promise<false> {
    await this.logout(reason);
    return false;
  }

  private async takeLogin(tenant: string, row: LoginRow, password: string, stored?: LoginRow): Promise<void> {
    const { storage, user } = this;
    user.storelogglbl([row]);
    const login = this.remembered(row.securelogin === 'Y' ? (row.newencr ?? '') : password, false);
    const owner = queueOwner(user.varCusr, user.varUsr);
    const entries = { login, logininfo: [row] };
    // This database belongs to the edition that the user chose. It must not be remembered as the login company's.
    if (user.real_app_type !== user.app_type) return giveQueuesTo(owner, storage, entries);
    const isSame = !!row['company'] && ['company', 'app_type'].every(key => row[key] === stored?.[key]);
    await giveQueuesByLogin(`${tenant}/${user.app_type}`, owner, storage, entries, isSame ? storage.owner : owner);
  }

  private async loadCompany(): Promise<void> {
    const company = await this.whileHere(this.user.compinfo());
    const closed = refusal(company);
    if (closed !== undefined) return this.user.errtoast(closed, false);
    this.user.setvarCompinfo(company);
    this.user.storecompglbl(company);
    await this.storage.set('companyinfo', company);
    const { here } = this;
    const items = await this.loadItems();
    if (items?.length && here === this.here) await this.keepItems(items);
  }

  private async loadTaskLists(): Promise<void> {
    const keys = Object.keys(askForList) as (keyof CompanyLists)[];
    await Promise.all(
      keys.map(async key => {
        const rows = await this.whileHere<unknown[] | undefined>(askForList[key](this.user));
        if (rows?.length) await this.storage.set(key, rows);
      }),
    );
  }

  private async keepItems(items: ItemRow[]): Promise<void> {
    this.user.allItemsList = items;
    await this.storage.set('productinfo', items);
  }
}
