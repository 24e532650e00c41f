import { getFormatDt, getFormatDt_s, gettmonlyAMPM, getday, readDate } from '../../src/platform/dates';
import type { AttendanceDayRow, CollectionRow } from '../../src/session/rows/analysis';
import type { VisitRow } from '../../src/session/rows/visits';
import { Call, Scripts } from '../call';
import type { ExpenseEntry } from '../demo/features/expenses';
import {
  analysisRow,
  dayKey,
  filtered,
  groupBy,
  inOrder,
  inPeriod,
  isAttendance,
  isCall,
  isSeen,
  madeRows,
  ofUsers,
} from './analysis-rows';

/** What the asked users did in the asked period, day by day. */
export const askedRows = (call: Call): VisitRow[] =>
  inOrder(filtered(call, ofUsers(call, inPeriod(call, madeRows(call)))));

const sum = (values: number[]): number => Math.round(values.reduce((total, value) => total + value, 0) * 100) / 100;

/** The kilometres of a user's day: as a manager entered them for the whole day, else leg by leg. */
export function kilometres({ company }: Call, rows: VisitRow[]): number | undefined {
  const entered = company.dayDistances[dayKey(rows[0] ?? {})];
  if (entered) return Number(entered);
  const legs = rows.map(({ SNO }) => legKilometres(company.legs[SNO ?? '']));
  const known = legs.filter(leg => leg !== undefined);
  return known.length ? sum(known) : undefined;
}

export const legKilometres = (leg?: { metres?: number; manual?: string }): number | undefined =>
  leg?.manual ? Number(leg.manual) : leg?.metres === undefined ? undefined : Math.round(leg.metres / 100) / 10;

/** What a user gets for a kilometre: the own rate before the company's. */
export const rateOf = ({ company }: Call, name: string): number =>
  Number(company.users.find(({ USR }) => USR === name)?.login?.['user_travel_rate_km']) ||
  Number(company.login['comp_travel_rate_km']) ||
  0;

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

const timeOf = (moment?: string | null): string => (moment ? gettmonlyAMPM(readDate(moment)) : '');

function attendanceDay(call: Call, USR: string, rows: VisitRow[]): AttendanceDayRow[] {
  const start = rows.find(isAttendance);
  if (!start) return [];
  const km = kilometres(call, rows);
  const DATE = getFormatDt(start.DT ?? '');
  return [
    {
      ...analysisRow(call, start),
      DATE,
      DT1: DATE,
      INTIME: timeOf(start.DTTM),
      OUTTIME: timeOf(start.CHECKOUTDT),
      LATLONG_DIFFMTR: start.DIST_MTR ?? 0,
      CHECKOUT_DIFFMTR: start.DIST_MTR ?? 0,
      NO_OF_CALLS: rows.filter(isCall).length,
      TOTAL_DISTANCE: km === undefined ? null : `${km} km`,
      CAL_DISTANCE: km ?? null,
      DISTANCE_AMT: km === undefined ? null : sum([km * rateOf(call, USR)]),
      METER_RS: start.METER_DIFF ? sum([Number(start.METER_DIFF) * rateOf(call, USR)]) : null,
    },
  ];
}

const attendanceDays = (call: Call): object => ({
  DATA: groupBy(askedRows(call), ({ USR }) => USR).map(([USER, rows]) => ({
    USER,
    USER_TR: Number(call.findUser(USER)?.login?.['user_travel_rate_km']) || 0,
    USERDET: groupBy(rows, ({ DT }) => DT).flatMap(([, day]) => attendanceDay(call, USER, day)),
  })),
});

/** What the asked users spent, or collected, in the asked period. */
function money(call: Call, kind: ExpenseEntry['COLLECTION_EXPENSE']): ExpenseEntry[] {
  const seen = isSeen(call);
  const rows = call.company.expenses.filter(({ USR, COLLECTION_EXPENSE }) => COLLECTION_EXPENSE === kind && seen(USR));
  const asked = new Set(
    ofUsers(
      call,
      inPeriod(
        call,
        rows.map(({ SNO, USR, DT }) => ({ SNO, USR, DT })),
      ),
    ).map(({ SNO }) => SNO),
  );
  return rows.filter(({ SNO }) => asked.has(SNO));
}
export const expenses = (call: Call): ExpenseEntry[] => money(call, 'EXPENSE');

export const byCategory = (rows: ExpenseEntry[]): { CTG: string; AMT: number }[] =>
  groupBy(rows, ({ CTG }) => CTG).map(([CTG, own]) => ({ CTG, AMT: sum(own.map(({ AMT }) => Number(AMT) || 0)) }));

/** What users collected, at a visit or by itself, and what they spent, each with its sum. */
function collection(call: Call): object {
  const atVisits: CollectionRow[] = askedRows(call)
    .filter(({ AMT }) => Number(AMT) > 0)
    .map(({ SNO, DT, PARTY, PAYMENT, AMT }) => ({ DT, PARTY, PAYMENT, AMT, RECEIPT_NO: `R-${SNO}` }));
  const others: CollectionRow[] = money(call, 'COLLECTION').map(({ DT, PARTY, PYMTMODE, REMARK_TO, AMT }) => ({
    ...{ DT, PARTY, AMT },
    PAYMENT: PYMTMODE,
    RECEIPT_NO: REMARK_TO,
  }));
  const VISITS = [...atVisits, ...others].map(row => ({ ...row, RECEIPT_TYPE: 'Receipt' }));
  const EXPENSE = byCategory(expenses(call));
  return {
    VISITS,
    EXPENSE,
    EXPENSE_SUM: sum(EXPENSE.map(({ AMT }) => AMT)),
    COLLECTION: VISITS.map(({ PARTY, RECEIPT_NO, AMT }) => ({ PARTY, REMARK_TO: RECEIPT_NO, AMT })),
    COLLECTION_SUM: sum(VISITS.map(({ AMT }) => Number(AMT))),
  };
}

/** Where a user's days begin: at the last start, else at the place that the company named for it. */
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

/** One user's tasks: in time or late, and how they were rated. */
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
    GRAPH_DATA: rows.map(row => ({ ...row, NAR: row.COMPLAINT_NO, NAME: row.REMARKS, RATING: row.RATING || '0' })),
    PIE_GRAPH_DATA: slices
      .map(([RS, holds]) => ({ RS, CNT: rows.filter(row => holds(late(row))).length }))
      .filter(({ CNT }) => CNT),
  };
}

/** One user's month and performance. */
export const dayScripts: Scripts = {
  'countBasedReport.php': callCounts,
  'userAttendReport.php': attendanceDays,
  'collection.php': collection,
  'baseLatLong.php': baseLocation,
  'performance.php': performance,
};
