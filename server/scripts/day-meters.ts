import { getDtTm12, getFormatDt, readDate } from '../../src/platform/dates';
import type { VisitRow } from '../../src/session/rows/visits';
import { clockGap } from '../../src/shared/attendance/day-state';
import { endRefusal, meteredDay, startRefusal } from '../../src/shared/attendance/meter-readings';
import { Call } from '../call';
import { isCheckIn } from './visit-table';

/** The user's other working days, with their meter readings. */
const otherDays = ({ company, user }: Call, own?: VisitRow) =>
  company.visits
    .filter(row => row !== own && row.USR === user.USR && row.FOLLOWACTION === 'ATTENDANCE' && isCheckIn(row))
    .map(meteredDay);

/** Returns why a working day can't end with the meter reading that was sent, or "". */
export const refusedEnd = (call: Call, day: VisitRow): string =>
  endRefusal({ ...meteredDay(day), last: Number(call.text('meter_reading')) || 0 }, otherDays(call, day));

/** Returns why a working day can't start as sent, or "". A day that the same save started before is ignored. */
export function refusedStart(call: Call, sent: VisitRow): string {
  const earlier = call.earlier(call.company.visits, 'SNO');
  const [DTTM, now] = [sent.DTTM ?? '', Date.now()];
  // With a wrong date, the day would be listed in another month, or couldn't be ended. Around midnight, clocks that are
  // only a few minutes apart show different dates, which is accepted.
  const isApart = Math.abs(now - readDate(DTTM).getTime()) > clockGap;
  if (!earlier && isApart && getFormatDt(DTTM) !== getFormatDt(now))
    return `This device's clock says ${getDtTm12(DTTM)}, but it is ${getDtTm12(now)}. Please set it, and start again.`;
  return startRefusal(meteredDay(sent), otherDays(call, earlier));
}
