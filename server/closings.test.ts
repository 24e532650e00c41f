import type { VisitRow } from '../src/session/rows';
import { Call } from './call';
import { broughtUp, freshData } from './data';
import { requestBody } from './request-body';
import { linkScripts, scripts } from './scripts';
import { feedbackScripts } from './scripts/complaint-sms';

const data = freshData();
const [company] = data.companies;
const [worker, , , admin] = company.users;
const PARTY = company.parties[0].PARTY ?? '';

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

function send(script: string, fields: object, user = worker): void {
  const answer = scripts[script](new Call(data, company, user, requestBody(fields)));
  expect(JSON.stringify(answer)).toMatch(/"success"/i);
}

const state = { FOLLOWACTION: 'CLOSE', CLOSE_USR: worker.USR, CLOSE_DT: '05-JAN-2030' };

describe('the closing user and date', () => {
  it.each<[way: string, script: string, fields: (row: VisitRow) => object]>([
    [
      'the follow-up form',
      'modify_followup_manage.php',
      ({ SNO }) => ({ sno: SNO, action: 'CLOSE', next_followdt: '05-JAN-2030' }),
    ],
    ['the task form', 'close_checkin.php', ({ SNO }) => ({ sno: SNO })],
    ['a bill', 'savecomplaintbills.php', ({ SNO }) => ({ sno: SNO })],
    [
      'a reply',
      'visitat_complaint.php',
      ({ COMPLAINT_NO }) => ({ PARTY, COMPLAINT_NO, REMARKS: 'Done', FOLLOWACTION: 'CLOSE' }),
    ],
    [
      'a reply to a milestone',
      'visitat_project.php',
      ({ COMPLAINT_NO: CALLNO }) => ({ data: [{ CALLNO, REMARKS: 'Done', FOLLOWUP_ACTION: 'CLOSE' }] }),
    ],
  ])('stay with a record closed by %s until it reopens', (way, script, fields) => {
    const numbers = { SNO: way, COMPLAINT_NO: `TSK-${way}` };
    const row: VisitRow = { ...numbers, PARTY, USR: admin.USR, ALLOCATE_TO: worker.USR, FOLLOWACTION: 'TASK' };
    company.visits.push(row);
    const close = (): void => send(script, { ...fields(row), SAVE_KEY: way });
    const move = (action: string): void =>
      send('modify_followup_manage.php', { sno: way, action, next_followdt: '09-JAN-2030', remarks: 'Seen' }, admin);
    vi.setSystemTime(new Date(2030, 0, 5));
    close();
    expect(row).toMatchObject(state);
    // The next day the save is repeated, and an administrator adds a remark.
    vi.setSystemTime(new Date(2030, 0, 6));
    close();
    move('CLOSE');
    expect(row).toMatchObject(state);
    const more = { PARTY, COMPLAINT_NO: `TSK-${way}`, REMARKS: 'Once more', FOLLOWACTION: 'MEETING', CALLED_ADD: 'Y' };
    send('visitat_complaint.php', more, admin);
    expect(row).toMatchObject({ FOLLOWACTION: 'MEETING', CLOSE_USR: '', CLOSE_DT: '' });
    move('CLOSE');
    expect(row).toMatchObject({ FOLLOWACTION: 'CLOSE', CLOSE_USR: admin.USR, CLOSE_DT: '06-JAN-2030' });
  });

  const visit = { PARTY, REMARKS: 'Done at once', FOLLOWACTION: 'CLOSE' };
  const day = { DT: '05-JAN-2030', dttm: '05-JAN-2030 9:07' };
  const out = ['', '05-JAN-2030 9:30:00'].map(COUTDEVDT => ({ SNO_LOCAL: 2, COUTDEVDT }));
  it.each([
    ['registered', 'visitat_complaint.php', { ...visit, GEN_COMPNO: 'Y', COMPLAINT_NO: 'TSK-RAVI-9001' }],
    ['added', 'visitat_receipt.php', visit],
    ['checked in', 'visitat_receipt.php', { ...visit, ...day }],
    ['uploaded', 'visitat_receipt_offline.php', { data: [{ ...visit, ...day, SNO_LOCAL: 1 }] }],
    [
      'uploaded open, and then checked out',
      'visitat_receipt_offline.php',
      { data: ['MEETING', 'CLOSE'].map((FOLLOWACTION, i) => ({ ...visit, ...day, ...out[i], FOLLOWACTION })) },
    ],
  ])('are stored for a record %s as closed', (_, script, fields) => {
    vi.setSystemTime(new Date(2030, 0, 5));
    send(script, fields);
    expect(company.visits.at(-1)).toMatchObject(state);
  });
});

