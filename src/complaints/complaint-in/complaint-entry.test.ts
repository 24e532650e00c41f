import { GentblRow, PartyRow } from '../../session/rows';
import { VisitSaveReply } from '../../session/user/party-calls';
import { pickedParty } from '../../session/user/party';
import { UserService } from '../../session/user/user.service';
import { typeOf } from '../call-type';
import { rowOf } from '../work-parties';
import { ComplaintEntry, emptyEntry, recordOf, refusal, SaveRules, takeParty, visitOf } from './complaint-entry';
import { numbersOf } from './complaint-saved';

const as = (fields: Partial<UserService>) => ({ varUsr: 'RAVI', app_type: 'COMPLAINT', ...fields }) as UserService;
const registrar = as({ complaint_allowed: 'Y', cust_complaint_show: 'Y' });
const worker = as({ complaint_allowed: 'N' });
const rows: GentblRow[] = [
  { NAME: 'Repair', PRODISC: 'COM', BLNO: '25', PREREG: 'NO SMS' },
  { NAME: 'Advice', PRODISC: '', OTHREG: 'NO DETAIL' },
];
const now = new Date(2026, 0, 5);

it.each<[string, Partial<Parameters<typeof typeOf>[0]>, UserService, string[]]>([
  ['no number before a type is chosen', {}, registrar, ['', '', '']],
  ['numbers for the only type', { rows: [rows[0]] }, registrar, ['Repair', 'COM-RAVI-25', '260105-25']],
  ['numbers for the chosen type', { entry: { calltype: 'Repair' } }, registrar, ['Repair', 'COM-RAVI-25', '260105-25']],
  ['no number for a type without a prefix', { entry: { calltype: 'Advice' } }, registrar, ['Advice', '', '']],
  ["numbers for the user's fixed type", { fixed: 'Repair' }, registrar, ['Repair', 'COM-RAVI-25', '260105-25']],
  ['no number to users who register no complaints', { rows: [rows[0]] }, worker, ['Repair', '', '']],
])('proposes %s', (_, sources, user, expected) => {
  const type = typeOf({ entry: { calltype: '' }, fixed: '', rows, ...sources }, user, now);
  expect([type.calltype, type.complaint_no, type.cust_callno]).toEqual(expected);
});

describe('an allocated complaint', () => {
  const parties: PartyRow[] = [
    { PARTY: 'Lotus Traders Delhi', COMPLAINT_NO: 'COM-MEENA-7' },
    { PARTY: 'Lotus Traders', COMPLAINT_NO: 'COM-MEENA-8', ALLOCATE_TO: 'AMIT', CURRENTCALL_TYPE: 'Repair' },
    { PARTY: 'Lotus Traders', COMPLAINT_NO: 'COM-MEENA-9', OTP: '0451', CUST_COMPLAINT_NO: '260101-9' },
  ];

  it.each([
    ['COM-MEENA-9', 'Lotus Traders', 'COM-MEENA-9'],
    ['', ' lotus traders ', 'COM-MEENA-8'],
    ['', 'delhi', 'COM-MEENA-7'],
  ])('is found by its number "%s", else by the name "%s"', (complaint_no, party, found) => {
    expect(rowOf(parties, { complaint_no, party })?.COMPLAINT_NO).toBe(found);
  });

  it('keeps its own number, code and type, whatever the lists say', () => {
    const entry = { ...emptyEntry(), ...takeParty(pickedParty(parties[2], false), worker) } as ComplaintEntry;
    const type = typeOf({ entry, fixed: '', rows }, worker, now);
    expect([entry.com_otp, type.complaint_no, type.cust_callno, type.smsAllowed]).toEqual([
      '0451',
      'COM-MEENA-9',
      '260101-9',
      'NO SMS',
    ]);
  });
});

it.each<[string, Partial<ComplaintEntry>, Partial<ComplaintEntry>, boolean]>([
  ['a corrected remark', { party: 'Lotus', remark: 'Drips' }, { remark: 'Drips a lot', allocate_to: 'AMIT' }, true],
  ['another party', { party: 'Lotus' }, { party: 'Anand' }, false],
  ['another working day', { party: 'Office', action: 'ATTENDANCE' }, { followdt: '06-JAN-2026' }, false],
])('tells a new record from a correction: %s', (_, entry, change, isSame) => {
  const before = { ...emptyEntry(), ...entry };
  expect(JSON.stringify(recordOf({ ...before, ...change })) === JSON.stringify(recordOf(before))).toBe(isSame);
});

it.each([
  ['COM-MEENA-25', '260105-25', 'COM-MEENA-25', ['COM-MEENA-25', '260105-25']],
  ['COM-MEENA-26', '260105-26', 'COM-MEENA-25', ['COM-MEENA-25', '260105-25']],
  ['', '', '', ['', '']],
])('matches the numbers %s and %s to the stored "%s"', (proposed, customers, indbl, told) => {
  expect(Object.values(numbersOf(proposed, customers, { indbl } as VisitSaveReply))).toEqual(told);
});

it('saves attendance without a complaint number, user or details', () => {
  const entry = { ...emptyEntry(), party: 'Head Office', remark: 'Here', action: 'ATTENDANCE', allocate_to: 'AMIT' };
  const type = typeOf({ entry: { calltype: 'Repair' }, fixed: '', rows }, registrar, now);
  const fields = [{ NAME: 'TYPE', LABEL: 'Product', REQUIRED_FIELD: 'Y', SHOW_FOR_BOTH: 'BOTH', HIDEME: 'N' }];
  const rules: SaveRules = { type, fields, product_for_other: 'N', allocate_to_required: 'Y', located: true };
  const user = as({ complaint_allowed: 'Y', comdetail_allowed: 'Y', shwfollowaction: 'Y' });
  expect(refusal({ ...entry, allocate_to: '' }, rules, user)).toBeUndefined();
  expect(refusal({ ...entry, action: 'CALL BACK' }, rules, user)).toEqual(['TYPE', 'Product is missing.']);
  fields[0].HIDEME = 'Y';
  expect(refusal({ ...entry, action: 'CALL BACK' }, rules, user)).toBeUndefined();
  expect(visitOf(entry, type)).toMatchObject({ complaint_no: '', comp_blno: 0, allocate_to: '' });
});

it('requires type and assignee only from users who choose them', () => {
  const entry = { ...emptyEntry(), party: 'Lotus Traders', remark: 'Drips' };
  const rules = { fields: [], product_for_other: 'N', allocate_to_required: 'Y', located: true };
  const reasons = [registrar, worker].map(user => {
    return refusal(entry, { ...rules, type: typeOf({ entry, fixed: '', rows }, user, now) }, user)?.[0];
  });
  expect(reasons).toEqual(['calltype', undefined]);
});
