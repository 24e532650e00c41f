import { base64, pairs } from '../src/platform/form';
import type { GentblRow, StatusReply } from '../src/session/rows';
import type {
  CompanyConnectionRow,
  MarkedUserRow,
  UserAccountData,
  UserAccountRow,
} from '../src/session/rows/dashboard';
import { Call } from './call';
import { freshData } from './data';
import { login, whoCalls } from './login';
import { scripts } from './scripts';
import type { Company } from './tables';

const data = freshData();
const company = data.companies[0];
const ask = <T = StatusReply>(name: string, script: string, fields: object, of: Company = company): T => {
  const user = of.users.find(({ USR }) => USR === name);
  if (!user) throw new Error(`There is no ${name}.`);
  return scripts[script](new Call(data, of, user, pairs({ ...fields }))) as T;
};
const enter = (LGUSR: string, password: string) =>
  login(data, pairs({ S: company.tenant, LGUSR, LGPWD: base64(password) }))[0].errocr;

const account = (own: Partial<UserAccountData> = {}): string =>
  JSON.stringify({
    company: '',
    usr: 'Nina',
    pwd: 'a&b',
    activedt: '01-JAN-2026',
    expdt: '31-DEC-2035',
    agent_dealer: 'AGENT',
    alwgps: 'N',
    activeyn: 'Y',
    entusr: 'ADMIN',
    phone: '9811000000',
    allparty: 'Y',
    gpsallowed: 'N',
    distance_yn: 'N',
    ...own,
  } satisfies UserAccountData);
const save = (fields: Partial<UserAccountData>, SAVE_KEY: string, name = 'ADMIN') =>
  ask(name, 'createUser.php', { mode: 'SAVE', data: account(fields), SAVE_KEY }).STATUS;

it('lets only authorised users create an account, once and under a free name', () => {
  expect(save({}, 'k1', 'RAVI')).toBe('error');
  expect([save({}, 'k1'), save({}, 'k1')]).toEqual(['success', 'success']);
  expect(company.users.filter(({ USR }) => USR === 'NINA')).toHaveLength(1);
  expect([save({}, 'k2'), save({ usr: 'RAVI' }, 'k1'), save({ usr: 'a&b' }, 'k3')]).toEqual([
    'error',
    'error',
    'error',
  ]);
  expect([enter('nina', 'a&b'), enter('RAVI', 'demo123')]).toEqual([undefined, undefined]);
});

it('lists accounts without their passwords, and keeps the password on a change', () => {
  const { DATA } = ask<{ DATA: UserAccountRow[] }>('AMIT', 'createUser.php', { mode: 'VIEW' });
  const amit = DATA.find(({ USR }) => USR === 'AMIT');
  const pwd = base64(amit?.PWD ?? '');
  const change = (own: Partial<UserAccountData>) =>
    ask('ADMIN', 'createUser.php', { mode: 'MODIFY', data: account({ usr: 'AMIT', pwd, ...own }) }).STATUS;
  expect([change({ gpsallowed: 'Y' }), change({ usr: 'RAVI' })]).toEqual(['success', 'error']);
  // Administrators can't lock themselves out.
  expect(change({ usr: 'ADMIN', pwd: base64('unchanged/ADMIN'), agent_dealer: 'ADMIN', activeyn: 'N' })).toBe('error');
  expect(enter('amit', 'demo123')).toBeUndefined();
  expect(company.users.find(({ USR }) => USR === 'AMIT')?.login).toMatchObject({ allowed_gpssave: 'Y' });
});

it('lets only the owner or an administrator change a password', () => {
  const change = (by: string, usernm: string, type = 'password', pwd = 'N&w1') =>
    ask(by, 'resetpassword.php', { type, pwd, usernm }).STATUS;
  expect([change('MEENA', 'MEENA'), change('MEENA', 'RAVI'), change('MEENA', 'MEENA', 'forgotpassword')]).toEqual([
    'success',
    'error',
    'error',
  ]);
  expect([enter('MEENA', 'n&W1'), enter('MEENA', 'demo123'), enter('RAVI', 'demo123')]).toEqual([
    undefined,
    'error',
    undefined,
  ]);
  expect(change('ADMIN', 'MEENA', 'password', 'demo123')).toBe('success');
});

