import { broughtUp, freshData } from './data';
import { issueHandle, linkCompany, linkMark, linkUser, login, whoCalls } from './login';
import type { Company } from './tables';

const data = freshData();
const [company] = data.companies;
const body = (fields: Record<string, string>): string => `&${new URLSearchParams(fields)}`;
const enter = (fields: Record<string, string>) => login(data, body({ S: '161', LGUSR: 'ravi', ...fields }))[0];
const base64 = (text: string): string => Buffer.from(text).toString('base64');

describe('the login script', () => {
  it.each([
    ['accepts the upper-case password in base64', { LGPWD: base64('DEMO123') }, true],
    ['accepts the plain password after a secure login', { LGPWD: 'DEMO123', SECUREYN: 'Y' }, true],
    ['refuses the plain password without a secure login', { LGPWD: 'DEMO123', SECUREYN: 'N' }, false],
    ['refuses a wrong password', { LGPWD: base64('OTHER') }, false],
  ])('%s', (_, fields, known) => expect(enter(fields).errocr).toBe(known ? undefined : 'error'));

  it('accepts the token that it issued, and ignores the role in the request', () => {
    const { newencr = '' } = enter({ LGPWD: base64('DEMO123') });
    expect(enter({ LGPWD: base64(newencr.toUpperCase()), agent_dealer: 'ADMIN' })).toMatchObject({
      agent_dealer: 'AGENT',
    });
  });
});

describe('whoCalls', () => {
  const connstr = issueHandle(data, { tenant: '161', user: 'RAVI' });
  const link = issueHandle(data, { tenant: '161', user: 'RAVI', link: 'TSK-RAVI-1' });

  it.each([
    ['accepts a connection with its database user', connstr, company.connusr, true],
    ["refuses another company's database user", connstr, data.companies[1].connusr, false],
    ['refuses an unknown connection', 'x', company.connusr, false],
    ['accepts a link with the database user up to the at sign', link, linkUser(company.connusr), true],
    ['refuses a link with the whole database user', link, company.connusr, false],
  ])('%s', (_, CNSTR, USR, known) => {
    expect(whoCalls(data, body({ CNSTR, USR }), { links: true }) !== undefined).toBe(known);
    // Most scripts are closed to links.
    expect(whoCalls(data, body({ CNSTR, USR })) !== undefined).toBe(known && CNSTR !== link);
  });
});

it.each([
  ['opens a share link for its task and user', 'TSK-RAVI-1', 'RAVI', 'success'],
  ['refuses a share link for another task', 'TSK-RAVI-2', 'RAVI', 'error'],
  ['refuses a share link for another user', 'TSK-RAVI-1', 'AMIT', 'error'],
])('%s', (_, id1, id2, expected) => {
  const id4 = linkMark(data, company, 'TSK-RAVI-1', 'RAVI');
  const open = (mark: string) =>
    linkCompany(data, body({ cnusr: linkUser(company.connusr), id1, id2, id4: mark })) as {
      STATUS: string;
      DATA: { CONNSTR: string }[];
    };
  expect([open(id4).STATUS, open('').STATUS]).toEqual([expected, 'error']);
  if (expected === 'error') return;
  const { link, user } = data.handles[open(id4).DATA[0].CONNSTR];
  expect([link, user]).toEqual([id1, id2]);
});

it("disables a link when its user's account is closed", () => {
  const user = company.users[1];
  const mark = linkMark(data, company, 'TSK-RAVI-1', user.USR);
  const open = () =>
    linkCompany(data, body({ cnusr: linkUser(company.connusr), id1: 'TSK-RAVI-1', id2: user.USR, id4: mark }));
  const { DATA } = open() as { DATA: { CONNSTR: string }[] };
  user.ACTIVEYN = 'N';
  const asked = body({ CNSTR: DATA[0].CONNSTR, USR: linkUser(company.connusr) });
  expect([whoCalls(data, asked, { links: true }), open()]).toEqual([
    undefined,
    expect.objectContaining({ STATUS: 'error' }),
  ]);
  user.ACTIVEYN = 'Y';
});

it('adds new tables and the current time zone to the data of an older server', () => {
  const { beats, ...older } = freshData().companies[0];
  const login = { ...older.login, timezone: 'Europe/Paris' };
  const visits = ['CLOSE', 'MEETING'].map(FOLLOWACTION => ({ FOLLOWACTION, FEEDBACK: '8' }));
  const [brought] = broughtUp({
    ...freshData(),
    companies: [{ ...older, login, parties: [], visits } as unknown as Company],
  }).companies;
  expect([brought.beats.length, brought.parties]).toEqual([beats.length, []]);
  expect(brought.login.timezone).toBe(company.login.timezone);
  // The closed complaint gets its rating in the column for managers. The reopened one can be rated again.
  expect(brought.visits.map(({ FEEDBACK, RATING }) => [FEEDBACK, RATING])).toEqual([
    ['8', '8'],
    ['0', ''],
  ]);
});
