import { read, utils } from '@e965/xlsx';
import Fastify from 'fastify';
import { getFormatDt } from '../src/platform/dates';
import type { GentblRow, PartyRow, SaveReply, StatusReply, VisitRow } from '../src/session/rows';
import type { UserStateRow } from '../src/session/rows/parties';
import { Call } from './call';
import { broughtUp, freshData } from './data';
import { issueHandle, whoCalls } from './login';
import { addPictures } from './pictures';
import { scripts } from './scripts';
import { addServices } from './services';
import type { Company } from './tables';

const data = freshData();
const of = (edition: string): Company => data.companies.find(company => company.edition === edition) as Company;
const [task, marketing, option] = ['TASK', 'MARKETING', 'OPTION'].map(of);

function ask<T>(script: string, CNSTR: string, company: Company, fields: Record<string, string> = {}): T | undefined {
  const body = `&${new URLSearchParams({ CNSTR, USR: company.connusr, ...fields })}`;
  const caller = whoCalls(data, body);
  return caller && (scripts[script](new Call(data, caller.company, caller.user, body, caller.link, caller.home)) as T);
}

/** The rows of a spreadsheet that a script has written. */
const sheetOf = (name = ''): Record<string, string>[] => {
  const { SheetNames, Sheets } = read(data.files.get(name));
  return utils.sheet_to_json(Sheets[SheetNames[0]]);
};

interface Edition {
  APP_TYPE: string;
  CONNSTR: string;
}

it('lets only users of the OPTION edition switch companies, and only to their own', () => {
  const own = issueHandle(data, { tenant: task.tenant, user: 'RAVI' });
  expect(ask('companies_apptype.php', own, task)).toEqual([]);

  const user = option.users.find(({ USR }) => USR === 'RAVI');
  Object.assign(user ?? {}, { companies: [marketing.tenant] });
  const login = issueHandle(data, { tenant: option.tenant, user: 'RAVI' });
  const [changed, ...more] = ask<Edition[]>('companies_apptype.php', login, option) ?? [];
  expect([changed.APP_TYPE, more]).toEqual(['MARKETING', []]);
  // After the switch, the new connection string can be used to switch again.
  expect(ask<Edition[]>('companies_apptype.php', changed.CONNSTR, marketing)).toHaveLength(1);
  const namesake = marketing.users.find(({ USR }) => USR === 'RAVI');
  Object.assign(namesake ?? {}, { ACTIVEYN: 'N' });
  expect(ask('companies_apptype.php', login, option)).toEqual([]);
  Object.assign(namesake ?? {}, { ACTIVEYN: 'Y' });
  Object.assign(user ?? {}, { companies: [] });
  expect(ask('companies_apptype.php', changed.CONNSTR, marketing)).toBeUndefined();
});

it('shows a user bound to one party no other, whatever the request says', () => {
  const user = task.users[0];
  const login = issueHandle(data, { tenant: task.tenant, user: user.USR });
  const parties = (script: string) => {
    const { data: rows = [] } = ask<{ data: { PARTY: string }[] }>(script, login, task, { FIX_PARTY: 'N' }) ?? {};
    return new Set(rows.map(({ PARTY }) => PARTY)).size;
  };
  expect(parties('devparty.php')).toBeGreaterThan(1);
  user.login = { fix_party: 'Y' };
  expect([parties('devparty.php'), parties('devparty_complaint.php')]).toEqual([1, 1]);
});

it('lists complaints with their closing codes only to those who work on them', () => {
  const complaint = of('COMPLAINT');
  const login = issueHandle(data, { tenant: complaint.tenant, user: 'AMIT' });
  const { data: rows = [] } = ask<{ data: PartyRow[] }>('devparty_complaint.php', login, complaint) ?? {};
  expect([...new Set(rows.map(({ ALLOCATE_TO }) => ALLOCATE_TO))]).toEqual(['AMIT']);
});

