import { getDtTmNew, getFormatDt, readDate } from '../../src/platform/dates';
import { numeric, sum } from '../../src/platform/money';
import type { PosBill } from '../../src/session/offline/entries';
import type { SaveReply } from '../../src/session/rows/common';
import type { CallLogRow, VisitRow } from '../../src/session/rows/visits';
import { Call, changes, Scripts } from '../call';
import { findParty } from '../party-table';
import { keepPicture } from '../services';
import { markClosing } from './complaint-entries';
import { saveFollowup } from './followup-entry';
import { collectedFrom, linkExpensePicture } from './expense-table';
import { refusedEnd, refusedStart } from './day-meters';
import { beatScripts } from './visit-beats';
import { nextReceipt, takenReceipt } from './receipts';
import {
  attendance,
  checkIn,
  checkOut,
  dated,
  dayIsOpen,
  endOfDay,
  isCheckIn,
  isOfDay,
  metered,
  openVisits,
  ownCheckIn,
} from './visit-table';
import { runningDay } from './working-day';

type SavedVisit = SaveReply & { sno?: string; DT?: string };

function saveVisit(call: Call): SavedVisit {
  const { company, user, data, text } = call;
  const [party, action] = [text('PARTY'), text('FOLLOWACTION')];
  if (!isOfDay(action) && !findParty(call, party)) return { status: 'Error', message: 'This party does not exist.' };
  if (action === 'ATTENDANCE' && dayIsOpen(call)) return { status: 'Error', message: 'Please Mark Timeout' };
  // A repeated save, which may come the next morning, keeps the time of its first attempt.
  const earlier = call.earlier<VisitRow>(company.visits, 'SNO');
  const { DT, DTTM, INTIME } = earlier ?? {};
  const written: VisitRow = { ...checkIn(call, text), ...(DTTM && { DT, DTTM, INTIME }) };
  const refusal = action === 'ATTENDANCE' ? refusedStart(call, written) : takenReceipt(call, written, earlier);
  if (refusal) return { status: 'Error', message: refusal };
  if (text('IMG')) written.IMG_PATH1 = keepPicture(data, text('IMG'));
  const visit = call.once<VisitRow>(company.visits, 'SNO', () => ({ SNO: call.next('SNO'), USR: user.USR }), written);
  markClosing(call, visit);
  const message = { ATTENDANCE: 'Attendance marked successfully', 'ON LEAVE': 'Leave marked successfully' };
  return {
    status: 'Success',
    message: message[action as 'ATTENDANCE'] ?? 'Check-In saved successfully',
    sno: visit.SNO ?? '',
    DT: visit.DTTM ?? '',
  };
}

function saveCheckOut(call: Call): SavedVisit | { alert: string; alert_message: string; message: string } {
  const { text } = call;
  const visit = ownCheckIn(call, text('SNO'));
  const refused = (message: string) => ({ alert: 'Y', alert_message: message, message });
  if (!visit) return refused('This visit was not found.');
  // A check-out is sent again if its response got lost. Only a different one is refused.
  if (visit.OUTTIME && call.noted('OUT') !== visit.SNO) return refused('This visit is checked out already.');
  const refusal = visit.FOLLOWACTION === 'ATTENDANCE' && refusedEnd(call, visit);
  if (refusal) return refused(refusal);
  call.note('OUT', visit.SNO ?? '');
  const { CHECKOUTDT, OUTTIME } = visit;
  Object.assign(visit, checkOut(call.text), OUTTIME && { CHECKOUTDT, OUTTIME });
  // If the company hides these fields at the check-in, the check-out asks for them, and its values count.
  if (!isOfDay(visit.FOLLOWACTION) && !isOfDay(text('followaction'))) {
    if (text('vis_followaction') === 'N' && text('followaction')) visit.FOLLOWACTION = text('followaction');
    if (text('vis_followdt') === 'N' && dated(text('followdt'))) visit.FOLLOWDT = text('followdt');
    markClosing(call, visit);
  }
  if (text('meter_reading')) Object.assign(visit, metered(visit, text('meter_reading')));
  if (text('endday_fields') === 'Y') {
    const [VISITED_PARTIES, BOOKED_PARTIES, BOOKED_PCS] = ['visited_parties', 'booked_parties', 'booked_pcs'].map(text);
    Object.assign(visit, { VISITED_PARTIES, BOOKED_PARTIES, BOOKED_PCS } satisfies VisitRow);
  }
  if (text('img_src')) visit.OUT_IMG = keepPicture(call.data, text('img_src'));
  return {
    status: 'Success',
    message: visit.FOLLOWACTION === 'ATTENDANCE' ? 'Day ended successfully' : 'Check-Out saved successfully',
    sno: visit.SNO ?? '',
    DT: getDtTmNew(new Date()),
  };
}

