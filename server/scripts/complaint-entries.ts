import { getDtTmNew, getFormatDt } from '../../src/platform/dates';
import type { VisitRow } from '../../src/session/rows';
import { Call } from '../call';
import { findParty, presentName } from '../party-table';
import { keepPicture } from '../services';
import { takenReceipt } from './receipts';
import { dayIsOpen } from './visit-table';
import type { WorkEntry } from '../tables';

export const refused = (message: string) => ({ status: 'Error', message });

/** Who gave a complaint, who works on it, and administrators. */
export const isConcerned = ({ user }: Call, { USR, ALLOCATE_TO }: VisitRow): boolean =>
  user.agent_dealer === 'ADMIN' || [USR, ALLOCATE_TO].includes(user.USR);

export const byNumber = ({ company }: Call, number: string): VisitRow | undefined =>
  number ? company.visits.find(({ COMPLAINT_NO }) => COMPLAINT_NO === number) : undefined;

const keyOf = ({ user, text }: Call): string | undefined =>
  text('SAVE_KEY') ? `${user.USR}/${text('SAVE_KEY')}` : undefined;

/** What this save wrote down about a complaint or a milestone before, if it comes again. */
export function earlierEntry(call: Call, number?: string | null): WorkEntry | undefined {
  const key = keyOf(call);
  return key ? call.company.entries.find(entry => entry.key === key && entry.COMPLAINT_NO === number) : undefined;
}

/** The day of a new record: of the first time, if its save comes again. Somebody may have moved it since. */
export const entryDay = (call: Call): string =>
  call.earlier<VisitRow>(call.company.visits, 'SNO')?.DT ?? getFormatDt(Date.now());