it("changes the user's own password from another company, and ends their other logins", () => {
  const user = option.users.find(({ USR }) => USR === 'MEENA');
  const namesake = marketing.users.find(({ USR }) => USR === 'MEENA');
  const [own, lost] = [0, 1].map(() => issueHandle(data, { tenant: option.tenant, user: 'MEENA' }));
  const changedTo = (login: string) =>
    ask<Edition[]>('companies_apptype.php', login, option)?.find(({ APP_TYPE }) => APP_TYPE === 'MARKETING')?.CONNSTR;
  const [here, there] = [changedTo(own) ?? '', changedTo(lost) ?? ''];
  const link = issueHandle(data, { tenant: option.tenant, user: 'MEENA', link: 'TSK-MEENA-1' });
  const held = [user?.password, namesake?.password];
  ask('resetpassword.php', here, marketing, { type: 'password', usernm: 'MEENA', pwd: 'new' });
  expect([user?.password === held[0], namesake?.password === held[1]]).toEqual([false, true]);
  expect([own, here, link, lost, there].map(name => name in data.handles)).toEqual([true, true, true, false, false]);
});

it('gives a follow-up the number of a complaint only if it concerns the user', () => {
  const serial = Number(task.counters['COMPLAINT']) + 1;
  const concerns = task.visits.find(({ ALLOCATE_TO, COMPLAINT_NO }) => ALLOCATE_TO === 'AMIT' && COMPLAINT_NO);
  const login = issueHandle(data, { tenant: task.tenant, user: 'AMIT' });
  const follow = (COMPLAINT_NO = '') => {
    const fields = { PARTY: task.parties[0].PARTY ?? '', REMARKS: 'Call', COMPLAINT_NO };
    return ask<{ indbl: string }>('visitat_receipt.php', login, task, fields)?.indbl;
  };
  expect(follow(`TSK-RAVI-${serial}`)).toBe(`TSK-AMIT-${serial}`);
  expect(follow(concerns?.COMPLAINT_NO ?? '')).toBe(concerns?.COMPLAINT_NO);
  task.visits.push({ COMPLAINT_NO: `COM-RAVI-${serial + 1}` });
  expect(follow()).toBe(`TSK-AMIT-${serial + 2}`);
});

it("lets a leader reschedule and reopen only their team's work, with an instruction", () => {
  const row = task.visits.find(
    ({ ALLOCATE_TO, USR }) => ALLOCATE_TO === 'SUNIL' && !['MEENA', 'FARAH'].includes(USR ?? ''),
  );
  Object.assign(row ?? {}, { FOLLOWACTION: 'CLOSE' });
  const [text, sno] = [row?.REMARKS, row?.SNO ?? ''];
  const act = (user: string) => {
    const login = issueHandle(data, { tenant: task.tenant, user });
    const follow = { sno, next_followdt: '05-JAN-2030', extrem2: 'Go today' };
    const open = { data: JSON.stringify({ SNO: sno }), followdt: '05-JAN-2030', remarks: 'Go at once' };
    return [
      ask<StatusReply>('opencheckin.php', login, task, open)?.STATUS,
      ask<StatusReply>('modify_followup_manage.php', login, task, follow)?.STATUS,
    ];
  };
  expect(act('FARAH')).toEqual(['error', 'error']);
  expect(act('MEENA')).toEqual(['SUCCESS', 'success']);
  expect(row).toMatchObject({ REMARKS: text, EXTREM2: 'Go today', FOLLOWACTION: 'TASK' });
});

it.each([
  ['clears an instruction for the user who gave the follow-up', 'MEENA', 'MEENA', { extrem2: '' }, ''],
  ["keeps a colleague's instruction if the field is empty", 'MEENA', 'SUNIL', { extrem2: '' }, 'Go today'],
  ['keeps an instruction if the request has no such field', 'MEENA', 'MEENA', {}, 'Go today'],
  ['keeps an instruction if the user may give none', 'SUNIL', 'SUNIL', { extrem2: '' }, 'Go today'],
])('%s', (_, user, USR, sent, left) => {
  const row: VisitRow = { SNO: 'told', USR, ALLOCATE_TO: 'SUNIL', FOLLOWACTION: 'TASK', EXTREM2: 'Go today' };
  task.visits.push(row);
  const fields = { sno: 'told', next_followdt: '05-JAN-2030', ...sent };
  ask('modify_followup_manage.php', issueHandle(data, { tenant: task.tenant, user }), task, fields);
  task.visits.pop();
  expect(row).toMatchObject({ FOLLOWDT: '05-JAN-2030', EXTREM2: left });
});

