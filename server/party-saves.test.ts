import { Call } from './call';
import { broughtUp, freshData } from './data';
import { scripts } from './scripts';

const data = freshData();
const company = data.companies[0];
const [ravi, , , admin] = company.users;

interface Answer {
  STATUS?: string;
  status?: string;
  MESSAGE?: string;
  DATA?: { PARTY: string; CODEC: string }[];
}
const ask = (script: string, user: typeof ravi, fields: Record<string, string>, of = company) =>
  scripts[script](new Call(data, of, user, `&${new URLSearchParams(fields)}`)) as Answer;
const save = (party: object, SAVE_KEY: string) =>
  ask('acsmaster_wbdlr.php', ravi, { data: JSON.stringify(party), SAVE_KEY });

it('saves a party once per key, and refuses a second one of that name', () => {
  const before = company.parties.length;
  const [first] = save({ party: 'Rose  Garden', phone: 9829011402 }, 'k1').DATA ?? [];
  const [again] = save({ party: 'Rose Gardens', phone: 9829011402 }, 'k1').DATA ?? [];
  expect([first.PARTY, again.CODEC, company.parties.length]).toEqual(['Rose Gardens', first.CODEC, before + 1]);
  expect(save({ party: 'rose gardens' }, 'k2').STATUS).toBe('error');
  // The repeated save may correct the name, but not to that of another party.
  expect(save({ party: company.parties[0].PARTY }, 'k1').STATUS).toBe('error');
});

it.each<[what: string, hidden: Record<string, string>, isAsked: boolean]>([
  ["requires a new party's phone if the form shows it", {}, true],
  ['requires no phone of a new party if the form hides it', { PHONE: 'N' }, false],
  ["requires a new party's phone if the form has it in the table of people", { PHONE: 'N', 'PERSON GRID': 'Y' }, true],
  ['requires no phone of a new party if the form has no people at all', { 'PERSON GRID': '' }, false],
])('%s', (what, flags, isAsked) => {
  const of = data.companies[2];
  of.settings = Object.entries(flags).map(([NAME, PRODISC]) => ({ TYPE: 'PARTY VISIBLE ON/OFF', NAME, PRODISC }));
  for (const script of ['acsmaster_wbdlr.php', 'acsmaster_wbdlr_offline.php']) {
    const party = { party: `${script} ${what}` };
    const sent = JSON.stringify(script.includes('offline') ? [party] : party);
    ask(script, of.users[0], { data: sent, ALLOW_YN: 'Y' }, of);
    expect([script, of.parties.some(({ PARTY }) => PARTY === party.party)]).toEqual([script, !isAsked]);
  }
});

it('changes only the sent fields of a party, and only for permitted users', () => {
  const party = company.parties[1];
  const kept = { ...party };
  const record = { data: JSON.stringify({ party: party.PARTY, partycode: '', add1: '5 Mill Road' }) };
  expect(ask('acs_modification.php', ravi, record).STATUS).toBe('error');
  expect(ask('acs_modification.php', admin, record).STATUS).toBe('success');
  expect(party).toEqual({ ...kept, ADD1: '5 Mill Road' });
  const sales = data.companies.find(({ edition }) => edition === 'MARKETING') ?? company;
  expect(ask('acs_modification.php', sales.users[0], record, sales).STATUS).toBe('success');
});

it("keeps the office's newer changes to a party when an upload is repeated", () => {
  const party = company.parties[2];
  const machines = (SERIALNO: string) => [{ MODELNO: 'AC-9', SERIALNO, MREMARKS: '' }];
  const upload = (phone: string): string | null | undefined => {
    const change = { party: party.PARTY, phone, contact_table: machines('1'), contact_table_was: [], SAVE_KEY: 'c1' };
    ask('acs_modification_offline.php', admin, { data: JSON.stringify([change]) });
    return party.PHONE;
  };
  upload('9700000001');
  const corrected = machines('7');
  Object.assign(party, { PHONE: '9700000002', CONTACT: corrected });
  expect(['9700000001', '9700000003'].map(upload)).toEqual(['9700000002', '9700000003']);
  expect(party.CONTACT).toEqual(corrected);
});

