import { getFormatDt, gettmonlyAMPM, readDate } from '../../platform/dates';
import { VisitQueueEntry } from '../../session/offline/entries';
import { AttendanceState, DayRecord, OpenVisitRow } from '../../session/rows/attendance';

/** What the device knows about the user's working days. */
export interface DayRecords {
  /** Visits and starts of days that wait for upload. */
  queue: readonly VisitQueueEntry[];
  /** The open visits that were last downloaded. Those that were closed on this device since then have a `COUTDEVDT`. */
  open: readonly OpenVisitRow[];
  /** The attendance state as last downloaded, or as saved after the user's last mark. */
  stored: AttendanceState | null;
}

const timeOf = (moment: unknown): string => gettmonlyAMPM(readDate(String(moment)));
const isOn = (moment: unknown, today: string): boolean => !!moment && getFormatDt(String(moment)) === today;

/** The longest working day, in milliseconds: night shifts end on the next date. A day open for longer was forgotten. */
const longestShift = 16 * 3_600_000;

/** How far the clocks of a phone and the server may differ without anybody noticing, in milliseconds. */
export const clockGap = 5 * 60_000;

/** Whether a day without an end is still running: it began today, or last evening on a night shift. */
export function mayRun(begun: unknown, now = new Date()): boolean {
  const age = now.getTime() - readDate(String(begun)).getTime();
  return isOn(begun, getFormatDt(now)) || (age > -clockGap && age < longestShift);
}

/** When a record began. The server's lists, its `end_of_day` script and this device use different fields for it. */
function begunAt(record: object): string {
  const { FULLDT, DTTM, dttm, DT } = record as Record<string, string | undefined>;
  return FULLDT || DTTM || dttm || DT || '';
}
const isStart = (record: object): boolean => (record as DayRecord)['FOLLOWACTION'] === 'ATTENDANCE';
const momentOf = (record: object): number => readDate(begunAt(record)).getTime();

/**
 * The start of the latest day, in whatever order the rows are: they may include an older day that was never ended. If
 * the rows have no dates, the first start counts.
 */
export const lastStart = <Row extends object>(rows: readonly Row[]): Row | undefined =>
  rows
    .filter(isStart)
    .reduce<Row | undefined>((last, row) => (last && !(momentOf(row) >= momentOf(last)) ? last : row), undefined);

/** The attendance state of a running day, from the record of its start. */
export function startedDay(data: DayRecord): AttendanceState {
  const { TRANSPORT_MODE, TRANSPORT_MODE_RS } = data as DayTransport;
  const datetime = begunAt(data);
  return {
    datetime,
    message: 'Please Mark Timeout',
    status: 'Error',
    time: timeOf(datetime),
    data,
    // Visits use the means of transport that was chosen at the start of their day.
    ...(TRANSPORT_MODE && { DETAIL: { TRANSPORT_MODE, TRANSPORT_MODE_RS } }),
  };
}
type DayTransport = NonNullable<AttendanceState['DETAIL']>;

export const endedDay = (data: DayRecord, now = new Date()): AttendanceState => ({
  datetime: getFormatDt(now),
  message: 'Mark New Attendance',
  status: 'Success',
  time: timeOf(data.COUTDEVDT ?? now.getTime()),
  data,
});

/**
 * The attendance state of an offline user, as the device knows it. A day that is still running comes first, whether it
 * began online or on this device, since the user has to end it. Undefined if the device knows nothing at all.
 */
export function dayState({ queue, open, stored }: DayRecords, now = new Date()): AttendanceState | undefined {
  const today = getFormatDt(now);
  const runs = (record: DayRecord): boolean => !record.COUTDEVDT && mayRun(begunAt(record), now);
  const running = lastStart(queue.filter(runs)) ?? lastStart((open as readonly DayRecord[]).filter(runs));
  if (running) return startedDay(running);

  const days = ([...open, ...queue] as DayRecord[]).filter(isStart);
  const closed = days.filter(({ COUTDEVDT, DT }) => COUTDEVDT && isOn(DT, today));
  // The stored state may still say that the day is running, though the user has ended it on this device.
  const isClosed = days.some(record => record.COUTDEVDT && isSameRecord(record, stored?.data));
  const isPresent =
    stored?.status === 'Error' ? !isClosed && mayRun(stored.datetime, now) : isOn(stored?.datetime, today);
  const isStored = stored && (stored.status === 'Error2' || isPresent);
  if (isStored && (stored.status !== 'Success' || !closed.length)) return stored;
  const last = closed.at(-1);
  if (last) return endedDay(last, now);
  return stored || queue.length ? { message: 'Mark Attendance - First Time', status: 'Success' } : undefined;
}

/** Whether a record belongs to the current working day, which may have begun last evening. */
export function isOfToday(record: object, now = new Date()): boolean {
  return isOn((record as DayRecord)['DT'], getFormatDt(now)) || (isStart(record) && mayRun(begunAt(record), now));
}

export const isSameRecord = (one: DayRecord, other?: DayRecord | null): boolean =>
  !!other && (one.SNO ? one.SNO === other.SNO : !!one.SNO_LOCAL && one.SNO_LOCAL === other.SNO_LOCAL);
