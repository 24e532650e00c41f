import type { SaveReply, StatusReply } from '../../src/session/rows';
import type {
  MappedUser,
  MappingReply,
  MarkedUserRow,
  SubadminReply,
  TelegramGroup,
} from '../../src/session/rows/dashboard';
import { Call, changes, Scripts } from '../call';
import { isOpen } from '../login';
import { forgetCopiedPhone, isAdmin, refused } from './admin-accounts';
import { leadsOthers, ledBy } from './admin-team';
import type { Company, User } from '../tables';

const word = (value: unknown): string => `${(value as string | null) ?? ''}`.trim();
const onlyAdmins = 'Only administrators can do this.';

function userRow({ subadmins }: Company, user: User): MarkedUserRow {
  const marked = Object.hasOwn(subadmins, user.USR);
  return {
    USR: user.USR,
    NAME: user.USR,
    PHONE: user.PHONE,
    // An expired account counts as inactive, so that nobody gives it work.
    ACTIVEYN: isOpen(user) ? 'Y' : 'N',
    AGENT_DEALER: user.agent_dealer,
    MARKSUBADMIN: marked ? 'Y' : 'N',
    MARKSUBADMINTF: marked,
    EXPTYP: user.EXPTYP,
    TELE_ID: user.TELE_ID,
    PRODCONS: user.WHATSAPP ?? user.PHONE,
    OTHREG: user.EMAIL,
  };
}

function saveMarks(call: Call): StatusReply {
  const { company } = call;
  for (const row of call.json<MarkedUserRow[]>('data')) {
    const user = call.findUser(word(row.USR));
    if (!user) continue;
    const letters = word(row.EXPTYP).toUpperCase();
    const [PHONE, whatsapp] = [word(row.PHONE), word(row.PRODCONS)];
    forgetCopiedPhone(user);
    // Without a separate WhatsApp number, the form has the phone in both fields. If only the phone was changed,
    // WhatsApp follows.
    const moves = !!PHONE && user.WHATSAPP === undefined && whatsapp === user.PHONE;
    Object.assign(user, {
      PHONE,
      EXPTYP: [...'TWM'].filter(way => letters.includes(way)).join(''),
      TELE_ID: word(row.TELE_ID),
      WHATSAPP: moves || whatsapp === PHONE ? undefined : whatsapp,
      EMAIL: word(row.OTHREG),
    });
    if (user.agent_dealer === 'ADMIN' || row.MARKSUBADMIN !== 'Y') Reflect.deleteProperty(company.subadmins, user.USR);
    else company.subadmins[user.USR] = ledBy(company, user.USR);
  }
  return { STATUS: 'success' };
}

function mapUser(call: Call): StatusReply {
  const { subadmins } = call.company;
  const [leader, user] = [call.text('subadmin'), call.text('user')];
  if (!Object.hasOwn(subadmins, leader)) return refused(`${leader} is no sub-admin.`);
  if (!call.findUser(user) || user === leader) return refused(`${user} can’t be mapped to ${leader}.`);
  if (subadmins[leader].includes(user)) return { STATUS: 'exists' };
  subadmins[leader].push(user);
  return { STATUS: 'success' };
}

function mapping({ company: { subadmins } }: Call): MappingReply {
  const rows = Object.entries(subadmins).filter(([, users]) => users.length);
  const MAPPED_USER = rows.map(([NAME, users]) => ({ NAME, PRODISC: users.join(',') }));
  return { STATUS: 'success', MAPPED_USER: MAPPED_USER.length ? MAPPED_USER : 0 };
}

function ownTeam({ company, user }: Call): SubadminReply {
  if (!Object.hasOwn(company.subadmins, user.USR)) return { STATUS: 'NOT EXISTS' };
  return {
    STATUS: 'EXISTS',
    USERS: ledBy(company, user.USR)
      .map(name => `'${name}'`)
      .join(','),
  };
}

const subadminModes: Record<string, (call: Call) => StatusReply> = {
  CHECKSUBADMIN: ownTeam,
  VIEW_MAPPING: mapping,
  SAVE_SUBADMIN: call => (isAdmin(call) ? saveMarks(call) : refused(onlyAdmins)),
  SAVE_USER: call => (isAdmin(call) ? mapUser(call) : refused(onlyAdmins)),
};

function removeUsers(call: Call): SaveReply {
  const leader = call.text('subadmin');
  if (!isAdmin(call)) return { status: 'ERROR', message: onlyAdmins };
  if (!Object.hasOwn(call.company.subadmins, leader)) return { status: 'ERROR', message: `${leader} is no sub-admin.` };
  const removed = call.json<MappedUser[]>('users').filter(({ MARKUSERYN }) => MARKUSERYN === 'N');
  const left = ledBy(call.company, leader).filter(name => !removed.some(({ USER }) => USER === name));
  call.company.subadmins[leader] = left;
  return { status: 'SUCCESS', message: 'Updated Successfully.' };
}

/** For each leader, all other users, and whether the leader is notified of their visits by messenger. */
function telegramGroups({ company }: Call): TelegramGroup[] {
  const leaders = company.users.filter(user => leadsOthers(company, user));
  return leaders.map(({ USR: SUB, agent_dealer }) => ({
    SUB,
    AGENT_DEALER: agent_dealer,
    USER_S: company.users
      .filter(({ USR }) => USR !== SUB)
      .map(({ USR }) => ({ USR, STATUSTF: company.telegramMarks[SUB]?.includes(USR) ?? false })),
  }));
}

function saveTelegram(call: Call): StatusReply {
  if (!isAdmin(call)) return refused(onlyAdmins);
  for (const { SUB, USER_S } of call.json<TelegramGroup[]>('DATA')) {
    if (!call.findUser(SUB)) continue;
    call.company.telegramMarks[SUB] = USER_S.filter(({ STATUSTF }) => STATUSTF).map(({ USR }) => USR);
  }
  return { STATUS: 'success' };
}

/** Scripts for sub-admins, their teams, and how users are notified. */
export const markingScripts: Scripts = {
  /** The type "VIEW" lists all users. Everybody may see them, since pickers and lists of people need them. */
  'subadmin.php': changes(
    call => {
      const { company, text } = call;
      const type = text('type');
      if (Object.hasOwn(subadminModes, type)) return subadminModes[type](call);
      return { STATUS: 'success', DATA: company.users.map(user => userRow(company, user)) };
    },
    ({ text }) => text('type').startsWith('SAVE'),
  ),
  'removeusermap.php': changes(removeUsers),
  'telegram_admin.php': call => ({ STATUS: 'success', DATA: telegramGroups(call) }),
  'telegram_adminsave.php': changes(saveTelegram),
};