it("copies a customer's corrected phone to the records, and sends messages to it", () => {
  const party = company.parties[1];
  const complaint = { COMPLAINT_NO: 'COM-RAVI-700', PARTY: party.PARTY, PHONE: party.PHONE };
  company.visits.push(complaint);
  const phones = () => [complaint.PHONE, broughtUp(data).companies[0].visits.at(-1)?.PHONE];
  const former = party.PHONE ?? '';
  ask('acs_modification.php', admin, { data: JSON.stringify({ party: party.PARTY, phone: '9700000007' }) });
  expect(phones()).toEqual(['9700000007', '9700000007']);
  // Older servers left the former phone in the party's records.
  complaint.PHONE = former;
  expect(phones()).toEqual([former, '9700000007']);
  const message = { type: 'Your complaint', party: party.PARTY, phone: former };
  ask('dorvik_sms.php', ravi, { data: JSON.stringify(message) });
  expect(data.outbox[0].to).toBe('9700000007');
  company.visits.pop();
});

it("changes a party's phone only in its own records, not in those of a namesake", () => {
  const [party, namesake] = company.parties.slice(-2);
  const PARTY = namesake.PARTY;
  namesake.PARTY = party.PARTY;
  Object.assign(party, { PHONE: '9700000001' });
  company.visits.push(...['9700000001', '9700000002'].map(PHONE => ({ PARTY: party.PARTY, PHONE })));
  const change = { party: party.PARTY, partycode: Number(party.CODEC), phone: '9700000003' };
  ask('acs_modification.php', admin, { data: JSON.stringify(change) });
  expect(company.visits.splice(-2).map(({ PHONE }) => PHONE)).toEqual(['9700000003', '9700000002']);
  namesake.PARTY = PARTY;
});

it('renames a party in all records, for administrators only', () => {
  const { CODE, PARTY } = company.parties[0];
  const names = { code: CODE ?? '', old_party: PARTY ?? '', new_party: 'New Name' };
  company.bills.push({ party: PARTY });
  ravi.login = { ...ravi.login, base_location: PARTY ?? '' };
  expect(ask('renameparty.php', ravi, names).STATUS).toBe('error');
  expect(ask('renameparty.php', admin, names).STATUS).toBe('success');
  // The save is repeated after a lost response.
  expect(ask('renameparty.php', admin, names).STATUS).toBe('success');
  const { visits, orders, beats, expenses, bills, users } = company;
  expect(JSON.stringify({ visits, orders, beats, expenses, bills, users })).not.toContain(`"${PARTY}"`);
});

it('renames one of two parties with the same name, and leaves the other', () => {
  const [party, namesake] = company.parties.slice(-2);
  const { CODE, PARTY } = party;
  namesake.PARTY = PARTY;
  ask('renameparty.php', admin, { code: CODE ?? '', old_party: PARTY ?? '', new_party: 'Own Name' });
  expect([party.PARTY, namesake.PARTY]).toEqual(['Own Name', PARTY]);
});

it('starts working days at the same party after it was renamed, also in older data', () => {
  const [{ CODE, PARTY: old }] = company.parties;
  const row = { TYPE: 'FOLLOWUP ACTION', NAME: 'ATTENDANCE', PRODISC: old };
  company.settings = [row];
  ask('renameparty.php', admin, { code: CODE ?? '', old_party: old ?? '', new_party: 'Main Office' });
  expect(row.PRODISC).toBe('Main Office');
  row.PRODISC = old;
  expect(broughtUp(data).companies[0].settings[0].PRODISC).toBe('Main Office');
});

it('adds a remark to a follow-up once if the save is repeated', () => {
  const row = company.visits[0];
  const [earlier, sno] = [row.REMARKS, row.SNO ?? ''];
  const move = (remarks: string, SAVE_KEY: string) =>
    ask('modify_followup_manage.php', admin, { sno, next_followdt: '05-JAN-2030', remarks, SAVE_KEY });
  move('Call first', 'm1');
  move('Call first', 'm1');
  move('Call first', 'm2');
  expect(row.REMARKS).toBe(`${earlier}\nCall first\nCall first`);
});

it('starts working days at the tagged party until its tag is removed', () => {
  save({ party: 'Depot', tag_baselocation: 'Y', station: '', state: 'OFFICE' }, 'k3');
  expect(company.parties.at(-1)).toMatchObject({ PARTY: 'Depot', STATION: 'OFFICE' });
  const login = { ...ravi.login };
  const untag = (party = '') => {
    admin.login = { ...login };
    ask('acs_modification.php', admin, { data: JSON.stringify({ party, tag_baselocation: 'N' }) });
    return admin.login['base_location'];
  };
  expect([login['base_location'], untag(company.parties[1].PARTY ?? ''), untag('Depot')]).toEqual([
    'Depot',
    'Depot',
    '',
  ]);
});

