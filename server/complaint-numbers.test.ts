import type { PartyRow, SaveReply, VisitRow } from '../src/session/rows';
import { Call } from './call';
import { freshData } from './data';
import { requestBody } from './request-body';
import { scripts } from './scripts';
import { nextReceipt } from './scripts/receipts';
import { nextSerial } from './scripts/task-numbers';

const data = freshData();
const company = data.companies.find(({ edition }) => edition === 'COMPLAINT') ?? data.companies[0];
const [first, second] = company.users;

function register(user: typeof first, serial: string): string | undefined {
  const COMPLAINT_NO = `COM-${user.USR}-${serial}`;
  const fields = { PARTY: company.parties[0].PARTY ?? '', REMARKS: 'It drips', GEN_COMPNO: 'Y' };
  const body = new URLSearchParams({ ...fields, COMPLAINT_NO, COMPLAINT_BLNO: serial });
  return (scripts['visitat_complaint.php'](new Call(data, company, user, `&${body}`)) as { status: string }).status;
}

it('refuses a serial number that is taken, but accepts a repeated registration', () => {
  company.login['cust_complaint_show'] = 'Y';
  const next = (company.counters['COMPLAINT'] ?? 0) + 1;
  const answers = [register(first, `${next}`), register(second, `${next}`), register(first, `${next}`)];
  expect(answers).toEqual(['Success', 'Error', 'Success']);
  expect(register(second, `${next + 1}`)).toBe('Success');
});

it('updates a reply that is sent again instead of adding another one', () => {
  const complaint = company.visits.find(({ ALLOCATE_TO, OTP }) => ALLOCATE_TO === second.USR && !OTP);
  const reply = (REMARKS: string): void => {
    const fields = { PARTY: complaint?.PARTY ?? '', COMPLAINT_NO: complaint?.COMPLAINT_NO ?? '', GEN_COMPNO: 'N' };
    const body = new URLSearchParams({ ...fields, REMARKS, FOLLOWACTION: 'CALL BACK', SAVE_KEY: 'reply' });
    scripts['visitat_complaint.php'](new Call(data, company, second, `&${body}`));
  };
  reply('Seal ordered');
  reply('Seal and pump ordered');
  const written = company.entries.filter(({ COMPLAINT_NO }) => COMPLAINT_NO === complaint?.COMPLAINT_NO);
  expect(written.map(({ REMARKS }) => REMARKS).filter(text => /ordered/.test(text))).toEqual(['Seal and pump ordered']);
});

it('updates a follow-up that is sent again under its new number', () => {
  const COMPLAINT_NO = `COM-${first.USR}-${nextSerial(new Call(data, company, first, ''))}`;
  const fields = { PARTY: company.parties[0].PARTY ?? '', COMPLAINT_NO, currentcalltype: 'Service', CALLED_ADD: 'Y' };
  for (const REMARKS of ['Second visit neded', 'Second visit needed']) {
    const body = new URLSearchParams({ ...fields, REMARKS, SAVE_KEY: 'followup' });
    scripts['visitat_complaint.php'](new Call(data, company, first, `&${body}`));
  }
  const made = company.visits.filter(visit => visit.COMPLAINT_NO === COMPLAINT_NO);
  expect(made.map(({ REMARKS }) => REMARKS)).toEqual(['Second visit needed']);
});

it("closes a complaint only with the customer's code, in every form", () => {
  const complaint = company.visits.find(({ OTP, FOLLOWACTION }) => OTP && FOLLOWACTION !== 'CLOSE') ?? {};
  const user = company.users.find(({ USR }) => USR === complaint.ALLOCATE_TO) ?? first;
  const close = (script: string, fields: object): unknown => {
    const sent = { PARTY: complaint.PARTY ?? '', GEN_COMPNO: 'N', OTP: '000000', ...fields };
    const answer = scripts[script](new Call(data, company, user, `&${new URLSearchParams(sent)}`));
    return (answer as { status: string }).status;
  };
  const own = { COMPLAINT_NO: complaint.COMPLAINT_NO, REMARKS: 'Done', FOLLOWACTION: 'CLOSE' };
  const reply = { CALLNO: complaint.COMPLAINT_NO, REMARKS: 'Done', FOLLOWUP_ACTION: 'CLOSE' };
  expect(close('visitat_complaint.php', own)).toBe('Error');
  expect(close('visitat_project.php', { data: JSON.stringify([reply]) })).toBe('Error');
  expect(close('visitat_complaint.php', { ...own, OTP: complaint.OTP })).toBe('Success');
});

