import { randomBytes, randomInt } from 'node:crypto';
import type { LoginRow, SaveReply, StatusReply } from '../../src/session/rows';
import type { UserAccountData, UserAccountRow } from '../../src/session/rows/dashboard';
import { getFormatDt, readDate } from '../../src/platform/dates';
import { base64 } from '../../src/platform/form';
import { Call, changes, Scripts } from '../call';
import { endLogins, loginOf } from '../login';
import { hashPassword, isPassword } from '../password';
import { keepPicture } from '../services';
import type { Company, User } from '../tables';

export const refused = (MESSAGE: string): StatusReply => ({ STATUS: 'error', MESSAGE });
const roles = ['AGENT', 'DEALER', 'ADMIN', 'SUBADMIN'];
const flag = (value: unknown): 'Y' | 'N' => (value === 'Y' ? 'Y' : 'N');

export const isAdmin = ({ user }: Call): boolean => user.agent_dealer === 'ADMIN';
/** Whether the user may manage accounts. Only some administrators have this right. */
const keepsAccounts = ({ rights }: Call): boolean => rights['defusr'] === 'Y';

/** Stands for the password in the accounts form. It comes back when the account is saved, and tells whose it is. */
const unchanged = ({ USR }: User): string => `unchanged/${USR}`;

function accountRow({ login, info }: Company, user: User): UserAccountRow {
  const rights = { ...login, ...user.login } as Record<string, string | undefined>;
  return {
    USR: user.USR,
    PWD: unchanged(user),
    COMPANY: info.NAME,
    ACTIVEDT: user.ACTIVEDT ?? info.SDATE,
    EXPIRYDT: user.EXPIRYDT ?? info.EDATE,
    AGENT_DEALER: user.agent_dealer,
    ACTIVEYN: user.ACTIVEYN,
    ALLOWED_WITHOUTGPS: flag(rights['allowed_withoutgps']),
    PHONE: user.PHONE,
    VIEWALLPARTY: flag(rights['viewallparty']),
    DISTANCE_YN: flag(rights['distance_yn']),
    ALLOWED_GPSSAVE: flag(rights['allowed_gpssave']),
  };
}

/** The companies whose accounts the user may manage, each with a connection string for this script alone. */
function connections({ data, company, home, user, text }: Call) {
  const others = home.edition === 'OPTION' ? home.users.find(({ USR }) => USR === user.USR)?.companies : [];
  const open = data.companies.filter(held => held === company || others?.includes(held.tenant));
  return open.map(({ tenant, info, connusr }) => {
    const CONNSTR = randomBytes(18).toString('hex');
    // The accounts page sends the connection string and the database user in base64.
    const script = 'createUser.php';
    data.handles[base64(CONNSTR)] = {
      tenant,
      user: user.USR,
      home: tenant === home.tenant ? undefined : home.tenant,
      login: loginOf(data, text('CNSTR')),
      script,
    };
    return { USR: info.NAME, CONNSTR, CONNUSR: Buffer.from(connusr, 'base64').toString() };
  });
}

