import { base64 } from '../src/platform/form';
import { Call } from './call';
import { freshData } from './data';
import { requestBody } from './request-body';
import { scripts } from './scripts';

const data = freshData();
const [company] = data.companies;

function save(user: number, SAVE_KEY: string, REMARKS: string) {
  const [from, to] = [company.users[user], company.users[1]];
  const fields = { PARTY: company.parties[0].PARTY ?? '', REMARKS, ALLOCATE_TO: to.USR, SAVE_KEY };
  const body = new URLSearchParams({ ...fields, FOLLOWDT: '05-JAN-2030', TARGETDT: '05-JAN-2030' });
  return scripts['visitat_task.php'](new Call(data, company, from, `&${body}`)) as { sno: string };
}

it('updates the record if the same user repeats a save with the same key', () => {
  const before = company.visits.length;
  const { sno } = save(0, 'k1', 'Paint the door');
  expect(save(0, 'k1', 'Paint the gate')).toMatchObject({ sno, rows: 1 });
  const others = [
    save(0, 'k2', 'Another key'),
    save(2, 'k1', 'Somebody else'),
    save(0, '', 'Old app'),
    save(0, '', ''),
  ];
  expect(others.map(answer => answer.sno === sno)).toEqual([false, false, false, false]);
  expect(company.visits.length).toBe(before + 4);
  expect(company.visits.find(({ SNO }) => SNO === sno)?.REMARKS).toBe('Paint the gate');
});

it('finds the key of a save only in its own table', () => {
  const [task] = company.visits;
  const own = company.users.find(({ USR }) => ![task.USR, task.ALLOCATE_TO].includes(USR)) ?? company.users[0];
  const call = new Call(data, company, own, '&SAVE_KEY=r1');
  call.once(company.reminders, 'SNO', () => ({ SNO: task.SNO }));
  expect(call.earlier(company.visits, 'SNO')).toBeUndefined();
  expect(call.earlier(company.reminders, 'SNO')).toMatchObject({ SNO: task.SNO });
});

it('adds a choice to its list once, and refuses duplicates except a repeated save', () => {
  const add = (SAVE_KEY: string) => {
    const body = new URLSearchParams({ type: 'PRODUCT', name: 'Wax', SAVE_KEY });
    return scripts['cre_gentype.php'](new Call(data, company, company.users[0], `&${body}`)) as { status: string };
  };
  expect(['c1', 'c1', 'c2', 'c2', ''].map(key => add(key).status)).toEqual([
    'success',
    'success',
    'error',
    'error',
    'error',
  ]);
  expect(company.settings.filter(({ NAME }) => NAME === 'Wax')).toHaveLength(1);
});

describe('a save repeated after a lost response', () => {
  const company = data.companies.find(({ edition }) => edition === 'PROJECT') ?? data.companies[0];
  const admin = company.users.find(({ agent_dealer }) => agent_dealer === 'ADMIN') ?? company.users[0];
  const [PARTY, other] = company.parties.map(party => party.PARTY ?? '');
  const day = { DT: '05-JAN-2030', dttm: '05-JAN-2030 9:07' };
  const task = { day: 'MON', lname: 'Shop', tname: 'Sweep', usr: admin.USR, orderby: 1, equipment: '', shift: '' };
  const bill = { SNO_LOCAL: 1, SAVE_KEY: 'B1', party: PARTY, i_data: [{ icode: '501', name: 'Rice', qnty: 1 }] };
  const complaint = { PARTY, GEN_COMPNO: 'Y', COMPLAINT_NO: 'COM-A-9001' };
  const order = { party: PARTY, deptcode: company.items[0].GRP, i_data: [{ icode: '501', name: 'Rice', qnty: 1 }] };

  it.each<[what: string, script: string, table: 'visits', first: object, mended: object, written: object]>([
    ['visit', 'visitat_receipt.php', 'visits', { PARTY, ...day }, { PARTY: other }, { PARTY: other }],
    [
      'leave',
      'visitat_leave.php',
      'visits',
      { FOLLOWACTION: 'ON LEAVE', ...day },
      { REMARKS: 'Ill' },
      { REMARKS: 'Ill' },
    ],
    [
      ...(['complaint', 'visitat_complaint.php', 'visits' as const] as const),
      ...([
        { ...complaint, REMARKS: 'It drips' },
        { REMARKS: 'It leaks', COMPLAINT_NO: 'COM-A-9002' },
      ] as const),
      { REMARKS: 'It leaks', COMPLAINT_NO: 'COM-A-9001' },
    ],
    [
      ...(['checklist', 'compliance_save.php', 'checklists' as 'visits'] as const),
      ...([{ mode: 'SAVE', data: [task] }, { data: [{ ...task, tname: 'Mop' }] }, { PARTYNM: 'Mop' }] as const),
    ],
    [
      ...(['bill', 'P_pos_v2app.php', 'bills' as 'visits'] as const),
      ...([{ data: [bill] }, { data: [{ ...bill, party: other }] }, { party: other }] as const),
    ],
    [
      ...(['order', 'wd_slord.php', 'orders' as 'visits'] as const),
      ...([{ data: [order] }, { data: [{ ...order, party: other }] }, { PARTY: other }] as const),
    ],
  ])('updates the %s', (what, script, table, first, mended, written) => {
    const before = company[table].length;
    for (const fields of [first, { ...first, ...mended }]) {
      const body = requestBody({ ...fields, SAVE_KEY: what });
      scripts[script](new Call(data, company, admin, body));
    }
    expect(company[table]).toHaveLength(before + 1);
    expect(company[table].at(-1)).toMatchObject(written);
  });

  it("replaces the remark in the complaint's history", () => {
    const entries = company.entries.filter(({ COMPLAINT_NO }) => COMPLAINT_NO === complaint.COMPLAINT_NO);
    expect(entries.map(({ REMARKS }) => REMARKS)).toEqual(['It leaks']);
  });
});

