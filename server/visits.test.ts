import type { VisitRow } from '../src/session/rows';
import { Call } from './call';
import { freshData } from './data';
import { scripts } from './scripts';

const data = freshData();
const company = data.companies.find(({ edition }) => edition === 'DORVIK') ?? data.companies[0];

/** Runs a script for one of the company's users, and hands back what they recorded last. */
function recorded(user: number, ...requests: [script: string, fields: Record<string, string>][]): VisitRow {
  const caller = company.users[user];
  for (const [script, fields] of requests) {
    const own = () => company.visits.findLast(({ USR }) => USR === caller.USR)?.SNO ?? '';
    scripts[script](new Call(data, company, caller, `&${new URLSearchParams({ SNO: own(), ...fields })}`));
  }
  return company.visits.findLast(({ USR }) => USR === caller.USR) ?? {};
}

it('a visit is paid by the same record, whether there was a network or not', () => {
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
    TRANSPORT_MODE_RS: '9',
    meter_reading: '1200',
  };
  const left = { COUTDEVDT: '05-JAN-2026 10:00:00' };
  const online = recorded(
    0,
    ['visitat_receipt.php', { ...visit, diffmtr: '150' }],
    ['checkout.php', { ...left, diffmtr: '80', meter_reading: '1250', meter_difference: '50' }],
  );
  const queued = {
    ...visit,
    ...left,
    SNO_LOCAL: 1,
    diffmtr_in: 150,
    diffmtr: 80,
    meter_out: 1250,
    meter_difference: 50,
  };
  const offline = recorded(1, ['visitat_receipt_offline.php', { data: JSON.stringify([queued]) }]);

  expect(online).toMatchObject({
    PARTY: 'Regal Opticals',
    AMT: '500',
    RECEIPT_TYPE: 'B-1',
    RECEIPT_NO: '101',
    DIST_MTR: '150',
    OUT_DIST_MTR: '80',
    INITIAL_METER: '1200',
    METER: '1250',
    METER_DIFF: '50',
    OUTTIME: '10:00:00',
  });
  const { SNO, SNO_LOCAL, USR } = offline;
  expect(offline).toEqual({ ...online, SNO, SNO_LOCAL, USR, RECEIPT_NO: '102' });
});

it('a visit that comes again the next morning took place when it was first saved', () => {
  const visit = { PARTY: 'regal opticals', FOLLOWACTION: 'CALL BACK', SAVE_KEY: 'v1' };
  const saved = recorded(
    0,
    ['visitat_receipt.php', { ...visit, DT: '05-JAN-2026', dttm: '05-JAN-2026 18:07' }],
    ['visitat_receipt.php', { ...visit, DT: '06-JAN-2026', dttm: '06-JAN-2026 9:07', REMARKS: 'Met Anil' }],
  );
  expect(saved).toMatchObject({ DT: '05-JAN-2026', INTIME: '18:07', REMARKS: 'Met Anil' });
});

it('no two receipts of a book get one number, also where it was chosen on two devices', () => {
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

it('no two days of a vehicle are paid for the same kilometres', () => {
  const [script, end] = ['visitat_receipt.php', 'checkout.php'];
  const start = (day: string, meter_reading: string): [string, Record<string, string>] => [
    script,
    { DT: day, dttm: `${day} 9:00`, FOLLOWACTION: 'ATTENDANCE', TRANSPORT_MODE: 'BIKE', meter_reading, SAVE_KEY: day },
  ];
  const first = recorded(2, start('05-JAN-2026', '1000'));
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

it('a changed plan never puts a party into its beat twice', () => {
  const [plan, other] = company.beats.filter(({ BEATNM }) => BEATNM === 'Janpath MON');
  const change = (party = '', visitday = '') => {
    const { SNO: sno, BEATNM: bname, USERNM: usr, ENTDAY: day, ORDER_BY: orderby } = plan;
    const text = JSON.stringify({ sno, bname, party, usr, day, orderby, visitday });
    return scripts['beatPlan.php'](
      new Call(data, company, company.users[0], `&${new URLSearchParams({ data: text, mode: 'UPDATE' })}`),
    );
  };
  expect(change(other.PARTYNM ?? '')).toMatchObject({ STATUS: 'error' });
  expect(change(plan.PARTYNM ?? '', '3')).toEqual({ STATUS: 'success' });
  expect(plan.VISIT_DAY).toBe('3');
});
