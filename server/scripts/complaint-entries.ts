import { getDtTmNew, getFormatDt } from '../../src/platform/dates';
import type { VisitRow } from '../../src/session/rows';
import { Call } from '../call';
import { findParty, presentName } from '../party-table';
import { keepPicture } from '../services';
import { takenReceipt } from './receipts';
import { dayIsOpen } from './visit-table';
import type { WorkEntry } from '../tables';

export const refused = (message: string) => ({ status: 'Error', message });

/** Whether the user gave the complaint, works on it or is an administrator. */
export const isConcerned = ({ user }: Call, { USR, ALLOCATE_TO }: VisitRow): boolean =>
  user.agent_dealer === 'ADMIN' || [USR, ALLOCATE_TO].includes(user.USR);

export const byNumber = ({ company }: Call, number: string): VisitRow | undefined =>
  number ? company.visits.find(({ COMPLAINT_NO }) => COMPLAINT_NO === number) : undefined;

const keyOf = ({ user, text }: Call): string | undefined =>
  text('SAVE_KEY') ? `${user.USR}/${text('SAVE_KEY')}` : undefined;

/** The history entry that an earlier attempt of this save made for a complaint or milestone, if there is one. */
export function earlierEntry(call: Call, number?: string | null): WorkEntry | undefined {
  const key = keyOf(call);
  return key ? call.company.entries.find(entry => entry.key === key && entry.COMPLAINT_NO === number) : undefined;
}

/**
 * The due date of a new record without one: the day of its entry. A repeated save gets the same day again, so that it
 * doesn't overwrite a date that was changed since.
 */
export const entryDay = (call: Call): string =>
  call.earlier<VisitRow>(call.company.visits, 'SNO')?.DT ?? getFormatDt(Date.now());

/** Adds to the history what was done on a row of the visit table, with the row's present state. */
export function addEntry(call: Call, row: VisitRow, own: Partial<WorkEntry> = {}): void {
  const { company, user } = call;
  const { COMPLAINT_NO, ALLOCATE_TO, FOLLOWACTION } = row;
  if (!COMPLAINT_NO) return;
  const known = earlierEntry(call, COMPLAINT_NO);
  // The row's state isn't copied again, since a colleague may have changed it after the first attempt.
  if (known) return void Object.assign(known, own);
  const now = Date.now();
  company.entries.push({
    COMPLAINT_NO,
    DT: getFormatDt(now),
    DTTM: getDtTmNew(now),
    USR: user.USR,
    ALLOCATE_TO: ALLOCATE_TO ?? '',
    FOLLOWACTION: FOLLOWACTION ?? '',
    REMARKS: '',
    ...own,
    key: keyOf(call),
  });
}

/** Whether a row is a milestone. Its text is the milestone's name, so remarks go only into the history. */
export const isMilestone = ({ company }: Pick<Call, 'company'>, { COMPLAINT_NO: number }: VisitRow): boolean =>
  company.milestones.some(({ COMPLAINT_NO }) => COMPLAINT_NO === number);

/** Returns the row's text with a remark added below. A repeated save replaces the remark of its first attempt. */
export function remarked(call: Call, { SNO, REMARKS }: VisitRow, remark: string): string {
  const held = REMARKS ?? '';
  const save = `REMARK ${SNO}`;
  const earlier = call.noted(save);
  if (earlier === remark) return held;
  call.note(save, remark);
  const at = earlier ? `\n${held}\n`.lastIndexOf(`\n${earlier}\n`) : -1;
  if (!earlier || at < 0) return [held, remark].filter(Boolean).join('\n');
  return held.slice(0, at) + remark + held.slice(at + earlier.length);
}

const beginsWith = (text: string, own: string): boolean => `${text}\n`.startsWith(`${own}\n`);

/** The part of a complaint's text that its customer may read. The remarks below it are internal. */
export function complaintText({ company }: Pick<Call, 'company'>, { COMPLAINT_NO, REMARKS }: VisitRow): string {
  const text = REMARKS ?? '';
  const remarks = company.entries.filter(entry => entry.COMPLAINT_NO === COMPLAINT_NO && entry.REMARKS);
  // Unless somebody has corrected it, this is the text with which the complaint was registered.
  const own = company.correctedTexts[COMPLAINT_NO ?? ''] ?? remarks.at(0)?.REMARKS;
  if (own && beginsWith(text, own)) return own;
  const places = remarks.map(entry => `${text}\n`.indexOf(`\n${entry.REMARKS}\n`)).filter(at => at >= 0);
  return text.slice(0, Math.min(text.length, ...places));
}

