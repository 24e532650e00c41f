import { firstValueFrom } from 'rxjs';
import { folded } from '../../platform/text';
import { isSameText, rowOfRecord, tidyName } from '../party-row';
import { PartyRow } from '../rows';
import { confirmed } from '../user/question';
import { UserService } from '../user/user.service';
import { PartySaveRequest, SavedPartyRow } from './entries';

const isNamed = (name: unknown, other: unknown): boolean => folded(tidyName(name)) === folded(tidyName(other));

const known = ['ADD1', 'STATION', 'PHONE'] as const satisfies (keyof PartyRow)[];
const described = (row: PartyRow): string =>
  known.flatMap(column => (row[column] ? [tidyName(row[column])] : [])).join(', ');

/** The same name with its town; where it has that already, with a number. */
function ownName({ party, station }: PartySaveRequest): string {
  const [name, town] = [party, station].map(tidyName);
  return folded(name).includes(folded(town)) ? `${name} 2` : `${name}, ${town}`;
}

/**
 * The service takes a new party for the one that has its name already, and keeps nothing of it: its visits would go to
 * somebody else's customer. Hands back which are other ones, and what they are called from now on. A party that is there as
 * it was recorded has come before, and its answer was lost.
 */
export async function ownNames(
  user: UserService,
  sent: PartySaveRequest[],
  rows: SavedPartyRow[],
): Promise<SavedPartyRow[]> {
  const names: SavedPartyRow[] = [];
  const isJoined = ({ party }: PartySaveRequest): boolean =>
    rows.some(
      ({ OLD_PARTY, PARTY, PARTYEXISTS }) =>
        PARTYEXISTS === 'YES' && isSameText(OLD_PARTY, party) && isNamed(PARTY, party),
    );
  // Without a town there is nothing by which a name could be told from the same one.
  const joined = sent.filter(entry => entry['station'] && isJoined(entry));
  if (!joined.length) return names;
  const answer = await firstValueFrom(user.callpartyList()).catch(() => undefined);
  const parties = (!Array.isArray(answer) && answer?.data) || [];
  for (const entry of joined) {
    const recorded = rowOfRecord(entry);
    // Who may not see all parties finds only that the name is taken.
    const held = parties.find(({ PARTY }) => isNamed(PARTY, entry.party)) ?? {};
    if (held.PARTY && known.every(column => isNamed(held[column], recorded[column]))) continue;
    const name = ownName(entry);
    const isSame = await confirmed(user, {
      header: `There is a party ${held.PARTY ?? entry.party} already`,
      subHeader: described(held),
      message: `Is it the one that you recorded (${described(recorded)})? If not, yours will be called ${name}.`,
      no: 'Another one',
      yes: 'The same',
      backdropDismiss: false,
    });
    if (!isSame) names.push({ OLD_PARTY: entry.party, PARTY: name });
  }
  return names;
}
