import type {
  BeatPlanRequest,
  CheckOutEntry,
  PartySaveRequest,
  VisitQueueEntry,
} from '../../src/session/offline/entries';
import type { AnyRow } from '../../src/session/rows';
import { Call, Scripts } from '../call';
import { partyRow } from '../party-row';
import { keepPicture } from '../services';
import { masterScripts } from './masters';
import { saveBeat } from './visit-beats';
import { checkIn, isOfDay, queuedCheckOut, Sent } from './visit-table';

type Status = 'SUCCESS' | 'ERROR';
const status = (saved: unknown): Status => (saved ? 'SUCCESS' : 'ERROR');
const word = (value: unknown): string => `${value ?? ''}`;

const tidy = (name: unknown): string => word(name).trim().replace(/\s+/g, ' ');

function findParty({ company }: Call, name?: string) {
  const wanted = tidy(name).toLowerCase();
  return company.parties.find(({ PARTY }) => PARTY?.toLowerCase() === wanted);
}

function saveParty(call: Call, request: PartySaveRequest): AnyRow {
  const OLD_PARTY = request.party;
  const existing = findParty(call, OLD_PARTY);
  const PHONE = word(request.phone);
  const answer = { OLD_PARTY, PHONE, PARTYEXISTS: existing ? 'YES' : 'NO' };
  if (existing) return { ...answer, PARTY: existing.PARTY, STATUS: 'SUCCESS' };
  const PARTY = tidy(OLD_PARTY);
  if (!PARTY || (call.text('ALLOW_YN') === 'Y' && !PHONE)) return { ...answer, PARTY, STATUS: 'ERROR' };
  const CODEC = String(1000 + Number(call.next('PARTY')));
  call.company.parties.push({ ...partyRow(request), PARTY, CODEC, AGENT: call.user.USR, USR: call.user.USR });
  return { ...answer, PARTY, STATUS: 'SUCCESS' };
}

const sentBy =
  (entry: CheckOutEntry): Sent =>
  key =>
    word(entry[key]);

/** A visit comes once, however often it is sent; a check-out that was made since is added to it. */
function saveVisit(call: Call, entry: VisitQueueEntry): boolean {
  const { company, user, data } = call;
  const SNO_LOCAL = word(entry.SNO_LOCAL);
  let visit = company.visits.find(row => row.USR === user.USR && row.SNO_LOCAL === SNO_LOCAL);
  if (!visit) {
    const daily = isOfDay(word(entry['FOLLOWACTION']));
    if (!SNO_LOCAL || !entry.PARTY || !(daily || findParty(call, entry.PARTY))) return false;
    visit = { SNO: call.next('SNO'), SNO_LOCAL, USR: user.USR, ...checkIn(sentBy(entry)) };
    // The photo was encoded before it was queued.
    if (entry['IMG']) visit.IMG_PATH1 = keepPicture(data, decodeURIComponent(word(entry['IMG'])));
    company.visits.push(visit);
  }
  if (entry.COUTDEVDT && !visit.OUTTIME) Object.assign(visit, queuedCheckOut(sentBy(entry)));
  return true;
}

function saveCheckOut({ company, user }: Call, entry: CheckOutEntry): void {
  const visit = company.visits.find(({ SNO, USR }) => SNO === entry.SNO && USR === user.USR);
  if (visit && !visit.OUTTIME) Object.assign(visit, queuedCheckOut(sentBy(entry)));
}

/** What devices recorded without a network. Each entry is answered on its own. */
export const offlineScripts: Scripts = {
  ...masterScripts,

  'acsmaster_wbdlr_offline.php': call => ({
    STATUS: 'success',
    DATA: call.json<PartySaveRequest[]>('data').map(request => saveParty(call, request)),
  }),

  'acs_modification_offline.php': call => ({
    STATUS: 'success',
    DATA: call.json<PartySaveRequest[]>('data').map(request => {
      const party = findParty(call, request.party);
      if (party) Object.assign(party, partyRow(request), { PARTY: party.PARTY });
      const { latitude, longitude } = request;
      return { party: request.party, latitude, longitude, STATUS: status(party) };
    }),
  }),

  /** The answers leave out the photo and the connection, which the device has. */
  'visitat_receipt_offline.php': call => {
    const response = call.json<VisitQueueEntry[]>('data').map(entry => {
      const { PARTY, OLD_PARTY, FOLLOWDT, COUTDEVDT, SNO_LOCAL } = entry;
      return { PARTY, OLD_PARTY, FOLLOWDT, COUTDEVDT, SNO_LOCAL, STATUS: status(saveVisit(call, entry)) };
    });
    const saved = response.filter(({ STATUS }) => STATUS === 'SUCCESS').length;
    return { status: 'Success', message: `${saved} of ${response.length} Check-ins saved`, response };
  },

  'checkout_offline.php': call => {
    for (const entry of call.json<CheckOutEntry[]>('data')) saveCheckOut(call, entry);
    return { status: 'Success', message: 'Check-out saved successfully' };
  },

  'beatplan_offline.php': call => ({
    STATUS: 'success',
    response: call.json<BeatPlanRequest[]>('data').map(plan => ({ ...plan, STATUS: status(saveBeat(call, plan)) })),
  }),
};
