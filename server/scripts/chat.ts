import { getDtTm12, getDtTmNew, getFormatDt } from '../../src/platform/dates';
import type { GentblRow, SaveReply, StatusReply, VisitRow } from '../../src/session/rows';
import type { ChatDayGroup, ChatSaveRequest, ReadMarkEntry, ReadStatusRow } from '../../src/task-chat/records';
import { forCustomer } from '../../src/task-chat/thread';
import { Call, changes, Scripts, words } from '../call';
import { isOpen } from '../login';
import { leadsOthers } from './admin-team';
import { isSeen } from './analysis-rows';
import { isComplaint } from './complaint-entries';
import type { ChatLine, User } from '../tables';

export const findTask = ({ company }: Call, taskNo?: string | null): VisitRow | undefined =>
  company.visits.find(({ COMPLAINT_NO }) => taskNo && COMPLAINT_NO === taskNo);

const copied = ({ FOLLOWUP_USER }: VisitRow): string[] => (FOLLOWUP_USER ?? '').split(',').filter(Boolean);

/** The users of a task: who gave it, who works on it and who is copied, each once. */
export const usersOf = (task: VisitRow): string[] => [
  ...new Set([task.USR ?? '', task.ALLOCATE_TO ?? '', ...copied(task)].filter(Boolean)),
];

/** A task with its list of copied users as the app expects it, with a comma after each name. */
export function withCopies(task: VisitRow): VisitRow {
  const FOLLOWUP_USER = copied(task)
    .map(name => `${name},`)
    .join('');
  return { ...task, FOLLOWUP_USER, FUSER: FOLLOWUP_USER };
}

/**
 * Returns the name of the calling user if they may access the task, otherwise undefined. A login gives access to the
 * tasks of the user and their team, a share link only to its own task. A complaint's link belongs to the customer, so
 * it stays valid when another user gets the complaint.
 */
export function actingOn(call: Call, task: VisitRow | undefined): string | undefined {
  if (!task) return undefined;
  const { USR } = call.user;
  const concerns = call.link
    ? task.COMPLAINT_NO === call.link && (isCustomer(call) || usersOf(task).includes(USR))
    : usersOf(task).some(isSeen(call));
  return concerns ? USR : undefined;
}

export const notYours = 'This task is not yours.';

/**
 * Whether the caller is a complaint's customer. Their link names the assigned user, who mustn't count as the reader.
 */
export const isCustomer = (call: Call): boolean => !!call.link && isComplaint(call, { COMPLAINT_NO: call.link });

const linesOf = ({ company }: Call, taskNo?: string | null): ChatLine[] =>
  company.chats.filter(({ CALLNO }) => CALLNO === taskNo);

/** The columns of task lists that tell of the chat: its messages, the unread ones, and the time of the last one. */
export function chatCounts(call: Call, taskNo?: string | null): VisitRow {
  const lines = linesOf(call, taskNo);
  return {
    CHAT_COUNT: String(lines.length),
    UNREAD: String(lines.filter(({ seen }) => !(call.user.USR in seen)).length),
    MAX_CHAT_DT: lines.length ? getFormatDt(lines[lines.length - 1].at) : '',
    MAX_DT: lines.length ? getDtTmNew(lines[lines.length - 1].at) : '',
  };
}

const dayLength = 86_400_000;

function dayName(at: number): string {
  const days = Math.round((new Date().setHours(0, 0, 0, 0) - new Date(at).setHours(0, 0, 0, 0)) / dayLength);
  return ['Today', 'Yesterday'][days] ?? new Date(at).toLocaleDateString('en', { weekday: 'long' });
}

/** A task's messages by day. */
function thread(call: Call, task: VisitRow): ChatDayGroup[] {
  const users = usersOf(task);
  const days = new Map<string, ChatDayGroup>();
  for (const { at, seen, ...line } of linesOf(call, task.COMPLAINT_NO)) {
    const dt = getFormatDt(at);
    const day = days.get(dt) ?? { dt, days: dayName(at), data: [] };
    days.set(dt, day);
    const ALL_READ = users.every(name => name === line.FROM_USR || name in seen) ? 'Y' : 'N';
    day.data.push({ ...line, ENTRYTM: getDtTm12(at).slice(12), ALL_READ, TASK_SNO: task.SNO ?? '' });
  }
  return isCustomer(call) ? forCustomer([...days.values()]) : [...days.values()];
}

