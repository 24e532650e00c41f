import { dayForm, monthNames, readDate } from '../platform/dates';
import { removeDuplicates } from '../platform/rows';
import { VisitRow } from '../session/rows';
import { ChatDayGroup, ChatMessageRow, ReadMarkEntry } from './records';

/** The beginning of a text. Half an emoji at the cut would make the whole text unfit for a request. */
export const excerpt = (text: string, length: number): string =>
  text.length > length ? `${text.slice(0, length).replace(/[\uD800-\uDBFF]$/, '')}...` : text;

/** What a reply carries of the message that it answers. */
export const quoteOf = ({ FROM_USR, REMARK }: ChatMessageRow): string => `${FROM_USR}\r\n${excerpt(REMARK, 80)}`;

/** Who gave the task writes to who works on it; everyone else writes to who gave it. */
export const addresseeOf = ({ USR, ALLOCATE_TO }: VisitRow, writer: string): string =>
  (USR === writer ? ALLOCATE_TO : USR) ?? '';

/** Everyone who hears of a task: the copied users, who works on it, who gave it. Who stands twice hears twice. */
export function taskUsers({ USR, ALLOCATE_TO, FOLLOWUP_USER }: VisitRow): string[] {
  const copied = (FOLLOWUP_USER ?? '').split(',');
  return [...copied, ALLOCATE_TO === USR ? '' : ALLOCATE_TO, USR].filter(
    name => name != null && name !== '',
  ) as string[];
}

export const readMarks = (days: ChatDayGroup[]): ReadMarkEntry[] =>
  days.flatMap(({ data }) => data.map(({ SNO, CALLNO, FROM_USR, TASK_SNO }) => ({ SNO, CALLNO, FROM_USR, TASK_SNO })));

/** The app itself writes into the thread what somebody has to remember. Who writes of a colleague's means to be read. */
export const isReminder = ({ FROM_USR, REMARK }: Pick<ChatMessageRow, 'FROM_USR' | 'REMARK'>): boolean =>
  ['set', 'reset'].some(done => REMARK.toLowerCase().startsWith(`${FROM_USR} has ${done} a reminder `.toLowerCase()));

/** Whether a message answers such a line, and so carries its text. */
function quotesReminder({ TAG_PREFIX }: ChatMessageRow): boolean {
  const [FROM_USR, REMARK = ''] = (TAG_PREFIX ?? '').split(/\r?\n/);
  return isReminder({ FROM_USR, REMARK });
}

/** What a complaint's customer reads of its thread: what colleagues have to remember is none of his business. */
export const forCustomer = (days: ChatDayGroup[]): ChatDayGroup[] =>
  days
    .map(day => ({
      ...day,
      data: day.data
        .filter(message => !isReminder(message))
        .map(message => (quotesReminder(message) ? { ...message, TAG_PREFIX: '' } : message)),
    }))
    .filter(({ data }) => data.length);

/** "05 Jan 2026" of "05-JAN-2026" or "05-JAN-26", and nothing of any other text. */
export function formatDates(text?: string | null): string {
  const [, day, month, year] = /^(\d{1,2})-([A-Z]{3})-(\d{2}|\d{4})$/i.exec(text ?? '') ?? [];
  if (!monthNames.includes(month?.toUpperCase())) return '';
  return dayForm(`${day}-${month}-${year.length === 2 ? '20' : ''}${year}`);
}

/** Whole days since the beginning of a day. */
export const daysSince = (day: string, now = Date.now()): number =>
  Math.floor((now - readDate(day).getTime()) / 86_400_000);

/** The users whose id begins with what is typed after the last "@". */
export function suggestedUsers(text: string, users: string[]): string[] {
  const at = text.lastIndexOf('@');
  const typed = text.slice(at + 1).toLowerCase();
  return at < 0 ? [] : removeDuplicates(users).filter(user => user.toLowerCase().startsWith(typed));
}