it("keeps colleagues' changes when a registration or reply is repeated", () => {
  const [admin, worker] = company.users;
  const PARTY = company.parties[0].PARTY ?? '';
  const send = (user: typeof admin, SAVE_KEY: string, fields: object): unknown => {
    const body = new URLSearchParams({ PARTY, COMPLAINT_NO: 'COM-A-9100', SAVE_KEY, ...fields });
    return scripts['visitat_complaint.php'](new Call(data, company, user, `&${body}`));
  };
  const register = { GEN_COMPNO: 'Y', FOLLOWACTION: 'TASK', FOLLOWDT: '05-JAN-2030', ALLOCATE_TO: worker.USR };
  const visit = { FOLLOWACTION: 'MEETING', FOLLOWDT: '08-JAN-2030', REMARKS: 'Seen' };
  send(admin, 'r1', { ...register, REMARKS: 'It drips' });
  send(worker, 'w1', visit);
  send(admin, 'r1', { ...register, REMARKS: 'It leaks' });
  const row = company.visits.find(({ COMPLAINT_NO }) => COMPLAINT_NO === 'COM-A-9100');
  expect(row).toMatchObject({ REMARKS: 'It leaks\nSeen', FOLLOWACTION: 'MEETING', FOLLOWDT: '08-JAN-2030' });
  send(admin, 'r2', { FOLLOWACTION: 'CALL', FOLLOWDT: '09-JAN-2030', REMARKS: 'Call first' });
  send(worker, 'w1', { ...visit, REMARKS: 'Seen twice' });
  const REMARKS = 'It leaks\nSeen twice\nCall first';
  expect(row).toMatchObject({ REMARKS, FOLLOWACTION: 'CALL', FOLLOWDT: '09-JAN-2030' });
  const entries = company.entries.filter(({ COMPLAINT_NO }) => COMPLAINT_NO === 'COM-A-9100');
  expect(entries.map(({ REMARKS, FOLLOWACTION }) => [REMARKS, FOLLOWACTION])).toEqual([
    ['It leaks', 'TASK'],
    ['Seen twice', 'MEETING'],
    ['Call first', 'CALL'],
  ]);
});

it('gives milestones unused numbers, and keeps them when the save is repeated', () => {
  const company = data.companies.find(({ edition }) => edition === 'PROJECT') ?? data.companies[0];
  const [user, second] = company.users;
  const [one, two] = company.parties.filter(({ PARTY }) => !company.milestones.some(held => held.PARTY === PARTY));
  const all = ['Survey', 'Plan'];
  const allocate = (PARTY: string | null | undefined, SAVE_KEY: string, ALLOCATE_TO = user.USR, chosen = all) => {
    const sent = chosen.map((PRODISC, i) => ({ NAME: 'NEW', PRODISC, CALLNO: `P-NEW-${i + 1}` }));
    const fields = { PARTY: PARTY ?? '', GEN_COMPNO: 'Y', ALLOCATE_TO, data: JSON.stringify(sent), SAVE_KEY };
    const answer = scripts['visitat_project.php'](new Call(data, company, user, `&${new URLSearchParams(fields)}`)) as {
      status: string;
      detail?: { CALLNO: string }[];
    };
    return answer.detail?.map(({ CALLNO }) => CALLNO) ?? answer.status;
  };
  expect(allocate(one.PARTY, 'm1')).toEqual(['P-NEW-1', 'P-NEW-2']);
  expect(allocate(two.PARTY, 'm2')).toEqual(['P-NEW-3', 'P-NEW-4']);
  expect(allocate(two.PARTY, 'm2', second.USR)).toEqual(['P-NEW-3', 'P-NEW-4']);
  expect(allocate(two.PARTY, 'm3')).toBe('Error');
  const given = company.visits.slice(-2).map(({ ALLOCATE_TO }) => ALLOCATE_TO);
  expect(given).toEqual([second.USR, second.USR]);
  expect(allocate(two.PARTY, 'm2', user.USR, ['Plan'])).toEqual(['P-NEW-4']);
  const held = () => company.milestones.filter(({ PARTY }) => PARTY === two.PARTY).map(({ NAME }) => NAME);
  expect(held()).toEqual(['Plan']);
  // A milestone on which somebody has begun to work stays, even if it is left out now.
  const reply = [{ CALLNO: 'P-NEW-4', REMARKS: 'Begun', FOLLOWUP_ACTION: 'MEETING' }];
  scripts['visitat_project.php'](new Call(data, company, user, requestBody({ data: reply })));
  allocate(two.PARTY, 'm2', user.USR, ['Survey']);
  expect(held()).toEqual(['Plan', 'Survey']);
});

