import { FastifyInstance } from 'fastify';
import { getDtTm12, getFormatDt, getFormatDt_s, readDate, time12 } from '../../src/platform/dates';
import type { AnyRow, StatusReply, VisitRow } from '../../src/session/rows';
import type { TaskCountRow } from '../../src/task-chat/taskdash/task-counts';
import { Call, Scripts } from '../call';
import { chatCounts } from './chat';
import { followUp, isTask, listed } from './tasks';
import type { ChatLine, Data } from '../tables';

const dayLength = 86_400_000;
const midnight = (date?: string | null): number => readDate(date || NaN).setHours(0, 0, 0, 0);
const today = (): string => getFormatDt(Date.now());

/** The number of days from one date to another; NaN if one is missing. */
const daysBetween = (from?: string | null, to?: string | null): number =>
  Math.round((midnight(to) - midnight(from)) / dayLength);

/** The days left until a date, or the days since it was missed. The other value is null; without a date, both are. */
function daysAgainst(date: VisitRow['DT'], at: string) {
  const left = daysBetween(at, date);
  return { pending: left >= 0 ? String(left) : null, over: left < 0 ? String(-left) : null };
}

/** A task with the days until or since its dates. For a closed task, they are counted up to its closing. */
function reported(call: Call, task: VisitRow): VisitRow {
  const at = (task.FOLLOWACTION === 'CLOSE' && task.CLOSE_DT) || today();
  const [target, follow] = [daysAgainst(task.TARGET_DT, at), daysAgainst(task.FOLLOWDT, at)];
  const { MAX_CHAT_DT } = chatCounts(call, task.COMPLAINT_NO);
  const due = followUp(task);
  return {
    ...listed(call, task),
    T_PENDING_DAYS: target.pending,
    T_OVER_DAYS: target.over,
    F_PENDING_DAYS: follow.pending,
    F_OVER_DAYS: follow.over,
    MOVED_DAYS: MAX_CHAT_DT ? String(daysBetween(MAX_CHAT_DT, today())) : null,
    INACTIVE_DAYS: MAX_CHAT_DT ? null : String(daysBetween(task.DT, today())),
    SHOW_TARGETDT: task.TARGET_DT,
    SHOW_FOLLOWUPDT: task.FOLLOWDT,
    SHOWDT1: getFormatDt_s(due).slice(0, 2),
    SHOWDT2: getFormatDt_s(due).slice(3),
    SHOWTM: time12(due),
  };
}

/** The requested user, or undefined if the caller may not see them: only administrators see other users. */
export function askedUser({ user, text }: Call): string | undefined {
  const name = text('usr') || user.USR;
  return name === user.USR || user.agent_dealer === 'ADMIN' ? name : undefined;
}

const refuse: StatusReply = { STATUS: 'error', MESSAGE: 'Only an administrator sees the tasks of others.' };

export const tasksOf = ({ company }: Call, name: string): VisitRow[] =>
  company.visits.filter(row => isTask(row) && [row.USR, row.ALLOCATE_TO].includes(name));

type Within = (date?: string | null) => boolean;
export function askedRange({ text }: Call): { from: number; within: Within } {
  const [from, to] = [midnight(text('fdt')), midnight(text('tdt'))];
  return { from, within: date => midnight(date) >= from && midnight(date) <= to };
}

function statusLists(call: Call): object {
  const name = askedUser(call);
  if (!name) return refuse;
  const { within } = askedRange(call);
  const rows = tasksOf(call, name)
    .filter(({ DT }) => within(DT))
    .sort((a, b) => followUp(a).getTime() - followUp(b).getTime())
    .map(row => reported(call, row));
  const isClosed = ({ FOLLOWACTION }: VisitRow): boolean => FOLLOWACTION === 'CLOSE';
  const own = rows.filter(({ ALLOCATE_TO }) => ALLOCATE_TO === name);
  const given = rows.filter(({ ALLOCATE_TO }) => ALLOCATE_TO !== name);
  return {
    PROJECT_DATA: [...new Set(rows.map(({ PARTY }) => PARTY))].sort().map(PARTY => ({ PARTY })),
    DATA: given.filter(row => !isClosed(row)),
    PENDING_DATA: own.filter(row => !isClosed(row)),
    CLOSED_DATA: given.filter(isClosed),
    USR_CLOSED_DATA: own.filter(isClosed),
  };
}

/** The tasks to which the given chat messages belong, each with its messages. */
function withLines(call: Call, lines: ChatLine[]): VisitRow[] {
  return call.company.visits.flatMap(task => {
    const written = lines.filter(({ CALLNO }) => CALLNO === task.COMPLAINT_NO);
    const NEWCHATDET = written.map(({ REMARK }) => ({ REMARK }));
    return written.length ? [{ ...reported(call, task), NEWCHATDET }] : [];
  });
}