/** Writes down what was done on a row of the visit table, with how the row stands now. */
export function addEntry(call: Call, row: VisitRow, own: Partial<WorkEntry> = {}): void {
  const { company, user } = call;
  const { COMPLAINT_NO, ALLOCATE_TO, FOLLOWACTION } = row;
  if (!COMPLAINT_NO) return;
  const known = earlierEntry(call, COMPLAINT_NO);
  // How the row stands by now may be a colleague's work.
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

/** A milestone's text is its name: there only the history has the remarks. */
export const isMilestone = ({ company }: Pick<Call, 'company'>, { COMPLAINT_NO: number }: VisitRow): boolean =>
  company.milestones.some(({ COMPLAINT_NO }) => COMPLAINT_NO === number);

/** A remark below the earlier ones. Sent again after a lost answer, it takes the place of the first time's. */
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

/** What the customer reads of his complaint. The remarks below it are meant for those who work on it. */
export function complaintText({ company }: Pick<Call, 'company'>, { COMPLAINT_NO, REMARKS }: VisitRow): string {
  const text = REMARKS ?? '';
  const remarks = company.entries.filter(entry => entry.COMPLAINT_NO === COMPLAINT_NO && entry.REMARKS);
  // Until somebody corrects it, that is what it was registered with.
  const own = company.correctedTexts[COMPLAINT_NO ?? ''] ?? remarks.at(0)?.REMARKS;
  if (own && beginsWith(text, own)) return own;
  const places = remarks.map(entry => `${text}\n`.indexOf(`\n${entry.REMARKS}\n`)).filter(at => at >= 0);
  return text.slice(0, Math.min(text.length, ...places));
}

/** Whether a line stands in one text and not in the other. Blank ones tell nothing. */
const isOnlyIn = (text: string[], other: string[]) => (line: string) =>
  !!line.trim() && text.includes(line) && !other.includes(line);

/** A remark that is typed anew has other capitals and stops. */
const wordsOf = (line: string): string =>
  line
    .toLowerCase()
    .replace(/[^\p{L}\p{M}\p{N}]+/gu, ' ')
    .trim();

/** How many lines of a corrected text are the customer's, by those that were his, and the remarks that stood below them. */
function ownLines(lines: string[], his: string[], below: string[]): number {
  const remark = lines.findIndex((line, i) => i > 0 && isOnlyIn(below, his)(line));
  const above = remark < 0 ? lines : lines.slice(0, remark);
  // The first words are always his.
  const known =
    Math.max(
      above.findIndex(line => !!line.trim()),
      above.findLastIndex(isOnlyIn(his, below)),
    ) + 1;
  // Remarks that were corrected stand above the first one that is as it was.
  return remark < 0 ? known : Math.max(known, Math.min(his.length, remark - below.indexOf(lines[remark])));
}

/**
 * Keeps what the customer reads where somebody has corrected the text and the remarks below it, which are no longer known
 * by their entries. In doubt he reads less.
 */
export function keepCorrected({ company }: Call, row: VisitRow, held: string, own: string): void {
  const { COMPLAINT_NO, REMARKS } = row;
  const text = REMARKS ?? '';
  if (!COMPLAINT_NO || text === held) return;
  const remarks = held.slice(own.length);
  const isOnlyAbove = text.endsWith(remarks);
  const changed = isOnlyAbove ? text.slice(0, text.length - remarks.length) : text;
  // One that was taken out and comes back is still a remark.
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

/** Who closed a record, and when, follows its state: whatever writes that ends with this. */
export function markClosing({ user }: Call, row: VisitRow): void {
  const isClosed = row.FOLLOWACTION === 'CLOSE';
  if (isClosed === !!row.CLOSE_DT) return;
  Object.assign(row, { CLOSE_USR: isClosed ? user.USR : '', CLOSE_DT: isClosed ? getFormatDt(Date.now()) : '' });
  // What is closed anew is rated anew.
  if (!isClosed) Object.assign(row, { FEEDBACK: '0', RATING: '' });
}

/** The phone of a record's customer. It may have been corrected since. */
export const customerPhone = (call: Call, { PARTY, PHONE }: VisitRow): string =>
  findParty(call, PARTY)?.PHONE || PHONE || '';

/**
 * Projects have none: there a number begins with the short name of its project, whatever that is. A visit about one has no
 * number.
 */
export const isComplaint = ({ company }: Call, { COMPLAINT_NO, CURRENTCALL_TYPE }: VisitRow): boolean =>
  !!COMPLAINT_NO &&
  company.edition !== 'PROJECT' &&
  (CURRENTCALL_TYPE === 'Complaint' || COMPLAINT_NO.startsWith('COM-'));

/** A complaint that has a code is closed with it, and one that has none yet gets it first where the company wants that. */
export function lacksCode(call: Call, row: VisitRow): ReturnType<typeof refused> | undefined {
  const { OTP } = row;
  const isAsked = isComplaint(call, row) && call.settings('COMPLAINT_CLOSE_OTP')[0]?.NAME === 'YES';
  if (!OTP && !isAsked) return undefined;
  if (OTP && call.text('OTP') === OTP) return undefined;
  return refused("This complaint is closed with the customer's code. Please choose it again.");
}

/** Why the user can't reply so: his form may be older than what others have done since. */
export function barred(call: Call, row: VisitRow, action: string): ReturnType<typeof refused> | undefined {
  const { user } = call;
  const { COMPLAINT_NO, CLOSE_USR, FOLLOWACTION } = row;
  if (FOLLOWACTION === 'CLOSE') {
    const isRepeated = CLOSE_USR === user.USR && (action === 'CLOSE' || !!earlierEntry(call, COMPLAINT_NO));
    return isRepeated ? undefined : refused('This task is closed already.');
  }
  return action === 'CLOSE' ? lacksCode(call, row) : undefined;
}

/** What was sold and collected on the way, in the columns of a check-in. */
export const dealt = ({ text }: Call) => ({
  PRODUCT: text('PRODUCT'),
  PAYMENT: text('PAYMENT'),
  AMT: text('AMOUNT'),
  RECEIPT_TYPE: text('RECEIPT_TYPE'),
  RECEIPT_NO: text('RECEIPT_NO'),
});

/** A picture, in the column from which lists and maps show it. */
export const pictured = (call: Call, picture = call.text('IMG')): Pick<VisitRow, 'IMG_PATH1'> =>
  picture ? { IMG_PATH1: keepPicture(call.data, picture) } : {};

/**
 * Why the receipt can't be written: another record has its number. The row itself doesn't count, since the receipts of all
 * who worked on it stand in its entries.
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

/** A reply to a complaint or a milestone. The same save sent again writes over its first time. */
export function reply(call: Call, row: VisitRow, { action, followdt, remark, closeRemark, picture }: Reply): void {
  const FOLLOWACTION = action || (row.FOLLOWACTION ?? '');
  const closing = action === 'CLOSE' && { REMARK_NEW: closeRemark ?? '' };
  const earlier = earlierEntry(call, row.COMPLAINT_NO);
  const sold = dealt(call);
  // Who has collected nothing leaves what others have, unless the first time of his save has told something.
  const told = Object.entries(sold).filter(([column, value]) => value || earlier?.[column as keyof typeof sold]);
  const noted = !isMilestone(call, row) && { REMARKS: remarked(call, row, remark) };
  // Where the company asks for no date, the one that the complaint has stays.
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
  /** The days of a leave; a form that asks for one day alone has no last one. */
  from?: string;
  to?: string;
}

/** The start of a day, or a leave, marked without a visit: a check-in at the party where days begin. */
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
