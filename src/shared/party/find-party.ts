import { wantedText } from '../../platform/rows';
import { changedParties } from '../../session/offline/newer-here';
import { PartyMaster } from '../../session/party-master';
import { isSameText } from '../../session/party-row';
import { PartyRow } from '../../session/rows';
import { QueueEntry } from '../../session/offline/entries';
import { OpenVisitRow } from '../../session/rows/attendance';
import { UserService } from '../../session/user/user.service';
import { answerOf } from '../request/answer';
import { Coordinate, distanceTo, numberOf } from './distance';

/**
 * Finds a party by its name: an exact match, or else one that differs only in case, blanks or the kind of apostrophe.
 * Of several exact matches, this is the one that has the values in `known`, or else the first.
 */
export function partyNamed(rows: readonly PartyRow[], name: unknown, known: PartyRow = {}): PartyRow | undefined {
  const rest = Object.entries(known) as [keyof PartyRow, unknown][];
  const exact = rows.filter(({ PARTY }) => isSameText(PARTY, name));
  const own = exact.find(row => rest.every(([column, value]) => isSameText(row[column], value))) ?? exact[0];
  if (own) return own;
  const wanted = wantedText(name);
  return rows.find(({ PARTY }) => wantedText(PARTY) === wanted);
}

/** The party of an open visit. If several have its name, the one that is nearest to the visit's position. */
export function partyOfVisit(rows: readonly PartyRow[], visit: QueueEntry | OpenVisitRow): PartyRow | undefined {
  const { PARTY, LATI, LNG, PARTY_LAT = LATI, PARTY_LONG = LNG } = visit as Record<string, Coordinate>;
  const party = partyNamed(rows, PARTY);
  const [latitude, longitude] = [PARTY_LAT, PARTY_LONG].map(numberOf);
  if (!party || latitude === undefined || longitude === undefined) return party;
  const metres = ({ LATITUDE, LONGITUDE }: PartyRow): number => {
    const { distancem, location_msg } = distanceTo(LATITUDE, LONGITUDE, { latitude, longitude });
    return location_msg ? Infinity : distancem;
  };
  const same = rows.filter(row => row.PARTY === party.PARTY);
  return same.reduce((near, row) => (metres(row) < metres(near) ? row : near));
}

/** Finds a party by its name in any case, or else the first one whose name contains the text. */
export function findParty(rows: readonly PartyRow[], text: string, known?: PartyRow): PartyRow | undefined {
  const wanted = wantedText(text);
  if (!wanted) return undefined;
  return partyNamed(rows, text, known) ?? rows.find(({ PARTY }) => wantedText(PARTY).includes(wanted));
}

/** Loads the party list if the device has none, as after a login that couldn't load it. */
export async function bringParties(user: UserService, again: () => unknown): Promise<void> {
  if (await user.storage.has('PARTYLIST')) return;
  const answer = await answerOf(user, user.callpartyList(), again);
  const rows = Array.isArray(answer) ? [] : (answer?.data ?? []);
  if (answer) await user.storage.set('PARTYLIST', (await changedParties(user.storage))(rows));
}

/**
 * The party of a user who may use only one (`fix_party`), else undefined. Loads the party list if the device has none
 * yet; after a failure, Retry runs `again`.
 */
export async function ownParty(
  user: UserService,
  master: PartyMaster,
  again: () => unknown,
): Promise<PartyRow | undefined> {
  if (user.fix_party !== 'Y') return undefined;
  const { rows } = await master.read();
  if (rows.length) return rows[0];
  const answer = await answerOf(user, user.callpartyList(), again);
  return Array.isArray(answer) ? undefined : answer?.data?.[0];
}