it('stores remarks on a milestone in its history, not in its text', () => {
  const project = of('PROJECT');
  const [held] = project.milestones;
  const row = project.visits.find(({ COMPLAINT_NO }) => COMPLAINT_NO === held.COMPLAINT_NO);
  Object.assign(row ?? {}, { FOLLOWACTION: 'CLOSE' });
  const login = issueHandle(data, { tenant: project.tenant, user: row?.ALLOCATE_TO ?? '' });
  const open = { data: JSON.stringify({ SNO: row?.SNO }), followdt: '05-JAN-2030', remarks: 'One corner is missing' };
  ask('opencheckin.php', login, project, open);
  expect([row?.REMARKS, project.entries.at(-1)?.REMARKS]).toEqual([held.NAME, 'One corner is missing']);
  const reply = { CALLNO: held.COMPLAINT_NO, REMARKS: 'Added', FOLLOWUP_ACTION: 'MEETING' };
  ask('visitat_project.php', login, project, { data: JSON.stringify([reply]) });
  expect([row?.REMARKS, project.entries.at(-1)?.REMARKS]).toEqual([held.NAME, 'Added']);
  ask('modify_followup_manage.php', login, project, {
    sno: row?.SNO ?? '',
    next_followdt: '05-JAN-2030',
    remarks: 'Later',
  });
  expect([row?.REMARKS, project.entries.at(-1)?.REMARKS]).toEqual([held.NAME, 'Later']);
  // Older servers appended remarks to the milestone's name.
  Object.assign(row ?? {}, { REMARKS: `${held.NAME}\nLater` });
  const brought = broughtUp(data).companies.find(({ tenant }) => tenant === project.tenant);
  expect(brought?.visits.find(({ SNO }) => SNO === row?.SNO)?.REMARKS).toBe(held.NAME);
});

it('limits users who may not see all parties to their places, own parties and base locations', () => {
  const login = issueHandle(data, { tenant: marketing.tenant, user: 'RAVI' });
  const parties = () => ask<{ data: PartyRow[] }>('devparty.php', login, marketing)?.data ?? [];
  const all = parties().length;
  const user = marketing.users.find(({ USR }) => USR === 'RAVI');
  Object.assign(user ?? {}, { login: { viewallparty: 'N' } });
  const seen = parties();
  expect(seen.length).toBeLessThan(all);
  expect(
    seen.filter(({ STATE, STATION, AGENT }) => !(STATE === 'Delhi' || STATION === 'Jaipur' || AGENT === 'RAVI')),
  ).toEqual([]);
  expect(seen.map(({ PARTY }) => PARTY)).toContain('Head Office');
  const sheet = () => sheetOf(ask<StatusReply>('party_excel.php', login, marketing)?.MESSAGE).map(row => row['Party']);
  expect(sheet()).toEqual(seen.map(({ PARTY }) => PARTY));
  const names = new Set(seen.map(({ PARTY }) => PARTY));
  const withTasks = ask<{ data: PartyRow[] }>('devparty_complaint.php', login, marketing)?.data ?? [];
  expect(withTasks.filter(({ PARTY, COMPLAINT_NO }) => !names.has(PARTY) && !COMPLAINT_NO)).toEqual([]);
  // The user can't make a hidden party visible by changing it.
  const known = new Set([...names, ...marketing.visits.map(({ PARTY }) => PARTY)]);
  const partycode = marketing.parties.find(({ PARTY }) => !known.has(PARTY))?.CODEC;
  for (const change of [{ tag_baselocation: 'Y' }, { agent_name: 'RAVI' }, { station: 'Jaipur' }]) {
    const fields = { data: JSON.stringify({ partycode, ...change }) };
    expect(ask<StatusReply>('acs_modification.php', login, marketing, fields)?.STATUS).toBe('error');
  }
  // A user who loses their last place doesn't see all parties, but one who never had a place does.
  const admin = issueHandle(data, { tenant: marketing.tenant, user: 'ADMIN' });
  const unmark = (...states: string[]) => {
    const fields = { agent: 'RAVI', states: JSON.stringify(states.map(STATE => ({ STATE, MARKSTATEYN: 'N' }))) };
    ask('removestate.php', admin, marketing, fields);
    return parties().length;
  };
  expect(unmark('Delhi', 'Jaipur')).toBeLessThan(seen.length);
  const listed = () => ask<{ USR_STATES: UserStateRow[] }>('party_gentbl.php', admin, marketing)?.USR_STATES;
  expect(listed()).toContainEqual({ AGENT: 'RAVI', STATE: '' });
  Object.assign(user?.login ?? {}, { viewallparty: 'Y' });
  expect(listed()?.map(({ AGENT }) => AGENT)).not.toContain('RAVI');
  Object.assign(user?.login ?? {}, { viewallparty: 'N' });
  marketing.areas = {};
  expect([parties().length, unmark('Delhi')]).toEqual([all, all]);
});

