import type { VisitRow } from '../src/session/rows';
import { lastStart } from '../src/shared/attendance/day-state';
import { Call } from './call';
import { broughtUp, freshData } from './data';
import { scripts } from './scripts';

const data = freshData();
const company = data.companies.find(({ edition }) => edition === 'DORVIK') ?? data.companies[0];
afterEach(() => void vi.useRealTimers());

/** Runs scripts for one of the company's users, and returns the last row that this user recorded. */
function recorded(user: number, ...requests: [script: string, fields: Record<string, string>][]): VisitRow {
  const caller = company.users[user];
  for (const [script, fields] of requests) {
    const own = () => company.visits.findLast(({ USR }) => USR === caller.USR)?.SNO ?? '';
    scripts[script](new Call(data, company, caller, `&${new URLSearchParams({ SNO: own(), ...fields })}`));
  }
  return company.visits.findLast(({ USR }) => USR === caller.USR) ?? {};
}

it('stores online and offline visits alike, and computes their rate and kilometres itself', () => {
  const visit = {
    PARTY: 'regal opticals',
    DT: '05-JAN-2026',
    dttm: '05-JAN-2026 9:07',
    FOLLOWACTION: 'CALL BACK',
    AMOUNT: '500',
    PAYMENT: 'CASH',
    RECEIPT_TYPE: 'B-1',
    RECEIPT_NO: '101',
    TRANSPORT_MODE: 'CAR',
    TRANSPORT_MODE_RS: '500',
    meter_reading: '1200',
    IMG: '/9j/',
  };
  const left = { COUTDEVDT: '05-JAN-2026 10:00:00' };
  const online = recorded(
    0,
    ['visitat_receipt.php', { ...visit, diffmtr: '150' }],
    ['checkout.php', { ...left, diffmtr: '80', meter_reading: '1250', meter_difference: '9000' }],
  );
  // Photos are encoded once more in the queue.
  const queued = {
    ...visit,
    ...left,
    IMG: encodeURIComponent(visit.IMG),
    SNO_LOCAL: 1,
    diffmtr_in: 150,
    diffmtr: 80,
    meter_out: 1250,
    meter_difference: 9000,
  };
  // An entry that can't be read doesn't hold up the others.
  vi.spyOn(console, 'error').mockReturnValueOnce();
  const queue = JSON.stringify([{ ...queued, IMG: '%' }, queued]);
  const offline = recorded(1, ['visitat_receipt_offline.php', { data: queue }]);

  expect(online).toMatchObject({
    PARTY: 'Regal Opticals',
    AMT: '500',
    RECEIPT_TYPE: 'B-1',
    RECEIPT_NO: '101',
    DIST_MTR: '150',
    OUT_DIST_MTR: '80',
    TRANSPORT_MODE_RS: '9',
    INITIAL_METER: '1200',
    METER: '1250',
    METER_DIFF: '50',
    OUTTIME: '10:00:00',
  });
  const { SNO, SNO_LOCAL, USR, IMG_PATH1 } = offline;
  expect(offline).toEqual({ ...online, SNO, SNO_LOCAL, USR, IMG_PATH1, RECEIPT_NO: '102' });
  const photos = [online, offline].map(row => data.files.get(row.IMG_PATH1?.slice('/files/'.length) ?? ''));
  expect(photos.map(photo => photo?.toString('base64'))).toEqual([visit.IMG, visit.IMG]);
});

it.each([
  ['the rate 0 without a transport', { TRANSPORT_MODE: '', TRANSPORT_MODE_RS: '0' }, '0'],
  ['the rate 0 for an unknown transport', { TRANSPORT_MODE: 'BOAT', TRANSPORT_MODE_RS: '500' }, '0'],
  ["the company's rate for a transport without one", { TRANSPORT_MODE: 'BIKE' }, '4'],
  ['no rate if the request has no transport', {}, ''],
])('stores %s', (_, fields, rate) => {
  const visit = { PARTY: 'regal opticals', dttm: '05-JAN-2026 9:07', ...fields };
  expect(recorded(0, ['visitat_receipt.php', visit]).TRANSPORT_MODE_RS).toBe(rate);
});

