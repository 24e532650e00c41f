import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { giveQueuesTo } from '../queues';
import { AppStorage, QueueKey, StorageFailure } from '../storage';
import { UserService } from '../user/user.service';
import { QueueEntry } from './entries';
import { OfflineService } from './offline.service';
import { outcomes, uploads, whatStays, withServerNames } from './uploads';

describe('a queue after an upload', () => {
  const visits = [1, 2, 3].map(SNO_LOCAL => ({ SNO_LOCAL, PARTY: `P${SNO_LOCAL}`, IMG: 'photo' }));
  const added = { SNO_LOCAL: 4, PARTY: 'P4' };
  const closed = { ...visits[0], COUTDEVDT: '05-JAN-2026 9:07:03' };
  const leave = { SNO_LOCAL: 5, FOLLOWACTION: 'ON LEAVE' };
  const done = (visit: QueueEntry) => ({ ...visit, STATUS: 'SUCCESS' });
  const saved = (SNO_LOCAL: number) => ({ SNO_LOCAL, STATUS: 'SUCCESS' });
  const refused = (SNO_LOCAL: number) => ({ SNO_LOCAL, STATUS: 'ERROR' });
  const bills = [{ sno: '1' }, { sno: '2' }];
  const party = { party: 'Delta' };

  const cases: [string, QueueKey, QueueEntry[], QueueEntry[], QueueEntry[], QueueEntry[]][] = [
    ['nothing of a visit that is checked out', 'formData', [closed], [closed], [saved(1)], []],
    ['nothing of a leave', 'formData', [leave], [leave], [saved(5)], []],
    [
      'accepted visits that are open, and a refused one with its photo, each with its mark',
      'formData',
      visits,
      visits,
      [saved(3), refused(2), saved(1)],
      [done(visits[0]), { ...visits[1], STATUS: 'ERROR' }, done(visits[2])],
    ],
    [
      'a visit without an answer',
      'formData',
      visits,
      visits,
      [saved(1), saved(2)],
      [...visits.slice(0, 2).map(done), visits[2]],
    ],
    [
      'a visit that was closed meanwhile, and a new one',
      'formData',
      [closed, visits[1], visits[2], added],
      visits,
      [1, 2, 3].map(saved),
      [closed, done(visits[1]), done(visits[2]), added],
    ],
    [
      'a refused bill, by its place',
      'vts_kotretail',
      bills,
      bills,
      [{ STATUS: 'ERROR' }, { STATUS: 'SUCCESS' }],
      [{ sno: '1', STATUS: 'ERROR' }],
    ],
    [
      'a refused party with the reason, and nothing else of the answer',
      'partyFormData',
      [party],
      [party],
      [{ OLD_PARTY: 'Delta', PHONE: '', STATUS: 'ERROR', MESSAGE: 'No phone' }],
      [{ ...party, STATUS: 'ERROR', MESSAGE: 'No phone' }],
    ],
    ['nothing of a party change without rows', 'partyMODData', [party], [party], [], []],
    [
      'a refused party change',
      'partyMODData',
      [party],
      [party],
      [{ party: 'Delta', STATUS: 'ERROR' }],
      [{ ...party, STATUS: 'ERROR' }],
    ],
    ['check-outs that were not sent', 'CheckOutData', [{ SNO: '7' }, { SNO: '8' }], [{ SNO: '7' }], [], [{ SNO: '8' }]],
  ];
  it.each(cases)('keeps %s', (_, key, queue, sent, rows, left) => {
    expect(whatStays(queue, outcomes(sent, rows, uploads[key]))).toEqual(left);
  });

  it('renames the party of a visit as the server did, only once', () => {
    const rows = [
      { OLD_PARTY: 'A', PARTY: 'B' },
      { OLD_PARTY: 'B', PARTY: 'C' },
    ];
    expect(withServerNames([{ PARTY: 'A' }, { PARTY: 'X' }], rows)).toEqual([
      { PARTY: 'B', OLD_PARTY: 'A' },
      { PARTY: 'X' },
    ]);
  });
});

