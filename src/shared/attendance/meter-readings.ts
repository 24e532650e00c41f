import { getDtTm12, getFormatDt, readDate } from '../../platform/dates';

/** A working day as its meter tells it. A day that still runs has no last reading. */
export interface MeteredDay {
  begun: string;
  ended: string;
  vehicle: string;
  first: number;
  last: number;
}

/** From a record of the service, or one that waits on the device: they name the same things differently. */
export function meteredDay(record: object): MeteredDay {
  const held = record as Record<string, unknown>;
  const text = (...names: string[]): string => String(names.map(name => held[name]).find(Boolean) ?? '');
  return {
    begun: text('dttm', 'DTTM', 'DT'),
    ended: text('COUTDEVDT', 'CHECKOUTDT'),
    vehicle: text('TRANSPORT_MODE'),
    first: Number(text('meter_reading', 'INITIAL_METER')) || 0,
    last: Number(text('meter_out', 'METER')) || 0,
  };
}

const momentOf = (text: string): number => readDate(text).getTime();

/**
 * Why a day can't begin with a reading, "" where it can: kilometres that an earlier day of the same date has counted
 * would be paid again.
 */
export function startRefusal({ begun, vehicle, first }: MeteredDay, days: MeteredDay[]): string {
  const earlier = days.filter(
    day => day.vehicle === vehicle && day.ended && getFormatDt(day.ended) === getFormatDt(begun),
  );
  const last = Math.max(0, ...earlier.map(day => day.last));
  return first && first < last ? `The meter stood at ${last} when the last day ended.` : '';
}

/**
 * The same for the end of a day. One that was forgotten is ended when the next one has begun, which has the kilometres
 * from there on. A later day that began below this one was driven with another meter. One that is yet to come was begun by
 * a clock that was ahead: its user began again, maybe at the same reading.
 */
export function endRefusal({ begun, vehicle, first, last }: MeteredDay, days: MeteredDay[], now = Date.now()): string {
  const counts = (day: MeteredDay): boolean => !!day.last || momentOf(day.begun) <= now;
  const later = days.filter(
    day =>
      day.vehicle === vehicle &&
      day.first &&
      day.first >= first &&
      momentOf(day.begun) > momentOf(begun) &&
      counts(day),
  );
  const [next] = later.sort((one, other) => one.first - other.first);
  // Its date tells whoever began it by a clock that was ahead.
  return last > next?.first ? `The meter stood at ${next.first} when the day of ${getDtTm12(next.begun)} began.` : '';
}
