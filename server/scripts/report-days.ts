import { getDtTm12, readDate } from '../../src/platform/dates';
import type { ReportDayBlock, ReportGroup, ReportUserBlock, ReportVisitRow } from '../../src/session/rows/analysis';
import type { VisitRow } from '../../src/session/rows/visits';
import { Call, Scripts } from '../call';
import { ledBy } from './admin-team';
import { askedDays, askedRows, byCategory, expenses, travelled, Ways, waysOf } from './analysis-days';
import {
  analysisRow,
  asksTeam,
  groupBy,
  inOrder,
  inPeriod,
  isCall,
  isLeave,
  isSeen,
  madeRows,
  meterKm,
  namesIn,
} from './analysis-rows';
import type { ExpenseEntry } from '../tables';

/** An entry as reports show it, with the distance to it in kilometres and what the user is paid for that. */
function reportRow(call: Call, row: VisitRow, ways: Ways): ReportVisitRow {
  const way = ways.get(row.SNO);
  return {
    ...analysisRow(call, row),
    DEVICEDT: getDtTm12(row.DTTM || row.DT || ''),
    DIST_MTR: way?.km ?? null,
    DISTANCE_AMT: way?.amount || null,
    RECEIPT_NO: row.AMT ? row.RECEIPT_NO || `R-${row.SNO}` : '',
    RECEIPT_TYPE: row.AMT ? row.RECEIPT_TYPE || 'Receipt' : '',
  };
}

/** Report rows for any selection of entries. Distances are still taken from whole days, with all entries in between. */
export function reportRows(call: Call, rows: VisitRow[]): ReportVisitRow[] {
  const ways = waysOf(call, inPeriod(call, madeRows(call)));
  return inOrder(rows).map(row => reportRow(call, row, ways));
}

/** One user's days, with their entries and expenses. Days that have only expenses are included. */
function dayBlocks(call: Call, rows: VisitRow[], ways: Ways, spent: ExpenseEntry[] = []): ReportDayBlock[] {
  const days = groupBy<VisitRow | ExpenseEntry>([...rows, ...spent], ({ DT }) => DT);
  const at = (day: string): number => readDate(day).getTime();
  return days
    .sort(([a], [b]) => at(a) - at(b))
    .map(([DT]) => ({
      DT,
      DETAILS: rows.filter(row => row.DT === DT).map(row => reportRow(call, row, ways)),
      EXPENSES: byCategory(spent.filter(entry => entry.DT === DT)),
    }));
}

function userBlocks(call: Call, spent: ExpenseEntry[] = []): ReportUserBlock[] {
  const ways = waysOf(call, askedDays(call));
  const rows = askedRows(call);
  const of = <T extends { USR?: string | null }>(all: T[]) => new Map(groupBy(all, ({ USR }) => USR));
  const [made, paid] = [of(rows), of(spent)];
  return [...new Set([...made.keys(), ...paid.keys()])].map(USR => ({
    USR,
    USRDET: dayBlocks(call, made.get(USR) ?? [], ways, paid.get(USR)),
  }));
}

const isAdmin = ({ user }: Call): boolean => user.agent_dealer === 'ADMIN';
const namesNobody = ({ text }: Call): boolean => ['', 'ALL'].includes(namesIn(text('visituser')).join());

/** The users' days with their expenses. Expenses have no tag and no follow-up, so a filter by these leaves them out. */
const withExpenses = (call: Call): ReportUserBlock[] =>
  userBlocks(call, call.text('calltypefltr') || call.text('followupfltr') ? [] : expenses(call));

/**
 * The day-end report. Administrators who ask for all users get them in groups: one for each sub-admin with their team,
 * and one for all others.
 */
function dayEnd(call: Call): { DATA: (ReportUserBlock | ReportGroup)[] } {
  const users = withExpenses(call);
  if (!isAdmin(call) || !namesNobody(call)) return { DATA: users };
  const leaders = call.company.users.map(({ USR }) => USR).filter(name => ledBy(call.company, name).length);
  const leaderOf = ({ USR }: ReportUserBlock): string =>
    leaders.find(name => name === USR || ledBy(call.company, name).includes(USR)) ?? '';
  return { DATA: groupBy(users, leaderOf).map(([SUBADMIN, USERS]) => ({ SUBADMIN, USERS })) };
}

/** The day-end summary, with a line for each day of a user or for each user. */
function summary(call: Call): object {
  const byUser = call.text('type') === 'USERWISE';
  const ways = waysOf(call, askedDays(call));
  const worked = askedRows(call).filter(row => !isLeave(row));
  const lines = groupBy(worked, ({ USR, DT }) => `${USR}\n${DT}`).map(([, rows]) => {
    const { km: KM = 0, amount: AMT = 0 } = travelled(ways, rows) ?? {};
    const [{ DT, USR }] = rows;
    const METER_KM = meterKm(rows);
    return { DT: DT ?? '', USR: USR ?? '', CALLS: rows.filter(isCall).length, KM, METER_KM, AMT };
  });
  const add = (own: typeof lines, column: 'CALLS' | 'KM' | 'METER_KM' | 'AMT'): number =>
    Math.round(own.reduce((total, line) => total + line[column], 0) * 100) / 100;
  const users = groupBy(lines, ({ USR }) => USR).map(([USR, own]) => ({
    USR,
    CALLS: add(own, 'CALLS'),
    KM: add(own, 'KM'),
    METER_KM: add(own, 'METER_KM'),
    AMT: add(own, 'AMT'),
  }));
  return { DATA: byUser ? users : lines, METER_EXIST: lines.some(line => line.METER_KM) ? 'Y' : 'N' };
}

/** The active field users without an entry in the period, among those whose work the caller may see. */
function withoutEntry(call: Call): object {
  const present = new Set(askedRows(call).map(({ USR }) => USR));
  const seen = isSeen(call);
  const { users } = call.company;
  return {
    USERLIST: users
      .filter(({ USR, ACTIVEYN, agent_dealer }) => ACTIVEYN === 'Y' && agent_dealer === 'AGENT' && seen(USR))
      .filter(({ USR }) => !present.has(USR))
      .map(({ USR }) => ({ USR })),
  };
}

/** The marketing report: calls only, by user and day. */
export const marketing = (call: Call): ReportUserBlock[] =>
  userBlocks(call).flatMap(({ USR, USRDET }) => {
    const days = USRDET.map(day => ({ ...day, DETAILS: day.DETAILS.filter(isCallRow) }));
    const worked = days.filter(({ DETAILS }) => DETAILS.length);
    return worked.length ? [{ USR, USRDET: worked }] : [];
  });
const isCallRow = ({ FOLLOWACTION }: ReportVisitRow): boolean => isCall({ FOLLOWACTION });

/** Scripts for the reports by user and day. */
export const dayReportScripts: Scripts = {
  'dorvik_dtwiseRprt.php': call => ({
    DATA: isAdmin(call) || asksTeam(call) ? userBlocks(call) : (userBlocks(call)[0]?.USRDET ?? []),
  }),
  'dorvik_usrNillEntry.php': withoutEntry,
  'disTravelAmtRprt.php': dayEnd,
  'dayEnd_withoutSubAdm.php': call => ({ DATA: withExpenses(call) }),
  'dayEndSumm.php': summary,
  'dailyMktRprt.php': call => ({ DATA: marketing(call) }),
};