/** Counts the tasks that the user had when the date range began, and what happened within the range. */
function countsOf(call: Call, name: string): TaskCountRow {
  const { from, within } = askedRange(call);
  const { company } = call;
  const mine = tasksOf(call, name).filter(({ ALLOCATE_TO }) => ALLOCATE_TO === name);
  const wasOpen = ({ CLOSE_DT }: VisitRow): boolean => !CLOSE_DT || midnight(CLOSE_DT) >= from;
  const rowsOf = (chosen: (task: VisitRow) => boolean) => mine.filter(chosen).map(task => reported(call, task));
  const pending = rowsOf(task => midnight(task.DT) < from && wasOpen(task));
  const [late, inTime] = [pending.filter(row => row.T_OVER_DAYS), pending.filter(row => !row.T_OVER_DAYS)];
  const opened = rowsOf(({ DT }) => within(DT));
  const closed = rowsOf(({ CLOSE_DT }) => within(CLOSE_DT));

  const numbers = new Set(tasksOf(call, name).map(({ COMPLAINT_NO }) => COMPLAINT_NO));
  const said = company.chats.filter(({ CALLNO, at }) => numbers.has(CALLNO) && within(getFormatDt(at)));
  const [written, others] = [said.filter(line => line.FROM_USR === name), said.filter(line => line.FROM_USR !== name)];
  const read = others.filter(({ seen }) => name in seen);
  const lastRead = Math.max(0, ...company.chats.map(({ seen }) => seen[name] ?? 0));
  const reminders = company.reminders.filter(({ DT }) => within(DT));
  return {
    PENDING_CNT: pending.length,
    PENDING_OVER_CNT: late.length,
    PENDING_WITHIN_TARGET_CNT: inTime.length,
    NEW_TASK_CNT: opened.length,
    CLOSED_CNT: closed.length,
    NEW_WRITE_CNT: written.length,
    OTHER_WRITE_CNT: others.length,
    READ_CNT: read.length,
    UNREAD_CNT: others.length - read.length,
    SET_REM_CNT: reminders.filter(({ BYUSR }) => BYUSR === name).length,
    RECEIVE_REM_CNT: reminders.filter(({ TOUSR }) => (TOUSR ?? '').split(/\s*,\s*/).includes(name)).length,
    LAST_READ_DT: lastRead ? getDtTm12(lastRead) : '',
    LAST_READ_DAYS: lastRead ? daysBetween(getFormatDt(lastRead), today()) : '',
    PENDING_DATA: pending,
    PENDING_OVER_DATA: late,
    PENDING_WITHIN_TARGET_DATA: inTime,
    NEW_TASK: opened,
    CLOSED_DATA: closed,
    NEW_CHAT_DETAILS: withLines(call, written),
  };
}

/** Scripts for status lists and counts of tasks. */
export const taskReportScripts: Scripts = {
  'taskUsrMinDt.php': call => {
    const name = askedUser(call);
    if (!name) return refuse;
    const days = tasksOf(call, name).map(({ DT }) => midnight(DT));
    const range = { MINDT: getFormatDt(Math.min(...days)), MAXDT: getFormatDt(Math.max(...days)) };
    return { DATA: days.length ? [range] : [] };
  },
  'taskStatus.php': statusLists,

  'taskDashboard.php': call => {
    const USR = askedUser(call);
    return USR ? { COUNTS_DATA: [{ USR, ...countsOf(call, USR) }] } : refuse;
  },
  'taskDashAll.php': call => {
    if (call.user.agent_dealer !== 'ADMIN') return refuse;
    const team = call.company.users.filter(
      ({ ACTIVEYN, agent_dealer }) => ACTIVEYN === 'Y' && agent_dealer !== 'DEALER',
    );
    return { COUNTS_DATA: team.map(({ USR: USER }) => ({ USER, ...countsOf(call, USER) })) };
  },
};

const open = 'TARGET_DT,T_PENDING_DAYS,T_OVER_DAYS,FOLLOWDT,F_PENDING_DAYS,F_OVER_DAYS';
const closed = 'TARGET_DT,T_PENDING_DAYS,T_OVER_DAYS,CLOSE_DT,F_OVER_DAYS,RATING';
const columns = (person: string, days: string): string[] =>
  `DT,COMPLAINT_NO,${person},PARTY,REMARKS,${days}`.split(',');

/** The columns that reports show, by type of status list. */
export const statusColumns: Record<string, string[] | undefined> = {
  P: columns('USR', open),
  C: columns('USR', closed),
  A: columns('ALLOCATE_TO', open),
  AC: columns('ALLOCATE_TO', closed),
};

/**
 * Adds the mail of status lists. Its host may be reached without encryption, so the app sends it no connection string.
 * Since the sender is unknown, a user's list is mailed only to that user's own address.
 */
export function addStatusMail(app: FastifyInstance, data: Data): void {
  app.post('/mail/tesmar/taskStatusMail.php', (request, reply) => {
    const values = new URLSearchParams(String(request.body));
    const [USR, EMAIL] = [values.get('usr'), values.get('to')];
    const known = data.companies.some(({ users }) => users.some(user => user.USR === USR && user.EMAIL === EMAIL));
    if (!known || !EMAIL)
      return reply.code(403).send({ STATUS: 'error', MESSAGE: `This is not the address of ${USR}.` });
    const lines = (JSON.parse(values.get('data') ?? '[]') as AnyRow[]).map(
      ({ DT, PARTY, REMARKS, TARGET_DT }, place) => `${place + 1}. ${REMARKS} (${PARTY}), ${DT}, target ${TARGET_DT}`,
    );
    const text = [`Tasks of ${USR}`, ...lines].join('\n');
    data.outbox.unshift({ at: new Date().toISOString(), channel: 'mail', to: EMAIL, text });
    return { STATUS: 'success', MESSAGE: 'Mail sent successfully' };
  });
}
