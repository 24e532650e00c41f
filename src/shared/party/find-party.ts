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
 * The party of this name, in any case unless one is written just so. Of several with one name it is the one that has what
 * else is `known`.
 */
export function partyNamed(rows: readonly PartyRow[], name: unknown, known: PartyRow = {}): PartyRow | undefined {
  const rest = Object.entries(known) as [keyof PartyRow, unknown][];
  const exact = rows.filter(({ PARTY }) => isSameText(PARTY, name));
  const own = exact.find(row => rest.every(([column, value]) => isSameText(row[column], value))) ?? exact[0];
  if (own) return own;
  const wanted = wantedText(name);
  return rows.find(({ PARTY }) => wantedText(PARTY) === wanted);
}

/** The party of an open visit, which tells its name and where it is. Of several with that name it is the nearest. */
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

/** A party by its name in any case, or else the first whose name holds the text. */
export function findParty(rows: readonly PartyRow[], text: string, known?: PartyRow): PartyRow | undefined {
  const wanted = wantedText(text);
  if (!wanted) return undefined;
  return partyNamed(rows, text, known) ?? rows.find(({ PARTY }) => wantedText(PARTY).includes(wanted));
}

/** The login brings the party master. Where that failed, the page that needs it asks again. */
export async function bringParties(user: UserService, again: () => unknown): Promise<void> {
  if (await user.storage.has('PARTYLIST')) return;
  const answer = await answerOf(user, user.callpartyList(), again);
  const rows = Array.isArray(answer) ? [] : (answer?.data ?? []);
  if (answer) await user.storage.set('PARTYLIST', (await changedParties(user.storage))(rows));
}

/**
 * The party of a user who has only one, for the forms that keep to it. Where the device has no list yet, this waits for
 * it; `again` is the form's own way to ask after a failure.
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