it('issues a connection for the accounts page that opens nothing else, and none to other companies', () => {
  const { DATA } = ask<{ DATA: CompanyConnectionRow[] }>('ADMIN', 'createUser.php', { mode: 'COMPANY' });
  const [{ CONNSTR, CONNUSR }, ...others] = DATA;
  expect(others).toEqual([]);
  const sent = pairs({ CNSTR: base64(CONNSTR), USR: base64(CONNUSR) });
  expect(whoCalls(data, sent, { script: 'createUser.php' })?.user.USR).toBe('ADMIN');
  expect(whoCalls(data, sent, { script: 'devparty.php' })).toBeUndefined();
});

it.each<[way: string, change: (phone: string) => StatusReply]>([
  ['in the profile', phone => ask('SUNIL', 'resetpassword.php', { type: 'info', usernm: 'SUNIL', phone })],
  [
    'in the account',
    phone => {
      const fields = { usr: 'SUNIL', pwd: base64('unchanged/SUNIL'), phone };
      return ask('ADMIN', 'createUser.php', { mode: 'MODIFY', data: account(fields) });
    },
  ],
  [
    'on the marking page',
    PHONE => {
      const { DATA } = ask<{ DATA: MarkedUserRow[] }>('ADMIN', 'subadmin.php', {});
      const data = DATA.map(row => (row.USR === 'SUNIL' ? { ...row, PHONE } : row));
      return ask('ADMIN', 'subadmin.php', { type: 'SAVE_SUBADMIN', data: JSON.stringify(data) });
    },
  ],
])('sends messages to the phone changed %s, unless there is a WhatsApp number', (_, change) => {
  const user = company.users.find(({ USR }) => USR === 'SUNIL');
  const told = (phone: string) => {
    expect(change(phone).STATUS).toBe('success');
    const lists = ask<Record<string, GentblRow[]>>('RAVI', 'telegram_gentbl.php', {});
    return lists['TASK TELEGRAM'].find(({ NAME }) => NAME === 'SUNIL')?.PRODCONS;
  };
  // Older servers stored the phone also as the WhatsApp number.
  Object.assign(user ?? {}, { PHONE: '9811000001', WHATSAPP: '9811000001' });
  expect([told('9811000002'), told('9811000003')]).toEqual(['9811000002', '9811000003']);
  Object.assign(user ?? {}, { WHATSAPP: '9822000000' });
  expect(told('9811000004')).toBe('9822000000');
});

it.each([
  ['cleared, and was used for both', ['1', undefined], ['', '1'], '1'],
  ['cleared, beside a WhatsApp number', ['1', '2'], ['', '2'], '2'],
  ['swapped with the WhatsApp number', ['1', '2'], ['2', '1'], '1'],
  ['typed in both fields', ['1', '2'], ['3', '3'], '3'],
  ['added for a user without one', ['', undefined], ['3', ''], '3'],
])('sets the right WhatsApp number if a phone is %s', (_, [PHONE, WHATSAPP], [phone, PRODCONS], told) => {
  const user = company.users.find(({ USR }) => USR === 'SUNIL');
  Object.assign(user ?? {}, { PHONE, WHATSAPP });
  const rows = () => ask<{ DATA: MarkedUserRow[] }>('ADMIN', 'subadmin.php', {}).DATA;
  const data = rows().map(row => (row.USR === 'SUNIL' ? { ...row, PHONE: phone, PRODCONS } : row));
  ask('ADMIN', 'subadmin.php', { type: 'SAVE_SUBADMIN', data: JSON.stringify(data) });
  expect(rows().find(({ USR }) => USR === 'SUNIL')).toMatchObject({ PHONE: phone, PRODCONS: told });
});

it('lets only administrators change the users of a sub-admin', () => {
  const map = (by: string, user: string) =>
    ask(by, 'subadmin.php', { type: 'SAVE_USER', subadmin: 'MEENA', user }).STATUS;
  const team = () => ask<{ USERS: string }>('MEENA', 'subadmin.php', { type: 'CHECKSUBADMIN' }).USERS;
  expect([map('RAVI', 'RAVI'), map('ADMIN', 'RAVI'), map('ADMIN', 'RAVI')]).toEqual(['error', 'success', 'exists']);
  expect(team()).toBe("'AMIT','SUNIL','RAVI'");
  const users = JSON.stringify([
    { USER: 'AMIT', MARKUSERTF: true, MARKUSERYN: 'Y' },
    { USER: 'RAVI', MARKUSERTF: false, MARKUSERYN: 'N' },
  ]);
  expect(ask('RAVI', 'removeusermap.php', { subadmin: 'MEENA', users })).toMatchObject({ status: 'ERROR' });
  expect(ask('ADMIN', 'removeusermap.php', { subadmin: 'MEENA', users })).toMatchObject({ status: 'SUCCESS' });
  expect(team()).toBe("'AMIT','SUNIL'");
});
