import { onlyTime, readDate } from '../../src/platform/dates';
import type { AnyRow, VisitRow } from '../../src/session/rows';
import { Call, changes, Scripts } from '../call';
import { ledBy } from './admin-team';

/** An administrator sees everybody's rows, others those of their own tasks and of the users whom they lead. */
export function seenRows({ company, user }: Call): VisitRow[] {
  if (user.agent_dealer === 'ADMIN') return company.visits;
  const team = [user.USR, ...ledBy(company, user.USR)];
  return company.visits.filter(({ USR, ALLOCATE_TO, FOLLOWUP_USER }) =>
    [USR, ALLOCATE_TO, ...(FOLLOWUP_USER ?? '').split(',')].some(name => team.includes(name ?? '')),
  );
}

/** The rows of the asked period; an end that is left open bounds nothing. */
function inPeriod(call: Call, rows: VisitRow[]): VisitRow[] {
  const [from, to] = [call.text('fdt'), call.text('tdt')].map(day => (day ? readDate(day).getTime() : NaN));
  return rows.filter(({ DT }) => {
    const day = readDate(DT ?? '').getTime();
    return !(day < from) && !(day > to);
  });
}

function ofUser(call: Call, rows: VisitRow[]): VisitRow[] {
  const [name] = call.list('visituser');
  return !name || name === 'ALL' ? rows : rows.filter(({ USR }) => USR === name);
}

/** A row as the analysis lists show it. */
const analysisRow = (row: VisitRow): VisitRow => ({
  ...row,
  FOLLOWUPDT: row.FOLLOWDT,
  FOLLOWUPACTION: row.FOLLOWACTION,
  CHAT_COUNT: row.CHAT_CNT ?? '0',
});

function analysis(call: Call): object {
  const [party, number] = [call.text('party'), call.text('complaint_no')];
  const rows = inPeriod(call, seenRows(call)).filter(
    row => (!party || row.PARTY === party) && (!number || row.COMPLAINT_NO === number),
  );
  return { STATUS: 'success', VISITS: rows.map(analysisRow) };
}

/** Each user's days with the first and the last entry. */
function timingSheet(call: Call): AnyRow[] {
  const days = new Map<string, Date[]>();
  for (const { USR, DT, DTTM } of ofUser(call, inPeriod(call, seenRows(call)))) {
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
  'dashboard_vpfo_complaint.php': analysis,
  'attendanceReport.php': timingSheet,
  'dorvik_dtwiseRprt_pdf.php': call => ({ DATA: ofUser(call, inPeriod(call, seenRows(call))).map(analysisRow) }),
  'cusHstRprt.php': call =>
    inPeriod(call, seenRows(call))
      .filter(({ PARTY }) => PARTY === call.text('party'))
      .map(analysisRow),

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
    Object.assign(row, { PARTY: call.text('party'), USR_REMARKS: call.text('remarks') });
    return { STATUS: 'success', MESSAGE: 'Saved Successfully' };
  }),

  'task_wmsg.php': changes(call => {
    const notices = call.json<{ NAME: string; PHONE: string; MSG: string }[]>('arr');
    for (const { PHONE, MSG } of notices) call.send('whatsapp', PHONE, MSG);
    return { STATUS: 'success' };
  }),
};
