import { getFormatDt, gettmonlyAMPM, readDate } from '../../src/platform/dates';
import type { MapRow } from '../../src/session/rows/analysis';
import type { VisitRow } from '../../src/session/rows/visits';
import { Call } from '../call';
import { ledBy } from './admin-team';
import { byWorkingDay } from './working-day';

/** Tells whose work the caller may see: their own and that of their team. Administrators see everybody's. */
export const isSeen = ({ company, user }: Call): ((name?: string | null) => boolean) => {
  const team = [user.USR, ...ledBy(company, user.USR)];
  return user.agent_dealer === 'ADMIN' ? () => true : name => team.includes(name ?? '');
};

/** The entries that the caller or their team made, were given or are copied on. */
export function seenRows(call: Call): VisitRow[] {
  const rows = byWorkingDay(call.company.visits);
  if (call.user.agent_dealer === 'ADMIN') return rows;
  const seen = isSeen(call);
  return rows.filter(({ USR, ALLOCATE_TO, FOLLOWUP_USER }) =>
    [USR, ALLOCATE_TO, ...(FOLLOWUP_USER ?? '').split(',')].some(seen),
  );
}

/** Splits a list of names that arrives plain or quoted for SQL. A quoted name may contain a comma. */
export const namesIn = (list: string): string[] =>
  [...list.matchAll(/'(.*?)'(?=\s*(?:,|$))|([^',]+)/g)]
    .map(([, quoted, plain]) => (quoted ?? plain).trim())
    .filter(Boolean);

const dayOf = (date?: string | null): number => (date ? readDate(date).getTime() : NaN);

/** The rows between the requested dates. A missing date sets no limit. */
export function inPeriod<T extends Dated>({ text }: Call, rows: T[]): T[] {
  const [from, to] = [text('fdt'), text('tdt')].map(dayOf);
  return rows
    .map(row => (isLeave(row) ? onLeave(row, from, to) : row))
    .filter(({ DT }) => {
      const day = readDate(DT ?? '').getTime();
      return !(day < from) && !(day > to);
    });
}

type Dated = Pick<VisitRow, 'DT' | 'FOLLOWACTION' | 'LEAVE_FROM' | 'LEAVE_TO'>;

/**
 * Gives a leave the date of its first day within the period. If it has none there, it keeps the date on which it was
 * marked. Its amount is removed: the form may ask for one, but a leave collects nothing.
 */
function onLeave<T extends Dated>(row: T, from: number, to: number): T {
  const [first, last] = [dayOf(row.LEAVE_FROM), dayOf(row.LEAVE_TO || row.LEAVE_FROM)];
  const day = Math.max(first, from || first);
  return { ...row, AMT: '', ...(day <= last && !(day > to) && { DT: getFormatDt(day) }) };
}

/** The entries that the caller and their team made themselves. */
export function madeRows(call: Call): VisitRow[] {
  const seen = isSeen(call);
  return byWorkingDay(call.company.visits).filter(({ USR }) => seen(USR));
}

/** Whether a leader asks for the whole team: the request then has `subadmin` and only the leader's own name. */
export const asksTeam = ({ text, user }: Call): boolean => text('subadmin') === 'Y' && text('visituser') === user.USR;

/** The rows of the users whom the request names. Without a name, or with "ALL", all rows are returned. */
export function ofUsers<T extends Pick<VisitRow, 'USR'>>(call: Call, rows: T[]): T[] {
  const { text } = call;
  if (asksTeam(call)) return rows;
  const names = namesIn(text('visituser')).map(name => name.toUpperCase());
  if (!names.length || names.includes('ALL')) return rows;
  return rows.filter(({ USR }) => names.includes((USR ?? '').toUpperCase()));
}

/** Filters rows by the tags (call types) and follow-up actions in the request. */
export function filtered({ text }: Call, rows: VisitRow[]): VisitRow[] {
  const [tags, actions] = [namesIn(text('calltypefltr')), namesIn(text('followupfltr'))];
  return rows.filter(
    ({ CURRENTCALL_TYPE, FOLLOWACTION }) =>
      (!tags.length || tags.includes(CURRENTCALL_TYPE ?? '')) &&
      (!actions.length || actions.includes(FOLLOWACTION ?? '')),
  );
}

export const isAttendance = ({ FOLLOWACTION }: VisitRow): boolean => FOLLOWACTION === 'ATTENDANCE';
/** The kilometres by the vehicle's meter, added up, since a day can be started more than once. */
export const meterKm = (rows: VisitRow[]): number =>
  rows.filter(isAttendance).reduce((total, { METER_DIFF }) => total + (Number(METER_DIFF) || 0), 0);
export const isLeave = ({ FOLLOWACTION }: Pick<VisitRow, 'FOLLOWACTION'>): boolean => FOLLOWACTION === 'ON LEAVE';
/** Whether an entry is work for a party, and not a working day or a leave. */
export const isCall = (row: VisitRow): boolean => !isAttendance(row) && !isLeave(row);

/** Adds the dates of a leave to its remark, since lists show it on one day only. */
function withPeriod(row: VisitRow): string | null | undefined {
  const { REMARKS, LEAVE_FROM, LEAVE_TO } = row;
  if (!isLeave(row) || !LEAVE_FROM) return REMARKS;
  const days = [...new Set([LEAVE_FROM, LEAVE_TO || LEAVE_FROM])];
  return `${REMARKS} (${days.join(' to ')})`;
}

/** An entry as analysis lists and the map show it, without its closing code, which only the customer may know. */
export function analysisRow({ company }: Call, row: VisitRow): VisitRow & MapRow {
  const leg = company.legs[row.SNO ?? ''];
  return {
    ...row,
    OTP: '',
    ...(isAttendance(row) && { PARTY: 'Start of Day', FLAT_IMG_EXISTS: 'Y' }),
    REMARKS: withPeriod(row),
    FOLLOWUPDT: row.FOLLOWDT,
    FOLLOWUPACTION: row.FOLLOWACTION,
    CHAT_COUNT: row.CHAT_CNT ?? '0',
    LATITUDE: row.CHECKINLAT ?? null,
    LONGITUDE: row.CHECKINLONG ?? null,
    TMS: row.INTIME && row.DTTM ? gettmonlyAMPM(readDate(row.DTTM)) : '',
    IMG: row.IMG_PATH1 ?? '',
    DIST_MTR: leg?.metres === undefined ? null : String(leg.metres),
    MANUAL_DISTANCE: leg?.manual ?? null,
    MANUAL_TOTAL_KM: company.dayDistances[dayKey(row)] ?? null,
  };
}

export const dayKey = ({ USR, DT }: VisitRow): string => `${USR}/${DT ? getFormatDt(DT) : ''}`;

/** Groups rows by a key, in the order in which the keys first occur. */
export function groupBy<T>(rows: T[], keyOf: (row: T) => string | null | undefined): [key: string, rows: T[]][] {
  const groups = new Map<string, T[]>();
  for (const row of rows) {
    const key = keyOf(row) ?? '';
    const held = groups.get(key);
    if (held) held.push(row);
    else groups.set(key, [row]);
  }
  return [...groups];
}

/** Sorts entries by their time, or by their day if they have none. */
export const inOrder = (rows: VisitRow[]): VisitRow[] => {
  // A leave that was marked on another day is sorted by its own date, not by the time when it was marked.
  const isApart = (row: VisitRow): boolean => isLeave(row) && !row.DTTM?.startsWith(row.DT ?? '');
  const at = new Map(rows.map(row => [row, dayOf((!isApart(row) && row.DTTM) || row.DT)]));
  return [...rows].sort((a, b) => (at.get(a) ?? 0) - (at.get(b) ?? 0));
};
