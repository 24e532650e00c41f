import { readDate } from '../../src/platform/dates';
import type { VisitRow } from '../../src/session/rows/visits';
import { isCheckIn, isOfDay } from './visit-table';

/** After this time, a day that the user forgot to end counts as ended. */
const longestDay = 86_400_000;

const moment = (text?: string | null): number => (text ? readDate(text).getTime() : NaN);

/** Finds the working day during which a visit was made. That day may have begun before midnight. */
export function runningDay(visits: VisitRow[]): (visit: VisitRow) => VisitRow | undefined {
  const starts = new Map<VisitRow['USR'], { day: VisitRow; begun: number; ended: number }[]>();
  for (const day of visits) {
    if (day.FOLLOWACTION !== 'ATTENDANCE' || !isCheckIn(day)) continue;
    const begun = moment(day.DTTM);
    const ended = Math.min(moment(day.CHECKOUTDT) || Infinity, begun + longestDay);
    const own = starts.get(day.USR);
    if (own) own.push({ day, begun, ended });
    else starts.set(day.USR, [{ day, begun, ended }]);
  }
  for (const own of starts.values()) own.sort((a, b) => b.begun - a.begun);
  return visit => {
    const at = moment(visit.DTTM);
    const last = starts.get(visit.USR)?.find(({ begun }) => begun <= at);
    return last && at <= last.ended ? last.day : undefined;
  };
}

/**
 * Gives each visit the date of its working day, so that one after midnight counts for the evening before. Rows that
 * change are copied.
 */
export function byWorkingDay(visits: VisitRow[]): VisitRow[] {
  const dayOf = runningDay(visits);
  return visits.map(row => {
    const DT = isCheckIn(row) && !isOfDay(row.FOLLOWACTION) ? dayOf(row)?.DT : undefined;
    return DT && DT !== row.DT ? { ...row, DT } : row;
  });
}