/** Whether a line is in the first text, but not in the second. Blank lines don't count. */
const isOnlyIn = (text: string[], other: string[]) => (line: string) =>
  !!line.trim() && text.includes(line) && !other.includes(line);

/** Reduces a line to its words, since a remark that is typed again may differ in capitals and punctuation. */
const wordsOf = (line: string): string =>
  line
    .toLowerCase()
    .replace(/[^\p{L}\p{M}\p{N}]+/gu, ' ')
    .trim();

/**
 * Returns how many lines of a corrected text belong to the customer. `his` is the customer's former text, and `below`
 * are the internal remarks.
 */
function ownLines(lines: string[], his: string[], below: string[]): number {
  const remark = lines.findIndex((line, i) => i > 0 && isOnlyIn(below, his)(line));
  const above = remark < 0 ? lines : lines.slice(0, remark);
  // The first line with words always belongs to the customer.
  const known =
    Math.max(
      above.findIndex(line => !!line.trim()),
      above.findLastIndex(isOnlyIn(his, below)),
    ) + 1;
  // Remarks that stood before the first unchanged one were corrected. They aren't the customer's, either.
  return remark < 0 ? known : Math.max(known, Math.min(his.length, remark - below.indexOf(lines[remark])));
}

/**
 * Stores what the customer may read after somebody has corrected the complaint's text. Corrected remarks don't match
 * their history entries, so they are found by comparing lines. In doubt, the customer reads less.
 */
export function keepCorrected({ company }: Call, row: VisitRow, held: string, own: string): void {
  const { COMPLAINT_NO, REMARKS } = row;
  const text = REMARKS ?? '';
  if (!COMPLAINT_NO || text === held) return;
  const remarks = held.slice(own.length);
  const isOnlyAbove = text.endsWith(remarks);
  const changed = isOnlyAbove ? text.slice(0, text.length - remarks.length) : text;
  // Includes the remarks of the history, since one that was deleted from the text may have been put back.
  const [, ...told] = company.entries.filter(entry => entry.COMPLAINT_NO === COMPLAINT_NO);
  const known = [remarks.trimStart(), ...told.map(entry => entry.REMARKS)].filter(Boolean).join('\n');
  const [lines, his, below] = [changed, own, known].map(part => part.split('\n').map(wordsOf));
  company.correctedTexts[COMPLAINT_NO] =
    isOnlyAbove && !lines.some(isOnlyIn(below, his))
      ? changed
      : beginsWith(text, own)
        ? own
        : changed
            .split('\n')
            .slice(0, ownLines(lines, his, below))
            .join('\n');
}

/** Updates who closed a row and when. All code that changes FOLLOWACTION must call this afterwards. */
export function markClosing({ user }: Call, row: VisitRow): void {
  const isClosed = row.FOLLOWACTION === 'CLOSE';
  if (isClosed === !!row.CLOSE_DT) return;
  Object.assign(row, { CLOSE_USR: isClosed ? user.USR : '', CLOSE_DT: isClosed ? getFormatDt(Date.now()) : '' });
  // A reopened complaint can be rated again.
  if (!isClosed) Object.assign(row, { FEEDBACK: '0', RATING: '' });
}

/** The phone of a row's customer. The party's phone comes first, since it may have been corrected later. */
export const customerPhone = (call: Call, { PARTY, PHONE }: VisitRow): string =>
  findParty(call, PARTY)?.PHONE || PHONE || '';

/**
 * Whether a row is a complaint. Projects have none, though the numbers of their tasks may begin with "COM-", too. A
 * visit about a complaint has no number, and isn't one itself.
 */
export const isComplaint = ({ company }: Call, { COMPLAINT_NO, CURRENTCALL_TYPE }: VisitRow): boolean =>
  !!COMPLAINT_NO &&
  company.edition !== 'PROJECT' &&
  (CURRENTCALL_TYPE === 'Complaint' || COMPLAINT_NO.startsWith('COM-'));

/**
 * Refuses to close a complaint without its code. If the company requires codes, one must be sent to the customer first.
 */
export function lacksCode(call: Call, row: VisitRow): ReturnType<typeof refused> | undefined {
  const { OTP } = row;
  const isAsked = isComplaint(call, row) && call.settings('COMPLAINT_CLOSE_OTP')[0]?.NAME === 'YES';
  if (!OTP && !isAsked) return undefined;
  if (OTP && call.text('OTP') === OTP) return undefined;
  return refused("This complaint is closed with the customer's code. Please choose it again.");
}