it('sends no task notices to closed accounts', () => {
  const login = issueHandle(data, { tenant: task.tenant, user: 'RAVI' });
  const told = () => {
    const chats = ask<Record<string, GentblRow[]>>('telegram_gentbl.php', login, task)?.['TASK TELEGRAM'] ?? [];
    const mails = ask<{ IDS: { USR: string }[] }>('getEmail.php', login, task)?.IDS ?? [];
    return [chats.some(({ NAME }) => NAME === 'LEELA'), mails.some(({ USR }) => USR === 'LEELA')];
  };
  const user = task.users.find(({ USR }) => USR === 'LEELA');
  expect(told()).toEqual([true, true]);
  Object.assign(user ?? {}, { ACTIVEYN: 'N' });
  expect(told()).toEqual([false, false]);
});

it('notifies leaders only of visits by users marked for them', () => {
  const told = (user: string) => {
    const login = issueHandle(data, { tenant: task.tenant, user });
    const lists = ask<Record<string, GentblRow[]>>('telegram_gentbl.php', login, task);
    return lists?.['TELEGRAM_USR'].map(({ NAME }) => NAME);
  };
  expect([told('AMIT')?.sort(), told('RAVI'), told('ADMIN')]).toEqual([['ADMIN', 'MEENA'], ['ADMIN'], []]);
  const { MEENA: team } = task.subadmins;
  Reflect.deleteProperty(task.subadmins, 'MEENA');
  expect(told('AMIT')).toEqual(['ADMIN']);
  task.subadmins['MEENA'] = team;
  // The office is notified of working days, colleagues aren't.
  const login = issueHandle(data, { tenant: marketing.tenant, user: 'RAVI' });
  const lists = ask<Record<string, GentblRow[]>>('telegram_gentbl.php', login, marketing);
  expect(lists?.['TELEGRAM CHATID'].map(({ NAME }) => NAME)).toEqual(['Office']);
});

it("accepts a dealer's connection only where dealers are allowed", () => {
  const CNSTR = issueHandle(data, { tenant: task.tenant, user: 'DEALER1' });
  const body = `&${new URLSearchParams({ CNSTR, USR: task.connusr })}`;
  expect([whoCalls(data, body), whoCalls(data, body, { dealers: true })?.user.USR]).toEqual([undefined, 'DEALER1']);
});

it("opens a task's chat only to its people, their leaders and administrators", () => {
  const said = task.visits.find(({ COMPLAINT_NO }) => task.chats.some(({ CALLNO }) => CALLNO === COMPLAINT_NO));
  const { COMPLAINT_NO, ALLOCATE_TO, FOLLOWUP_USER, USR } = said ?? {};
  const people = [USR, ALLOCATE_TO, ...(FOLLOWUP_USER ?? '').split(',')];
  const stranger = task.users.find(({ USR: name, agent_dealer }) => agent_dealer === 'AGENT' && !people.includes(name));
  const reads = (user = ''): boolean => {
    const login = issueHandle(data, { tenant: task.tenant, user });
    const days = ask<object[]>('chatdet.php', login, task, { data: JSON.stringify({ CALLNO: { COMPLAINT_NO } }) });
    const { DATA = [] } =
      ask<{ DATA: VisitRow[] }>('unvSearch_new.php', login, task, { search: said?.REMARKS ?? '' }) ?? {};
    expect(DATA.some(row => row.COMPLAINT_NO === COMPLAINT_NO)).toBe(!!days?.length);
    const message = JSON.stringify({ CALLNO: COMPLAINT_NO, REMARK: 'Hello' });
    const { status } = ask<{ status: string }>('chatsave.php', login, task, { data: message }) ?? {};
    expect(status).toBe(days?.length ? 'success' : 'error');
    return !!days?.length;
  };
  expect([ALLOCATE_TO ?? '', 'ADMIN', stranger?.USR].map(reads)).toEqual([true, true, false]);
  task.subadmins[stranger?.USR ?? ''] = [ALLOCATE_TO ?? ''];
  expect(reads(stranger?.USR)).toBe(true);
  Reflect.deleteProperty(task.subadmins, stranger?.USR ?? '');
});