it('keeps all answers to the questions about a complaint, and both amounts of its bill', () => {
  const row: VisitRow = { SNO: 'billed', COMPLAINT_NO: 'TSK-billed', PARTY, USR: worker.USR, FOLLOWACTION: 'TASK' };
  company.visits.push(row);
  for (const field of ['Motor', 'Pump']) send('save_complaint.php', { data: [{ INTSNO: 'TSK-billed', field }] });
  expect(company.subfieldValues['TSK-billed']).toMatchObject([{ field: 'Motor' }, { field: 'Pump' }]);
  const amounts = { AMT_PROPOSED: '500', AMT_APPROVED: '450' };
  send('savecomplaintbills.php', { sno: 'billed', ...amounts });
  expect(row).toMatchObject(amounts);
});

it('takes one rating for a complaint each time it closes, only by its own link', () => {
  const COMPLAINT_NO = 'TSK-rated';
  const row: VisitRow = { SNO: 'rated', COMPLAINT_NO, PARTY, USR: worker.USR, FOLLOWACTION: 'TASK', FEEDBACK: '0' };
  company.visits.push(row);
  company.feedbackMarks[COMPLAINT_NO] = 'mark';
  const rated = ['8', '3'].map(feedback => {
    send('modify_followup_manage.php', { sno: row.SNO, action: 'CLOSE', next_followdt: '05-JAN-2030' }, admin);
    const statuses = ['guess', 'mark', 'mark'].map(unm => {
      const sent = requestBody({ complaint_no: COMPLAINT_NO, unm, feedback, COLLECTED_AMOUNT: '0' });
      return (feedbackScripts['update_feedback.php'](data, sent).answer as { status: string }).status;
    });
    const { RATING } = row;
    send('modify_followup_manage.php', { sno: row.SNO, action: 'TASK', next_followdt: '05-JAN-2030' }, admin);
    return [statuses, RATING, row.RATING];
  });
  const statuses = ['ERROR', 'SUCCESS', 'NOTICE'];
  expect(rated).toEqual([
    [statuses, '8', ''],
    [statuses, '3', ''],
  ]);
});

it("shows customers their complaint without the staff's remarks", () => {
  const COMPLAINT_NO = 'COM-9002';
  // The customer's own text has a line that is also added as a remark later.
  const text = 'It drips\nCall first\non the floor';
  const complaint = { PARTY, REMARKS: text, FOLLOWACTION: 'TASK', GEN_COMPNO: 'Y', COMPLAINT_NO };
  send('visitat_complaint.php', complaint, admin);
  const row = company.visits.at(-1);
  send('visitat_complaint.php', { PARTY, COMPLAINT_NO, REMARKS: 'He never pays', FOLLOWACTION: 'MEETING' }, admin);
  send('modify_followup_manage.php', { sno: row?.SNO, next_followdt: '05-JAN-2030', remarks: 'Call first' }, admin);
  expect(row?.REMARKS).toBe(`${text}\nHe never pays\nCall first`);
  const link = new Call(data, company, admin, requestBody({ COMPLAINT_NO }), COMPLAINT_NO);
  expect(linkScripts['getTaskDet_url.php'](link)).toMatchObject({ DATA: [{ REMARKS: text }] });
  Object.assign(row ?? {}, { FOLLOWACTION: 'CLOSE' });
  company.feedbackMarks[COMPLAINT_NO] = 'mark';
  const asked = requestBody({ complaint_no: COMPLAINT_NO, unm: 'mark' });
  expect(feedbackScripts['get_complaint_no.php'](data, asked).answer).toMatchObject([{ REMARKS: text }]);
  // Older servers stored no corrected texts, so a corrected remark doesn't match its history entry.
  Object.assign(row ?? {}, { REMARKS: `${text}\nHe never paid\nCall first` });
  const saved = JSON.parse(JSON.stringify({ ...company, correctedTexts: undefined })) as typeof company;
  const brought = broughtUp({ ...data, companies: [saved] });
  expect(feedbackScripts['get_complaint_no.php'](brought, asked).answer).toMatchObject([{ REMARKS: text }]);
});

it.each([
  ['a remark', 'It drips\non the floor\nHe never pays\nCall frist', 'It drips\non the floor'],
  [
    'a remark, and added a line',
    'It drips\non the floor\nHe never paid\nCall first\nAt noon',
    'It drips\non the floor',
  ],
  [
    "the customer's text, and added a line",
    'It drips\non the floor\nand the sofa\nHe never pays\nCall first',
    'It drips\non the floor\nand the sofa',
  ],
  ['the text and a remark', 'It dripped\non the sofa\nHe never paid\nCall first', 'It dripped\non the sofa'],
  ['the text and a remark, and deleted another remark', 'It dripped\non the sofa\nHe never paid', 'It dripped'],
  [
    "the customer's text down to one line, and added a remark",
    'It drips\nHe never pays\nCall first\nAt noon',
    'It drips',
  ],
  [
    'the text and a remark, deleted a line and added another remark',
    'It dripped\nHe never paid\nCall first\nAt noon',
    'It dripped',
  ],
  ['the text so that a remark is there twice', 'It drips\nHe never pays\nHe never pays\nCall first', 'It drips'],
])('hides remarks from the customer after somebody corrected %s', (what, REMARKS, read) => {
  const COMPLAINT_NO = `COM-${what}`;
  const complaint = { PARTY, REMARKS: 'It drips\non the floor', FOLLOWACTION: 'TASK', GEN_COMPNO: 'Y', COMPLAINT_NO };
  send('visitat_complaint.php', complaint, admin);
  const row = company.visits.at(-1);
  const remark = (text: string) =>
    send('visitat_complaint.php', { PARTY, COMPLAINT_NO, REMARKS: text, FOLLOWACTION: 'MEETING' }, admin);
  ['He never pays', 'Call first'].forEach(remark);
  send('visitat_task.php', { UPDATE_TASK: 'OLD', SNO: row?.SNO, PARTY, REMARKS, ALLOCATE_TO: worker.USR }, admin);
  remark('Paid at last');
  expect(row?.REMARKS).toBe(`${REMARKS}\nPaid at last`);
  // The customer's link stays valid when another technician gets the complaint.
  const link = new Call(data, company, company.users[1], requestBody({ COMPLAINT_NO }), COMPLAINT_NO);
  expect(linkScripts['getTaskDet_url.php'](link)).toMatchObject({ DATA: [{ REMARKS: read }] });
});

