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

/** An entry as the reports by day show it: its way in kilometres, and what the user gets for it. */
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

/** The same of rows that no day holds together. */
export function reportRows(call: Call, rows: VisitRow[]): ReportVisitRow[] {
  const ways = waysOf(call, inPeriod(call, madeRows(call)));
  return inOrder(rows).map(row => reportRow(call, row, ways));
}

/** One user's days. Money is also spent on days without a visit: they count where the expenses do. */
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

/** Expenses have no tag and no follow-up to filter by. */
const withExpenses = (call: Call): ReportUserBlock[] =>
  userBlocks(call, call.text('calltypefltr') || call.text('followupfltr') ? [] : expenses(call));

/** An administrator who asks for everybody gets the users in groups: each sub-admin with the team, then the others. */
function dayEnd(call: Call): { DATA: (ReportUserBlock | ReportGroup)[] } {
  const users = withExpenses(call);
  if (!isAdmin(call) || !namesNobody(call)) return { DATA: users };
  const leaders = call.company.users.map(({ USR }) => USR).filter(name => ledBy(call.company, name).length);
  const leaderOf = ({ USR }: ReportUserBlock): string =>
    leaders.find(name => name === USR || ledBy(call.company, name).includes(USR)) ?? '';
  return { DATA: groupBy(users, leaderOf).map(([SUBADMIN, USERS]) => ({ SUBADMIN, USERS })) };
}

/** A line for each day that a user worked, or for each user. */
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

/** Who may be seen and made no entry in the period. */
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

/** The marketing report: calls alone, user by user. */
export const marketing = (call: Call): ReportUserBlock[] =>
  userBlocks(call).flatMap(({ USR, USRDET }) => {
    const days = USRDET.map(day => ({ ...day, DETAILS: day.DETAILS.filter(isCallRow) }));
    const worked = days.filter(({ DETAILS }) => DETAILS.length);
    return worked.length ? [{ USR, USRDET: worked }] : [];
  });
const isCallRow = ({ FOLLOWACTION }: ReportVisitRow): boolean => isCall({ FOLLOWACTION });

/** The reports that lay out a period by user and day. */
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