it.each(['task_excel_with_pending.php', 'taskStatus_excel.php'])(
  'shows tasks requested by number in %s only to their people',
  script => {
    const { COMPLAINT_NO, REMARKS, ALLOCATE_TO } = task.visits.find(({ USR }) => USR !== 'JOSEPH') ?? {};
    const textTo = (user = '') => {
      const login = issueHandle(data, { tenant: task.tenant, user });
      const name = ask<string>(script, login, task, { data: JSON.stringify([{ COMPLAINT_NO }]) });
      return sheetOf(name)[0]['Remark'];
    };
    expect([textTo(ALLOCATE_TO ?? ''), textTo('JOSEPH')]).toEqual([REMARKS, undefined]);
  },
);

it('shortens texts that are too long for a spreadsheet cell', () => {
  const login = issueHandle(data, { tenant: task.tenant, user: 'RAVI' });
  const rows = JSON.stringify([`${'a'.repeat(32_765)}🙂🙂`, 'Next'].map(REMARKS => ({ REMARKS, PARTY: 'Lotus' })));
  const sheet = sheetOf(ask<string>('taskStatus_excel.php', login, task, { t1data: rows }));
  expect(sheet.map(row => row['Remark'].length)).toEqual([32_766, 4]);
});

it("shows a complaint's bill only to its people, their leaders and administrators", () => {
  const complaint = { COMPLAINT_NO: 'COM-RAVI-810', USR: 'RAVI', ALLOCATE_TO: 'SUNIL', BILLCLOSE_TYPE: 'BILL RAISED' };
  task.visits.push(complaint);
  const sees = (user: string) => {
    const login = issueHandle(data, { tenant: task.tenant, user });
    const asked = { complaint_no: complaint.COMPLAINT_NO, bill_type: 'BILL RAISED' };
    return ask<SaveReply>('billclose_info.php', login, task, asked)?.status === 'Success';
  };
  expect(['RAVI', 'SUNIL', 'MEENA', 'ADMIN', 'FARAH'].map(sees)).toEqual([true, true, true, true, false]);
});

it('shows no tasks for an unknown view', () => {
  const login = issueHandle(data, { tenant: task.tenant, user: 'RAVI' });
  const tasks = (mode: string) => ask<{ DATA: object[] }>('task_detail.php', login, task, { mode })?.DATA.length;
  expect(tasks('MY TASK')).toBeGreaterThan(0);
  expect(['', 'constructor', '__proto__'].map(tasks)).toEqual([0, 0, 0]);
});

it('refuses an older connection once its account has expired, but not on its last day', () => {
  const [user] = marketing.users.slice(-1);
  const login = issueHandle(data, { tenant: marketing.tenant, user: user.USR });
  user.EXPIRYDT = getFormatDt(Date.now());
  expect(ask('devparty.php', login, marketing)).toBeDefined();
  user.EXPIRYDT = '01-JAN-2020';
  expect(ask('devparty.php', login, marketing)).toBeUndefined();
});

it("lets all users store pictures for their company, but only administrators replace a product's", async () => {
  const app = Fastify();
  addServices(app, data);
  addPictures(app, data);
  const [item] = marketing.items;
  const picture = Buffer.from('\x89PNG\r\n\x1a\n', 'latin1');
  item.NAR = `/tesmar/imgs/items-${marketing.tenant}/tea.png`;
  const store = async (
    user: string,
    name: string,
    altcode: string,
    png: Buffer<ArrayBuffer> | string = picture,
  ): Promise<string> => {
    const cnstr = issueHandle(data, { tenant: marketing.tenant, user });
    const form = new FormData();
    const fields = { cnstr, cnusr: marketing.connusr, altcode, path: 'items-161' };
    for (const [key, value] of Object.entries(fields)) form.append(key, value);
    form.append('file', new File([png, user], name));
    const request = new Response(form);
    const headers = { 'content-type': request.headers.get('content-type') ?? '' };
    const payload = Buffer.from(await request.arrayBuffer());
    const answer = await app.inject({ method: 'POST', url: '/tesmar/api/dorvik_upload_image.php', headers, payload });
    return answer.json<{ STATUS: string }>().STATUS;
  };
  expect(await store('AMIT', 'a.png', 'offer')).toBe('success');
  expect([await store('AMIT', 'a.png', 'offer'), await store('RAVI', 'a.png', 'offer')]).toEqual(['success', 'error']);
  expect(String(data.files.get(`items-${marketing.tenant}/offer.png`))).toContain('AMIT');
  expect([await store('AMIT', 'a.svg', 'drawing'), await store('AMIT', 'a.png', 'page', '<html>')]).toEqual([
    'error',
    'error',
  ]);
  expect([await store('AMIT', 'a.png', 'tea'), await store('ADMIN', 'a.png', 'tea')]).toEqual(['error', 'success']);
});

