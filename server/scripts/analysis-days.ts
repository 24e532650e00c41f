import { DateLike, getFormatDt, getFormatDt_s, gettmonlyAMPM, getday, readDate } from '../../src/platform/dates';
import type { AttendanceDayRow, CollectionRow } from '../../src/session/rows/analysis';
import type { VisitRow } from '../../src/session/rows/visits';
import type { ExpenseMode } from '../../src/session/rows/expenses';
import { Call, Scripts } from '../call';
import {
  analysisRow,
  dayKey,
  filtered,
  groupBy,
  inOrder,
  inPeriod,
  isAttendance,
  isCall,
  isLeave,
  isSeen,
  madeRows,
  meterKm,
  ofUsers,
} from './analysis-rows';
import type { ExpenseEntry, Leg } from '../tables';

/** All entries of the requested users in the requested period. */
export const askedDays = (call: Call): VisitRow[] => ofUsers(call, inPeriod(call, madeRows(call)));

/** Like `askedDays`, but limited by the requested filters and in order of time. */
export const askedRows = (call: Call): VisitRow[] => inOrder(filtered(call, askedDays(call)));

const cents = (value: number): number => Math.round(value * 100) / 100;
const sum = (values: number[]): number => cents(values.reduce((total, value) => total + value, 0));

/** The distance to an entry, and what the user is paid for it. */
interface Way {
  km: number;
  amount: number;
}

/** By the number (SNO) of the entry at the end of each distance. */
export type Ways = Map<VisitRow['SNO'], Way>;

const legKilometres = (leg?: Leg): number | undefined =>
  leg?.manual ? Number(leg.manual) : leg?.metres === undefined ? undefined : leg.metres / 1000;

/**
 * The distances of a day's entries. The first entry has one only if a manager entered it. Kilometres that were entered
 * for the whole day are divided in proportion to the distances, or go to the first entry if there are none.
 */
function dayWays({ company }: Call, day: VisitRow[]): (number | undefined)[] {
  const legs = day.map(({ SNO }, i) => {
    const leg = company.legs[SNO ?? ''];
    return legKilometres(i ? leg : { manual: leg?.manual });
  });
  const entered = company.dayDistances[dayKey(day[0])];
  if (entered === undefined) return legs;
  const measured = legs.reduce<number>((total, km) => total + (km ?? 0), 0);
  if (!measured) return legs.map((_, i) => (i ? undefined : Number(entered)));
  return legs.map(km => km && (km * Number(entered)) / measured);
}

/**
 * The distances of whole days, by entry. Reports add them up by visit, by day and by user. So that all get the same
 * total, each entry gets the difference between the rounded sums before and after it.
 */
export function waysOf(call: Call, rows: VisitRow[]): Ways {
  const ways: Ways = new Map();
  // Leaves can be marked from anywhere, so they are no stops on the way.
  const stops = inOrder(rows.filter(row => !isLeave(row)));
  for (const [, day] of groupBy(stops, ({ USR, DT }) => `${USR}/${DT}`)) {
    const rate = rateOf(call, day[0].USR ?? '');
    let [exact, km, amount] = [0, 0, 0];
    for (const [i, way] of dayWays(call, day).entries()) {
      if (way === undefined) continue;
      exact += way;
      const [kmSoFar, amountSoFar] = [cents(exact), cents(cents(exact) * rate)];
      ways.set(day[i].SNO, { km: cents(kmSoFar - km), amount: cents(amountSoFar - amount) });
      [km, amount] = [kmSoFar, amountSoFar];
    }
  }
  return ways;
}

/** The total distance and pay of these entries, or undefined if no distance is known. */
export function travelled(ways: Ways, rows: VisitRow[]): Way | undefined {
  const known = rows.flatMap(({ SNO }) => ways.get(SNO) ?? []);
  return known.length
    ? { km: sum(known.map(({ km }) => km)), amount: sum(known.map(({ amount }) => amount)) }
    : undefined;
}

/** What a user is paid for a kilometre: their own rate, or else the company's. */
const rateOf = ({ company }: Call, name: string): number =>
  Number(company.users.find(({ USR }) => USR === name)?.login?.['user_travel_rate_km']) ||
  Number(company.login['comp_travel_rate_km']) ||
  0;

