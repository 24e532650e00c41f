import { getFormatDt, gettmonlyAMPM, readDate } from '../../src/platform/dates';
import type { OpenVisitRow } from '../../src/session/rows/attendance';
import type { VisitRow } from '../../src/session/rows/visits';
import { lastStart, mayRun } from '../../src/shared/attendance/day-state';
import { Call } from '../call';
import { findParty } from '../party-table';

/** Returns a value of a visit that the app sent, either in a form or in an entry of a queue. */
export type Sent = (key: string) => string;

/** Devices send a missing date as "NaN-undefined-NaN". This turns it into "". */
export const dated = (text: string): string => (text.includes('NaN') ? '' : text);

/** Whether a row is a check-in. Tasks and follow-ups stand in the same table, but have no INTIME. */
export const isCheckIn = ({ INTIME }: VisitRow): boolean => !!INTIME;
export const isOfDay = (action?: string | null): boolean => ['ATTENDANCE', 'ON LEAVE'].includes(action ?? '');
const today = (): string => getFormatDt(new Date());

/** The party's columns in a visit. They hold the party's present name, by which reports and beats find the visit. */
function atParty(call: Call, name: string): VisitRow {
  const { PARTY = name.trim(), STATION, PHONE } = findParty(call, name) ?? {};
  return { PARTY, STATION, PHONE };
}

/**
 * The pay per kilometre, from the company's settings instead of the request. A day without transport has the rate "0",
 * and can end without a meter reading.
 */
function kmRate(call: Call, sent: Sent): string {
  const name = sent('TRANSPORT_MODE');
  const transport = call.settings('TRAVEL RATE').find(({ NAME }) => NAME === name);
  if (transport) return transport.PRODISC || '0';
  // The company may have removed this transport since the day began. Then the rate that it had last counts.
  const isPaid = (row: VisitRow): boolean => row.TRANSPORT_MODE === name && !!Number(row.TRANSPORT_MODE_RS);
  const paid = name ? call.company.visits.findLast(isPaid) : undefined;
  return paid?.TRANSPORT_MODE_RS ?? (sent('TRANSPORT_MODE_RS') && '0');
}

/** The columns that a check-in writes, whether it was recorded online or offline. */
export const checkIn = (call: Call, sent: Sent): VisitRow => ({
  ...atParty(call, sent('PARTY')),
  DT: sent('DT'),
  DTTM: sent('dttm'),
  INTIME: sent('dttm').split(' ')[1] ?? '0:00',
  REMARKS: sent('REMARKS'),
  PRODUCT: sent('PRODUCT'),
  FOLLOWDT: dated(sent('FOLLOWDT')),
  FOLLOWACTION: sent('FOLLOWACTION'),
  PAYMENT: sent('PAYMENT'),
  AMT: sent('AMOUNT'),
  RECEIPT_TYPE: sent('RECEIPT_TYPE'),
  RECEIPT_NO: sent('RECEIPT_NO'),
  CURRENTCALL_TYPE: sent('currentcalltype'),
  VISIT_PHONE: sent('VISIT_PHONE_NO'),
  TRANSID: sent('transid'),
  CHECKINLAT: sent('LATI'),
  CHECKINLONG: sent('LNG'),
  // If an entry of a queue includes the check-out, `diffmtr` is the distance at the check-out.
  DIST_MTR: sent(sent('COUTDEVDT') ? 'diffmtr_in' : 'diffmtr'),
  LEAVE_FROM: sent('LEAVE_FROM'),
  LEAVE_TO: sent('LEAVE_TO'),
  BEAT_SNO: sent('beat_sno'),
  TRANSPORT_MODE: sent('TRANSPORT_MODE'),
  TRANSPORT_MODE_RS: kmRate(call, sent),
  INITIAL_METER: sent('meter_reading'),
});

/** The last meter reading of a day, and the kilometres since its first one, by which the user is paid. */
export const metered = ({ INITIAL_METER }: VisitRow, METER: string): VisitRow => {
  const first = Number(INITIAL_METER) || 0;
  return { METER, METER_DIFF: String(first && Number(METER) > first ? Number(METER) - first : 0) };
};

