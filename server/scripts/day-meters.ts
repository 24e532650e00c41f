import { getDtTm12, getFormatDt, readDate } from '../../src/platform/dates';
import type { VisitRow } from '../../src/session/rows/visits';
import { clockGap } from '../../src/shared/attendance/day-state';
import { endRefusal, meteredDay, startRefusal } from '../../src/shared/attendance/meter-readings';
import { Call } from '../call';
import { isCheckIn } from './visit-table';

/** The user's other days, as their meters tell them. */
const otherDays = ({ company, user }: Call, own?: VisitRow) =>
  company.visits
    .filter(row => row !== own && row.USR === user.USR && row.FOLLOWACTION === 'ATTENDANCE' && isCheckIn(row))
    .map(meteredDay);

/** Why a day can't end with the sent reading; "" where it can. */
export const refusedEnd = (call: Call, day: VisitRow): string =>
  endRefusal({ ...meteredDay(day), last: Number(call.text('meter_reading')) || 0 }, otherDays(call, day));

/** The same for a start. Its own save may come again. */
export function refusedStart(call: Call, sent: VisitRow): string {
  const earlier = call.earlier(call.company.visits, 'SNO');
  const [DTTM, now] = [sent.DTTM ?? '', Date.now()];
  // A day of another date would stand in the wrong month, or not be found again. At midnight both clocks may be right.
  const isApart = Math.abs(now - readDate(DTTM).getTime()) > clockGap;
  if (!earlier && isApart && getFormatDt(DTTM) !== getFormatDt(now))
    return `This device's clock says ${getDtTm12(DTTM)}, but it is ${getDtTm12(now)}. Please set it, and start again.`;
  return startRefusal(meteredDay(sent), otherDays(call, earlier));
}