it.each([
  ['unchanged', 'It drips\non the floor\nHe never pays', 'It drips\non the floor'],
  ['with other capitals and a full stop', 'It drips\non the floor\nhe never pays.', 'It drips\non the floor'],
  ['while the text was corrected', 'It dripped\non the sofa\nHe never pays', 'It dripped\non the sofa'],
])('hides a remark from the customer after it was removed and put back %s', (how, back, read) => {
  const COMPLAINT_NO = `COM-put-back-${how}`;
  const own = 'It drips\non the floor';
  send('visitat_complaint.php', { PARTY, REMARKS: own, GEN_COMPNO: 'Y', COMPLAINT_NO }, admin);
  const row = company.visits.at(-1);
  send('visitat_complaint.php', { PARTY, COMPLAINT_NO, REMARKS: 'He never pays' }, admin);
  for (const REMARKS of [own, back]) {
    send('visitat_task.php', { UPDATE_TASK: 'OLD', SNO: row?.SNO, PARTY, REMARKS, ALLOCATE_TO: worker.USR }, admin);
  }
  const link = new Call(data, company, admin, requestBody({ COMPLAINT_NO }), COMPLAINT_NO);
  expect(linkScripts['getTaskDet_url.php'](link)).toMatchObject({ DATA: [{ REMARKS: read }] });
});

it("keeps a complaint's follow-up date if a reply has none", () => {
  const row: VisitRow = { SNO: 'dated', COMPLAINT_NO: 'COM-dated', USR: admin.USR, FOLLOWACTION: 'TASK' };
  company.visits.push(Object.assign(row, { PARTY, FOLLOWDT: '09-JAN-2030' }));
  send('visitat_complaint.php', { PARTY, COMPLAINT_NO: 'COM-dated', REMARKS: 'Seen', CALLED_ADD: 'Y' }, admin);
  expect(row).toMatchObject({ FOLLOWDT: '09-JAN-2030', REMARKS: 'Seen' });
});

it.each([
  ['complaint', { GEN_COMPNO: 'Y', COMPLAINT_NO: 'COM-undated' }],
  ['follow-up', { CALLED_ADD: 'Y' }],
])('makes a new %s without a date due today, and keeps its date on a repeated save', (what, own) => {
  const fields = { PARTY, REMARKS: 'It drips', FOLLOWACTION: 'TASK', SAVE_KEY: `undated ${what}`, ...own };
  vi.setSystemTime(new Date(2030, 0, 5));
  send('visitat_complaint.php', fields);
  const row = company.visits.at(-1);
  expect(row?.FOLLOWDT).toBe('05-JAN-2030');
  Object.assign(row ?? {}, { FOLLOWDT: '09-JAN-2030' });
  vi.setSystemTime(new Date(2030, 0, 6));
  send('visitat_complaint.php', fields);
  expect(row?.FOLLOWDT).toBe('09-JAN-2030');
});

it.each([
  ['a complaint', 'visitat_complaint.php', { REMARKS: 'Ill', FOLLOWACTION: 'ON LEAVE', FOLLOWDT: '09-JAN-2030' }],
  [
    'a project',
    'visitat_project.php',
    { data: [{ REMARKS: 'Ill', FOLLOWUP_ACTION: 'ON LEAVE', FOLLOWUP_DT: '09-JAN-2030' }] },
  ],
])('stores a leave from the form of %s for the chosen day, with its photo', (_, script, fields) => {
  vi.setSystemTime(new Date(2030, 0, 5));
  send(script, { PARTY, IMG: 'aGVsbG8=', ...fields });
  const days = { DT: '05-JAN-2030', LEAVE_FROM: '09-JAN-2030', LEAVE_TO: '09-JAN-2030' };
  expect(company.visits.at(-1)).toMatchObject({ ...days, IMG_PATH1: expect.stringContaining('/files/') as string });
});
