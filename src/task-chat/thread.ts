import { dayForm, monthNames, readDate } from '../platform/dates';
import { removeDuplicates } from '../platform/rows';
import { VisitRow } from '../session/rows';
import { ChatDayGroup, ChatMessageRow, ReadMarkEntry } from './records';

/**
 * The beginning of a text. An emoji is never cut in half, since `encodeURIComponent` throws an error for half of one.
 */
export const excerpt = (text: string, length: number): string =>
  text.length > length ? `${text.slice(0, length).replace(/[\uD800-\uDBFF]$/, '')}...` : text;

/** The part of a message that a reply quotes: its author and the beginning of its text. */
export const quoteOf = ({ FROM_USR, REMARK }: ChatMessageRow): string => `${FROM_USR}\r\n${excerpt(REMARK, 80)}`;

/** The addressee of a message: the assignee if the task's creator writes it, otherwise the creator. */
export const addresseeOf = ({ USR, ALLOCATE_TO }: VisitRow, writer: string): string =>
  (USR === writer ? ALLOCATE_TO : USR) ?? '';

/**
 * All users who are notified of a task: those in copy, the assignee and the creator. A user in copy who is also one of
 * the others is listed twice, and the chat page notifies them twice.
 */
export function taskUsers({ USR, ALLOCATE_TO, FOLLOWUP_USER }: VisitRow): string[] {
  const copied = (FOLLOWUP_USER ?? '').split(',');
  return [...copied, ALLOCATE_TO === USR ? '' : ALLOCATE_TO, USR].filter(
    name => name != null && name !== '',
  ) as string[];
}

export const readMarks = (days: ChatDayGroup[]): ReadMarkEntry[] =>
  days.flatMap(({ data }) => data.map(({ SNO, CALLNO, FROM_USR, TASK_SNO }) => ({ SNO, CALLNO, FROM_USR, TASK_SNO })));

/**
 * Whether the app wrote this message to announce its author's reminder. A user's message about a colleague's reminder
 * is none.
 */
export const isReminder = ({ FROM_USR, REMARK }: Pick<ChatMessageRow, 'FROM_USR' | 'REMARK'>): boolean =>
  ['set', 'reset'].some(done => REMARK.toLowerCase().startsWith(`${FROM_USR} has ${done} a reminder `.toLowerCase()));

/** Whether a message replies to such an announcement, and so contains its text. */
function quotesReminder({ TAG_PREFIX }: ChatMessageRow): boolean {
  const [FROM_USR, REMARK = ''] = (TAG_PREFIX ?? '').split(/\r?\n/);
  return isReminder({ FROM_USR, REMARK });
}

/** The thread as a complaint's customer may see it: without the team's reminders, and without quotes of them. */
export const forCustomer = (days: ChatDayGroup[]): ChatDayGroup[] =>
  days
    .map(day => ({
      ...day,
      data: day.data
        .filter(message => !isReminder(message))
        .map(message => (quotesReminder(message) ? { ...message, TAG_PREFIX: '' } : message)),
    }))
    .filter(({ data }) => data.length);

/** Turns "05-JAN-2026" or "05-JAN-26" into "05 Jan 2026", and any other text into an empty one. */
export function formatDates(text?: string | null): string {
  const [, day, month, year] = /^(\d{1,2})-([A-Z]{3})-(\d{2}|\d{4})$/i.exec(text ?? '') ?? [];
  if (!monthNames.includes(month?.toUpperCase())) return '';
  return dayForm(`${day}-${month}-${year.length === 2 ? '20' : ''}${year}`);
}

/** The number of days since a date. Where clocks change, a day may have 23 or 25 hours. */
export const daysSince = (day: string, now = Date.now()): number =>
  Math.round((new Date(now).setHours(0, 0, 0, 0) - readDate(day).getTime()) / 86_400_000);

/** The users whose id begins with the text after the last "@". */
export function suggestedUsers(text: string, users: string[]): string[] {
  const at = text.lastIndexOf('@');
  const typed = text.slice(at + 1).toLowerCase();
  return at < 0 ? [] : removeDuplicates(users).filter(user => user.toLowerCase().startsWith(typed));
}