describe("two people's changes to a party's machines", () => {
  const machine = (name: string) => ({ MODELNO: name, SERIALNO: `S-${name}`, MREMARKS: '' });
  const table = (names: string) => [...names].map(machine);

  // The machines when the form was opened, after a colleague's change, as the user sends them, and as they are stored
  // then.
  it.each([
    ['both add one', 'AB', 'ABC', 'ABD', 'ABDC'],
    ['one is added, another removed', 'AB', 'ABC', 'A', 'AC'],
    ['a removed one stays away', 'AB', 'B', 'ABD', 'BD'],
    ['both change one', 'AB', 'AC', 'DB', 'DC'],
    ['nobody else was there', 'AB', 'AB', 'CBA', 'CBA'],
    ['an older app sends the whole table', undefined, 'ABC', 'AD', 'AD'],
  ])('are merged: %s', (SAVE_KEY, was, held, now, left) => {
    const [, party] = company.parties;
    // The machines can also be stored and sent as JSON text.
    Object.assign(party, { CONTACT: JSON.stringify(table(held)) });
    const contact_table_was = was && JSON.stringify([...table(was), { MODELNO: '', SERIALNO: '', MREMARKS: '' }]);
    const record = { party: party.PARTY, contact_table: table(now), contact_table_was };
    const change = () => ask('acs_modification.php', admin, { data: JSON.stringify(record), SAVE_KEY });
    change();
    expect(party.CONTACT).toEqual(table(left));
    // The save is repeated after a lost response, when a colleague has added another machine.
    Object.assign(party, { CONTACT: table(`${left}X`) });
    change();
    expect(party.CONTACT).toEqual(table(`${left}X`));
  });
});

it("maps a party's former name to it until another party takes that name", () => {
  const of = data.companies.find(({ edition }) => edition === 'MARKETING') ?? company;
  const [user, boss] = [of.users[0], of.users[3]];
  const [{ CODE = '', PARTY = '' }] = of.parties;
  ask('renameparty.php', boss, { code: CODE ?? '', old_party: PARTY ?? '', new_party: 'Blue Door' }, of);
  const day = { DT: '05-JAN-2030', dttm: '05-JAN-2030 9:07' };
  const send = () => {
    const plan = { bname: 'North', party: PARTY, usr: user.USR, day: 'MON' };
    const bill = { SNO_LOCAL: Math.random(), party: PARTY, i_data: [{ icode: '501', name: 'Rice', qnty: 1 }] };
    const visit = { PARTY, SNO_LOCAL: Math.random(), ...day };
    ask('visitat_receipt.php', user, { PARTY: PARTY ?? '', ...day }, of);
    ask('beatplan_offline.php', user, { data: JSON.stringify([plan]) }, of);
    ask('P_pos_v2app.php', user, { data: JSON.stringify([bill]) }, of);
    const online = of.visits.at(-1)?.PARTY;
    ask('visitat_receipt_offline.php', user, { data: JSON.stringify([visit]) }, of);
    return [online, of.visits.at(-1)?.PARTY, of.beats.at(-1)?.PARTYNM, of.bills.at(-1)?.['party']];
  };
  expect(new Set(send())).toEqual(new Set(['Blue Door']));
  const history = ask('cusHstRprt.php', boss, { party: PARTY ?? '' }, of);
  expect(history).toContainEqual(expect.objectContaining({ PARTY: 'Blue Door' }));
  expect(ask('acsmaster_wbdlr.php', user, { data: JSON.stringify({ party: PARTY }) }, of).STATUS).toBe('success');
  expect(new Set(send())).toEqual(new Set([PARTY]));
});

it('stores numbers as text where lists need text', () => {
  const [task] = company.visits;
  const reminder = { REMARKS: 'Call', DT: '05-JAN-2030', TM: '9:00', USR_SHOW: 5, TASKNO: task.COMPLAINT_NO };
  const bill = { SNO_LOCAL: 1, party: 5, i_data: [{ icode: '501', name: 'Rice', qnty: 1 }] };
  ask('save_reminder.php', admin, { type: 'INSERT', data: JSON.stringify(reminder) });
  ask('P_pos_v2app.php', admin, { data: JSON.stringify([bill]) });
  expect([company.reminders.at(-1)?.TOUSR, company.bills.at(-1)?.['party']]).toEqual(['5', '5']);
});
