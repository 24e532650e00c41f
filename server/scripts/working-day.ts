import { readDate } from '../../src/platform/dates';
import type { VisitRow } from '../../src/session/rows/visits';
import { isCheckIn, isOfDay } from './visit-table';

/** Nobody works longer at a stretch: a day whose end was forgotten is over by then. */
const longestDay = 86_400_000;

const moment = (text?: string | null): number => (text ? readDate(text).getTime() : NaN);

/** Finds the start of the working day that ran when a visit was made, maybe since before midnight. */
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

/** The visit table with each visit under the working day that it belongs to. Only what changes is a copy. */
export function byWorkingDay(visits: VisitRow[]): VisitRow[] {
  const dayOf = runningDay(visits);
  return visits.map(row => {
    const DT = isCheckIn(row) && !isOfDay(row.FOLLOWACTION) ? dayOf(row)?.DT : undefined;
    return DT && DT !== row.DT ? { ...row, DT } : row;
  });
}
