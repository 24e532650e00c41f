import { getDtTm12, getFormatDt, readDate } from '../../platform/dates';

/** A working day with its meter readings. `last` is 0 while the day is running. */
export interface MeteredDay {
  begun: string;
  ended: string;
  vehicle: string;
  first: number;
  last: number;
}

/** Reads a record of the server or one that waits on the device; their fields have different names. */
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
 * Why a day can't begin with its meter reading, or "" if it can. If the reading is below the last one of the same date,
 * some kilometres would be paid twice.
 */
export function startRefusal({ begun, vehicle, first }: MeteredDay, days: MeteredDay[]): string {
  const earlier = days.filter(
    day => day.vehicle === vehicle && day.ended && getFormatDt(day.ended) === getFormatDt(begun),
  );
  const last = Math.max(0, ...earlier.map(day => day.last));
  return first && first < last ? `The meter stood at ${last} when the last day ended.` : '';
}

/**
 * Why a day can't end with its meter reading, or "" if it can. If a forgotten day is ended after the next one has
 * begun, the kilometres from the next day's first reading on belong to that day. Later days don't count if their first
 * reading is lower, which means another meter, or if they are running and seem to begin in the future: those were
 * started while the device's clock was ahead.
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
  // The date helps users to find a day that they started while the device's clock was ahead.
  return last > next?.first ? `The meter stood at ${next.first} when the day of ${getDtTm12(next.begun)} began.` : '';
}
