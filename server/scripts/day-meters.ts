import { getDtTm12, getFormatDt } from '../../src/platform/dates';
import type { VisitRow } from '../../src/session/rows/visits';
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
  // The day that runs is looked for by today's date: this one would never be found, and be begun again and again.
  if (!earlier && getFormatDt(DTTM) !== getFormatDt(now))
    return `This device's clock says ${getDtTm12(DTTM)}, but it is ${getDtTm12(now)}. Please set it, and start again.`;
  return startRefusal(meteredDay(sent), otherDays(call, earlier));
}