export const checkOut = (sent: Sent): VisitRow => ({
  CHECKOUTRMK: sent('CHECKOUTRMK'),
  CHECKOUTLAT: sent('CHECKOUTLAT'),
  CHECKOUTLONG: sent('CHECKOUTLONG'),
  CHECKOUTDT: sent('COUTDEVDT'),
  OUTTIME: sent('COUTDEVDT').split(' ')[1],
  OUT_DIST_MTR: sent('diffmtr'),
});

/** The columns of a check-out recorded offline. It may include a changed follow-up, and the meter at a day's end. */
export const queuedCheckOut = (visit: VisitRow, sent: Sent): VisitRow => ({
  ...checkOut(sent),
  ...(sent('meter_out') && metered(visit, sent('meter_out'))),
  ...(sent('FOLLOWACTION') && { FOLLOWACTION: sent('FOLLOWACTION') }),
  ...(dated(sent('FOLLOWDT')) && { FOLLOWDT: sent('FOLLOWDT') }),
});

/**
 * Finds the user's check-in for a check-out. Tasks and complaints are excluded, since they are closed in other ways.
 */
export const ownCheckIn = ({ company, user }: Call, sno?: string): VisitRow | undefined =>
  company.visits.find(visit => visit.SNO === sno && visit.USR === user.USR && isCheckIn(visit));

const ownOpen = ({ company, user }: Call): VisitRow[] =>
  company.visits.filter(visit => isCheckIn(visit) && visit.USR === user.USR && !visit.OUTTIME);

/** The user's visits without a check-out. Leaves don't need one. */
export function openVisits(call: Call): { CNT: number; SDT: string; VDATA: OpenVisitRow[] } {
  const { parties, info } = call.company;
  const VDATA = ownOpen(call)
    .filter(({ FOLLOWACTION }) => FOLLOWACTION !== 'ON LEAVE')
    .map(visit => {
      const party = parties.find(({ PARTY }) => PARTY === visit.PARTY);
      return {
        ...visit,
        COMPNM: info.NAME ?? '',
        DT: visit.DTTM,
        IMG: visit.IMG_PATH1,
        PARTY_LAT: party?.LATITUDE ?? '',
        PARTY_LONG: party?.LONGITUDE ?? '',
        ALLOWED_MTR: party?.ALLOWED_MTR ?? '',
        ADD1: party?.ADD1 ?? '',
        STATION: party?.STATION ?? '',
      };
    });
  return { CNT: VDATA.length, SDT: today(), VDATA };
}

/** The start of the running day, which may have begun yesterday evening, or else that of the last day begun today. */
function dayStart(call: Call): VisitRow | undefined {
  const { company, user } = call;
  const running = ownOpen(call).filter(({ DTTM }) => mayRun(DTTM));
  const ended = company.visits.filter(visit => visit.USR === user.USR && isCheckIn(visit) && visit.DT === today());
  return lastStart(running) ?? lastStart(ended);
}

/** Whether a running day must end before the next one can start. A day that the same save started before is ignored. */
export function dayIsOpen(call: Call): boolean {
  const day = dayStart(call);
  return !!day && !day.OUTTIME && call.earlier(call.company.visits, 'SNO') !== day;
}

const clock = (moment?: string | null): string => gettmonlyAMPM(readDate(moment ?? ''));

/** The state of the user's working day. The status "Error" means that a day runs, and the app must offer to end it. */
export function attendance(call: Call): object {
  const day = dayStart(call);
  if (!day) return { status: 'Success', message: '' };
  const { TRANSPORT_MODE, TRANSPORT_MODE_RS } = day;
  const state = { datetime: day.DTTM, data: day, DETAIL: { TRANSPORT_MODE, TRANSPORT_MODE_RS } };
  return day.OUTTIME
    ? { ...state, status: 'Success', message: 'Mark New Attendance', time: clock(day.CHECKOUTDT) }
    : { ...state, status: 'Error', message: 'Please Mark Timeout', time: clock(day.DTTM) };
}

/** The user's open visits of the day, its start first. */
export function endOfDay(call: Call): VisitRow[] {
  const day = dayStart(call);
  return ownOpen(call)
    .filter(visit => visit === day || visit.DT === today())
    .map(visit => ({ ...visit, FULLDT: visit.DTTM }))
    .sort((a, b) => Number(b.FOLLOWACTION === 'ATTENDANCE') - Number(a.FOLLOWACTION === 'ATTENDANCE'));
}