it('pays a transport that the company has dropped at its last rate', () => {
  const scooter = { TYPE: 'TRAVEL RATE', NAME: 'SCOOTER', PRODISC: '3' };
  const ride = () =>
    recorded(0, [
      'visitat_receipt.php',
      { PARTY: 'regal opticals', dttm: '05-JAN-2026 9:07', TRANSPORT_MODE: 'SCOOTER' },
    ]).TRANSPORT_MODE_RS;
  company.settings.push(scooter);
  const before = ride();
  company.settings.splice(company.settings.indexOf(scooter), 1);
  expect([before, ride()]).toEqual(['3', '3']);
});

it('keeps the times of a visit if its saves are repeated the next morning, and refuses a second check-out', () => {
  const visit = { PARTY: 'regal opticals', FOLLOWACTION: 'CALL BACK', SAVE_KEY: 'v1' };
  const saved = recorded(
    0,
    ['visitat_receipt.php', { ...visit, DT: '05-JAN-2026', dttm: '05-JAN-2026 18:07' }],
    ['visitat_receipt.php', { ...visit, DT: '06-JAN-2026', dttm: '06-JAN-2026 9:07', REMARKS: 'Met Anil' }],
    ['checkout.php', { COUTDEVDT: '05-JAN-2026 18:30:00', SAVE_KEY: 'v2' }],
    ['checkout.php', { COUTDEVDT: '06-JAN-2026 9:10:00', SAVE_KEY: 'v2' }],
    ['checkout.php', { COUTDEVDT: '06-JAN-2026 9:20:00', SAVE_KEY: 'v3', CHECKOUTRMK: 'Another device' }],
  );
  const times = { CHECKOUTRMK: '', DT: '05-JAN-2026', INTIME: '18:07', CHECKOUTDT: '05-JAN-2026 18:30:00' };
  expect(saved).toMatchObject({ ...times, REMARKS: 'Met Anil' });
});

it('never gives two receipts of a book the same number, even from two devices', () => {
  const [PARTY] = company.parties.map(party => party.PARTY ?? '');
  const pay = (SAVE_KEY: string, RECEIPT_NO: string) =>
    recorded(3, ['visitat_receipt.php', { PARTY, dttm: '05-JAN-2026 9:07', RECEIPT_TYPE: 'C', RECEIPT_NO, SAVE_KEY }]);
  const number = ({ RECEIPT_NO }: VisitRow) => RECEIPT_NO;
  const first = pay('one', '101');
  expect(pay('one', '101')).toBe(first);
  expect(pay('two', '101')).toBe(first);
  expect(number(pay('two', '102'))).toBe('102');
  company.entries.push({ ...company.entries[0], RECEIPT_TYPE: 'C', RECEIPT_NO: '103' });
  expect(number(pay('three', '103'))).toBe('102');
  const queued = { PARTY, dttm: '05-JAN-2026 9:07', RECEIPT_TYPE: 'C', RECEIPT_NO: '101', SNO_LOCAL: 7 };
  const upload = () => recorded(3, ['visitat_receipt_offline.php', { data: JSON.stringify([queued]) }]);
  expect([number(upload()), number(upload())]).toEqual(['104', '104']);
  expect(number(pay('four', ''))).toBe('');
});

it('pays the same kilometres of a vehicle only once', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-01-05T09:00') });
  const [script, end] = ['visitat_receipt.php', 'checkout.php'];
  const start = (day: string, meter_reading: string): [string, Record<string, string>] => [
    script,
    { DT: day, dttm: `${day} 9:00`, FOLLOWACTION: 'ATTENDANCE', TRANSPORT_MODE: 'BIKE', meter_reading, SAVE_KEY: day },
  ];
  const first = recorded(2, start('05-JAN-2026', '1000'));
  vi.setSystemTime(new Date('2026-01-06T09:00'));
  const second = recorded(2, start('06-JAN-2026', '1080'));
  const left = { COUTDEVDT: '06-JAN-2026 18:00:00', SNO: first.SNO ?? '' };
  recorded(2, [end, { ...left, meter_reading: '1150' }]);
  expect(first.OUTTIME).toBeUndefined();
  recorded(
    2,
    [end, { ...left, meter_reading: '1080' }],
    [end, { ...left, SNO: second.SNO ?? '', meter_reading: '1150' }],
  );
  expect([first.METER, second.METER]).toEqual(['1080', '1150']);
  const before = company.visits.length;
  recorded(2, [script, { ...start('06-JAN-2026', '1100')[1], dttm: '06-JAN-2026 19:00', SAVE_KEY: 'again' }]);
  expect(company.visits).toHaveLength(before);
});

