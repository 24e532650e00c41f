import { getDtTmNew, getFormatDt } from '../../src/platform/dates';
import type { VisitRow } from '../../src/session/rows';
import { Call } from '../call';
import { presentName } from '../party-table';
import { keepPicture } from '../services';
import { dayIsOpen } from './visit-table';
import type { WorkEntry } from '../tables';

export const refused = (message: string) => ({ status: 'Error', message });

/** Who gave a complaint, who works on it, and administrators. */
export const isConcerned = ({ user }: Call, { USR, ALLOCATE_TO }: VisitRow): boolean =>
  user.agent_dealer === 'ADMIN' || [USR, ALLOCATE_TO].includes(user.USR);

export const byNumber = ({ company }: Call, number: string): VisitRow | undefined =>
  number ? company.visits.find(({ COMPLAINT_NO }) => COMPLAINT_NO === number) : undefined;

/** The serial that the next task takes. Forms propose theirs, so a number ahead may be taken already. */
export function nextSerial({ company }: Call): string {
  const isTaken = (serial: number): boolean =>
    company.visits.some(
      ({ COMPLAINT_NO, COMPLAINT_BLNO }) => COMPLAINT_BLNO === `${serial}` || COMPLAINT_NO?.endsWith(`-${serial}`),
    );
  let serial = (company.counters['COMPLAINT'] ?? 0) + 1;
  while (isTaken(serial)) serial++;
  return String(serial);
}

export function takeSerial(call: Call): string {
  const serial = nextSerial(call);
  call.company.counters['COMPLAINT'] = Number(serial);
  return serial;
}

/** The numbers of a new task. They begin with its type; in projects a type names a milestone there. */
export function taskNumbers(call: Call): Pick<VisitRow, 'COMPLAINT_NO' | 'COMPLAINT_BLNO'> {
  const type = call.settings('CURRENT CALL TYPE').find(({ NAME }) => NAME === call.text('currentcalltype'));
  const prefix = (call.company.edition !== 'PROJECT' && type?.PRODISC) || 'TSK';
  const COMPLAINT_BLNO = takeSerial(call);
  return { COMPLAINT_BLNO, COMPLAINT_NO: `${prefix}-${call.user.USR}-${COMPLAINT_BLNO}` };
}

/** What this save wrote down about a complaint or a milestone before, if it comes again. */
export function earlierEntry({ company, user, text }: Call, number?: string | null): WorkEntry | undefined {
  const key = text('SAVE_KEY') && `${user.USR}/${text('SAVE_KEY')}`;
  return key ? company.entries.find(entry => entry.key === key && entry.COMPLAINT_NO === number) : undefined;
}

/** Writes down what was done on a row of the visit table, with how the row stands now. */
export function addEntry(call: Call, row: VisitRow, own: Partial<WorkEntry> = {}): void {
  const { company, user, text } = call;
  const { COMPLAINT_NO, ALLOCATE_TO, FOLLOWACTION } = row;
  if (!COMPLAINT_NO) return;
  const written = { ALLOCATE_TO: ALLOCATE_TO ?? '', FOLLOWACTION: FOLLOWACTION ?? '', REMARKS: '', ...own };
  const known = earlierEntry(call, COMPLAINT_NO);
  if (known) return void Object.assign(known, written);
  const now = Date.now();
  const key = text('SAVE_KEY') ? `${user.USR}/${text('SAVE_KEY')}` : undefined;
  company.entries.push({ COMPLAINT_NO, DT: getFormatDt(now), DTTM: getDtTmNew(now), USR: user.USR, ...written, key });
}

/** Why the user can't reply so: his form may be older than what others have done since. */
export function barred(call: Call, row: VisitRow, action: string): ReturnType<typeof refused> | undefined {
  const { user, text } = call;
  const { COMPLAINT_NO, CLOSE_USR, FOLLOWACTION, OTP } = row;
  if (FOLLOWACTION === 'CLOSE') {
    const isRepeated = CLOSE_USR === user.USR && (action === 'CLOSE' || !!earlierEntry(call, COMPLAINT_NO));
    return isRepeated ? undefined : refused('This task is closed already.');
  }
  // The forms ask for the customer's code; this keeps a closing without it out as well.
  const lacksCode = action === 'CLOSE' && !!OTP && text('OTP') !== OTP;
  return lacksCode ? refused("This complaint is closed with the customer's code. Please choose it again.") : undefined;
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
  row.FOLLOWACTION = action || row.FOLLOWACTION;
  row.FOLLOWDT = followdt;
  if (action === 'CLOSE') {
    Object.assign(row, { CLOSE_DT: getFormatDt(Date.now()), CLOSE_USR: call.user.USR, REMARK_NEW: closeRemark ?? '' });
  }
  const IMG = picture ? keepPicture(call.data, picture) : '';
  if (IMG) row.IMG = IMG;
  addEntry(call, row, { REMARKS: remark, IMG });
}

export interface DayMark {
  action: string;
  party: string;
  remark: string;
  from?: string;
  to?: string;
}

/** The start of a day, or a leave, marked without a visit: a check-in at the party where days begin. */
export function markDay(call: Call, { action, party, remark, from = '', to = '' }: DayMark) {
  const { company, user, text } = call;
  if (action === 'ATTENDANCE' && dayIsOpen(call)) return refused('Please Mark Timeout');
  const make = (): VisitRow => {
    const SNO = call.next('SNO');
    return { SNO, MIN_SNO: SNO, USR: user.USR };
  };
  const now = Date.now();
  const row = call.once(company.visits, 'SNO', make, {
    DT: getFormatDt(now),
    DTTM: getDtTmNew(now),
    INTIME: getDtTmNew(now).split(' ')[1],
    PARTY: presentName(call, party),
    REMARKS: remark,
    FOLLOWACTION: action,
    FOLLOWDT: getFormatDt(now),
    CHECKINLAT: text('LATI') || text('curr_latitude'),
    CHECKINLONG: text('LNG') || text('curr_longitude'),
    LEAVE_FROM: from,
    LEAVE_TO: to,
  });
  const message = action === 'ON LEAVE' ? 'Leave marked successfully' : 'Attendance marked successfully';
  return { status: 'Success', message, sno: row.SNO, indbl: '' };
}
