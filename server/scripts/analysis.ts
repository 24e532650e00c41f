import { onlyTime, readDate } from '../../src/platform/dates';
import type { AnyRow, VisitRow } from '../../src/session/rows';
import { Call, changes, Scripts } from '../call';
import { presentName } from '../party-table';
import { analysisRow, filtered, groupBy, inOrder, inPeriod, namesIn, ofUsers, seenRows } from './analysis-rows';
import { dayScripts } from './analysis-days';
import { dayReportScripts, reportRows } from './report-days';

export { seenRows };

/** In the TASK edition an analysis looks at tasks from three sides. */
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

/** Open and closed records, where the request says which. */
function ofMode({ text }: Call, rows: VisitRow[]): VisitRow[] {
  const mode = text('task_mode');
  return mode ? rows.filter(({ FOLLOWACTION }) => (FOLLOWACTION === 'CLOSE') === (mode === 'CLOSED')) : rows;
}

/** The entries of a period with their counts, by user and by each user's day; or the entries of one task. */
function analysis(call: Call): object {
  const [party, number] = [call.text('party'), call.text('complaint_no')];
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

/** The visit console's rows: all that the caller sees, or what another user did. */
function consoleRows(call: Call): VisitRow[] {
  const rows = inPeriod(call, seenRows(call));
  const asked = call.text('visituser') === call.user.USR ? rows : ofUsers(call, rows);
  return inOrder(filtered(call, asked))
    .reverse()
    .map(row => analysisRow(call, row));
}

/** Each user's days with the first and the last entry. */
function timingSheet(call: Call): AnyRow[] {
  const days = new Map<string, Date[]>();
  for (const { USR, DT, DTTM } of ofUsers(call, inPeriod(call, seenRows(call)))) {
    const key = `${DT}\n${USR}`;
    days.set(key, [...(days.get(key) ?? []), readDate(DTTM ?? '')]);
  }
  return [...days].map(([key, times]) => {
    const [DT, USR] = key.split('\n');
    const [first, last] = [Math.min(...times.map(Number)), Math.max(...times.map(Number))];
    return { DT, USR, INTIME: onlyTime(new Date(first)), OUTTIME: onlyTime(new Date(last)), CALLS: times.length };
  });
}

/** What the analysis lists, the WhatsApp log and the notices ask. */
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
  'cusHstRprt.php': call =>
    reportRows(
      call,
      inPeriod(call, seenRows(call)).filter(({ PARTY }) => PARTY === call.text('party')),
    ),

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