it('keeps a complaint closed if a reply comes from an outdated form', () => {
  const admin = company.users.find(({ agent_dealer }) => agent_dealer === 'ADMIN') ?? first;
  const isOpen = ({ COMPLAINT_NO, OTP, FOLLOWACTION }: VisitRow) => COMPLAINT_NO && !OTP && FOLLOWACTION !== 'CLOSE';
  const complaint = company.visits.find(row => isOpen(row) && row.ALLOCATE_TO === second.USR) ?? {};
  const reply = (user: typeof first, FOLLOWACTION: string, SAVE_KEY: string, OTP = ''): unknown => {
    const fields = { PARTY: complaint.PARTY ?? '', COMPLAINT_NO: complaint.COMPLAINT_NO ?? '', GEN_COMPNO: 'N', OTP };
    const body = new URLSearchParams({ ...fields, REMARKS: 'Was there', FOLLOWACTION, SAVE_KEY });
    return (scripts['visitat_complaint.php'](new Call(data, company, user, `&${body}`)) as { status: string }).status;
  };
  // The complaint has no code yet, so it can't be closed.
  expect(reply(admin, 'CLOSE', 'closes')).toBe('Error');
  complaint.OTP = '471100';
  expect(reply(admin, 'CLOSE', 'closes', '471100')).toBe('Success');
  expect(reply(admin, 'CLOSE', 'closes', '471100')).toBe('Success');
  expect(reply(second, 'CALL BACK', 'late')).toBe('Error');
  expect(complaint.FOLLOWACTION).toBe('CLOSE');
});

it('sends the closing code of a complaint also for the leader of its team', () => {
  const leader = company.users.find(({ USR }) => USR === 'MEENA') ?? first;
  const complaint_no =
    company.visits.find(({ USR, COMPLAINT_NO }) => USR === 'AMIT' && COMPLAINT_NO)?.COMPLAINT_NO ?? '';
  const call = new Call(data, company, leader, `&${new URLSearchParams({ complaint_no })}`);
  expect(scripts['getOtp.php'](call)).toMatchObject([{ OTP: expect.stringMatching(/^\d+$/) as string }]);
});

describe('closing', () => {
  const task = data.companies.find(({ edition }) => edition === 'TASK') ?? data.companies[0];
  const [owner] = task.users;
  const ask = (script: string, fields: Record<string, string>) =>
    scripts[script](new Call(data, task, owner, `&${new URLSearchParams(fields)}`));
  const [old, corrected] = task.parties;
  const complaint: VisitRow = {
    ...task.visits[0],
    SNO: 'c1',
    USR: owner.USR,
    PARTY: old.PARTY,
    PHONE: '',
    CURRENTCALL_TYPE: 'Complaint',
    COMPLAINT_NO: 'COM-RAVI-900',
    FOLLOWACTION: 'TASK',
    OTP: '',
  };
  task.visits.push(complaint);

  it('a complaint takes one code, which only the current customer gets', () => {
    const save = ({ PARTY }: PartyRow) =>
      ask('visitat_task.php', {
        UPDATE_TASK: 'OLD',
        SNO: 'c1',
        PARTY: PARTY ?? '',
        REMARKS: 'Drips',
        ALLOCATE_TO: owner.USR,
      });
    expect(save(corrected)).toMatchObject({ status: 'Success' });
    corrected.PHONE = '9700000001';
    const code = () => (ask('getOtp.php', { complaint_no: 'COM-RAVI-900', phone: 'any' }) as { OTP: string }[])[0].OTP;
    const first = code();
    expect(code()).toBe(first);
    expect(data.outbox[0].to).toBe('9700000001');
    const lists = ['dashboard_vpfo_complaint.php', 'vstconsole.php', 'performance.php'];
    for (const script of [...lists, 'unvSearch_new.php', 'getvisitbysno.php']) {
      const list = JSON.stringify(ask(script, { mode: 'PENDING', search: 'Drips', sno: 'c1' }));
      expect([script, list.includes('COM-RAVI-900'), list.includes(first)]).toEqual([script, true, false]);
    }
    // The new customer gets the code at once, since the form that closes the complaint can't send it.
    [old.PHONE, data.outbox] = ['9700000002', []];
    save(old);
    expect(data.outbox).toMatchObject([{ to: '9700000002', text: expect.stringContaining(first) as string }]);
    save(old);
    expect(data.outbox).toHaveLength(1);
  });

  it.each([
    ['close_checkin.php', { sno: 'c1' }],
    ['savecomplaintbills.php', { sno: 'c1' }],
    ['modify_followup_manage.php', { sno: 'c1', action: 'CLOSE', next_followdt: '05-JAN-2030' }],
  ])('a complaint needs the code in %s', (script, fields) => {
    complaint.FOLLOWACTION = 'TASK';
    const { OTP } = complaint;
    const close = (code: string): string => {
      const answer = ask(script, { ...fields, OTP: code }) as Record<string, string>;
      return (answer['STATUS'] ?? answer['status']).toLowerCase();
    };
    complaint.OTP = '';
    expect(close('')).toBe('error');
    complaint.OTP = OTP;
    expect([close('1'), close(OTP ?? '')]).toEqual(['error', 'success']);
  });

  it.each([
    ['checkout.php', { SNO: 'c1', vis_followaction: 'N', followaction: 'CLOSE' }],
    [
      'checkout_offline.php',
      { data: JSON.stringify([{ SNO: 'c1', COUTDEVDT: '05-JAN-2026 9:00', FOLLOWACTION: 'CLOSE' }]) },
    ],
  ])('a complaint is impossible with %s', (script, fields) => {
    complaint.FOLLOWACTION = 'TASK';
    ask(script, fields);
    expect([complaint.FOLLOWACTION, complaint.OUTTIME]).toEqual(['TASK', undefined]);
  });

  it('a visit about a complaint needs no code', () => {
    const visit: VisitRow = { SNO: 'v1', USR: owner.USR, CURRENTCALL_TYPE: 'Complaint', FOLLOWACTION: 'VISIT AGAIN' };
    task.visits.push(visit);
    ask('modify_followup_manage.php', { sno: 'v1', action: 'CLOSE', next_followdt: '05-JAN-2030' });
    expect(visit.FOLLOWACTION).toBe('CLOSE');
  });

  it('a working day as a task is refused', () => {
    const day: VisitRow = { SNO: 'd1', USR: owner.USR, FOLLOWACTION: 'ATTENDANCE', INTIME: '9:00', DT: '05-JAN-2026' };
    task.visits.push(day);
    expect(ask('close_checkin.php', { sno: 'd1' })).toMatchObject({ STATUS: 'error' });
    expect(day.FOLLOWACTION).toBe('ATTENDANCE');
  });
});