it("sends the closing message to the customer's current phone, only for the sender's complaints", () => {
  const [party] = task.parties;
  const complaint = { SNO: 'p1', COMPLAINT_NO: 'COM-RAVI-800', PARTY: party.PARTY, PHONE: '1', FOLLOWACTION: 'CLOSE' };
  task.visits.push({ ...complaint, USR: 'RAVI', ALLOCATE_TO: 'RAVI' });
  const told = (user: string, complaint_no: string): string[] => {
    data.outbox = [];
    const message = { type: 'close', phone: '9999999999', complaint_no };
    ask('dorvik_sms.php', issueHandle(data, { tenant: task.tenant, user }), task, { data: JSON.stringify(message) });
    return data.outbox.map(({ to }) => to);
  };
  expect(told('RAVI', 'COM-RAVI-800')).toEqual([party.PHONE]);
  expect([told('FARAH', 'COM-RAVI-800'), told('RAVI', 'COM-RAVI-801')]).toEqual([[], []]);
});

it('never turns a visit into a working day', () => {
  const login = issueHandle(data, { tenant: task.tenant, user: 'RAVI' });
  const day = { DT: '05-JAN-2026', DTTM: '05-JAN-2026 9:07', INTIME: '9:07', METER_DIFF: '500' };
  const visit: VisitRow = { SNO: 'v1', USR: 'RAVI', PARTY: task.parties[0].PARTY, ...day };
  task.visits.push(visit);
  const action = 'ATTENDANCE';
  const out = { SNO: 'v1', COUTDEVDT: '05-JAN-2026 10:07', meter_reading: '500' };
  for (const [script, FOLLOWACTION, fields] of [
    ['modify_followup_manage.php', 'MEETING', { sno: 'v1', action, next_followdt: '05-JAN-2030' }],
    ['opencheckin.php', 'CLOSE', { data: JSON.stringify({ SNO: 'v1' }), action, followdt: '05-JAN-2030' }],
    ['checkout_offline.php', 'MEETING', { data: JSON.stringify([{ ...out, FOLLOWACTION: action }]) }],
    ['checkout.php', 'MEETING', { ...out, vis_followaction: 'N', followaction: action }],
  ] as const) {
    Object.assign(visit, { FOLLOWACTION, OUTTIME: '' });
    ask(script, login, task, fields);
    expect([script, visit.FOLLOWACTION]).toEqual([script, FOLLOWACTION]);
  }
});

it('lets a user bound to one party change no other, by its code or name, and order for no other', () => {
  const [own, other] = marketing.parties;
  const user = marketing.users.find(({ USR }) => USR === 'AMIT');
  Object.assign(user ?? {}, { login: { fix_party: 'Y' } });
  own.AGENT = 'AMIT';
  const login = issueHandle(data, { tenant: marketing.tenant, user: 'AMIT' });
  const change = (party: object) =>
    ask<StatusReply>('acs_modification.php', login, marketing, { data: JSON.stringify({ ...party, add1: 'Mine' }) });
  const answers = [{ partycode: other.CODEC }, { party: other.PARTY }, { party: own.PARTY }].map(change);
  expect(answers.map(answer => answer?.STATUS)).toEqual(['error', 'error', 'success']);
  expect([own.ADD1 === 'Mine', other.ADD1 === 'Mine']).toEqual([true, false]);
  const sell = ({ PARTY: party }: PartyRow) => {
    const i_data = [{ name: 'Rice', qnty: 1 }];
    const order = { party, deptcode: marketing.items[0].GRP, dt: '05-JAN-2030', i_data };
    return ask<{ ordno?: string }[]>('wd_slord.php', login, marketing, { data: JSON.stringify([order]) })?.[0].ordno;
  };
  expect([sell(other), sell(own)]).toEqual([undefined, expect.any(String)]);
});