describe('OfflineService', () => {
  let http: HttpTestingController;
  let storage: AppStorage;
  let offline: OfflineService;

  beforeEach(async () => {
    localStorage.clear();
    TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
    http = TestBed.inject(HttpTestingController);
    storage = TestBed.inject(AppStorage);
    offline = TestBed.inject(OfflineService);
    const user = TestBed.inject(UserService);
    user.showtoast = vi.fn();
    user.internetchecker = vi.fn();
    await storage.clear();
    await giveQueuesTo('db/RAVI', storage);
    await offline.load();
  });
  afterEach(() => http.verify());

  const asked = (script: string) => vi.waitFor(() => http.expectOne(({ url }) => url.endsWith(script)), 3000);
  const answer = async (script: string, reply: unknown): Promise<void> =>
    (await asked(script)).flush(JSON.stringify(reply));
  const bill = (sno: string) => ({ sno, data: [] });

  it('sends a queue once if the button is pressed twice, and keeps all new records', async () => {
    await storage.set('vts_kotretail', [bill('1')]);
    const runs = [offline.getRetailObject(), offline.getRetailObject()];
    const request = await asked('pos_offline_retail.php');
    await Promise.all(['2', '3'].map(sno => offline.updateList('vts_kotretail', queue => [...queue, bill(sno)])));
    request.flush(JSON.stringify({ status: 'success', response: [{ ...bill('1'), STATUS: 'SUCCESS' }] }));
    expect(await Promise.all(runs)).toEqual([true, false]);
    expect(await storage.get('vts_kotretail')).toEqual([bill('2'), bill('3')]);
  });

  it('removes accepted records from the queue of a user who has logged out, and sends no more of it', async () => {
    const large = { ...bill('3'), remark: 'x'.repeat(500_000) };
    await storage.set('vts_kotretail', [bill('1'), bill('2'), large]);
    const run = offline.getRetailObject();
    const request = await asked('pos_offline_retail.php');
    await giveQueuesTo('', storage);
    await giveQueuesTo('db/AMIT', storage);
    await offline.load();
    request.flush(JSON.stringify({ status: 'success', response: [{ STATUS: 'SUCCESS' }, { STATUS: 'ERROR' }] }));
    await vi.waitFor(async () => expect(await storage.get('parked/db/RAVI/vts_kotretail')).toHaveLength(2));
    expect([await storage.get('vts_kotretail'), offline.sync.queues.vts_kotretail]).toEqual([null, []]);
    expect(await run).toBe(false);
    await storage.remove('parked/db/RAVI/vts_kotretail');
  });

  it('sends new parties, then their visits under the new names, then check-outs', async () => {
    const visit = { SNO_LOCAL: 1, PARTY: 'delta', COUTDEVDT: '05-JAN-2026 9:07:03' };
    await storage.set('partyFormData', [{ party: 'delta', phone: 98 }, { party: 'other' }]);
    await storage.set('PARTYLIST', [{ PARTY: 'Known' }]);
    await storage.set('formData', [visit]);
    await storage.set('CheckOutData', [visit, { SNO: '7' }]);
    const outdated = vi.fn();
    offline.changeLocalPartyStorageData.subscribe(outdated);
    void offline.getPartyObject();
    const rows = [
      { OLD_PARTY: 'delta', PARTY: 'Delta', STATUS: 'SUCCESS' },
      { OLD_PARTY: 'other', PARTY: 'other', STATUS: 'ERROR' },
    ];
    await answer('acsmaster_wbdlr_offline.php', { STATUS: 'success', DATA: rows });
    const visits = await asked('visitat_receipt_offline.php');
    const [sent] = JSON.parse(new URLSearchParams(visits.request.body as string).get('data') ?? '');
    expect(sent).toEqual({ ...visit, PARTY: 'Delta', OLD_PARTY: 'delta' });
    visits.flush(JSON.stringify({ status: 'Success', response: [{ SNO_LOCAL: 1, STATUS: 'SUCCESS' }] }));
    const checkouts = await vi.waitFor(() => http.expectOne(({ url }) => url.endsWith('checkout_offline.php')), 2000);
    expect(JSON.parse(new URLSearchParams(checkouts.request.body as string).get('data') ?? '')).toEqual([{ SNO: '7' }]);
    checkouts.flush(JSON.stringify({ status: 'Success' }));
    await answer('check_attend.php', { status: 'Success' });
    await answer('vwlastcheckin.php', { CNT: 1, VDATA: [{ SNO: '9' }] });
    await vi.waitFor(() => expect(outdated).toHaveBeenCalledOnce(), 2000);
    expect(offline.sync.queues).toMatchObject({ partyFormData: [{ party: 'other' }], formData: [], CheckOutData: [] });
    expect(await storage.get('PARTYLIST')).toEqual([{ PARTY: 'Known' }, { PARTY: 'Delta', PHONE: '98' }]);
  });

  it.each([
    ['uploads a different party under a new name', 'cancel', '97', 'Sharma, Pune', 1],
    ['stores the same party only once', 'yes', '97', 'Sharma', 1],
    ['asks nothing if only the earlier response was lost', 'cancel', '98', 'Sharma', 0],
  ])('if the name of a new party is taken, %s', async (_, role, PHONE, name, questions) => {
    const alert = { present: vi.fn(), onDidDismiss: async () => ({ role }) };
    const create = vi.spyOn(TestBed.inject(UserService).alertCtrl, 'create').mockResolvedValue(alert as never);
    await storage.set('partyFormData', [{ party: 'Sharma', phone: '98', station: 'Pune' }]);
    await storage.set('formData', [{ SNO_LOCAL: 1, PARTY: 'Sharma' }]);
    await storage.set('vts_kotretail', [{ data: [{ party: 'Sharma' }] }]);
    await storage.set('partyMODData', [{ party: 'Sharma' }, { party: 'Sharma', partycode: '7' }]);
    // The bill's new party is uploaded first.
    void offline.getRetailObject();
    const row = { OLD_PARTY: 'Sharma', PARTY: 'Sharma', PARTYEXISTS: 'YES', STATUS: 'SUCCESS' };
    await answer('acsmaster_wbdlr_offline.php', { STATUS: 'success', DATA: [row] });
    await answer('devparty.php', { data: [{ PARTY: 'Sharma', STATION: 'Pune', PHONE }] });
    if (name !== 'Sharma') {
      const own = { OLD_PARTY: name, PARTY: name, PARTYEXISTS: 'NO', STATUS: 'SUCCESS' };
      await answer('acsmaster_wbdlr_offline.php', { STATUS: 'success', DATA: [own] });
    }
    for (const script of ['acs_modification_offline.php', 'visitat_receipt_offline.php', 'pos_offline_retail.php']) {
      const sent = await asked(script);
      expect(decodeURIComponent(String(sent.request.body))).toContain(`"${name}"`);
      sent.error(new ProgressEvent('error'));
    }
    expect(await storage.get('partyFormData')).toEqual([]);
    expect(await storage.get('partyMODData')).toMatchObject([{ party: name }, { party: 'Sharma' }]);
    expect(await storage.get('formData')).toMatchObject([{ PARTY: name }]);
    expect(await storage.get('vts_kotretail')).toEqual([{ data: [{ party: name }] }]);
    expect(create).toHaveBeenCalledTimes(questions);
  });

  it('keeps the bills of parties that failed to upload, and sends the others', async () => {
    const bills = ['Sharma', 'Kapoor'].map(party => ({ data: [{ party }] }));
    await storage.set('partyFormData', [{ party: 'Sharma' }]);
    await storage.set('vts_kotretail', bills);
    const run = offline.getRetailObject();
    (await asked('acsmaster_wbdlr_offline.php')).error(new ProgressEvent('error'));
    await answer('pos_offline_retail.php', { STATUS: 'success', DATA: [{ STATUS: 'SUCCESS' }] });
    expect(await run).toBe(true);
    expect(await storage.get('vts_kotretail')).toEqual([bills[0]]);
  });

  it('keeps refused parties with the reason, and sends the visits of others', async () => {
    const visits = ['Sharma', 'Kapoor'].map((PARTY, i) => ({ PARTY, SNO_LOCAL: i + 1 }));
    const day = { PARTY: 'Sharma', FOLLOWACTION: 'ATTENDANCE', SNO_LOCAL: 3 };
    await storage.set('partyFormData', [{ party: 'Sharma' }]);
    await storage.set('formData', [...visits, day]);
    void offline.uploadVisits();
    await answer('acsmaster_wbdlr_offline.php', { STATUS: 'error', MESSAGE: 'No phone' });
    const { request } = await asked('visitat_receipt_offline.php');
    expect(JSON.parse(new URLSearchParams(String(request.body)).get('data') ?? '')).toEqual([visits[1], day]);
    expect(await storage.get('partyFormData')).toEqual([{ party: 'Sharma', STATUS: 'ERROR', MESSAGE: 'No phone' }]);
  });

  it('marks the sent part of a long queue if the network fails', async () => {
    const visits = [1, 2].map(SNO_LOCAL => ({ SNO_LOCAL, IMG: 'x'.repeat(300_000) }));
    await storage.set('formData', visits);
    const run = offline.getObject();
    await answer('visitat_receipt_offline.php', { status: 'Success', response: [{ SNO_LOCAL: 1, STATUS: 'SUCCESS' }] });
    (await asked('visitat_receipt_offline.php')).error(new ProgressEvent('error'));
    await run;
    expect(await storage.get('formData')).toEqual([{ ...visits[0], STATUS: 'SUCCESS' }, visits[1]]);
  });

  it('reports the totals of all requests, and sends visits without their old status and connection', async () => {
    const photo = 'x'.repeat(300_000);
    const marks = [{}, ...Array<object>(2).fill({ STATUS: 'ERROR', MESSAGE: 'Closed' })];
    const visits = marks.map((mark, place) => ({ SNO_LOCAL: place + 1, IMG: photo, CONN: 'old', ...mark }));
    await storage.set('formData', visits);
    TestBed.inject(UserService).varParam = 'new';
    void offline.getObject();
    for (const [SNO_LOCAL, STATUS] of [
      [1, 'ERROR'],
      [2, 'SUCCESS'],
      [3, 'SUCCESS'],
    ]) {
      const request = await asked('visitat_receipt_offline.php');
      const [sent] = JSON.parse(new URLSearchParams(request.request.body as string).get('data') ?? '');
      expect(sent).toEqual({ SNO_LOCAL, IMG: photo, CONN: 'new' });
      request.flush(JSON.stringify({ status: 'Success', message: '1 of 1', response: [{ SNO_LOCAL, STATUS }] }));
    }
    const { showtoast } = TestBed.inject(UserService);
    await vi.waitFor(() => expect(showtoast).toHaveBeenCalledWith('Check-Ins: 2 saved, 1 refused'));
    await answer('check_attend.php', { status: 'Success' });
    await answer('vwlastcheckin.php', { CNT: 0 });
    await vi.waitFor(async () => expect(await storage.get('formData')).toEqual([{ ...visits[0], STATUS: 'ERROR' }]));
    // The refused visit's party may have been deleted, so the parties are downloaded again.
    await answer('devparty.php', { data: [] });
  });

  it('sends check-outs after a new party, even without visits', async () => {
    await storage.set('partyFormData', [{ party: 'delta' }]);
    await storage.set('CheckOutData', [{ SNO: '7' }]);
    void offline.getPartyObject();
    const rows = [{ OLD_PARTY: 'delta', PARTY: 'Delta', STATUS: 'SUCCESS' }];
    await answer('acsmaster_wbdlr_offline.php', { STATUS: 'success', DATA: rows });
    await answer('checkout_offline.php', { status: 'Success' });
    await answer('check_attend.php', { status: 'Success' });
    await answer('vwlastcheckin.php', { CNT: 0 });
    expect(await offline.waiting()).toBe(0);
  });

  it('keeps a queue that the server refuses or never receives', async () => {
    await storage.set('vts_beatplan', [{ bname: 'Pune' }]);
    const refused = offline.getBeatObject();
    await answer('beatplan_offline.php', { STATUS: 'error', MESSAGE: 'Closed' });
    expect(await refused).toBe(false);
    const lost = offline.getBeatObject();
    (await asked('beatplan_offline.php')).error(new ProgressEvent('error'));
    expect(await lost).toBe(false);
    expect(await storage.get('vts_beatplan')).toEqual([{ bname: 'Pune' }]);
  });

  it('resends all failed queues with one Retry', async () => {
    await storage.set('partyMODData', [{ party: 'Delta' }]);
    await storage.set('CheckOutData', [{ SNO: '7' }]);
    void offline.uploadVisits();
    const lose = async (): Promise<void> => {
      for (const script of ['acs_modification_offline.php', 'checkout_offline.php']) {
        (await asked(script)).error(new ProgressEvent('error'));
      }
    };
    await lose();
    const { internetchecker } = TestBed.inject(UserService);
    await vi.waitFor(() => expect(internetchecker).toHaveBeenCalledTimes(2));
    vi.mocked(internetchecker).mock.lastCall?.[0]?.();
    await lose();
  });

  it('keeps queued changes in downloaded lists, even if uploaded meanwhile', async () => {
    const change = { party: 'Delta', latitude: '18.5', longitude: '73.8' };
    await storage.set('partyMODData', [change]);
    await storage.set('CheckOutData', [{ SNO: '7', COUTDEVDT: '05-JAN-2026 18:09:00', FOLLOWDT: '06-JAN-2026' }]);
    await offline.load();
    const runs = offline.sync.masters
      .filter(({ key }) => ['PARTYLIST', 'OnlineCheckOutData'].includes(key))
      .map(row => offline.download(row));
    const parties = await asked('devparty.php');
    await storage.set('partyMODData', []);
    await storage.set('formData', [{ SNO_LOCAL: 1 }]);
    parties.flush(JSON.stringify({ data: [{ PARTY: 'Delta', LATITUDE: '19' }, { PARTY: 'Echo' }] }));
    await answer('vwlastcheckin.php', { CNT: 2, VDATA: [{ SNO: '7', FOLLOWDT: '' }, { SNO: '8' }] });
    await Promise.all(runs);
    expect(await storage.get('PARTYLIST')).toEqual([
      { PARTY: 'Delta', LATITUDE: '18.5', LONGITUDE: '73.8' },
      { PARTY: 'Echo' },
    ]);
    expect(await storage.get('OnlineCheckOutData')).toEqual({
      CNT: 2,
      VDATA: [{ SNO: '7', COUTDEVDT: '05-JAN-2026 18:09:00', FOLLOWDT: '' }, { SNO: '8' }],
    });
  });

  it('adds uploaded changes to a list that was requested before the upload', async () => {
    await storage.set('PARTYLIST', [{ PARTY: 'Delta', PHONE: '1' }]);
    await storage.set('partyMODData', [{ party: 'Delta', latitude: '18.5' }]);
    const [row] = offline.sync.masters.filter(({ key }) => key === 'PARTYLIST');
    const runs = [offline.download(row)];
    const parties = await asked('devparty.php');
    const upload = offline.getmodPartyObject();
    await answer('acs_modification_offline.php', { STATUS: 'success', DATA: [] });
    await upload;
    const joins = vi.spyOn(TestBed.inject(UserService), 'callpartyList');
    runs.push(offline.download(row));
    await vi.waitFor(() => expect(joins).toHaveBeenCalled());
    parties.flush(JSON.stringify({ data: [{ PARTY: 'Delta', PHONE: '2' }] }));
    await Promise.all(runs);
    // The phone is the server's, because a colleague may have changed it.
    expect(await storage.get('PARTYLIST')).toMatchObject([{ LATITUDE: '18.5', PHONE: '2' }]);
  });

  it('rejects parties that arrive after another user has logged in', async () => {
    const user = TestBed.inject(UserService);
    const parties = firstValueFrom(user.callpartyList());
    user.varCusr = 'other';
    await answer('devparty.php', { data: [{ PARTY: 'Delta' }] });
    await expect(parties).rejects.toThrow('Asked by another user');
  });

  it('updates stored stock and card balances after uploading bills', async () => {
    const sold = { i_data: [{ icode: '5', qnty: '2' }], b_data: [{ cardcode: 'C1', cardamt: 150 }] };
    await storage.set('vts_kotretail', [
      { ...bill('1'), data: [sold] },
      { ...bill('2'), data: [sold] },
    ]);
    await storage.set('POSGENTBLLIST', { CASHCARD_LIST: [{ CODE: 'C1', BAL: '400' }] });
    await storage.set('PRODUCTLIST', [{ CODE: '5', CALSTOCK: 'Y', CURSL: '1' }, { CODE: '6' }]);
    // This request is sent before the upload, so its response is outdated.
    const [row] = offline.sync.masters.filter(({ key }) => key === 'PRODUCTLIST');
    const late = offline.download(row);
    const products = await asked('P_item_list.php');
    const run = offline.getRetailObject();
    const response = [
      { data: [sold], STATUS: 'SUCCESS' },
      { data: [sold], STATUS: 'ERROR' },
    ];
    await answer('pos_offline_retail.php', { status: 'success', response });
    await run;
    products.flush(JSON.stringify([{ CODE: '5', CALSTOCK: 'Y', CURSL: '1' }]));
    await late;
    expect(await storage.get('POSGENTBLLIST')).toEqual({ CASHCARD_LIST: [{ CODE: 'C1', BAL: 250 }] });
    expect(await storage.get('PRODUCTLIST')).toEqual([{ CODE: '5', CALSTOCK: 'Y', CURSL: '3' }, { CODE: '6' }]);
    // The outdated response was ignored.
    expect(row.status).toBe(false);
  });

  it('removes uploaded bills even if the storage is full', async () => {
    await storage.set('vts_kotretail', [bill('1')]);
    await storage.set('PRODUCTLIST', []);
    const set = storage.set.bind(storage);
    storage.set = (key, value) => (key === 'PRODUCTLIST' ? Promise.reject(new StorageFailure()) : set(key, value));
    const run = offline.getRetailObject();
    await answer('pos_offline_retail.php', { status: 'success', response: [{ ...bill('1'), STATUS: 'SUCCESS' }] });
    await run;
    expect(await storage.get('vts_kotretail')).toEqual([]);
  });

  it('downloads a list again if the stored one is unreadable', async () => {
    const [row] = offline.sync.masters.filter(({ key }) => key === 'PRODUCTLIST');
    const get = storage.get.bind(storage);
    storage.get = key => (key === 'PRODUCTLIST' ? Promise.reject(new Error('Damaged')) : get(key));
    const run = offline.download(row);
    await answer('P_item_list.php', [{ CODE: '5' }]);
    await run;
    expect(row.count).toBe(1);
  });

  it('stores downloaded products for the next start, too', async () => {
    await storage.set('productinfo', [{ CODE: '4' }]);
    const [row] = offline.sync.masters.filter(({ key }) => key === 'PRODUCTLIST');
    const run = offline.download(row);
    await answer('P_item_list.php', [{ CODE: '5' }]);
    await run;
    expect(await storage.get('productinfo')).toEqual([{ CODE: '5' }]);
  });

  const downloads: [string, string, string, unknown, unknown, [number, boolean]][] = [
    ['a new list', 'PARTYLIST', 'devparty.php', { data: [{}, {}] }, [{}, {}], [2, true]],
    ['an empty list', 'PARTYLIST', 'devparty.php', { data: [] }, [], [0, true]],
    ['an error in the list', 'PARTYLIST', 'devparty.php', [{ errocr: 'error' }], ['old'], [1, false]],
    ['no stations', 'STATIONSTATELIST', 'stationstate_list_ruz.php', { station: [] }, ['old'], [1, true]],
    ['no beats', 'BEATLIST', 'beatPlan.php', { DATA: null }, { DATA: [] }, [0, true]],
    ['an error', 'BEATLIST', 'beatPlan.php', { STATUS: 'error' }, ['old'], [0, false]],
    ['a started day', 'ATTENDANCE', 'check_attend.php', { status: 'Error' }, { status: 'Error' }, [1, true]],
  ];
  it.each(downloads)('sets list and count after a response with %s', async (_, key, script, reply, stored, mark) => {
    await storage.set(key, ['old']);
    await offline.load();
    const row = offline.sync.masters.find(master => master.key === key);
    const run = row && offline.download(row);
    await answer(script, reply);
    await run;
    expect(await storage.get(key)).toEqual(stored);
    expect([row?.count, row?.status]).toEqual(mark);
  });
});