/** Runs a script for one of the users at a time in January 2026, and returns its response. */
function answers<T>(user: number, moment: string, script: string, fields: Record<string, string> = {}): T {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(`2026-01-${moment}`) });
  return scripts[script](new Call(data, company, company.users[user], `&${new URLSearchParams(fields)}`)) as T;
}
const stamp = (moment: string) => `${moment.slice(0, 2)}-JAN-2026 ${moment.slice(3).replace(/^0/, '')}`;
const at = (moment: string, own: object = {}) => ({ DT: stamp(moment).slice(0, 11), dttm: stamp(moment), ...own });
const day = { PARTY: 'Start of Day', FOLLOWACTION: 'ATTENDANCE' };

describe('a working day', () => {
  const own = () => company.visits.filter(({ USR, FOLLOWACTION }) => USR === 'SUNIL' && FOLLOWACTION === 'ATTENDANCE');
  const user = company.users.findIndex(({ USR }) => USR === 'SUNIL');
  beforeEach(() => (company.visits = company.visits.filter(({ USR }) => USR !== 'SUNIL')));

  it('counts parties visited after midnight, until the next working day begins', () => {
    const [one, two, three] = company.parties.map(party => party.PARTY ?? '');
    const check = (moment: string, fields: object) =>
      answers<{ sno: string }>(user, moment, 'visitat_receipt.php', at(moment, fields)).sno;
    const count = (SNO: string) =>
      answers<{ parties_cnt: number }>(user, '06T23:00', 'visitedparties_cnt.php', { SNO }).parties_cnt;
    check('05T10:00', { PARTY: three });
    const night = check('05T20:00', day);
    check('05T20:30', { PARTY: one });
    check('06T00:10', { PARTY: one });
    check('06T00:50', { PARTY: two });
    expect(count(night)).toBe(2);
    // The night's working day still runs, so another one can't start.
    expect(check('06T06:00', day)).toBeUndefined();
    expect(answers(user, '06T06:00', 'end_of_day.php')).toMatchObject([{ SNO: night }, {}, {}]);
    const next = check('06T14:00', day);
    check('06T15:00', { PARTY: three });
    expect([count(night), count(next), count('')]).toEqual([2, 1, 1]);
  });

  it('begun twice around midnight is ended twice, the last start first', () => {
    const begin = (moment: string) =>
      answers<{ sno: string }>(user, moment, 'visitat_receipt.php', at(moment, day)).sno;
    const first = begin('05T20:00');
    // Older servers let a second day begin while the first one was running.
    own()[0].OUTTIME = '0:05';
    const second = begin('06T00:05');
    delete own()[0].OUTTIME;
    for (const SNO of [second, first]) {
      const open = answers<VisitRow[]>(user, '06T06:00', 'end_of_day.php');
      expect(lastStart(open)?.SNO).toBe(SNO);
      answers(user, '06T06:00', 'checkout.php', { SNO, COUTDEVDT: stamp('06T06:00'), typ: 'CHECKOUT' });
    }
    expect(answers(user, '06T06:00', 'check_attend.php')).toMatchObject({ status: 'Success' });
  });

  it('marked on the complaint page starts once, and a leave there keeps its last day', () => {
    const mark = (moment: string, script: string, fields: Record<string, string>) =>
      answers<{ status: string }[]>(user, moment, script, fields)[0].status;
    const start = (moment: string, SAVE_KEY: string) => mark(moment, 'attend_party.php', { SAVE_KEY });
    // The save is repeated after a lost response.
    expect([start('05T23:50', 'a'), start('06T00:10', 'a'), start('06T00:20', 'b')]).toEqual([
      'Success',
      'Success',
      'Error',
    ]);
    expect(own()).toMatchObject([{ DT: '05-JAN-2026', INTIME: '23:50:00' }]);
    const [leave_from, leave_to] = ['07-JAN-2026', '09-JAN-2026'];
    mark('06T09:00', 'markleaveauto.php', { leave_from, leave_to });
    expect(company.visits.at(-1)).toMatchObject({ LEAVE_FROM: leave_from, LEAVE_TO: leave_to });
  });

  it("is refused if the device's clock is a day off, unless it is stored already", () => {
    const start = (here: string, device: string) =>
      answers<{ status: string; message: string }>(user, here, 'visitat_receipt.php', {
        ...at(device, day),
        SAVE_KEY: 'start',
      });
    expect(start('06T09:00', '05T09:00')).toEqual({
      status: 'Error',
      message: expect.stringContaining('05-JAN-2026 09:00 AM, but it is 06-JAN-2026 09:00 AM') as string,
    });
    expect([start('05T09:00', '05T09:00').status, start('06T09:00', '06T09:00').status]).toEqual([
      'Success',
      'Success',
    ]);
    expect(own()).toMatchObject([{ DT: '05-JAN-2026' }]);
  });

  it.each([
    ['00:01', '05T23:59'],
    ['23:59', '06T00:01'],
  ])("may begin at %s if the device's clock is two minutes off", (time, device) => {
    const here = `${time === '00:01' ? '06' : '05'}T${time}`;
    expect(answers(user, here, 'visitat_receipt.php', at(device, day))).toMatchObject({ status: 'Success' });
    expect(answers(user, here, 'check_attend.php')).toMatchObject({ status: 'Error' });
  });

  it.each<[what: string, uploads: string[], days: string[]]>([
    ['is stored once', ['09:00', '09:05'], ['9:00 to ']],
    ['has the earlier start', ['09:05', '09:00 18:00'], ['9:00 to 18:00:00']],
    ['is stored once, even if the first has ended it', ['09:00 18:00', '09:05'], ['9:00 to 18:00:00']],
    ['is a new one after the end of the first', ['09:00 12:00', '12:00'], ['9:00 to 12:00:00', '12:00 to ']],
  ])('begun offline on two devices %s', (_, uploads, days) => {
    const entries = uploads.map((times, i) => {
      const [begun, ended] = times.split(' ');
      return { ...at(`05T${begun}`, day), SNO_LOCAL: i + 1, COUTDEVDT: ended && `${stamp(`05T${ended}`)}:00` };
    });
    // Each entry is sent twice, as after a lost response.
    for (const entry of [...entries, ...entries])
      answers(user, '05T19:00', 'visitat_receipt_offline.php', { data: JSON.stringify([entry]) });
    expect(own().map(({ INTIME, OUTTIME }) => `${INTIME} to ${OUTTIME ?? ''}`)).toEqual(days);
  });

  it.each([
    ['is the same one shortly after midnight', '05T20:00', '06T00:30 06T05:00', 1],
    ['is a new one on the next morning', '05T17:30', '06T09:00 06T18:00', 2],
    ['is a new one, even if the first one is ended late', '05T20:00 06T09:30', '06T09:00 06T18:00', 2],
  ])('begun again offline %s, in any upload order', (_, first, second, days) => {
    const entries = [first, second].map((times, i) => {
      const [begun, ended] = times.split(' ');
      return { ...at(begun, day), SNO_LOCAL: i + 1, COUTDEVDT: ended && `${stamp(ended)}:00` };
    });
    for (const order of [entries, [...entries].reverse()]) {
      company.visits = company.visits.filter(({ USR }) => USR !== 'SUNIL');
      for (const entry of order)
        answers(user, '06T19:00', 'visitat_receipt_offline.php', { data: JSON.stringify([entry]) });
      expect(own()).toHaveLength(days);
    }
  });

  it.each<[what: string, first: string, second: string, end: string, paid: string]>([
    ['read at the later start alone', '09:00', '09:05 BIKE 1200', '1250', 'BIKE 4: 50'],
    ['read at the earlier start alone', '09:05', '09:00 BIKE 1200', '1250', 'BIKE 4: 50'],
    ['read at neither start', '09:00 BIKE', '09:05 BIKE', '1250', 'BIKE 4: 0'],
    ['read at both starts', '09:00 BIKE 1200', '09:05 BIKE 1210', '1250', 'BIKE 4: 50'],
    ['of the vehicle in which it ended', '09:00 BIKE 1200', '09:05 CAR 50000', '50040', 'CAR 9: 40'],
  ])('begun on two devices is paid by the meter %s', (_, first, second, meter_out, paid) => {
    const started = (start: string) => {
      const [begun, TRANSPORT_MODE = '', meter_reading = '0'] = start.split(' ');
      return at(`05T${begun}`, { ...day, TRANSPORT_MODE, TRANSPORT_MODE_RS: '0', meter_reading });
    };
    const ended = { COUTDEVDT: `${stamp('05T18:00')}:00`, meter_out };
    for (const [SNO_LOCAL, entry] of [started(first), { ...started(second), ...ended }].entries())
      answers(user, '05T19:00', 'visitat_receipt_offline.php', {
        data: JSON.stringify([{ ...entry, SNO_LOCAL: SNO_LOCAL + 1 }]),
      });
    const paidBy = own().map(row => `${row.TRANSPORT_MODE} ${row.TRANSPORT_MODE_RS}: ${row.METER_DIFF}`);
    expect(paidBy).toEqual([paid]);
  });

  it.each<[what: string, ended: (own: string, colleagues: string) => unknown, days: string[]]>([
    ['continues as a new one', own => [own], ['9:00 to 12:30:00', '12:35 to 18:00:00']],
    ['stays one day if an older app does not report the end', () => undefined, ['9:00 to 12:30:00']],
    ["stays one day if the request names a colleague's record", (_, colleagues) => [colleagues], ['9:00 to 12:30:00']],
    ['stays one day if the reported end is unreadable', own => own, ['9:00 to 12:30:00']],
  ])('ended too early and started again offline %s', (_, ended, days) => {
    const send = (script: string, entry: object) =>
      answers(user, '05T19:00', script, { data: JSON.stringify([entry]) });
    const start = (moment: string, own: object) =>
      send('visitat_receipt_offline.php', { ...at(`05T${moment}`, day), ...own });
    start('09:00', { SNO_LOCAL: 1 });
    const SNO = own()[0].SNO ?? '';
    const colleagues = company.visits.find(({ USR, COMPLAINT_NO }) => USR !== 'SUNIL' && COMPLAINT_NO);
    // Devices upload visits before check-outs.
    const again = { SNO_LOCAL: 2, ENDED: ended(SNO, colleagues?.SNO ?? '') };
    start('12:35', again);
    send('checkout_offline.php', { SNO, COUTDEVDT: `${stamp('05T12:30')}:00` });
    start('12:35', { ...again, COUTDEVDT: `${stamp('05T18:00')}:00` });
    expect(own().map(({ INTIME, OUTTIME }) => `${INTIME} to ${OUTTIME ?? ''}`)).toEqual(days);
  });
});

