import { getFormatDt, gettmonlyAMPM, readDate } from '../../src/platform/dates';
import type { MapRow } from '../../src/session/rows/analysis';
import type { VisitRow } from '../../src/session/rows/visits';
import { Call } from '../call';
import { ledBy } from './admin-team';
import { byWorkingDay } from './working-day';

/** Whose work the caller may see: the own, and that of the users whom they lead. An administrator sees everybody's. */
export const isSeen = ({ company, user }: Call): ((name?: string | null) => boolean) => {
  const team = [user.USR, ...ledBy(company, user.USR)];
  return user.agent_dealer === 'ADMIN' ? () => true : name => team.includes(name ?? '');
};

/** Entries that the caller or their team made, were given, or hear of. */
export function seenRows(call: Call): VisitRow[] {
  const rows = byWorkingDay(call.company.visits);
  if (call.user.agent_dealer === 'ADMIN') return rows;
  const seen = isSeen(call);
  return rows.filter(({ USR, ALLOCATE_TO, FOLLOWUP_USER }) =>
    [USR, ALLOCATE_TO, ...(FOLLOWUP_USER ?? '').split(',')].some(seen),
  );
}

/** The names of a list that arrives plain or quoted for SQL. A name in quotes may hold a comma. */
export const namesIn = (list: string): string[] =>
  [...list.matchAll(/'(.*?)'(?=\s*(?:,|$))|([^',]+)/g)]
    .map(([, quoted, plain]) => (quoted ?? plain).trim())
    .filter(Boolean);

const dayOf = (date?: string | null): number => (date ? readDate(date).getTime() : NaN);

/** The rows of the asked period; an end that is left open bounds nothing. */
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
 * A leave stands on the first of its days that was asked for, and where none was, on the day on which it was marked. It
 * collects nothing, though its form may ask for an amount.
 */
function onLeave<T extends Dated>(row: T, from: number, to: number): T {
  const [first, last] = [dayOf(row.LEAVE_FROM), dayOf(row.LEAVE_TO || row.LEAVE_FROM)];
  const day = Math.max(first, from || first);
  return { ...row, AMT: '', ...(day <= last && !(day > to) && { DT: getFormatDt(day) }) };
}

/** What the caller and their team did themselves. */
export function madeRows(call: Call): VisitRow[] {
  const seen = isSeen(call);
  return byWorkingDay(call.company.visits).filter(({ USR }) => seen(USR));
}

/** Who leads a team and says so with nobody's name but the own asks for all of them. */
export const asksTeam = ({ text, user }: Call): boolean => text('subadmin') === 'Y' && text('visituser') === user.USR;

/** The rows of the users that the request names; "ALL", or no name, leaves all of them. */
export function ofUsers<T extends Pick<VisitRow, 'USR'>>(call: Call, rows: T[]): T[] {
  const { text } = call;
  if (asksTeam(call)) return rows;
  const names = namesIn(text('visituser')).map(name => name.toUpperCase());
  if (!names.length || names.includes('ALL')) return rows;
  return rows.filter(({ USR }) => names.includes((USR ?? '').toUpperCase()));
}

/** The tags and the follow-up actions that the user filters by. */
export function filtered({ text }: Call, rows: VisitRow[]): VisitRow[] {
  const [tags, actions] = [namesIn(text('calltypefltr')), namesIn(text('followupfltr'))];
  return rows.filter(
    ({ CURRENTCALL_TYPE, FOLLOWACTION }) =>
      (!tags.length || tags.includes(CURRENTCALL_TYPE ?? '')) &&
      (!actions.length || actions.includes(FOLLOWACTION ?? '')),
  );
}

export const isAttendance = ({ FOLLOWACTION }: VisitRow): boolean => FOLLOWACTION === 'ATTENDANCE';
/** The kilometres by the meter, over all starts of a day. */
export const meterKm = (rows: VisitRow[]): number =>
  rows.filter(isAttendance).reduce((total, { METER_DIFF }) => total + (Number(METER_DIFF) || 0), 0);
export const isLeave = ({ FOLLOWACTION }: Pick<VisitRow, 'FOLLOWACTION'>): boolean => FOLLOWACTION === 'ON LEAVE';
/** Something done for a party, not a mark of the working day. */
export const isCall = (row: VisitRow): boolean => !isAttendance(row) && !isLeave(row);

/** A leave stands under one day, so its remark tells for which days. */
function withPeriod(row: VisitRow): string | null | undefined {
  const { REMARKS, LEAVE_FROM, LEAVE_TO } = row;
  if (!isLeave(row) || !LEAVE_FROM) return REMARKS;
  const days = [...new Set([LEAVE_FROM, LEAVE_TO || LEAVE_FROM])];
  return `${REMARKS} (${days.join(' to ')})`;
}

/** A row as the analysis lists and the map show it. The code that closes it is its customer's. */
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

/** Rows by what they have in common, in the order of their first one. */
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

/** By day, then by the time of day. */
export const inOrder = (rows: VisitRow[]): VisitRow[] => {
  // A leave may have been marked on another day.
  const isApart = (row: VisitRow): boolean => isLeave(row) && !row.DTTM?.startsWith(row.DT ?? '');
  const at = new Map(rows.map(row => [row, dayOf((!isApart(row) && row.DTTM) || row.DT)]));
  return [...rows].sort((a, b) => (at.get(a) ?? 0) - (at.get(b) ?? 0));
};
