import { readDate } from '../../src/platform/dates';
import type {
  BeatPlanRequest,
  CheckOutEntry,
  PartySaveRequest,
  VisitQueueEntry,
} from '../../src/session/offline/entries';
import { tidyName } from '../../src/session/party-row';
import type { AnyRow, VisitRow } from '../../src/session/rows';
import { mayRun } from '../../src/shared/attendance/day-state';
import { Call, changes, Scripts, word } from '../call';
import { findParty, partyNamed } from '../party-table';
import { keepPicture } from '../services';
import { markClosing } from './complaint-entries';
import { masterScripts } from './masters';
import { changeParty, lacksPhone, newParty, tagBase } from './party-saves';
import { freeReceipt } from './receipts';
import { saveBeat } from './visit-beats';
import { checkIn, isOfDay, ownCheckIn, queuedCheckOut, Sent } from './visit-table';

/** Why an entry was refused, or undefined if it was saved. */
type Refusal = string | undefined;
export const outcome = (MESSAGE: Refusal) => (MESSAGE ? { STATUS: 'ERROR', MESSAGE } : { STATUS: 'SUCCESS' });

/** Handles each entry on its own, so that one that can't be read doesn't hold up the others. */
export function each<Entry extends object>(call: Call, answer: (entry: Entry) => object): object[] {
  return call.json<Entry[]>('data').map(entry => {
    try {
      return answer(entry);
    } catch (failure) {
      console.error(failure);
      const { SNO, SNO_LOCAL, party } = Object(entry) as Record<string, unknown>;
      return { SNO, SNO_LOCAL, party, OLD_PARTY: party, ...outcome('This entry could not be read.') };
    }
  });
}

function saveParty(call: Call, request: PartySaveRequest): AnyRow {
  const OLD_PARTY = request.party;
  const { parties } = call.company;
  // A party that was uploaded before may have been renamed since, so its save key is tried before its name.
  const key = word(request['SAVE_KEY']);
  const earlier = call.earlier(parties, 'CODEC', key);
  const existing = earlier ?? partyNamed(call, OLD_PARTY);
  const PHONE = word(request.phone);
  const answer = { OLD_PARTY, PHONE, PARTYEXISTS: existing && !earlier ? 'YES' : 'NO' };
  if (existing) return { ...answer, PARTY: existing.PARTY, STATUS: 'SUCCESS' };
  const PARTY = tidyName(OLD_PARTY);
  if (!PARTY) return { ...answer, PARTY, ...outcome('The party has no name.') };
  if (lacksPhone(call, PHONE)) return { ...answer, PARTY, ...outcome('The phone number is missing.') };
  const party = call.once(parties, 'CODEC', () => newParty(call, request), {}, key);
  tagBase(call, request, party);
  return { ...answer, PARTY, STATUS: 'SUCCESS' };
}

const sentBy =
  (entry: CheckOutEntry): Sent =>
  key =>
    word(entry[key]);

/** The time without seconds, since entries of a queue have none. */
const minuteOf = (moment?: string | null): number => readDate(moment ?? '').setSeconds(0);
const endOf = (moment?: string | null): number => (moment ? minuteOf(moment) : Infinity);

/** Finds a day that the user began on another device and that overlaps with this one, since both are the same day. */
function overlappingDay({ company, user }: Call, { FOLLOWACTION, DT, DTTM }: VisitRow, entry: VisitQueueEntry) {
  if (FOLLOWACTION !== 'ATTENDANCE') return undefined;
  // The device uploads check-outs after visits, so here it names the days whose end it has yet to upload.
  const ended = Array.isArray(entry['ENDED']) ? entry['ENDED'].map(word) : [];
  return company.visits.find(day => {
    const { SNO, DTTM: begun, CHECKOUTDT } = day;
    if (day.USR !== user.USR || day.FOLLOWACTION !== FOLLOWACTION || ended.includes(SNO ?? '')) return false;
    // In a night shift, one start may be before midnight and the other one after it.
    const both = [
      { start: begun, end: CHECKOUTDT },
      { start: DTTM, end: entry.COUTDEVDT },
    ];
    const [first, second] = minuteOf(begun) < minuteOf(DTTM) ? both : both.reverse();
    const isOneShift = day.DT === DT || mayRun(first.start, readDate(second.end || first.end || second.start || ''));
    return isOneShift && minuteOf(begun) < endOf(entry.COUTDEVDT) && minuteOf(DTTM) < endOf(CHECKOUTDT);
  });
}

/** The columns by which a day's kilometres are paid. */
const driven = ({ TRANSPORT_MODE, TRANSPORT_MODE_RS, INITIAL_METER }: VisitRow): VisitRow => ({
  TRANSPORT_MODE,
  TRANSPORT_MODE_RS,
  INITIAL_METER,
});

/**
 * Merges an uploaded day into the stored one, which then begins at the earlier of both starts. The meter reading comes
 * from the earliest start that has one. If the uploaded day used another vehicle and is ended, its own reading comes
 * first. A stored day that has ended stays as it is.
 */
