import { getFormatDt, readDate } from '../../src/platform/dates';
import type { ErrocrRow, StatusReply, VisitRow } from '../../src/session/rows';
import { Call, changes, Scripts } from '../call';
import { seenRows } from './analysis-rows';
import { addEntry, isMilestone, lacksCode, markClosing, remarked } from './complaint-entries';
import { mayInstruct, notADay, teamTask } from './task-rights';
import { listed } from './tasks';
import { isCheckIn, isOfDay } from './visit-table';

const dayLength = 86_400_000;
const dayOf = (date?: string | null): number => (date ? readDate(date).setHours(0, 0, 0, 0) : NaN);
const isOpen = ({ FOLLOWACTION }: VisitRow): boolean => FOLLOWACTION !== 'CLOSE';
/** Whether a row needs a follow-up. Working days and leaves don't, though they have a date in this column. */
const isFollowup = ({ FOLLOWDT, FOLLOWACTION }: VisitRow): boolean => !!FOLLOWDT && !isOfDay(FOLLOWACTION);

interface Range {
  from: number;
  to: number;
}

/** The list types: due within the range, open and due before it, open and due until its end, closed within it. */
const types: Record<string, (row: VisitRow, range: Range) => boolean> = {
  '': ({ FOLLOWDT }, { from, to }) => dayOf(FOLLOWDT) >= from && dayOf(FOLLOWDT) <= to,
  R: (row, { from }) => isOpen(row) && dayOf(row.FOLLOWDT) < from,
  E: (row, { to }) => isOpen(row) && dayOf(row.FOLLOWDT) <= to,
  C: (row, { from, to }) => !isOpen(row) && dayOf(row.CLOSE_DT) >= from && dayOf(row.CLOSE_DT) <= to,
};

const moment = ({ DTTM, DT }: VisitRow): number => readDate(DTTM ?? DT ?? '').getTime();

/** Tells whether a visit's follow-up is done, because somebody visited the party again later. */
function answered({ company }: Call): (row: VisitRow) => boolean {
  const last = new Map<VisitRow['PARTY'], number>();
  for (const row of company.visits.filter(visit => isCheckIn(visit) && !isOfDay(visit.FOLLOWACTION))) {
    last.set(row.PARTY, Math.max(last.get(row.PARTY) ?? 0, moment(row)));
  }
  return row => isCheckIn(row) && moment(row) < (last.get(row.PARTY) ?? 0);
}

const rangeOf = ({ text }: Call): Range => ({ from: dayOf(text('fdt')), to: dayOf(text('tdt')) });
function found(call: Call, type: string, range = rangeOf(call)): VisitRow[] {
  const rows = seenRows(call).filter(row => isFollowup(row) && types[type]?.(row, range));
  if (type !== 'R' && type !== 'E') return rows;
  const isOver = answered(call);
  return rows.filter(row => !isOver(row));
}

const followupRow = (call: Call, row: VisitRow): VisitRow => ({
  ...listed(call, row),
  ...(!row.COMPLAINT_NO && { CHAT_COUNT: 'ERROR' }),
  CDAYS: String(Math.max(0, Math.round((dayOf(row.CLOSE_DT || getFormatDt(Date.now())) - dayOf(row.DT)) / dayLength))),
  WRONG_ENTRY: dayOf(row.FOLLOWDT) < dayOf(row.DT) ? 'Y' : 'N',
  DETAIL: [],
});

/** Lists the follow-ups: first the open ones, then the closed ones, each sorted by due date. */
function followups(call: Call): StatusReply | ErrocrRow[] {
  const { from, to } = rangeOf(call);
  if (isNaN(from) || isNaN(to)) return [{ errocr: 'error', message: 'The dates of the range are not valid.' }];
  const rows = found(call, call.text('type')).sort(
    (a, b) => Number(isOpen(b)) - Number(isOpen(a)) || dayOf(a.FOLLOWDT) - dayOf(b.FOLLOWDT),
  );
  return { STATUS: 'success', DATA: rows.map(row => followupRow(call, row)) } as StatusReply;
}

function counts(call: Call): object {
  const today = new Date().setHours(0, 0, 0, 0);
  return {
    EARLIER: found(call, 'R').length,
    TODAY: found(call, '', { from: today, to: today }).length,
    PENDING: found(call, 'E').length,
    TODAY_CLOSE: found(call, 'C').length,
  };
}

const refused = (MESSAGE: string): StatusReply => ({ STATUS: 'error', MESSAGE });

/** Moves or closes a follow-up. A remark is added to the earlier ones, but an instruction replaces the former one. */
function modify(call: Call): StatusReply {
  const { text } = call;
  const row = teamTask(call, text('sno'));
  if (!row || isOfDay(row.FOLLOWACTION)) return refused('This follow-up is not yours to change.');
  if (isOfDay(text('action'))) return refused(notADay);
  if (isNaN(dayOf(text('next_followdt')))) return refused('Please select Followup Date.');
  const closes = text('action') === 'CLOSE';
  const refusal = closes && row.FOLLOWACTION !== 'CLOSE' ? lacksCode(call, row) : undefined;
  if (refusal) return refused(refusal.message);
  const remark = text('remarks').trim();
  // Only the user who gave the follow-up sees its instruction in the form, so only their empty field removes it.
  const instructs = mayInstruct(call) && (text('extrem2') || (call.has('extrem2') && row.USR === call.user.USR));
  call.write<VisitRow>(row, `FOLLOWUP ${row.SNO}`, {
    FOLLOWDT: getFormatDt(text('next_followdt')),
    FOLLOWACTION: text('action') || row.FOLLOWACTION,
    ...(!isMilestone(call, row) && { REMARKS: remarked(call, row, remark) }),
    ...(instructs && { EXTREM2: text('extrem2') }),
    ACTED_FOLLOWUP: 'Y',
  });
  markClosing(call, row);
  addEntry(call, row, { REMARKS: remark });
  return { STATUS: 'success', MESSAGE: closes ? 'Follow-up closed.' : 'Follow-up updated.' };
}

export const followupScripts: Scripts = {
  'followup.php': followups,
  'followup_complaint.php': followups,
  'complaint_summary_followup.php': counts,
  'modify_followup_manage.php': changes(modify),
};