/** Saves a message in the name of the calling user. Through a share link, nobody can write as another user. */
export function saveMessage(call: Call, request: ChatSaveRequest): SaveReply {
  const { CALLNO, REMARK = '', TAG_PREFIX = '', TAG_PREFIX_SNO = '' } = words(request);
  const task = findTask(call, CALLNO);
  if (!task) return { status: 'error', message: 'This task does not exist any more.' };
  const FROM_USR = actingOn(call, task);
  if (!FROM_USR || (call.link && FROM_USR !== request.FROM_USR)) return { status: 'error', message: notYours };
  if (!REMARK.trim()) return { status: 'error', message: 'The message is empty.' };
  const at = Date.now();
  const written = { CALLNO, FROM_USR, REMARK, TAG_PREFIX, TAG_PREFIX_SNO };
  const seen = isCustomer(call) ? {} : { [FROM_USR]: at };
  const newLine = (): ChatLine => ({ SNO: call.next('CHAT'), ...written, at, seen });
  call.once(call.company.chats, 'SNO', newLine, written);
  return { status: 'success' };
}

/** The messages of a task, or why the caller can't read them. */
export function readThread(call: Call, task: VisitRow | undefined): ChatDayGroup[] | object {
  if (!task) return { status: 'error', message: 'This task does not exist any more.' };
  return actingOn(call, task) ? thread(call, task) : { status1: 'No access', message: notYours };
}

/** How a user is notified of tasks, with a row for the messenger and one for WhatsApp. */
const noticeRows = ({ USR, EXPTYP, TELE_ID, WHATSAPP, PHONE }: User): GentblRow[] =>
  [...EXPTYP]
    .filter(way => 'TW'.includes(way))
    .map(way => ({ TYPE: 'TASK TELEGRAM', NAME: USR, EXPTYP: way, PRODISC: TELE_ID, PRODCONS: WHATSAPP ?? PHONE }));

/** How all users are notified of tasks, except those whose account is closed. */
export const reachable = ({ company }: Call): GentblRow[] =>
  company.users.filter(user => isOpen(user)).flatMap(noticeRows);

export function markSeen(call: Call, lines: ChatLine[], name: string): void {
  if (!isCustomer(call)) for (const { seen } of lines) seen[name] ??= Date.now();
}

const refuse = (MESSAGE: string): StatusReply => ({ STATUS: 'error', MESSAGE });

/** Marks messages as seen by the caller, or tells who has seen a message. */
export function readStatus(call: Call): StatusReply & { DATA?: ReadStatusRow[] } {
  const entries = call.text('type') === 'READSTATUS' ? [] : call.json<ReadMarkEntry[]>('data');
  const task = findTask(call, entries[0]?.CALLNO ?? call.text('callno'));
  const reader = actingOn(call, task);
  if (!task || !reader) return refuse('This task is not yours to read.');
  const lines = linesOf(call, task.COMPLAINT_NO);
  if (entries.length) {
    const marked = new Set(entries.map(({ SNO }) => SNO));
    markSeen(
      call,
      lines.filter(({ SNO }) => marked.has(SNO)),
      reader,
    );
    return { STATUS: 'success' };
  }
  const line = lines.find(({ SNO }) => SNO === call.text('tag_sno'));
  if (!line) return refuse('This message does not exist any more.');
  const others = usersOf(task).filter(name => name !== line.FROM_USR);
  return {
    STATUS: 'success',
    DATA: others.map(READBY => ({
      READBY,
      READBY_DTTM: READBY in line.seen ? getDtTm12(line.seen[READBY]) : '',
      READBY_STATUS: READBY in line.seen ? 'Y' : 'N',
    })),
  };
}

const mainTypes = ['Installation', 'Repair', 'Warranty', 'Spare part'];

/** Scripts for the task chat. */
export const chatScripts: Scripts = {
  'getvisitbysno.php': call => {
    const sno = call.text('sno');
    const task = call.company.visits.find(({ SNO }) => sno && SNO === sno) ?? findTask(call, call.text('complaint_no'));
    return task && actingOn(call, task) ? [withCopies({ ...task, OTP: '' })] : [];
  },

  'chatdet.php': call => {
    const task = findTask(call, call.json<{ CALLNO: VisitRow }>('data').CALLNO.COMPLAINT_NO);
    return readThread(call, task);
  },
  'chatsave.php': changes(call => saveMessage(call, call.json<ChatSaveRequest>('data'))),

  'telegram_gentbl.php': (call): Record<string, GentblRow[]> => {
    const rows = reachable(call);
    const { telegramMarks, users } = call.company;
    // The leaders who are notified of this user's visits.
    const hear = users
      .filter(user => leadsOthers(call.company, user) && telegramMarks[user.USR]?.includes(call.user.USR))
      .map(({ USR }) => USR);
    return {
      // The office's chats, which are notified of working days.
      'TELEGRAM CHATID': call.settings('TELEGRAM CHATID').filter(({ YREGISTER }) => YREGISTER === 'Y'),
      'TASK TELEGRAM': rows,
      TELEGRAM_USR: rows.filter(({ NAME }) => hear.includes(NAME ?? '')),
    };
  },
  'main_typ.php': () => ({ STATUS: 'success', DATA: mainTypes.map(FIELDNM => ({ FIELDNM })) }),
};