/** The rate for metered kilometres: that of the transport chosen for the day, even if it is 0, or else the user's. */
function meterRate(call: Call, { USR, TRANSPORT_MODE, TRANSPORT_MODE_RS }: VisitRow): number {
  const isKnown = Number(TRANSPORT_MODE_RS) || (TRANSPORT_MODE && TRANSPORT_MODE_RS);
  return isKnown ? Number(TRANSPORT_MODE_RS) : rateOf(call, USR ?? '');
}

const callCounts = (call: Call): object => ({
  DATA: groupBy(askedRows(call).filter(isCall), ({ USR }) => USR).map(([USER, rows]) => ({
    USER,
    USERDET: groupBy(rows, ({ DT }) => DT).map(([day, { length: CALLS }]) => ({
      DATE: getFormatDt_s(day),
      DAY: `${getday(day)} ${getFormatDt_s(day).slice(0, 2)}`,
      CALLS,
    })),
  })),
});

/** The date to show before a time, if it isn't the working day's own, as when a day ended after midnight. */
export const otherDate = (moment: DateLike, day: string): string =>
  getFormatDt(moment) === day ? '' : `${getFormatDt_s(moment)} `;

const timeOf = (moment: string | null | undefined, day: string): string =>
  moment ? otherDate(moment, day) + gettmonlyAMPM(readDate(moment)) : '';

function attendanceDay(call: Call, USR: string, rows: VisitRow[], ways: Ways): AttendanceDayRow[] {
  // A day has several starts if the user ended it too early and started it again.
  const starts = rows.filter(isAttendance);
  const [start, last] = [starts.at(0), starts.at(-1)];
  if (!start || !last) return [];
  const way = travelled(ways, rows);
  const DATE = getFormatDt(start.DT ?? '');
  return [
    {
      ...analysisRow(call, start),
      DATE,
      DT1: DATE,
      INTIME: timeOf(start.DTTM, DATE),
      OUTTIME: timeOf(last.CHECKOUTDT, DATE),
      CHECKOUTLAT: last.CHECKOUTLAT,
      CHECKOUTLONG: last.CHECKOUTLONG,
      LATLONG_DIFFMTR: start.DIST_MTR ?? 0,
      CHECKOUT_DIFFMTR: last.OUT_DIST_MTR ?? last.DIST_MTR ?? 0,
      NO_OF_CALLS: rows.filter(isCall).length,
      TOTAL_DISTANCE: way ? `${way.km} km` : null,
      CAL_DISTANCE: way?.km ?? null,
      DISTANCE_AMT: way?.amount ?? null,
      METER_RS: starts.some(({ METER_DIFF }) => METER_DIFF)
        ? sum(starts.map(row => meterKm([row]) * meterRate(call, row)))
        : null,
    },
  ];
}

function attendanceDays(call: Call): object {
  const ways = waysOf(call, askedDays(call));
  return {
    DATA: groupBy(askedRows(call), ({ USR }) => USR).map(([USER, rows]) => ({
      USER,
      USER_TR: Number(call.findUser(USER)?.login?.['user_travel_rate_km']) || 0,
      USERDET: groupBy(rows, ({ DT }) => DT).flatMap(([, day]) => attendanceDay(call, USER, day, ways)),
    })),
  };
}

/** The expenses or collections of the requested users in the requested period. */
export function expenses(call: Call, mode: ExpenseMode = 'EXPENSE'): ExpenseEntry[] {
  const seen = isSeen(call);
  const rows = call.company.expenses.filter(row => row.COLLECTION_EXPENSE === mode && seen(row.USR));
  return ofUsers(call, inPeriod(call, rows));
}

export const byCategory = (rows: ExpenseEntry[]): { CTG: string; AMT: number }[] =>
  groupBy(rows, ({ CTG }) => CTG).map(([CTG, own]) => ({ CTG, AMT: sum(own.map(({ AMT }) => AMT)) }));

