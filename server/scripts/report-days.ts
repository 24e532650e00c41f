import { getDtTm12 } from '../../src/platform/dates';
import type { ReportDayBlock, ReportGroup, ReportUserBlock, ReportVisitRow } from '../../src/session/rows/analysis';
import type { VisitRow } from '../../src/session/rows/visits';
import { Call, Scripts } from '../call';
import { ledBy } from './admin-team';
import { askedRows, byCategory, expenses, kilometres, legKilometres, rateOf } from './analysis-days';
import { analysisRow, groupBy, isAttendance, isCall, isSeen, namesIn } from './analysis-rows';

/** An entry as the reports by day show it: its way in kilometres, and what the user gets for it. */
function reportRow(call: Call, row: VisitRow): ReportVisitRow {
  const km = legKilometres(call.company.legs[row.SNO ?? '']);
  return {
    ...analysisRow(call, row),
    DEVICEDT: getDtTm12(row.DTTM || row.DT || ''),
    DIST_MTR: km ?? null,
    DISTANCE_AMT: km ? Math.round(km * rateOf(call, row.USR ?? '') * 100) / 100 : null,
    RECEIPT_NO: row.AMT ? `R-${row.SNO}` : '',
    RECEIPT_TYPE: row.AMT ? 'Receipt' : '',
  };
}

function dayBlocks(call: Call, rows: VisitRow[], spent = expenses(call)): ReportDayBlock[] {
  return groupBy(rows, ({ DT }) => DT).map(([DT, day]) => ({
    DT,
    DETAILS: day.map(row => reportRow(call, row)),
    EXPENSES: byCategory(spent.filter(entry => entry.DT === DT && entry.USR === day[0].USR)),
  }));
}

function userBlocks(call: Call): ReportUserBlock[] {
  const spent = expenses(call);
  return groupBy(askedRows(call), ({ USR }) => USR).map(([USR, rows]) => ({
    USR,
    USRDET: dayBlocks(call, rows, spent),
  }));
}

const isAdmin = ({ user }: Call): boolean => user.agent_dealer === 'ADMIN';
const namesNobody = ({ text }: Call): boolean => ['', 'ALL'].includes(namesIn(text('visituser')).join());

/** An administrator who asks for everybody gets the users in groups: each sub-admin with the team, then the others. */
export function dayEnd(call: Call): { DATA: (ReportUserBlock | ReportGroup)[] } {
  const users = userBlocks(call);
  if (!isAdmin(call) || !namesNobody(call)) return { DATA: users };
  const leaders = call.company.users.map(({ USR }) => USR).filter(name => ledBy(call.company, name).length);
  const leaderOf = ({ USR }: ReportUserBlock): string =>
    leaders.find(name => name === USR || ledBy(call.company, name).includes(USR)) ?? '';
  return { DATA: groupBy(users, leaderOf).map(([SUBADMIN, USERS]) => ({ SUBADMIN, USERS })) };
}

/** A line for each user's day, or for each user. */
function summary(call: Call): object {
  const byUser = call.text('type') === 'USERWISE';
  const lines = groupBy(askedRows(call), ({ USR, DT }) => `${USR}\n${DT}`).map(([, rows]) => ({
    DT: rows[0].DT ?? '',
    USR: rows[0].USR ?? '',
    CALLS: rows.filter(isCall).length,
    KM: kilometres(call, rows) ?? 0,
    METER_KM: Number(rows.find(isAttendance)?.METER_DIFF) || 0,
    AMT: Math.round((kilometres(call, rows) ?? 0) * rateOf(call, rows[0].USR ?? '') * 100) / 100,
  }));
  const add = (own: typeof lines, column: 'CALLS' | 'KM' | 'METER_KM' | 'AMT'): number =>
    Math.round(own.reduce((total, line) => total + line[column], 0) * 100) / 100;
  const users = groupBy(lines, ({ USR }) => USR).map(([USR, own]) => ({
    USR,
    ...{ CALLS: add(own, 'CALLS'), KM: add(own, 'KM'), METER_KM: add(own, 'METER_KM'), AMT: add(own, 'AMT') },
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
    DATA: isAdmin(call) ? userBlocks(call) : dayBlocks(call, askedRows(call)),
  }),
  'dorvik_usrNillEntry.php': withoutEntry,
  'disTravelAmtRprt.php': dayEnd,
  'dayEnd_withoutSubAdm.php': call => ({ DATA: userBlocks(call) }),
  'dayEndSumm.php': summary,
  'dailyMktRprt.php': call => ({ DATA: marketing(call) }),
};