it('counts orders after midnight for the visit before it, and stores an invalid date as empty', () => {
  const [PARTY] = company.parties.map(party => party.PARTY ?? '');
  const fields = at('05T23:40', { PARTY, FOLLOWDT: 'NaN-undefined-NaN' });
  answers(1, '05T23:40', 'visitat_receipt.php', fields);
  expect(company.visits.at(-1)?.FOLLOWDT).toBe('');
  company.visits.push({ FOLLOWDT: 'NaN-undefined-NaN' });
  expect(
    broughtUp(data)
      .companies.find(({ tenant }) => tenant === company.tenant)
      ?.visits.at(-1)?.FOLLOWDT,
  ).toBe('');
  company.visits.pop();
  const line = { icode: '501', name: 'Rice', qnty: '1' };
  for (const [SNO_LOCAL, dt, dttm] of [
    [1, '04-JAN-2026', '04-JAN-2026 12:00'],
    [2, '05-JAN-2026', '06-JAN-2026 0:10'],
  ]) {
    const bill = { SNO_LOCAL, party: PARTY, dt, dttm, i_data: [line], b_data: [{ grand: '40' }] };
    answers(1, '06T00:10', 'P_pos_v2app.php', { data: JSON.stringify([bill]) });
  }
  const [order] = company.orders;
  company.orders.push({
    ...order,
    PARTY,
    ENTUSR: company.users[1].USR,
    DT: '06-JAN-2026',
    lines: [{ ...order.lines[0], AMT: 2 }],
  });
  expect(answers(1, '06T00:20', 'getcurrent_party_detail.php')).toMatchObject({ ORDER_DETAIL: [{ GRAND: 42 }] });
});

