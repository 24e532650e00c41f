import { ComplaintFieldRow } from '../../session/rows/complaints';
import { PickedParty } from '../../session/user/party';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import * as details from './detail-fields';

const user = (complaint_allowed: string, complaint_det_other = 'N'): details.DetailUser => ({
  complaint_allowed,
  complaint_det_other,
  comdetail_allowed: 'Y',
});
const [registrar, worker, answerer] = [user('Y'), user('N'), user('N', 'Y')];
const both = { SHOW_FOR_BOTH: 'BOTH', HIDEME: 'N' };

it.each<[string, ComplaintFieldRow, details.DetailUser, string]>([
  ['is required on registering', { ...both, REQUIRED_FIELD: 'Y' }, registrar, 'shown required'],
  ['is read-only for assigned workers', { ...both, REQUIRED_FIELD: 'Y', INPUTTYPE: 'LIST' }, worker, 'shown readonly'],
  ['can be answered later by workers', { ...both, OU_REQUIRED: 'Y', OU_DISABLE: 'EDIT' }, answerer, 'shown required'],
  ['stays read-only if it is locked', { ...both, OU_DISABLE: 'N', INPUTTYPE: 'LIST' }, answerer, 'shown readonly'],
  ['is not required if it is locked', { ...both, OU_REQUIRED: 'Y', OU_DISABLE: 'N' }, answerer, 'shown readonly'],
  ['is for workers alone', { SHOW_FOR_BOTH: 'OTHER', OU_DISABLE: 'EDIT', INPUTTYPE: 'LIST' }, answerer, 'shown lists'],
  ['for workers is hidden from others', { SHOW_FOR_BOTH: 'OTHER' }, registrar, ''],
  ['can be required while hidden', { ...both, HIDEME: 'Y', REQUIRED_FIELD: 'Y' }, registrar, 'required'],
])('a question %s', (_, field, who, expected) => {
  const { shownFields, isRequired, isReadonly, opensList } = details;
  const isShown: typeof isRequired = (row, by) => !!shownFields([row], by).length;
  const rules = { shown: isShown, required: isRequired, readonly: isReadonly, lists: opensList };
  const met = Object.entries(rules).filter(([, rule]) => rule(field, who));
  expect(met.map(([name]) => name).join(' ')).toBe(expected);
});

it('shows questions that depend on an answer, and requires their numbers', () => {
  const number = { INPUTTYPE: 'NUMBER', CHECKONFIELD: 'WARRANTY', CCHECK: 'NO', HIDEME: 'Y' };
  const warranty: ComplaintFieldRow = { NAME: 'WARRANTY', CHECKONFIELD: 'HIDESHOW', OU_DISABLE: 'EDIT', FVALUE: 'NO' };
  const fields = [warranty, { ...number, NAME: 'A', LABEL: 'Charge' }, { ...number, NAME: 'B', LABEL: 'Advance' }];
  details.hideshow(fields, warranty, user('Y', 'Y'));
  expect(fields.map(({ HIDEME }) => HIDEME)).toEqual([undefined, 'N', 'N']);
  expect(details.openNumbers(fields)).toBe('Charge, Advance');
  (fields[1] as ComplaintFieldRow).FVALUE = 300;
  expect(details.openNumbers(fields)).toBe('');
  warranty.FVALUE = 'YES';
  details.hideshow(fields, warranty, registrar);
  expect(fields.map(({ HIDEME }) => HIDEME)).toEqual([undefined, 'Y', 'Y']);
});

it("keeps others' newer answers, and shows the questions that depend on them", () => {
  const fields: ComplaintFieldRow[] = [
    { NAME: 'STATUS' },
    { NAME: 'SERVICE_DATE', INPUTTYPE: 'DATE' },
    { NAME: 'INVOICE_AVAIL', CHECKONFIELD: 'HIDESHOW' },
    { NAME: 'DESCP5', CHECKONFIELD: 'INVOICE_AVAIL', CCHECK: 'NO', HIDEME: 'Y' },
  ];
  const unsaved = new UnsavedForm();
  details.takeValues(fields, { cstatus: 'Visit again', cservice_date: '05-JAN-2026' } as PickedParty);
  unsaved.begin(details.answersOf(fields));
  fields[0].FVALUE = 'Repaired';
  const held = details.answersOf(fields);
  const others = { STATUS: 'Cleaned', SERVICE_DATE: '07-JAN-2026', INVOICE_AVAIL: 'NO' };
  unsaved.renew(held, details.storedAnswers(fields, { COMP_DETAIL: [others] }));
  details.takeAnswers(fields, held);
  expect(fields.map(({ FVALUE }) => FVALUE)).toEqual(['Repaired', '2026-01-07', 'NO', '']);
  expect(fields[3].HIDEME).toBe('N');
  expect(details.storedAnswers(fields, {})).toEqual({});
});

it("treats blanks as missing, and sends answers in the server's format", () => {
  const fields: ComplaintFieldRow[] = [
    { NAME: 'PROBLEM', LABEL: 'Problem', REQUIRED_FIELD: 'Y', FVALUE: '  ' },
    { NAME: 'SERVICE_DATE', INPUTTYPE: 'DATE' },
    { NAME: 'DESC2' },
  ];
  expect(details.missingDetail(fields, registrar)?.LABEL).toBe('Problem');
  const picked = { cproblem: "O'Brien & Sons", cservice_date: '05-JAN-2026' } as PickedParty;
  details.takeValues(fields, picked);
  expect(details.missingDetail(fields, registrar)).toBeUndefined();
  expect(fields[1].FVALUE).toBe('2026-01-05');
  expect(details.pastDetail(fields, '2026-02-01')).toBeUndefined();
  expect(details.pastDetail([{ ...fields[1], FVALUE: '2026-01-31' }], '2026-02-01')?.NAME).toBe('SERVICE_DATE');
  expect(Object.fromEntries(new URLSearchParams(details.detailPairs(fields, { sno: '7', indbl: 'COM-1' })))).toEqual({
    com_sno: '7',
    com_call: 'COM-1',
    fieldnm: ', PROBLEM, SERVICE_DATE, DESC2',
    fieldvl: ", 'O''Brien & Sons', '05-JAN-2026', ''",
    field_update: "PROBLEM='O''Brien & Sons',SERVICE_DATE='05-JAN-2026',DESC2=''",
  });
});
