import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import { getFormatDt, readDate } from '../src/platform/dates';
import type { LoginRow } from '../src/session/rows';
import { isPassword } from './password';
import type { Company, Data, Handle, User } from './tables';

/** The token that the app can store instead of the password. It becomes invalid when the password changes. */
const issuedForm = (data: Data, company: Company, user: User): string =>
  createHmac('sha256', data.secret)
    .update(`${company.tenant}/${user.USR}/${user.password}`)
    .digest('hex')
    .toUpperCase();

const refuse = (message: string): LoginRow[] => [{ errocr: 'error', message }];

/** The login script: checks the credentials and issues a connection string. */
export function login(data: Data, body: string): LoginRow[] {
  const values = new URLSearchParams(body);
  const value = (key: string): string => values.get(key) ?? '';
  const company = data.companies.find(({ tenant }) => tenant === value('S'));
  if (!company) return refuse(`There is no company with the code ${value('S')}. Check your login link.`);
  const user = company.users.find(({ USR }) => USR === value('LGUSR').toUpperCase());
  const plain = value('LGPWD');
  const decoded = Buffer.from(plain, 'base64').toString('utf8');
  const secret = user && issuedForm(data, company, user);
  const typed = value('SECUREYN') === 'Y' ? [plain, decoded] : [decoded];
  const known =
    user &&
    ([plain, decoded].some(form => form.toUpperCase() === secret) ||
      typed.some(form => isPassword(user.password, form)));
  if (!known) return refuse('Invalid Username or Password');
  if (!isOpen(user)) return refuse('Your account is closed. Please contact your administrator.');
  return [loginRow(data, company, user, secret as string)];
}

/** Whether an account is active today. Its first and its last day count. */
export function isOpen({ ACTIVEYN, ACTIVEDT, EXPIRYDT }: User, today = readDate(getFormatDt(Date.now()))): boolean {
  const isPast = (date?: string): boolean => !!date && readDate(date) < today;
  const isAhead = (date?: string): boolean => !!date && readDate(date) > today;
  return ACTIVEYN === 'Y' && !isAhead(ACTIVEDT) && !isPast(EXPIRYDT);
}

function loginRow(data: Data, company: Company, user: User, newencr: string): LoginRow {
  return {
    ...company.login,
    app_type: company.edition,
    agent_dealer: user.agent_dealer,
    designation: user.designation,
    email: user.EMAIL,
    phone: user.PHONE,
    shortusernm: user.USR,
    connstr: issueHandle(data, { tenant: company.tenant, user: user.USR }),
    connusr: company.connusr,
    newlogin: 'Y',
    newencr,
    ...user.login,
  };
}

export function issueHandle(data: Data, handle: Handle): string {
  const name = randomBytes(24).toString('base64url');
  data.handles[name] = handle;
  return name;
}

/** Returns the connection string of the login from which this one was issued, or this one if it is the login's. */
export const loginOf = ({ handles }: Data, name: string): string =>
  (Object.hasOwn(handles, name) && handles[name].login) || name;

/** Ends all logins of an account except `but`. Share links stay valid, since they don't depend on the password. */
export function endLogins(data: Data, { tenant }: Company, { USR }: User, but: string): void {
  for (const [name, { link, home, tenant: place, user }] of Object.entries(data.handles)) {
    const isOwn = !link && user === USR && (home ?? place) === tenant;
    if (isOwn && loginOf(data, name) !== but) Reflect.deleteProperty(data.handles, name);
  }
}

/** Returns the database user as share links carry it: only the part before the at sign. */
export const linkUser = (connusr: string): string =>
  Buffer.from(Buffer.from(connusr, 'base64').toString().split('@')[0]).toString('base64');

/** The signature in a share link, so that nobody can forge a link for another task or user. */
export const linkMark = ({ secret }: Data, { tenant }: Company, task: string, user: string): string =>
  createHmac('sha256', secret)
    .update(JSON.stringify(['link', tenant, task, user]))
    .digest('hex');

const isSame = (one: string, other: string): boolean =>
  one.length === other.length && timingSafeEqual(Buffer.from(one), Buffer.from(other));

/** Issues a connection string for the page of a share link. It is valid for the link's task and user alone. */
export function linkCompany(data: Data, body: string): object {
  const values = new URLSearchParams(body);
  const [asked, link, user, mark] = ['cnusr', 'id1', 'id2', 'id4'].map(key => values.get(key) ?? '');
  const company = data.companies.find(({ connusr }) => linkUser(connusr) === asked);
  const refused = (MESSAGE: string) => ({ STATUS: 'error', MESSAGE });
  if (!company || !isSame(linkMark(data, company, link, user), mark)) {
    return refused('This link is not complete, or not valid any more. Please ask for a new one.');
  }
  const { tenant, login, edition } = company;
  if (!activeUser(data, tenant, user)) return refused('The account behind this link is closed.');
  const isThis = (held: Handle): boolean => held.tenant === tenant && held.link === link && held.user === user;
  const known = Object.keys(data.handles).find(name => isThis(data.handles[name]));
  const CONNSTR = known ?? issueHandle(data, { tenant, user, link });
  return {
    STATUS: 'success',
    DATA: [{ CONNSTR, COMPANY: login['company'], APP_TYPE: edition, TIMEZONE: login.timezone }],
  };
}

export interface Caller {
  company: Company;
  user: User;
  link?: string;
  /** The company where the user logged in. */
  home: Company;
}

/**
 * Finds the company and user of a request's connection string. The request must also name the matching database user.
 * Share links and dealers get access only to scripts that are open to them, as `links` and `dealers` tell.
 */
export function whoCalls(
  data: Data,
  body: string,
  { links = false, dealers = false, script = '' }: { links?: boolean; dealers?: boolean; script?: string } = {},
): Caller | undefined {
  const values = new URLSearchParams(body);
  // Requests for spreadsheets send this parameter in lower case.
  const name = values.get('CNSTR') ?? values.get('cnstr') ?? '';
  const handle = Object.hasOwn(data.handles, name) ? data.handles[name] : undefined;
  if (!handle || (handle.script && handle.script !== script)) return undefined;
  const { link } = handle;
  const known = activeUser(data, handle.tenant, handle.user);
  const home = handle.home ? activeUser(data, handle.home, handle.user) : known;
  if (!known || !home) return undefined;
  const { company, user } = known;
  if (home !== known && !home.user.companies?.includes(company.tenant)) return undefined;
  if ((link && !links) || (!link && user.agent_dealer === 'DEALER' && !dealers)) return undefined;
  const database = link ? linkUser(company.connusr) : company.connusr;
  const isOwn = (values.get('USR') ?? values.get('cnusr')) === database;
  return isOwn ? { company, user, link, home: home.company } : undefined;
}

function activeUser(data: Data, tenant: string, name: string): { company: Company; user: User } | undefined {
  const company = data.companies.find(held => held.tenant === tenant);
  const user = company?.users.find(({ USR }) => USR === name);
  return company && user && isOpen(user) ? { company, user } : undefined;
}