/** What the users collected, at visits or separately, and what they spent, with the totals of both. */
function collection(call: Call): object {
  const atVisits: CollectionRow[] = askedRows(call)
    .filter(({ AMT }) => Number(AMT) > 0)
    .map(({ SNO, DT, PARTY, PAYMENT, AMT, RECEIPT_NO, RECEIPT_TYPE }) => ({
      DT,
      PARTY,
      PAYMENT,
      AMT,
      RECEIPT_NO: RECEIPT_NO || `R-${SNO}`,
      RECEIPT_TYPE: RECEIPT_TYPE || 'Receipt',
    }));
  const collected = expenses(call, 'COLLECTION').map<CollectionRow>(({ DT, PARTY, PYMTMODE, AMT, REMARK_TO }) => ({
    DT,
    PARTY,
    PAYMENT: PYMTMODE,
    AMT: String(AMT),
    RECEIPT_NO: REMARK_TO,
    RECEIPT_TYPE: 'Collection',
  }));
  const at = ({ DT }: CollectionRow): number => readDate(DT ?? '').getTime();
  const VISITS = [...atVisits, ...collected].sort((a, b) => at(a) - at(b));
  const EXPENSE = byCategory(expenses(call));
  return {
    VISITS,
    EXPENSE,
    EXPENSE_SUM: sum(EXPENSE.map(({ AMT }) => AMT)),
    COLLECTION: VISITS.map(({ PARTY, RECEIPT_NO, AMT }) => ({ PARTY, REMARK_TO: RECEIPT_NO, AMT })),
    COLLECTION_SUM: sum(VISITS.map(({ AMT }) => Number(AMT))),
  };
}

/** Where a user's days begin: the place of their last start or, without one, the party in the company's settings. */
function baseLocation(call: Call): object {
  const name = call.text('usr');
  if (!isSeen(call)(name)) return { STATUS: 'error', MESSAGE: 'This user is not in your team.' };
  const [base] = call.settings('FOLLOWUP ACTION').filter(({ NAME }) => NAME === 'ATTENDANCE');
  const office = call.company.parties.find(({ PARTY }) => PARTY === base?.PRODISC);
  const start = call.company.visits.findLast(row => row.USR === name && isAttendance(row) && row.CHECKINLAT);
  if (start) return { STATUS: 'success', DATA: [{ ...analysisRow(call, start), DT: '' }], LOC: 'START OF DAY' };
  if (!office) return { STATUS: 'success' };
  const { PARTY, LATITUDE, LONGITUDE } = office;
  return { STATUS: 'success', DATA: [{ USR: name, PARTY, LATITUDE, LONGITUDE }], LOC: PARTY };
}

/** A user's tasks with their ratings, and how many were on time or late. */
function performance(call: Call): object {
  const name = call.text('usr') || call.user.USR;
  if (!isSeen(call)(name)) return { ON_TIME: [], NOT_ON_TIME: [], GRAPH_DATA: [], PIE_GRAPH_DATA: [] };
  const closed = call.text('mode') !== 'PENDING';
  const rows = call.company.visits.filter(
    row => row.COMPLAINT_NO && row.ALLOCATE_TO === name && (row.FOLLOWACTION === 'CLOSE') === closed,
  );
  const late = (row: VisitRow): number => {
    const end = closed && row.CLOSE_DT ? readDate(row.CLOSE_DT).getTime() : new Date().setHours(0, 0, 0, 0);
    return Math.round((end - readDate(row.TARGET_DT ?? '').getTime()) / 86_400_000) || 0;
  };
  const delayed = rows.filter(row => late(row) > 0).length;
  const slices: [string, (days: number) => boolean][] = [
    ['Before the target', days => days < 0],
    ['On the day', days => days === 0],
    ['Up to 3 days late', days => days > 0 && days < 4],
    ['More than 3 days late', days => days > 3],
  ];
  return {
    ON_TIME: [{ CNT: rows.length - delayed }],
    NOT_ON_TIME: [{ CNT: delayed }],
    GRAPH_DATA: rows.map(row => ({
      ...row,
      OTP: '',
      NAR: row.COMPLAINT_NO,
      NAME: row.REMARKS,
      RATING: row.RATING || '0',
    })),
    PIE_GRAPH_DATA: slices
      .map(([RS, holds]) => ({ RS, CNT: rows.filter(row => holds(late(row))).length }))
      .filter(({ CNT }) => CNT),
  };
}

/** Scripts for a user's month and performance. */
export const dayScripts: Scripts = {
  'countBasedReport.php': callCounts,
  'userAttendReport.php': attendanceDays,
  'collection.php': collection,
  'baseLatLong.php': baseLocation,
  'performance.php': performance,
};
