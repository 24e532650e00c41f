import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular';
import { noMasters } from './company-masters';
import { AppStorage, StorageFailure } from './storage';
import { giveQueuesTo } from './queues';
import { RememberedLogin } from './rows';
import { Session } from './session.service';
import { UserService } from './user/user.service';

// Browsers call India's time zone Asia/Calcutta, but the server calls it Asia/Kolkata.
const zone = Intl.DateTimeFormat().resolvedOptions().timeZone.replace('Calcutta', 'Kolkata');
const row = { app_type: 'TASK', timezone: zone, connusr: 'db', connstr: 'c&1', securelogin: 'N', company: 'Demo' };

/** Waits until the app calls a script, answers with `reply` and returns the parameters that the app sent. */
async function answer(http: HttpTestingController, script: string, reply: unknown): Promise<URLSearchParams> {
  const request = await vi.waitFor(() => http.expectOne(({ url }) => url.endsWith(script)));
  request.flush(JSON.stringify(reply));
  return new URLSearchParams(request.request.body as string);
}

describe('a login', () => {
  let http: HttpTestingController;
  let user: UserService;
  let session: Session;
  let storage: AppStorage;
  const nav = { navigateRoot: vi.fn() };

  beforeEach(async () => {
    localStorage.clear();
    vi.clearAllMocks();
    TestBed.configureTestingModule({
      providers: [provideHttpClient(), provideHttpClientTesting(), { provide: NavController, useValue: nav }],
    });
    http = TestBed.inject(HttpTestingController);
    user = TestBed.inject(UserService);
    session = TestBed.inject(Session);
    storage = TestBed.inject(AppStorage);
    await storage.clear();
    user.showtoast = vi.fn();
    user.showLoading = user.showLoading_msg = () => Promise.resolve({ dismiss: vi.fn() } as never);
  });

  async function type(reply: object): Promise<URLSearchParams> {
    const login = session.newLogin();
    Object.assign(login, { usr: 'ravi', pwd: 'secret', s_val: '205' });
    void login.login();
    void login.login();
    const sent = await answer(http, 'lgwebdlr.php', [reply]);
    await answer(http, 'compinfo.php', [{ NAME: 'Demo' }]);
    await vi.waitFor(() => expect(nav.navigateRoot).toHaveBeenCalledWith('/new-task-in', { replaceUrl: true }));
    return sent;
  }

  it('sends the upper-case password, encoded once in base64, and the tenant', async () => {
    const sent = await type(row);
    expect([sent.get('LGUSR'), sent.get('LGPWD'), sent.get('S')]).toEqual(['RAVI', btoa('SECRET'), '205']);
    const common = new URLSearchParams(user.getvarParam());
    expect([common.get('CNSTR'), common.get('tz'), common.get('S')]).toEqual(['c&1', zone, '205']);
  });

  it('stores the password that the server issued, and reloads with it', async () => {
    await type({ ...row, securelogin: 'Y', newlogin: 'Y', newencr: 'aB12' });
    const [remembered] = (await storage.get<RememberedLogin[]>('login')) ?? [];
    expect(remembered).toEqual({ usr: 'RAVI', pwd: 'aB12', pwdnew: 'AB12', clicktype: 'AUTO' });
    void session.reload();
    const again = await answer(http, 'lgwebdlr.php', [{ errocr: 'error', message: 'Closed' }]);
    expect([again.get('LGPWD'), again.get('SECUREYN'), again.get('clicktyp')]).toEqual(['AB12', 'Y', 'AUTO']);
  });

  it('can be repeated with the button if the next page failed to open', async () => {
    await type(row);
    const login = session.newLogin();
    await login.getstore();
    void login.login();
    const sent = await answer(http, 'lgwebdlr.php', [{ errocr: 'error', message: 'Closed' }]);
    expect(sent.get('LGPWD')).toBe(btoa('SECRET'));
  });

  it("drops another user's parties, and selects the only party of a user even if it arrives late", async () => {
    await giveQueuesTo('db/AMIT', storage);
    user.allPartyList = [{ PARTY: 'Echo' }];
    await storage.set('PARTYLIST', user.allPartyList);
    await type({ ...row, fix_party: 'Y' });
    expect([await storage.get('PARTYLIST'), user.allPartyList]).toEqual([null, []]);
    await answer(http, 'devparty.php', { data: [{ PARTY: 'Delta' }] });
    await vi.waitFor(async () => expect(await storage.get('PARTYLIST')).toEqual([{ PARTY: 'Delta' }]));
    expect([user.varParty, user.selected_party]).toMatchObject(['Delta', { data: { party: 'Delta' } }]);
  });

  it('keeps the open visits that a page has found before the only party of a user arrives', async () => {
    await type({ ...row, fix_party: 'Y' });
    user.selected_party = [{ PARTY: 'Echo' }];
    await answer(http, 'devparty.php', { data: [{ PARTY: 'Delta' }] });
    expect(user.selected_party).toEqual([{ PARTY: 'Echo' }]);
  });

  it.each([
    ['PARTYLIST', 'devparty.php', { data: [{ PARTY: 'Delta' }] }],
    ['GENTBL_ONLINE', 'gentbl_online.php', [{ TYPE: 'SHOWALLPARTY' }]],
  ])("doesn't store %s for another company that takes over when it arrives", async (key, script, reply) => {
    await type(row);
    await answer(http, script, reply);
    await giveQueuesTo('other/RAVI', storage, noMasters);
    await new Promise(done => setTimeout(done, 50));
    expect(await storage.get(key)).toBeNull();
  });

  it.each([
    ['offers to load the settings again if they failed to load', false, 1],
    ["doesn't offer to load the settings again if a reload has brought them meanwhile", true, 0],
  ])('%s', async (_, hasSettings, offers) => {
    await type(row);
    const request = await vi.waitFor(() => http.expectOne(({ url }) => url.endsWith('gentbl_online.php')));
    user.hasSettings = hasSettings;
    request.flush('', { status: 502, statusText: 'Bad Gateway' });
    await new Promise(done => setTimeout(done, 50));
    expect(user.missing.size).toBe(offers);
  });

  it('requests the settings at the next start if the stored list is damaged', async () => {
    await storage.set('GENTBL_ONLINE', 'damaged');
    await user.restoreSettings();
    await session.newLogin().loadMissing();
    await answer(http, 'gentbl_online.php', []);
    await vi.waitFor(() => expect(user.hasSettings).toBe(true));
  });

  it('knows after a restart that the company has no settings', async () => {
    await storage.set('GENTBL_ONLINE', []);
    await user.restoreSettings();
    expect(user.hasSettings).toBe(true);
  });

  it('leaves the company of other tabs unchanged if it is refused', async () => {
    await type(row);
    void Object.assign(session.newLogin(), { usr: 'amit', pwd: 'wrong', s_val: '206' }).login();
    const sent = await answer(http, 'lgwebdlr.php', [{ errocr: 'error', message: 'Closed' }]);
    expect([sent.get('S'), user.tenant()]).toEqual(['206', '205']);
  });

  it('restores the queues of all users, even if the company has a new database', async () => {
    await type(row);
    await giveQueuesTo('db/MEENA', storage, { formData: [{ PARTY: 'Verma' }] });
    await giveQueuesTo('db/RAVI', storage, { formData: [{ PARTY: 'Kapoor' }] });
    // The company gets another database twice: during the session and after the logout.
    void session.newLogin().reload();
    await answer(http, 'lgwebdlr.php', [{ ...row, connusr: 'moved' }]);
    await answer(http, 'compinfo.php', [{ NAME: 'Demo' }]);
    await session.logout();
    nav.navigateRoot.mockClear();
    await type({ ...row, connusr: 'again' });
    expect([storage.owner, await storage.get('formData')]).toEqual(['again/RAVI', [{ PARTY: 'Kapoor' }]]);
    await giveQueuesTo('again/MEENA', storage);
    expect(await storage.get('formData')).toEqual([{ PARTY: 'Verma' }]);
  });

  it('separates the queues of a company by edition', async () => {
    await type(row);
    await storage.set('formData', [{ PARTY: 'Kapoor' }]);
    await session.logout();
    nav.navigateRoot.mockClear();
    await type({ ...row, app_type: 'COMPLAINT', connusr: 'desk' });
    expect(await storage.get('formData')).toBeNull();
    await giveQueuesTo('db/RAVI', storage);
    expect(await storage.get('formData')).toEqual([{ PARTY: 'Kapoor' }]);
  });

  it('stores its company only after it succeeds', async () => {
    await type(row);
    localStorage.setItem('DATABASE 207/TASK', 'other');
    await giveQueuesTo('other/RAVI', storage, { formData: [{ PARTY: 'Kapoor' }] });
    nav.navigateRoot.mockClear();
    void Object.assign(session.newLogin(), { usr: 'ravi', pwd: 'secret', s_val: '206' }).login();
    await answer(http, 'lgwebdlr.php', [{ ...row, connusr: 'third' }]);
    const company = await vi.waitFor(() => http.expectOne(({ url }) => url.endsWith('compinfo.php')));
    expect(localStorage.getItem('S')).toBe('205');
    // Meanwhile, somebody logs in to another company in another tab.
    localStorage.setItem('S', '207');
    company.flush(JSON.stringify([{ NAME: 'Third' }]));
    await vi.waitFor(() => expect(nav.navigateRoot).toHaveBeenCalled());
    expect([localStorage.getItem('S'), await storage.get('formData')]).toEqual(['206', null]);
  });

  it('asks the server again if the stored responses are damaged', async () => {
    await type(row);
    await storage.set('logininfo', 'damaged');
    void session.newLogin().getstore();
    const again = await answer(http, 'lgwebdlr.php', [{ errocr: 'error', message: 'Closed' }]);
    expect([again.get('LGUSR'), again.get('LGPWD')]).toEqual(['RAVI', btoa('SECRET')]);
  });

  it('is kept if a logout fails because the storage is full', async () => {
    await type(row);
    const park = vi.spyOn(storage, 'handOver').mockRejectedValue(new StorageFailure('full'));
    await expect(session.logout()).rejects.toThrow(StorageFailure);
    park.mockRestore();
    expect([user.varUsr, (await storage.get<RememberedLogin[]>('login'))?.length]).toEqual(['RAVI', 1]);
  });

  it('offers a Retry until the settings are loaded, even if they are empty', async () => {
    await type(row);
    const settings = () => vi.waitFor(() => http.expectOne(({ url }) => url.endsWith('gentbl_online.php')));
    (await settings()).flush('', { status: 502, statusText: 'Bad Gateway' });
    await vi.waitFor(() => expect([user.lacksAnswers, user.hasSettings]).toEqual([true, false]));
    user.retryFailed();
    (await settings()).flush('[]');
    await vi.waitFor(() => expect([user.lacksAnswers, user.hasSettings]).toEqual([false, true]));
  });

  describe('a reload', () => {
    const requests = ['gentbl_online.php', 'devparty_complaint.php', 'users_image.php'];
    const settled = (): Promise<void> => new Promise(done => setTimeout(done, 20));

    it('updates login and company, but keeps other data, the page and the edition', async () => {
      await type(row);
      await storage.set('logininfo', [{ ...row, connusr: 'own', connstr: 'own&1', real_app_type: 'OPTION' }]);
      await storage.set('ATTENDANCE', { status: 'Error' });
      nav.navigateRoot.mockClear();
      localStorage.setItem('dorvik_reload', 'YES');
      void session.newLogin().reload();
      await answer(http, 'lgwebdlr.php', [{ ...row, app_type: 'OPTION', company: 'New name' }]);
      const asked = await answer(http, 'compinfo.php', [{ NAME: 'Renamed' }]);
      expect([asked.get('CNSTR'), user.app_type, user.varCompany]).toEqual(['own&1', 'TASK', 'New name']);
      for (const script of requests) http.match(({ url }) => url.endsWith(script)).forEach(one => one.flush('[]'));
      expect(await storage.get('ATTENDANCE')).toEqual({ status: 'Error' });
      await vi.waitFor(async () => expect(await storage.get('companyinfo')).toEqual([{ NAME: 'Renamed' }]));
      expect(nav.navigateRoot).not.toHaveBeenCalled();
    });

    it('keeps the queues if the company has a new database', async () => {
      await type(row);
      await storage.set('formData', [{ PARTY: 'Kapoor' }]);
      void session.newLogin().reload();
      await answer(http, 'lgwebdlr.php', [{ ...row, connusr: 'moved' }]);
      await vi.waitFor(() => expect(storage.owner).toBe('moved/RAVI'));
      expect(await storage.get('formData')).toEqual([{ PARTY: 'Kapoor' }]);
    });

    it('is ignored if the user logs out meanwhile', async () => {
      await type(row);
      void session.reload();
      const request = await vi.waitFor(() => http.expectOne(({ url }) => url.endsWith('lgwebdlr.php')));
      await session.logout();
      request.flush(JSON.stringify([row]));
      await settled();
      expect([user.varUsr, await storage.get('login'), storage.owner]).toEqual(['', null, '']);
    });

    it('runs once for several 401 responses, and keeps the user logged in if it fails', async () => {
      await type(row);
      const refused = () => user.p_service('followup.php').subscribe({ error: () => undefined });
      refused();
      refused();
      const calls = http.match(({ url }) => url.endsWith('followup.php'));
      calls.forEach(call => call.flush('', { status: 401, statusText: 'Unauthorized' }));
      const login = await vi.waitFor(() => http.expectOne(({ url }) => url.endsWith('lgwebdlr.php')));
      login.flush('', { status: 502, statusText: 'Bad Gateway' });
      await vi.waitFor(() => expect(user.missing.size).toBe(1));
      expect([calls.length, user.varUsr, localStorage.getItem('dorvik_reload')]).toEqual([2, 'RAVI', 'YES']);
    });
  });

  it('ends when a reload is refused', async () => {
    await type(row);
    void session.reload();
    await answer(http, 'lgwebdlr.php', [{ errocr: 'error', message: 'Closed' }]);
    await vi.waitFor(() => expect(nav.navigateRoot).toHaveBeenCalledWith('/login/?id=205', { replaceUrl: true }));
    expect([user.varUsr, user.call_subadmin, session.whyEnded]).toEqual(['', 'NO', 'Your login has ended: Closed']);
    expect(await storage.get('login')).toBeNull();
  });
});
