import { folded } from '../../platform/text';
import { changedParties } from '../../session/offline/newer-here';
import { PartyMaster } from '../../session/party-master';
import { PartyRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { answerOf } from '../request/answer';

/**
 * The party of this name, in any case unless one is written just so. Of several with one name it is the one that has what
 * else is `known`.
 */
export function partyNamed(rows: readonly PartyRow[], name: unknown, known: PartyRow = {}): PartyRow | undefined {
  const wanted = folded(name);
  const same = rows.filter(({ PARTY }) => folded(PARTY) === wanted);
  const exact = same.filter(({ PARTY }) => PARTY === name);
  const rest = Object.entries(known) as [keyof PartyRow, string][];
  return exact.find(row => rest.every(([column, value]) => (row[column] ?? '') === value)) ?? exact[0] ?? same[0];
}

/** A party by its name in any case, or else the first whose name holds the text. */
export function findParty(rows: readonly PartyRow[], text: string, known?: PartyRow): PartyRow | undefined {
  const wanted = folded(text);
  if (!wanted) return undefined;
  return partyNamed(rows, text, known) ?? rows.find(({ PARTY }) => folded(PARTY).includes(wanted));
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
