import { getFormatDt, gettmonlyAMPM, readDate } from '../../src/platform/dates';
import type { OpenVisitRow } from '../../src/session/rows/attendance';
import type { VisitRow } from '../../src/session/rows/visits';
import { lastStart, mayRun } from '../../src/shared/attendance/day-state';
import { Call } from '../call';
import { findParty } from '../party-table';

/** One value of a visit as the app sends it, whether in a form or in a queue. */
export type Sent = (key: string) => string;

/** A device sends a missing date as a text in which nothing is a number. */
export const dated = (text: string): string => (text.includes('NaN') ? '' : text);

/** Tasks and follow-ups of the same table were never checked in. */
export const isCheckIn = ({ INTIME }: VisitRow): boolean => !!INTIME;
export const isOfDay = (action?: string | null): boolean => ['ATTENDANCE', 'ON LEAVE'].includes(action ?? '');
const today = (): string => getFormatDt(new Date());

/** A visit stands under its party's own name, in whatever letters that came: reports and beats look for it there. */
function atParty(call: Call, name: string): VisitRow {
  const { PARTY = name.trim(), STATION, PHONE } = findParty(call, name) ?? {};
  return { PARTY, STATION, PHONE };
}

/** What a kilometre earns is the company's to say. A day without a transport has the rate 0, and ends without a meter. */
function kmRate(call: Call, sent: Sent): string {
  const name = sent('TRANSPORT_MODE');
  const transport = call.settings('TRAVEL RATE').find(({ NAME }) => NAME === name);
  if (transport) return transport.PRODISC || '0';
  // The company may have dropped it since the day began: it earns what it earned last.
  const isPaid = (row: VisitRow): boolean => row.TRANSPORT_MODE === name && !!Number(row.TRANSPORT_MODE_RS);
  const paid = name ? call.company.visits.findLast(isPaid) : undefined;
  return paid?.TRANSPORT_MODE_RS ?? (sent('TRANSPORT_MODE_RS') && '0');
}

/** What a check-in writes, the same with and without a network. */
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
  // A queued check-out has taken the place of the distance at the check-in.
  DIST_MTR: sent(sent('COUTDEVDT') ? 'diffmtr_in' : 'diffmtr'),
  LEAVE_FROM: sent('LEAVE_FROM'),
  LEAVE_TO: sent('LEAVE_TO'),
  BEAT_SNO: sent('beat_sno'),
  TRANSPORT_MODE: sent('TRANSPORT_MODE'),
  TRANSPORT_MODE_RS: kmRate(call, sent),
  INITIAL_METER: sent('meter_reading'),
});

/** The last reading of a day's meter, with the kilometres since its first one, which are paid. */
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

/** A check-out without a network carries the follow-up that it may have changed, and the meter of a day's end. */
export const queuedCheckOut = (visit: VisitRow, sent: Sent): VisitRow => ({
  ...checkOut(sent),
  ...(sent('meter_out') && metered(visit, sent('meter_out'))),
  ...(sent('FOLLOWACTION') && { FOLLOWACTION: sent('FOLLOWACTION') }),
  ...(dated(sent('FOLLOWDT')) && { FOLLOWDT: sent('FOLLOWDT') }),
});

/** What a check-out ends. A task or a complaint has its own ways to be closed. */
export const ownCheckIn = ({ company, user }: Call, sno?: string): VisitRow | undefined =>
  company.visits.find(visit => visit.SNO === sno && visit.USR === user.USR && isCheckIn(visit));

const ownOpen = ({ company, user }: Call): VisitRow[] =>
  company.visits.filter(visit => isCheckIn(visit) && visit.USR === user.USR && !visit.OUTTIME);

/** The user's visits without a check-out. A leave ends by itself. */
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

/** The start of the day that runs, which may have been last evening, or else of today's last one. */
function dayStart(call: Call): VisitRow | undefined {
  const { company, user } = call;
  const running = ownOpen(call).filter(({ DTTM }) => mayRun(DTTM));
  const ended = company.visits.filter(visit => visit.USR === user.USR && isCheckIn(visit) && visit.DT === today());
  return lastStart(running) ?? lastStart(ended);
}

/** Whether a day runs that must end before the next one starts. Its own save may come again. */
export function dayIsOpen(call: Call): boolean {
  const day = dayStart(call);
  return !!day && !day.OUTTIME && call.earlier(call.company.visits, 'SNO') !== day;
}

const clock = (moment?: string | null): string => gettmonlyAMPM(readDate(moment ?? ''));

/** "Error" means that a day has started, as the app must then offer its end. */
export function attendance(call: Call): object {
  const day = dayStart(call);
  if (!day) return { status: 'Success', message: '' };
  const { TRANSPORT_MODE, TRANSPORT_MODE_RS } = day;
  const state = { datetime: day.DTTM, data: day, DETAIL: { TRANSPORT_MODE, TRANSPORT_MODE_RS } };
  return day.OUTTIME
    ? { ...state, status: 'Success', message: 'Mark New Attendance', time: clock(day.CHECKOUTDT) }
    : { ...state, status: 'Error', message: 'Please Mark Timeout', time: clock(day.DTTM) };
}

/** The user's open visits, the start of the day first. */
export function endOfDay(call: Call): VisitRow[] {
  const day = dayStart(call);
  return ownOpen(call)
    .filter(visit => visit === day || visit.DT === today())
    .map(visit => ({ ...visit, FULLDT: visit.DTTM }))
    .sort((a, b) => Number(b.FOLLOWACTION === 'ATTENDANCE') - Number(a.FOLLOWACTION === 'ATTENDANCE'));
}