it('ends a follow-up with the next visit to the party, but not with a leave', () => {
  const visited = new Set(company.visits.map(row => row.PARTY));
  const PARTY = company.parties.find(party => !visited.has(party.PARTY))?.PARTY ?? '';
  const check = (moment: string, FOLLOWACTION: string) =>
    answers(1, moment, 'visitat_receipt.php', at(moment, { PARTY, FOLLOWACTION, FOLLOWDT: '08-JAN-2026' }));
  const due = () => {
    const asked = { fdt: '08-JAN-2026', tdt: '08-JAN-2026', type: 'E' };
    const { DATA } = answers<{ DATA: VisitRow[] }>(1, '08T10:00', 'followup.php', asked);
    return DATA.filter(row => row.PARTY === PARTY).map(({ INTIME }) => INTIME);
  };
  check('05T10:00', 'CALL BACK');
  check('06T09:00', 'ON LEAVE');
  const left = due();
  check('07T11:00', 'CALL BACK');
  expect([left, due()]).toEqual([['10:00'], ['11:00']]);
});

it('counts orders for a beat only in the current round', () => {
  const [beat] = company.beats.filter(({ VISIT_DAY }) => VISIT_DAY === '7');
  Object.assign(beat, { LAST_ORDER_DT: stamp('05T10:00'), PM_CNT: 1 });
  const user = company.users.findIndex(({ USR }) => USR === beat.USERNM);
  const counts = ['11T10:00', '12T09:00'].map(moment => {
    const { DATA } = answers<{ DATA: typeof company.beats }>(user, moment, 'beatvisit.php');
    return DATA.find(({ SNO }) => SNO === beat.SNO)?.PM_CNT;
  });
  expect(counts).toEqual([1, 0]);
});