function joinDay(call: Call, day: VisitRow, sent: VisitRow, entry: VisitQueueEntry): void {
  if (!day.OUTTIME) {
    const isEarlier = minuteOf(sent.DTTM) < minuteOf(day.DTTM);
    const isOther = !!entry.COUTDEVDT && sent.TRANSPORT_MODE !== day.TRANSPORT_MODE;
    const starts = isEarlier || isOther ? [sent, day] : [day, sent];
    const read = starts.find(({ INITIAL_METER }) => Number(INITIAL_METER));
    Object.assign(day, isEarlier && sent, read && driven(read));
  }
  call.note('DAY', day.SNO ?? '', word(entry.SNO_LOCAL));
}

/** Saves an uploaded visit, only once if it is sent repeatedly. A repeated entry may add a check-out made since. */
function saveVisit(call: Call, entry: VisitQueueEntry): Refusal {
  const { company, user, data } = call;
  const SNO_LOCAL = word(entry.SNO_LOCAL);
  const joined = call.noted('DAY', SNO_LOCAL);
  let visit = company.visits.find(
    row => row.USR === user.USR && (joined ? row.SNO === joined : row.SNO_LOCAL === SNO_LOCAL),
  );
  if (!visit) {
    const daily = isOfDay(word(entry['FOLLOWACTION']));
    if (!SNO_LOCAL || !entry.PARTY) return 'The visit has no party.';
    if (!daily && !findParty(call, entry.PARTY)) return `There is no party ${entry.PARTY}.`;
    const sent = freeReceipt(call, checkIn(call, sentBy(entry)));
    // Photos are URL-encoded in the queue.
    if (entry['IMG']) sent.IMG_PATH1 = keepPicture(data, decodeURIComponent(word(entry['IMG'])));
    visit = overlappingDay(call, sent, entry);
    if (visit) joinDay(call, visit, sent, entry);
    else company.visits.push((visit = { SNO: call.next('SNO'), SNO_LOCAL, USR: user.USR, ...sent }));
    markClosing(call, visit);
  }
  closeVisit(call, visit, entry);
  return undefined;
}

function closeVisit(call: Call, visit: VisitRow, entry: CheckOutEntry): void {
  if (!entry.COUTDEVDT || visit.OUTTIME) return;
  const { FOLLOWACTION } = visit;
  Object.assign(visit, queuedCheckOut(visit, sentBy(entry)));
  // A check-out mustn't turn a visit into a working day or a leave.
  if (isOfDay(visit.FOLLOWACTION) && !isOfDay(FOLLOWACTION)) visit.FOLLOWACTION = FOLLOWACTION;
  markClosing(call, visit);
  if (entry['img_src']) visit.OUT_IMG = keepPicture(call.data, word(entry['img_src']));
}

function saveCheckOut(call: Call, entry: CheckOutEntry): Refusal {
  const visit = ownCheckIn(call, word(entry.SNO));
  if (!visit) return 'This visit does not exist any more.';
  closeVisit(call, visit, entry);
  return undefined;
}

const unknownPlan = 'The plan needs a beat name, a day, and a party and a user of the company.';

/** Scripts that take what devices recorded offline. The response has a result for each entry. */
export const offlineScripts: Scripts = {
  ...masterScripts,

  'acsmaster_wbdlr_offline.php': changes(call => ({
    STATUS: 'success',
    DATA: each<PartySaveRequest>(call, request => saveParty(call, request)),
  })),

  'acs_modification_offline.php': changes(call => ({
    STATUS: 'success',
    DATA: each<PartySaveRequest>(call, request => {
      const { party, latitude, longitude } = request;
      const refusal = changeParty(call, request) ? undefined : `You can't change a party ${word(party)}.`;
      return { party, latitude, longitude, ...outcome(refusal) };
    }),
  })),

  /** The results leave out the photo and the connection string, since the device has them. */
  'visitat_receipt_offline.php': changes(call => {
    const response = each<VisitQueueEntry>(call, entry => {
      const { PARTY, OLD_PARTY, FOLLOWDT, COUTDEVDT, SNO_LOCAL } = entry;
      return { PARTY, OLD_PARTY, FOLLOWDT, COUTDEVDT, SNO_LOCAL, ...outcome(saveVisit(call, entry)) };
    });
    const saved = response.filter(row => 'STATUS' in row && row.STATUS === 'SUCCESS').length;
    return { status: 'Success', message: `${saved} of ${response.length} Check-ins saved`, response };
  }),

  'checkout_offline.php': changes(call => ({
    status: 'Success',
    message: 'Check-out saved successfully',
    response: each<CheckOutEntry>(call, entry => {
      const { SNO, PARTY, COUTDEVDT } = entry;
      return { SNO, PARTY, COUTDEVDT, ...outcome(saveCheckOut(call, entry)) };
    }),
  })),

  'beatplan_offline.php': changes(call => ({
    STATUS: 'success',
    response: each<BeatPlanRequest>(call, plan => ({
      ...plan,
      ...outcome(saveBeat(call, plan) ? undefined : unknownPlan),
    })),
  })),
};
