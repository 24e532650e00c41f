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
  return startRefusal(meteredDay(sent), otherDays(call, call.earlier(call.company.visits, 'SNO')));
}