/** Returns what is wrong with an account, or "". */
function fault({ usr, activedt, expdt, agent_dealer, phone }: UserAccountData): string {
  if (!/^[^\s/&?#,'"]{1,30}$/.test(usr)) return 'A user name can have 30 characters at most, and no spaces or signs.';
  const [from, to] = [activedt, expdt].map(text => readDate(text).getTime());
  if (!(from <= to)) return 'The account must end after it begins.';
  if (!roles.includes(agent_dealer)) return `There is no role ${agent_dealer}.`;
  return phone && !/^\d{10}$/.test(phone) ? 'Contact No. should be 10 digits.' : '';
}

/**
 * Removes a WhatsApp number that only copies the phone, as older servers stored it. Call this before the phone changes.
 */
export function forgetCopiedPhone(user: User): void {
  if (user.WHATSAPP === user.PHONE) Reflect.deleteProperty(user, 'WHATSAPP');
}

function writeAccount(call: Call, user: User, account: UserAccountData): void {
  forgetCopiedPhone(user);
  call.write<User>(user, `ACCOUNT ${user.USR}`, {
    agent_dealer: account.agent_dealer as User['agent_dealer'],
    ACTIVEYN: flag(account.activeyn),
    ACTIVEDT: getFormatDt(account.activedt),
    EXPIRYDT: getFormatDt(account.expdt),
    PHONE: account.phone,
  });
  user.login ??= {};
  call.write<LoginRow>(user.login, `RIGHTS ${user.USR}`, {
    allowed_withoutgps: flag(account.alwgps),
    viewallparty: flag(account.allparty),
    allowed_gpssave: flag(account.gpsallowed),
    distance_yn: flag(account.distance_yn),
  });
}

function createAccount(call: Call): StatusReply {
  const account = call.json<UserAccountData>('data');
  const { users } = call.company;
  const USR = account.usr.trim().toUpperCase();
  const wrong = fault({ ...account, usr: USR }) || (account.pwd.trim() ? '' : 'Enter Password');
  if (wrong) return refused(wrong);
  // A repeated save finds the account that its first attempt created.
  const made = call.noted('ACCOUNT') === USR ? call.findUser(USR) : undefined;
  if (!made && call.findUser(USR)) return refused(`There is a user ${USR} already.`);
  const user: User = made ?? {
    USR,
    password: '',
    agent_dealer: 'AGENT',
    designation: '',
    EMAIL: '',
    PHONE: '',
    ACTIVEYN: 'Y',
    IMGPATH: '',
    EXPTYP: '',
    TELE_ID: '',
  };
  // A repeated save doesn't set the same password again, since the user may have changed it in the meantime.
  const first = call.noted(`PASSWORD ${USR}`);
  if (!first || !isPassword(first, account.pwd)) {
    user.password = hashPassword(account.pwd);
    call.note(`PASSWORD ${USR}`, user.password);
  }
  writeAccount(call, user, account);
  if (!made) users.push(user);
  call.note('ACCOUNT', USR);
  return { STATUS: 'success' };
}

function changeAccount(call: Call): StatusReply {
  const account = call.json<UserAccountData>('data');
  const user = call.findUser(account.usr.trim().toUpperCase());
  if (!user) return refused(`There is no user ${account.usr}.`);
  // The form sends the placeholder back in base64. If it is another user's, the name was changed in the form.
  if (Buffer.from(account.pwd, 'base64').toString() !== unchanged(user)) {
    return refused('The name of a user can’t be changed.');
  }
  const wrong = fault(account);
  if (wrong) return refused(wrong);
  if (user === call.user && (account.activeyn !== 'Y' || account.agent_dealer !== user.agent_dealer)) {
    return refused('You can’t take your own rights away.');
  }
  writeAccount(call, user, account);
  return { STATUS: 'success' };
}

const accountModes: Record<string, (call: Call) => StatusReply & object> = {
  SENDOTP: call => {
    const OTP = String(randomInt(100_000, 1_000_000));
    call.send('sms', call.text('phone'), `${OTP} opens the user accounts.`);
    return { STATUS: 'success', OTP };
  },
  COMPANY: call => ({ STATUS: 'success', DATA: connections(call) }),
  SAVE: createAccount,
  MODIFY: changeAccount,
};

/** The answer to users who forgot their password: without a login, the server can't know who they are. */
export const forgotten = refused('Please ask your administrator for a new password.');
export const isForgotten = (script: string, body: string): boolean =>
  script === 'resetpassword.php' && new URLSearchParams(body).get('type') === 'forgotpassword';

/**
 * The account with which the user logged in. After a switch to another company, `user` is a different account there.
 */
const ownAccount = ({ home, user }: Call): User => home.users.find(({ USR }) => USR === user.USR) ?? user;

/** Changes a password, and ends all other logins of the account, since one of them may be on a lost phone. */
function changePassword(call: Call, user: User): StatusReply {
  const password = call.text('pwd');
  if (!password.trim()) return refused('Please Enter New Password');
  user.password = hashPassword(password);
  const { data, company, home, text } = call;
  endLogins(data, user === ownAccount(call) ? home : company, user, loginOf(data, text('CNSTR')));
  return { STATUS: 'success', MESSAGE: 'Password changed successfully.' };
}

function changeProfile(call: Call, user: User): StatusReply {
  const [designation, EMAIL, PHONE] = ['designation', 'email', 'phone'].map(key => call.text(key).trim());
  forgetCopiedPhone(user);
  Object.assign(user, { designation, EMAIL, PHONE });
  return { STATUS: 'success', MESSAGE: 'Profile updated successfully.' };
}

const picture = /^data:image\/(png|jpeg|webp);base64,[A-Za-z0-9+/]+=*$/;

const isWriting = ({ text }: Call): boolean => Object.hasOwn(accountModes, text('mode'));

/** Scripts for accounts, passwords and profiles. */
export const accountScripts: Scripts = {
  /** The mode "VIEW" lists the accounts. Every user may see them, since beat plans and reports need them. */
  'createUser.php': changes(call => {
    const { company, text } = call;
    const mode = text('mode');
    if (!Object.hasOwn(accountModes, mode)) {
      return { STATUS: 'success', DATA: company.users.map(user => accountRow(company, user)) };
    }
    return keepsAccounts(call) ? accountModes[mode](call) : refused('You may not change user accounts.');
  }, isWriting),

  'resetpassword.php': changes(call => {
    const { text } = call;
    if (text('type') === 'forgotpassword') return forgotten;
    const name = text('usernm').toUpperCase();
    const own = ownAccount(call);
    const changed = name === own.USR ? own : call.findUser(name);
    if (!changed) return refused(`There is no user ${name}.`);
    if (text('type') === 'info') {
      return changed === own ? changeProfile(call, own) : refused('Only users themselves change their profile.');
    }
    const allowed = changed === own || isAdmin(call);
    return allowed ? changePassword(call, changed) : refused('Only administrators change the password of others.');
  }),

  'uploadimagetoserver.php': changes((call): SaveReply => {
    const file = call.text('myfile');
    if (!picture.test(file)) return { status: 'error', message: 'Choose a JPG, PNG or WEBP picture.' };
    ownAccount(call).IMGPATH = keepPicture(call.data, file);
    return { status: 'success', message: 'Image uploaded successfully.' };
  }),

  'users_image.php': ({ company }) => ({
    users: company.users.filter(user => user.IMGPATH).map(({ USR, IMGPATH }) => ({ USR, IMGPATH })),
  }),
};
