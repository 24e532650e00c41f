import { getFormatDt, gettmonlyAMPM, readDate } from '../../platform/dates';
import { VisitQueueEntry } from '../../session/offline/entries';
import { AttendanceState, DayRecord, OpenVisitRow } from '../../session/rows/attendance';

/** What a device knows of a user's days. */
export interface DayRecords {
  /** Visits that wait for their upload. */
  queue: readonly VisitQueueEntry[];
  /** The service's open visits, as they were downloaded; those closed since carry `COUTDEVDT`. */
  open: readonly OpenVisitRow[];
  /** The state that was downloaded, or written after the last mark. */
  stored: AttendanceState | null;
}

const timeOf = (moment: unknown): string => gettmonlyAMPM(readDate(String(moment)));
const isOn = (moment: unknown, today: string): boolean => !!moment && getFormatDt(String(moment)) === today;

/** Who works at night ends in the morning what began in the evening. Nobody works longer: such a day was forgotten. */
const longestShift = 16 * 3_600_000;

/** So far, in milliseconds, the clocks of a phone and of the service may be apart without anybody noticing. */
export const clockGap = 5 * 60_000;

/** Whether a day that wasn't ended yet is the present one. */
export function mayRun(begun: unknown, now = new Date()): boolean {
  const age = now.getTime() - readDate(String(begun)).getTime();
  return isOn(begun, getFormatDt(now)) || (age > -clockGap && age < longestShift);
}

/** When a record began. The service's lists, its end of a day and this device name that differently. */
function begunAt(record: object): string {
  const { FULLDT, DTTM, dttm, DT } = record as Record<string, string | undefined>;
  return FULLDT || DTTM || dttm || DT || '';
}
const isStart = (record: object): boolean => (record as DayRecord)['FOLLOWACTION'] === 'ATTENDANCE';
const momentOf = (record: object): number => readDate(begunAt(record)).getTime();

/**
 * The start of the day that began last, in whatever order the rows stand: one that nobody ended may be among them. Where
 * they don't tell, it is the first.
 */
export const lastStart = <Row extends object>(rows: readonly Row[]): Row | undefined =>
  rows
    .filter(isStart)
    .reduce<Row | undefined>((last, row) => (last && !(momentOf(row) >= momentOf(last)) ? last : row), undefined);

/** The state while a day runs, by the record of its start. */
export function startedDay(data: DayRecord): AttendanceState {
  const { TRANSPORT_MODE, TRANSPORT_MODE_RS } = data as DayTransport;
  const datetime = begunAt(data);
  return {
    datetime,
    message: 'Please Mark Timeout',
    status: 'Error',
    time: timeOf(datetime),
    data,
    // The visits of the day are made with what its start named.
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
 * The day without a network. The start of a day that still runs wins, wherever it stands: what was begun online must be
 * ended, whatever else waits in the queue. Nothing comes back where the device knows nothing at all.
 */
export function dayState({ queue, open, stored }: DayRecords, now = new Date()): AttendanceState | undefined {
  const today = getFormatDt(now);
  const runs = (record: DayRecord): boolean => !record.COUTDEVDT && mayRun(begunAt(record), now);
  const running = lastStart(queue.filter(runs)) ?? lastStart((open as readonly DayRecord[]).filter(runs));
  if (running) return startedDay(running);

  const days = ([...open, ...queue] as DayRecord[]).filter(isStart);
  const closed = days.filter(({ COUTDEVDT, DT }) => COUTDEVDT && isOn(DT, today));
  // The service may not know yet that it was ended here.
  const isClosed = days.some(record => record.COUTDEVDT && isSameRecord(record, stored?.data));
  const isPresent =
    stored?.status === 'Error' ? !isClosed && mayRun(stored.datetime, now) : isOn(stored?.datetime, today);
  const isStored = stored && (stored.status === 'Error2' || isPresent);
  if (isStored && (stored.status !== 'Success' || !closed.length)) return stored;
  const last = closed.at(-1);
  if (last) return endedDay(last, now);
  return stored || queue.length ? { message: 'Mark Attendance - First Time', status: 'Success' } : undefined;
}

/** Whether a record belongs to the present day, wherever it is held. Its start may have been last evening. */
export function isOfToday(record: object, now = new Date()): boolean {
  return isOn((record as DayRecord)['DT'], getFormatDt(now)) || (isStart(record) && mayRun(begunAt(record), now));
}

export const isSameRecord = (one: DayRecord, other?: DayRecord | null): boolean =>
  !!other && (one.SNO ? one.SNO === other.SNO : !!one.SNO_LOCAL && one.SNO_LOCAL === other.SNO_LOCAL);
