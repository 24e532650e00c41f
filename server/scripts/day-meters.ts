import { getFormatDt, readDate } from '../../src/platform/dates';
import { numeric } from '../../src/platform/money';
import type { VisitRow } from '../../src/session/rows/visits';
import { Call } from '../call';
import { isCheckIn } from './visit-table';

// Kilometres are paid from a day's first reading to its last: no two days of a vehicle may share any.

const startOf = ({ DTTM }: VisitRow): number => readDate(DTTM ?? '').getTime();

/** The user's days with one vehicle, by their start. */
const daysWith = ({ company, user }: Call, vehicle?: string | null): VisitRow[] =>
  company.visits
    .filter(
      row =>
        row.USR === user.USR &&
        row.FOLLOWACTION === 'ATTENDANCE' &&
        isCheckIn(row) &&
        (row.TRANSPORT_MODE || '') === (vehicle || ''),
    )
    .sort((a, b) => startOf(a) - startOf(b));

/** Why a day can't end with this reading. A later one that began below it was measured anew, as by a new meter. */
export function endsTooHigh(call: Call, day: VisitRow): string | undefined {
  const [first, last] = [numeric(day.INITIAL_METER), numeric(call.text('meter_reading'))];
  const next = daysWith(call, day.TRANSPORT_MODE).find(
    row => startOf(row) > startOf(day) && numeric(row.INITIAL_METER) && numeric(row.INITIAL_METER) >= first,
  );
  return next && last > numeric(next.INITIAL_METER) ? `The next day began at ${next.INITIAL_METER}.` : undefined;
}

/** Why a day can't start with this reading, where another one has ended on the same date. */
export function startsTooLow(call: Call): string | undefined {
  const reading = numeric(call.text('meter_reading'));
  const own = call.earlier(call.company.visits, 'SNO');
  const last = daysWith(call, call.text('TRANSPORT_MODE')).findLast(
    row => row !== own && numeric(row.METER) && !!row.CHECKOUTDT && getFormatDt(row.CHECKOUTDT) === call.text('DT'),
  );
  return reading && last && reading < numeric(last.METER) ? `Your last day ended at ${last.METER}.` : undefined;
}