describe('a collected payment', () => {
  const worker = company.users.find(({ USR }) => USR === 'AMIT') ?? second;
  const [{ PARTY }] = company.parties;
  const book = `${worker.USR}-1`;
  const paid = { PARTY, REMARKS: 'Paid', RECEIPT_TYPE: book, PAYMENT: 'CASH', AMOUNT: '500', PRODUCT: 'Seal' };
  const send = (script: string, fields: object) =>
    (scripts[script](new Call(data, company, worker, requestBody({ ...paid, ...fields }))) as SaveReply).status;
  const next = (): string => nextReceipt(new Call(data, company, worker, ''), book);
  const row = { USR: first.USR, ALLOCATE_TO: worker.USR, FOLLOWACTION: 'TASK', PARTY };
  company.visits.push({ ...row, SNO: 'paid', COMPLAINT_NO: 'COM-A-1' });
  const stored = { RECEIPT_TYPE: book, PAYMENT: 'CASH', AMT: '500', PRODUCT: 'Seal' };

  it.each([
    ['a reply', 'visitat_complaint.php', { COMPLAINT_NO: 'COM-A-1', GEN_COMPNO: 'N' }],
    ['another reply', 'visitat_complaint.php', { COMPLAINT_NO: 'COM-A-1', GEN_COMPNO: 'N' }],
    ['a complaint', 'visitat_complaint.php', { COMPLAINT_NO: 'COM-A-2', GEN_COMPNO: 'Y' }],
    ['a task', 'visitat_task.php', { ALLOCATE_TO: worker.USR }],
  ])('is stored with a unique receipt number in %s', (SAVE_KEY, script, fields) => {
    const [used, RECEIPT_NO] = [`${Number(next()) - 1}`, next()];
    const save = (own: object) => send(script, { ...fields, IMG: 'aGVsbG8=', SAVE_KEY, ...own });
    if (company.entries.some(entry => entry.RECEIPT_NO === used)) expect(save({ RECEIPT_NO: used })).toBe('Error');
    expect([save({ RECEIPT_NO }), save({ RECEIPT_NO })]).toEqual(['Success', 'Success']);
    const { COMPLAINT_NO } = company.entries.at(-1) ?? {};
    const kept = company.visits.find(visit => visit.COMPLAINT_NO === COMPLAINT_NO);
    expect(kept).toMatchObject({ ...stored, RECEIPT_NO, IMG_PATH1: expect.stringContaining('/files/') as string });
    expect(company.entries.at(-1)).toMatchObject({ ...stored, RECEIPT_NO });
    expect(next()).toBe(`${Number(RECEIPT_NO) + 1}`);
  });

  it('is kept if a later reply has none', () => {
    const nothing = { RECEIPT_TYPE: '', PAYMENT: '', AMOUNT: '', PRODUCT: '', SAVE_KEY: 'nothing' };
    send('visitat_complaint.php', { COMPLAINT_NO: 'COM-A-1', GEN_COMPNO: 'N', ...nothing });
    expect(company.visits.find(({ SNO }) => SNO === 'paid')).toMatchObject({ ...stored, RECEIPT_NO: '102' });
  });
});
