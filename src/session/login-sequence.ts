import { HttpErrorResponse } from '@angular/common/http';
import { firstValueFrom, Observable } from 'rxjs';
import { AppStorage, StorageFailure } from './storage';
import { forgetMasters, noMasters } from './company-masters';
import { changedParties } from './offline/newer-here';
import { giveQueuesByLogin, giveQueuesTo, queueOwner } from './queues';
import { ErrocrRow, ItemRow, LoginRow, RememberedLogin, UserImageRow } from './rows';
import { askForList, CompanyLists } from './user/company-lists';
import { UserService } from './user/user.service';

const noPages = 'Your account has no pages in this app. Log in as another user.';
const unreadable = 'Your saved login could not be read. Please log in again.';

const refusal = (rows: ErrocrRow[]): string | undefined =>
  rows[0]?.errocr === 'error' ? (rows[0].message ?? '') : undefined;

/** Dealers and users of the web package work in other apps. */
export const hasPages = ({ agent_dealer, pkgtyp }: UserService): boolean =>
  agent_dealer !== 'DEALER' && !['WEBDEALER', 'ALL'].includes(pkgtyp);

const reloadKeys = ['dorvik_reload', 'apk_dorvik_reload'];
/** An update of the app, or a user without a network, has asked for a reload that has yet to succeed. */
export const wantsReload = (): boolean => reloadKeys.some(key => localStorage.getItem(key) === 'YES');
const reloadDone = (): void => reloadKeys.forEach(key => localStorage.setItem(key, 'NO'));

/** Who has chosen an edition goes on in its company. */
function inChosenEdition(row: LoginRow, stored?: LoginRow): LoginRow {
  if (stored?.['real_app_type'] !== 'OPTION' || stored.app_type === 'OPTION') return row;
  const { connstr, connusr, app_type, real_app_type } = stored;
  return { ...row, connstr, connusr, app_type, real_app_type };
}

/** Whoever asked has left meanwhile, or works in another edition: the answer is nobody's. */
class Outdated extends Error {}

/** One way into the app, typed or remembered; and the reload of all that a login brings. */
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
  private overlay?: HTMLIonLoadingElement;
  private partiesAsked = false;

  constructor(
    private readonly user: UserService,
    private readonly storage: AppStorage,
    private readonly logout: (reason: string) => Promise<void>,
  ) {}

  /** Restores the remembered login, or repeats it at the server where the stored answers aren't all there. */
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
   * Goes on from the stored answers where that is all it takes; the rest is the login page's. So are missing files of
   * the page that opens next.
   */
  async restore(files?: () => Promise<unknown>): Promise<void> {
    const [remembered] = (await this.storage.get<RememberedLogin[]>('login')) ?? [];
    if (!remembered) return;
    this.usr = remembered.usr;
    await this.locallogin(files);
  }

  /** Starts from the stored answers, without the server. Tells whether they are all there. */
  private async locallogin(files?: () => Promise<unknown>): Promise<boolean> {
    if (!(await this.user.restoreAnswers(this.usr))) return false;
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
    // The banner of an attempt without a network would stay over what is said now.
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

  /** From here on the device is this user's. Until then whoever worked before would come back at the next start. */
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

  /** Whose the present work is. */
  private get here(): string {
    return `${this.storage.owner}/${this.user.app_type}`;
  }

  /** Fails where an answer comes too late: the next user, or edition, must not get another company's lists. */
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

  private refuse(message: string): false {
    this.user.errtoast(message, false);
    return false;
  }

  /** The pictures of the company's users come when they come. */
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
    if (items.length) await this.keepItems(items);
    await this.openpage();
    return true;
  }

  /** Opens the landing page. */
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

  /** Tells the open page that its user is in, once for each login object, and loads what the device lacks. */
  async getonlineparties(): Promise<void> {
    if (this.partiesAsked || this.notice) return;
    this.partiesAsked = true;
    this.user.setlogin_loadstatus(1);
    await this.loadMissing();
  }

  /**
   * Loads the settings table and the party master, unless they are stored already. A page that was opened by its address
   * may have broken off a login that was still loading them.
   */
  async loadMissing(): Promise<void> {
    const lacks = async (key: string): Promise<boolean> => this.login_manual || !(await this.storage.has(key));
    // People work on while they load; a party picker waits for the same answer.
    if (await lacks('GENTBL_ONLINE')) void this.askSettings();
    if (await lacks('PARTYLIST'))
      void this.loadParties()
        .then(() => this.user.setlogin_loadstatus(2))
        .catch(() => undefined);
  }

  /** Without them buttons are missing and limits don't hold: every page offers to ask again. */
  private readonly askSettings = async (): Promise<void> => {
    try {
      await this.loadSettings();
    } catch (failure) {
      if (!(failure instanceof Outdated || failure instanceof StorageFailure)) this.user.missing.add(this.askSettings);
    }
  };

  private async loadSettings(): Promise<void> {
    const rows = await this.whileHere(this.user.callgentbl_online());
    this.user.hasSettings = true;
    if (!rows?.length) return;
    this.user.setgentbl_info(rows);
    await this.storage.set('GENTBL_ONLINE', rows);
  }

  private async loadParties(): Promise<void> {
    this.user.showtoast('Loading Parties');
    const answer = await this.whileHere(this.user.callpartyList());
    if (!Array.isArray(answer)) {
      const rows = answer.data ?? [];
      setTimeout(() => this.user.setparty_loadstatus(rows), 100);
      return this.storage.set('PARTYLIST', (await changedParties(this.storage))(rows));
    }
    if (!answer[0]?.errocr) return;
    if (answer[0].errocr === 'error') {
      this.user.showtoast('Party master not found. Try to Reload Settings or Please contact Brennick.');
    }
    await this.storage.set('PARTYLIST', []);
  }

  // The reload

  /**
   * Asks for all that a login brings once more, for a user who is in and works on meanwhile. Each answer takes the place
   * of its own entry; what the device holds beside them stays. Tells whether all of it came.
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
    // The company of a chosen edition is not that of the login.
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