/** Refuses a reply if somebody has closed the task in the meantime, or if it closes a complaint without the code. */
export function barred(call: Call, row: VisitRow, action: string): ReturnType<typeof refused> | undefined {
  const { user } = call;
  const { COMPLAINT_NO, CLOSE_USR, FOLLOWACTION } = row;
  if (FOLLOWACTION === 'CLOSE') {
    const isRepeated = CLOSE_USR === user.USR && (action === 'CLOSE' || !!earlierEntry(call, COMPLAINT_NO));
    return isRepeated ? undefined : refused('This task is closed already.');
  }
  return action === 'CLOSE' ? lacksCode(call, row) : undefined;
}

/** What was sold and collected, as the request tells it, in the columns of a check-in. */
export const dealt = ({ text }: Call) => ({
  PRODUCT: text('PRODUCT'),
  PAYMENT: text('PAYMENT'),
  AMT: text('AMOUNT'),
  RECEIPT_TYPE: text('RECEIPT_TYPE'),
  RECEIPT_NO: text('RECEIPT_NO'),
});

/** Stores the picture of a request, and returns its address in the column that lists and maps show. */
export const pictured = (call: Call, picture = call.text('IMG')): Pick<VisitRow, 'IMG_PATH1'> =>
  picture ? { IMG_PATH1: keepPicture(call.data, picture) } : {};

/**
 * Refuses a receipt number that another record has. The row itself needn't be checked, since all its receipts are also
 * in its history.
 */
export function lacksReceipt(call: Call, row?: VisitRow): ReturnType<typeof refused> | undefined {
  const taken = takenReceipt(call, dealt(call), row, earlierEntry(call, row?.COMPLAINT_NO));
  return taken ? refused(taken) : undefined;
}

export interface Reply {
  action: string;
  followdt: string;
  remark: string;
  closeRemark?: string;
  picture?: string;
}

/** Saves a reply to a complaint or milestone. A repeated save overwrites what its first attempt wrote. */
export function reply(call: Call, row: VisitRow, { action, followdt, remark, closeRemark, picture }: Reply): void {
  const FOLLOWACTION = action || (row.FOLLOWACTION ?? '');
  const closing = action === 'CLOSE' && { REMARK_NEW: closeRemark ?? '' };
  const earlier = earlierEntry(call, row.COMPLAINT_NO);
  const sold = dealt(call);
  // Empty values don't overwrite what others have sold or collected, unless they correct the save's first attempt.
  const told = Object.entries(sold).filter(([column, value]) => value || earlier?.[column as keyof typeof sold]);
  const noted = !isMilestone(call, row) && { REMARKS: remarked(call, row, remark) };
  // The company's form may have no date field: then the complaint's date stays.
  const moved = followdt && { FOLLOWDT: followdt };
  const written = { FOLLOWACTION, ...moved, ...Object.fromEntries(told), ...closing, ...noted };
  call.write<VisitRow>(row, `REPLY ${row.COMPLAINT_NO}`, written);
  markClosing(call, row);
  const photo = pictured(call, picture);
  Object.assign(row, photo);
  addEntry(call, row, { REMARKS: remark, IMG: photo.IMG_PATH1 ?? '', FOLLOWACTION, ...sold });
}

export interface DayMark {
  action: string;
  party: string;
  remark: string;
  /** The first and last day of a leave. Forms that ask for only one day leave out the last one. */
  from?: string;
  to?: string;
}

/** Marks the start of a working day or a leave. It is stored as a check-in at the party where days begin. */
export function markDay(call: Call, { action, party, remark, from = '', to = from }: DayMark) {
  const { company, user, text } = call;
  if (action === 'ATTENDANCE' && dayIsOpen(call)) return refused('Please Mark Timeout');
  const make = (): VisitRow => {
    const SNO = call.next('SNO');
    return { SNO, MIN_SNO: SNO, USR: user.USR };
  };
  const now = Date.now();
  const [LEAVE_FROM, LEAVE_TO] = action === 'ON LEAVE' ? [from, to] : ['', ''];
  const { DT, DTTM, INTIME } = call.earlier<VisitRow>(company.visits, 'SNO') ?? {};
  const row = call.once(company.visits, 'SNO', make, {
    DT: DT ?? getFormatDt(now),
    DTTM: DTTM ?? getDtTmNew(now),
    INTIME: INTIME ?? getDtTmNew(now).split(' ')[1],
    PARTY: presentName(call, party),
    REMARKS: remark,
    FOLLOWACTION: action,
    FOLLOWDT: DT ?? getFormatDt(now),
    CHECKINLAT: text('LATI') || text('curr_latitude'),
    CHECKINLONG: text('LNG') || text('curr_longitude'),
    LEAVE_FROM,
    LEAVE_TO,
    ...pictured(call),
  });
  const message = action === 'ON LEAVE' ? 'Leave marked successfully' : 'Attendance marked successfully';
  return { status: 'Success', message, sno: row.SNO, indbl: '' };
}
