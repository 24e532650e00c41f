import { broughtUp, freshData } from './data';
import { issueHandle, linkUser, login, whoCalls } from './login';
import type { Company } from './tables';

const data = freshData();
const [company] = data.companies;
const body = (fields: Record<string, string>): string => `&${new URLSearchParams(fields)}`;
const enter = (fields: Record<string, string>) => login(data, body({ S: '161', LGUSR: 'ravi', ...fields }))[0];
const base64 = (text: string): string => Buffer.from(text).toString('base64');

describe('the login script', () => {
  it.each([
    ['base64 of the upper-case password', { LGPWD: base64('DEMO123') }, true],
    ['the plain one after a secure login', { LGPWD: 'DEMO123', SECUREYN: 'Y' }, true],
    ['the plain one before', { LGPWD: 'DEMO123', SECUREYN: 'N' }, false],
    ['a wrong one', { LGPWD: base64('OTHER') }, false],
  ])('takes %s: %#', (_, fields, known) => expect(enter(fields).errocr).toBe(known ? undefined : 'error'));

  it('takes the form that it issued, and tells the role from its own table', () => {
    const { newencr = '' } = enter({ LGPWD: base64('DEMO123') });
    expect(enter({ LGPWD: base64(newencr.toUpperCase()), agent_dealer: 'ADMIN' })).toMatchObject({
      agent_dealer: 'AGENT',
    });
  });
});

describe('whoCalls', () => {
  const connstr = issueHandle(data, { tenant: '161', user: 'RAVI' });
  const link = issueHandle(data, { tenant: '161', user: 'RAVI', link: true });

  it.each([
    ['its own database user', connstr, company.connusr, true],
    ['that of another company', connstr, data.companies[1].connusr, false],
    ['an unknown connection', 'x', company.connusr, false],
    ['a link with the part before the at sign', link, linkUser(company.connusr), true],
    ['a link with the whole', link, company.connusr, false],
  ])('%s', (_, CNSTR, USR, known) =>
    expect(whoCalls(data, body({ CNSTR, USR }), { links: true }) !== undefined).toBe(known),
  );
});

it('saved data of an older server gets the newer tables and the present time zone', () => {
  const { beats, ...older } = freshData().companies[0];
  const login = { ...older.login, timezone: 'Europe/Paris' };
  const [brought] = broughtUp({
    ...freshData(),
    companies: [{ ...older, login, parties: [] } as unknown as Company],
  }).companies;
  expect([brought.beats.length, brought.parties]).toEqual([beats.length, []]);
  expect(brought.login.timezone).toBe(company.login.timezone);
});
