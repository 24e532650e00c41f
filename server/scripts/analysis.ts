import { onlyTime, readDate } from '../../src/platform/dates';
import type { AnyRow, VisitRow } from '../../src/session/rows';
import { Call, changes, Scripts } from '../call';
import { presentName } from '../party-table';
import {
  analysisRow,
  filtered,
  groupBy,
  inOrder,
  inPeriod,
  isAttendance,
  isCall,
  isLeave,
  namesIn,
  ofUsers,
  seenRows,
} from './analysis-rows';
import { dayScripts, otherDate } from './analysis-days';
import { dayReportScripts, reportRows } from './report-days';

/**
 * In the TASK edition, limits the rows to the tasks that the user works on, gave or is copied on, whichever of these
 * the request asks for. Administrators get everybody's.
 */
function ofSegment({ company, user, text }: Call, rows: VisitRow[]): VisitRow[] {
  if (company.edition !== 'TASK' || !text('segment_val')) return rows;
  const isAdmin = user.agent_dealer === 'ADMIN';
  const [own, copies] = [(name?: string | null) => isAdmin || name === user.USR, namesIn];
  const sides: Record<string, (row: VisitRow) => boolean> = {
    MYTASK: ({ ALLOCATE_TO }) => own(ALLOCATE_TO),
    ALLOCATION: ({ USR }) => own(USR),
    CC: ({ FOLLOWUP_USER }) => copies(FOLLOWUP_USER ?? '').some(own),
  };
  return rows.filter(sides[text('segment_val')] ?? (() => true));
}

/** Limits the rows to open or to closed ones, if the request asks for that. */
function ofMode({ text }: Call, rows: VisitRow[]): VisitRow[] {
  const mode = text('task_mode');
  return mode ? rows.filter(({ FOLLOWACTION }) => (FOLLOWACTION === 'CLOSE') === (mode === 'CLOSED')) : rows;
}

/** The entries of a period with their counts by user and by day. The request can limit them to one party or task. */
function analysis(call: Call): object {
  const [party, number] = [presentName(call, call.text('party')), call.text('complaint_no')];
  const asked = inPeriod(call, seenRows(call)).filter(
    row => (!party || row.PARTY === party) && (!number || row.COMPLAINT_NO === number),
  );
  const rows = inOrder(ofMode(call, ofSegment(call, filtered(call, asked))));
  const byWhom = call.company.edition === 'TASK' && call.text('segment_val') === 'ALLOCATION' ? 'ALLOCATE_TO' : 'USR';
  const users = groupBy(rows, row => row[byWhom]).sort(([, a], [, b]) => b.length - a.length);
  return {
    STATUS: 'success',
    USRWISECOUNT: users.map(([FDO, { length: CNT }]) => ({ FDO, CNT })),
    DATEUSRWISECOUNT: users.flatMap(([FDO, own]) =>
      groupBy(own, ({ DT }) => DT).map(([FMTDT, { length: CNT }]) => ({ FDO, FMTDT, CNT })),
    ),
    VISITS: rows.map(row => analysisRow(call, row)),
  };
}

/** The visit console's rows of the requested users. The caller's own name stands for all rows that they may see. */
function consoleRows(call: Call): VisitRow[] {
  const rows = inPeriod(call, seenRows(call));
  const asked = call.text('visituser') === call.user.USR ? rows : ofUsers(call, rows);
  return inOrder(filtered(call, asked))
    .reverse()
    .map(row => analysisRow(call, row));
}

/**
 * The times among which a day's start and end are found. If the day itself was marked, its own end counts instead of
 * the check-outs of visits, which may follow days later.
 */
function momentsOf(day: VisitRow[]): number[] {
  const starts = day.filter(isAttendance);
  const ends = (starts.length ? starts : day).map(({ CHECKOUTDT }) => CHECKOUTDT);
  const known = [...day.map(({ DTTM }) => DTTM), ...ends].filter(moment => !!moment);
  return known.map(moment => readDate(moment ?? '').getTime());
}

/** Each user's working days, with start, end and number of calls. Leaves don't count. */
function timingSheet(call: Call): AnyRow[] {
  const worked = ofUsers(call, inPeriod(call, seenRows(call))).filter(row => !isLeave(row));
  return groupBy(inOrder(worked), ({ USR, DT }) => `${DT}\n${USR}`).map(([, day]) => {
    const [{ DT, USR }] = day;
    const moments = momentsOf(day);
    const [INTIME, OUTTIME] = [Math.min(...moments), Math.max(...moments)].map(
      moment => otherDate(moment, DT ?? '') + onlyTime(new Date(moment)),
    );
    return { DT, USR, INTIME, OUTTIME, CALLS: day.filter(isCall).length };
  });
}

/** Scripts for the analysis lists, the log of locations shared by WhatsApp, and notices. */
export const analysisScripts: Scripts = {
  ...dayScripts,
  ...dayReportScripts,
  'dashboard_vpfo_complaint.php': analysis,
  'vstconsole.php': call => ({ VISITS: consoleRows(call) }),
  'projectlist.php': call => call.settings('CURRENT CALL TYPE').map(({ NAME }) => ({ NAME })),
  'attendanceReport.php': timingSheet,
  'dorvik_dtwiseRprt_pdf.php': call => ({
    DATA: reportRows(call, ofUsers(call, inPeriod(call, seenRows(call)))),
  }),
  'cusHstRprt.php': call => {
    const party = presentName(call, call.text('party'));
    return reportRows(
      call,
      inPeriod(call, seenRows(call)).filter(({ PARTY }) => PARTY === party),
    );
  },

  'view_social_locations.php': call => {
    const { company, user } = call;
    const own = company.locations.filter(({ USR }) => user.agent_dealer === 'ADMIN' || USR === user.USR);
    return inPeriod(call, own);
  },
  'save_social_party.php': changes(call => {
    const { SNO } = call.json<VisitRow>('data');
    const row = call.company.locations.find(held => held.SNO === SNO);
    if (!row || (call.user.agent_dealer !== 'ADMIN' && row.USR !== call.user.USR)) {
      return { STATUS: 'error', MESSAGE: 'This location is not yours.' };
    }
    Object.assign(row, { PARTY: presentName(call, call.text('party')), USR_REMARKS: call.text('remarks') });
    return { STATUS: 'success', MESSAGE: 'Saved Successfully' };
  }),

  'task_wmsg.php': changes(call => {
    const notices = call.json<{ NAME: string; PHONE: string; MSG: string }[]>('arr');
    for (const { PHONE, MSG } of notices) call.send('whatsapp', PHONE, MSG);
    return { STATUS: 'success' };
  }),
};