it('refuses to plan a party twice in the same beat', () => {
  const [plan, other] = company.beats.filter(({ BEATNM }) => BEATNM === 'Janpath MON');
  const change = (party = '', visitday = '', mode = 'UPDATE', usr = plan.USERNM) => {
    const { SNO: sno, BEATNM: bname, ENTDAY: day, ORDER_BY: orderby } = plan;
    const text = JSON.stringify({ sno, bname, party, usr, day, orderby, visitday });
    return scripts['beatPlan.php'](
      new Call(data, company, company.users[0], `&${new URLSearchParams({ data: text, mode })}`),
    );
  };
  expect(change(other.PARTYNM ?? '')).toMatchObject({ STATUS: 'error' });
  expect(change(plan.PARTYNM ?? '', '3')).toEqual({ STATUS: 'success' });
  expect(plan.VISIT_DAY).toBe('3');
  // A colleague may have the same party in the same beat, as a plan of their own.
  const colleague = company.users.find(({ USR }) => USR !== plan.USERNM)?.USR;
  change(plan.PARTYNM ?? '', '5', 'SAVE', colleague);
  expect([plan.USERNM === colleague, company.beats.at(-1)?.USERNM]).toEqual([false, colleague]);
  // Another party in this row starts without visits and orders.
  const done = { PM_CNT: 2, ORDER_DT: '05-JAN-2026', LAST_ORDER_DT: '05-JAN-2026', LAST_VISIT_DT: '05-JAN-2026 9:00' };
  Object.assign(plan, done);
  change(plan.PARTYNM ?? '', '4');
  expect(plan).toMatchObject(done);
  change(company.parties.find(({ PARTY }) => !company.beats.some(({ PARTYNM }) => PARTYNM === PARTY))?.PARTY ?? '');
  expect(plan).toMatchObject({ PM_CNT: 0, ORDER_DT: '', LAST_ORDER_DT: '', LAST_VISIT_DT: '' });
});
