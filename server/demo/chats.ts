import { getFormatDt, readDate } from '../../src/platform/dates';
import type { ReminderRow, VisitRow } from '../../src/session/rows';
import type { ChatLine } from '../tables';

/** The author, the text, the minutes since the message before, and the position of the quoted message. */
type Line = [author: 'by' | 'to' | 'cc', text: string, pause: number, quoted?: number];

/** The messages about some kinds of work, by the text of the task. */
const talks: Record<string, Line[]> = {
  'Fix pump at west gate': [
    ['to', 'Spare part is in stock, I can be there at four.', 12],
    ['by', 'Good. Please send a photo when it runs.', 2],
    ['cc', 'The gate key is with the guard.', 146, 0],
    ['by', 'ok', 1],
    ['to', 'It runs again. The old seal was worn out, I took it along for the claim.', 1520],
    ['by', 'Thanks. Keep the seal until the dealer has seen it.', 34, 4],
  ],
  'Send quotation for 40 pcs': [
    ['by', 'The customer asks for the <b>short</b> form, one page only.', 25],
    ['to', 'Will do. Which rate applies, last year’s or the new one?', 8],
    ['by', 'The new one. Freight is extra.', 3, 1],
    ['to', 'Sent by mail at noon, they will answer on Monday.', 1310],
  ],
  'Collect pending cheque': [
    ['to', 'Nobody at the office today. The neighbour says they open at 10.', 40],
    ['by', 'Please try again tomorrow, and call before you leave.', 15],
    ['to', 'Called twice, no answer yet.', 1405],
  ],
};
const shortTalk: Line[] = [
  ['by', 'Can you finish this by the target date?', 30],
  ['to', 'Yes, I have planned it.', 12],
];

const minute = 60_000;

/** The chats of the demo's tasks. The last message of each is unread. */
export function demoChats(tasks: VisitRow[]): ChatLine[] {
  const lines: ChatLine[] = [];
  tasks.forEach((task, place) => {
    // A task that users gave to themselves has no chat.
    if (task.USR === task.ALLOCATE_TO) return;
    const talk = talks[task.REMARKS ?? ''] ?? (place % 2 ? shortTalk : []);
    const names = { by: task.USR ?? '', to: task.ALLOCATE_TO ?? '', cc: task.FOLLOWUP_USER?.split(',')[0] || 'ADMIN' };
    const first = lines.length;
    let at = readDate(task.DT ?? '').setHours(9, place % 50);
    talk.forEach(([author, REMARK, pause, quoted], i) => {
      at += pause * minute;
      if (at > Date.now()) return;
      const quote = quoted === undefined ? undefined : lines[first + quoted];
      const readers = i < talk.length - 1 ? Object.values(names) : [names[author]];
      lines.push({
        SNO: String(lines.length + 1),
        CALLNO: task.COMPLAINT_NO ?? '',
        FROM_USR: names[author],
        REMARK,
        TAG_PREFIX: quote ? `${quote.FROM_USR}\r\n${quote.REMARK}` : '',
        TAG_PREFIX_SNO: quote?.SNO ?? '',
        at,
        seen: Object.fromEntries(readers.map(name => [name, at + 5 * minute])),
      });
    });
  });
  return lines;
}

/** One reminder for each of the first open tasks, in turn for yesterday, today and tomorrow. */
export const demoReminders = (tasks: VisitRow[]): ReminderRow[] =>
  tasks
    .filter(({ FOLLOWACTION }) => FOLLOWACTION !== 'CLOSE')
    .slice(0, 24)
    .map((task, i) => ({
      SNO: String(i + 1),
      DT: getFormatDt(Date.now() + ((i % 3) - 1) * 24 * 60 * minute),
      TM: `${String(9 + (i % 8)).padStart(2, '0')}:30`,
      REMARKS: ['Call before you leave', 'Take the spare part along', 'Ask for the signed copy'][i % 3],
      BYUSR: task.USR,
      TOUSR: task.ALLOCATE_TO,
      PERIOD: task.COMPLAINT_NO,
      TASKREM: task.REMARKS,
    }));