/** Links an uploaded picture to one of the user's visits. */
function linkPicture({ company, user, data, text }: Call): SaveReply {
  const visit = company.visits.find(({ SNO, USR }) => USR === user.USR && SNO === text('sno'));
  const [, name = ''] = /^\/files\/([\w.]+)$/.exec(text('filepath')) ?? [];
  if (!visit || !data.files.get(name)) return { status: 'error', message: 'The picture was not found.' };
  visit[text('out') === 'Y' ? 'OUT_IMG' : 'IMG_PATH1'] = text('filepath');
  return { status: 'success', message: 'Image saved successfully' };
}

/** The amount that a party has ordered from the user since the day of a visit, in sale orders and at the counter. */
function orderedBy({ company, user }: Call, { PARTY, DT }: VisitRow): number {
  const isSince = (moment: string): boolean => readDate(moment) >= readDate(getFormatDt(DT ?? ''));
  const orders = company.orders.filter(row => row.ENTUSR === user.USR && row.PARTY === PARTY && isSince(row.DT));
  // Bills after midnight are booked on the day before, so their time is compared instead of that date.
  const bills = (company.bills as PosBill[]).filter(
    row => row['USR'] === user.USR && row.party === PARTY && isSince(row.dttm || row.dt || ''),
  );
  return sum([
    ...orders.flatMap(({ lines }) => lines.map(({ AMT }) => AMT)),
    ...bills.map(({ b_data }) => numeric(b_data?.[0]?.grand)),
  ]);
}

/** The user's open visit, with the amounts collected and ordered there. */
function currentParty(call: Call): object {
  const visit = openVisits(call).VDATA.findLast(({ FOLLOWACTION }) => !isOfDay(FOLLOWACTION));
  const [PARTY, DT] = [visit?.PARTY ?? '', visit?.DTTM ?? ''];
  const collected = visit ? collectedFrom(call.company, call.user.USR, PARTY, DT) : 0;
  const GRAND = visit ? orderedBy(call, visit) : 0;
  return {
    VISIT_DETAIL: { PARTY, DT },
    COLLECTION_DETAIL: { AMT: (Number(visit?.AMT) || 0) + collected },
    ORDER_DETAIL: [{ GRAND }],
  };
}

/** The user's receipt book, with its next number. */
function receiptBooks(call: Call): object {
  const book = `${call.user.USR}-1`;
  const next = nextReceipt(call, book);
  const row = { PRODCONS: book, PRODISC: 'Receipt book 1', MAX_RECEIPT_NO: next };
  return { 'USER RECEIPT NO': [row], MAX_RECEIPT: String(Number(next) - 1) };
}

/**
 * The user's recent phone calls for which no visit was recorded. The demo has two: one with a party, and one with an
 * unknown number.
 */
function callLog({ company, user }: Call): CallLogRow[] {
  const followed = new Set(company.visits.filter(({ USR }) => USR === user.USR).map(({ TRANSID }) => TRANSID));
  const calls = [company.parties[0]?.PHONE, '9700011122'].map((CALL_TO, i) => ({
    TRANSID: `T${user.USR}-${getFormatDt(Date.now())}-${i + 1}`,
    ENTDT: getDtTmNew(Date.now() - (i + 1) * 2_700_000),
    CALL_FROM: user.PHONE,
    CALL_TO,
    CALL_DURATION: `0${2 + i}:1${i}`,
  }));
  return calls.filter(({ TRANSID }) => !followed.has(TRANSID));
}

/** The number of parties visited on the day that is about to end, which may have begun before midnight. */
function visitedParties({ company, user, text }: Call): number {
  const own = company.visits.filter(row => row.USR === user.USR && isCheckIn(row));
  const days = own.filter(({ FOLLOWACTION }) => FOLLOWACTION === 'ATTENDANCE');
  const day = days.find(({ SNO }) => SNO === text('SNO')) ?? days.at(-1);
  const dayOf = runningDay(own);
  const visits = own.filter(row => day && !isOfDay(row.FOLLOWACTION) && dayOf(row) === day);
  return new Set(visits.map(({ PARTY }) => PARTY)).size;
}

/** Scripts for visits, working days and beat plans that are recorded online. */
export const visitScripts: Scripts = {
  ...beatScripts,
  // Without a time, the request is a follow-up and not a check-in, so it needs no check-out.
  'visitat_receipt.php': changes(call => (call.text('dttm') ? saveVisit(call) : saveFollowup(call))),
  'visitat_leave.php': changes(saveVisit),
  'checkout.php': changes(saveCheckOut),
  'imagepath_update.php': changes(call =>
    call.text('form_type') === 'expense' ? linkExpensePicture(call) : linkPicture(call),
  ),
  'vwlastcheckin.php': openVisits,
  'check_attend.php': attendance,
  'end_of_day.php': endOfDay,
  'getcurrent_party_detail.php': currentParty,
  'visitedparties_cnt.php': call => ({ status: 'success', parties_cnt: visitedParties(call) }),
  'checkin_type.php': receiptBooks,
  'saveLeadDet.php': call => ({ STATUS: 'success', DATA: callLog(call) }),
  'atdsynclite.php': () => ({ STATUS: 'success', MESSAGE: '' }),
};
