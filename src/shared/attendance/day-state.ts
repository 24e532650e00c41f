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

function openDay(data: DayRecord, moment: unknown, datetime: string): AttendanceState {
  const { TRANSPORT_MODE, TRANSPORT_MODE_RS } = data as DayTransport;
  return {
    datetime,
    message: 'Please Mark Timeout',
    status: 'Error',
    time: timeOf(moment),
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

export const startedDay = (data: DayRecord, now = new Date()): AttendanceState => ({
  ...openDay(data, data['dttm'], getFormatDt(now)),
  time: gettmonlyAMPM(now),
});

/**
 * The day without a network. An open start of today wins, wherever it stands: a day that was begun online must be ended,
 * whatever else waits in the queue. Nothing comes back where the device knows nothing at all.
 */
export function dayState({ queue, open, stored }: DayRecords, now = new Date()): AttendanceState | undefined {
  const today = getFormatDt(now);
  const own = queue.filter(entry => entry['FOLLOWACTION'] === 'ATTENDANCE' && entry['DT'] === today);
  const waiting = own.findLast(({ COUTDEVDT }) => !COUTDEVDT);
  if (waiting) return openDay(waiting, waiting['dttm'], today);

  const held = open.filter(({ FOLLOWACTION, DT }) => FOLLOWACTION === 'ATTENDANCE' && isOn(DT, today));
  const running = held.find(({ COUTDEVDT }) => !COUTDEVDT);
  if (running) return openDay(running as DayRecord, running.DT, today);

  const closed = [...held, ...own].filter(({ COUTDEVDT }) => COUTDEVDT) as DayRecord[];
  const isClosed = closed.some(record => isSameRecord(record, stored?.data));
  const isStored = stored && (stored.status === 'Error2' || (isOn(stored.datetime, today) && !isClosed));
  if (isStored && (stored.status !== 'Success' || !closed.length)) return stored;
  const last = closed.at(-1);
  if (last) return endedDay(last, now);
  return stored || queue.length ? { message: 'Mark Attendance - First Time', status: 'Success' } : undefined;
}

/** Whether a record belongs to the present day, wherever it is held. */
export const isOfToday = (record: object, now = new Date()): boolean =>
  isOn((record as DayRecord)['DT'], getFormatDt(now));

export const isSameRecord = (one: DayRecord, other?: DayRecord | null): boolean =>
  !!other && (one.SNO ? one.SNO === other.SNO : !!one.SNO_LOCAL && one.SNO_LOCAL === other.SNO_LOCAL);