describe('a change repeated after a lost response', () => {
  const [user, , , admin] = company.users;
  const [party, item] = [company.parties[2], company.items[0]];
  const [task] = company.visits.filter(({ COMPLAINT_NO }) => COMPLAINT_NO);
  const checklist = { SNO: 'c1', ENTDAY: 'MON', BEATNM: 'Shop', PARTYNM: 'Sweep', USERNM: admin.USR };
  const { CODE: ccode = '', NAME: name = '' } = item;
  const product = { ccode, name, unit: 'KG', grp: 'A', ctg: 'B', hsn: '1', type1: 'C', rate: '5' };
  const account = { activedt: '01-JAN-2026', expdt: '31-DEC-2035', agent_dealer: 'AGENT', activeyn: 'Y', phone: '' };
  const created = { ...account, usr: 'NINA', pwd: 'first' };
  const changed = { ...account, usr: user.USR, pwd: base64(`unchanged/${user.USR}`), alwgps: 'N' };
  const listed = { sno: 'c1', day: 'MON', lname: 'Shop', tname: 'Mop', usr: admin.USR };
  const [{ STATION }] = company.stations;
  const ordered = (billstatus: string, indbl = '') => {
    const i_data = [{ icode: ccode, name, qnty: '2' }];
    return { data: [{ billstatus, indbl, party: party.PARTY, remark: billstatus, i_data }] };
  };
  const calledUp = { REQBL: 'R1', ENTUSER: admin.USR, DEPARTMENT: '', PARTY: '', DT: '', REMARK: '', lines: [] };
  company.requisitions.push(calledUp);

  it.each<[what: string, script: string, fields: object, record: () => object | undefined, since: object]>([
    ['party', 'acs_modification.php', { data: { party: party.PARTY, add1: 'A' } }, () => party, { ADD1: 'B' }],
    ['product', 'products_save.php', { mode: 'OLD', data: product }, () => item, { RATE: '7' }],
    ['checklist', 'compliance_save.php', { mode: 'UPDATE', data: [listed] }, () => checklist, { PARTYNM: 'Wax' }],
    ['existing requisition', 'P_reqsave.php', ordered('OLD', 'R1'), () => calledUp, { lines: [], REMARK: 'Wait' }],
    [
      'new requisition',
      'P_reqsave.php',
      ordered('NEW'),
      () => company.requisitions.at(-1),
      { lines: [], REMARK: 'Wait' },
    ],
    ['account', 'createUser.php', { mode: 'MODIFY', data: changed }, () => user.login, { allowed_withoutgps: 'Y' }],
    [
      ...(['new account', 'createUser.php', { mode: 'SAVE', data: created }] as const),
      ...([() => company.users.find(({ USR }) => USR === 'NINA'), { password: 'own', ACTIVEYN: 'N' }] as const),
    ],
    [
      ...(['stations of a user', 'usermarking.php', { agent: user.USR, type: 'station', state: STATION }] as const),
      ...([() => company.areas, { [user.USR]: [] }] as const),
    ],
    [
      ...([
        'reopened task',
        'opencheckin.php',
        { data: { SNO: task.SNO }, followdt: '05-JAN-2030', remarks: 'Go' },
      ] as const),
      ...([() => task, { FOLLOWACTION: 'CLOSE', CLOSE_DT: '06-JAN-2030', FOLLOWDT: '07-JAN-2030' }] as const),
    ],
  ])("keeps colleagues' newer changes to the %s", (what, script, fields, record, since) => {
    company.checklists.push(checklist);
    task.FOLLOWACTION = 'CLOSE';
    const send = (): void => {
      const body = requestBody({ ...fields, SAVE_KEY: `again ${what}` });
      expect(JSON.stringify(scripts[script](new Call(data, company, admin, body)))).toMatch(/"success"/i);
    };
    send();
    expect(record()).not.toMatchObject(since);
    Object.assign(record() ?? {}, since);
    send();
    expect(record()).toMatchObject(since);
  });
});
