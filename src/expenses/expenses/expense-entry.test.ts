import { getFormatDt, inputDate } from '../../platform/dates';
import { ExpenseMode } from '../../session/rows/expenses';
import { UserService } from '../../session/user/user.service';
import { emptyEntry, ExpenseEntry, expenseBody, refusal, remarkFor } from './expense-entry';

const entry = (own: Partial<ExpenseEntry> = {}): ExpenseEntry => ({
  ...emptyEntry(),
  ctg: 'Food & Stay',
  amt: 0,
  pmode: 'Cash',
  ...own,
});
const tomorrow = getFormatDt(Date.now() + 86_400_000);

it.each<[string | undefined, ExpenseMode, Partial<ExpenseEntry>]>([
  [undefined, 'EXPENSE', {}],
  [undefined, 'COLLECTION', { ctg: '' }],
  ['Select Date', 'EXPENSE', { udt: '', amt: null }],
  ['Enter Valid Date', 'EXPENSE', { udt: tomorrow, ctg: '' }],
  ['Select Category', 'EXPENSE', { ctg: '', amt: null }],
  ['Enter Amount', 'COLLECTION', { amt: null, pmode: '' }],
  ['Select Payment Mode', 'COLLECTION', { pmode: '' }],
])('the refusal is "%s" in mode %s', (reason, mode, own) => {
  expect(refusal(entry(own), mode)?.[1]).toBe(reason);
});

it.each<[string, ExpenseMode, Partial<ExpenseEntry>]>([
  ['Cheque Received for 250', 'COLLECTION', { amt: 250, pmode: 'Cheque' }],
  ['Lunch', 'COLLECTION', { amt: null }],
  ['Lunch', 'EXPENSE', { amt: 250 }],
])('the remark is "%s" in mode %s', (remark, mode, own) => {
  expect(remarkFor(entry({ rmk: 'Lunch', ...own }), mode)).toBe(remark);
});

describe('the record', () => {
  const sent = (user: Partial<UserService>, own: Partial<ExpenseEntry> = {}) => {
    const beside = { mode: 'EXPENSE' as const, seq: 'A&B', photo: 'pic+ture' };
    return new URLSearchParams(expenseBody(user as UserService, entry(own), beside));
  };

  it('keeps special characters and empty values', () => {
    const body = sent({ varUsr: 'R&D', pkgmode: 'MEDICAL' }, { udt: '05-JAN-2026' });
    const wanted = { LLUSR: 'R&D', CTG: 'Food & Stay', seq: 'A&B', AMT: '0', UDT: '2026-01-05', PKGMODE: 'REGULAR' };
    expect(Object.fromEntries(body)).toMatchObject({ ...wanted, PARTY: '', LATI: '', transport: '' });
    expect(inputDate(body.get('DT') ?? '')).toBe(inputDate(Date.now()));
  });

  it.each([
    ['N', 'O', 'pic+ture'],
    ['N', 'P', 'pic+ture'],
    ['Y', 'O', ''],
    ['', 'O', 'pic+ture'],
    ['', 'P', ''],
  ])('with the cloud "%s" and the database "%s" holds the photo "%s"', (camera_cloud_yn, db_typ, photo) => {
    expect(sent({ camera_cloud_yn, db_typ }).get('IMG')).toBe(photo);
  });
});
