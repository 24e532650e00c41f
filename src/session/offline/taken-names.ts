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

/** Adds the town to the party's name, or a 2 if the name already contains the town. */
function ownName({ party, station }: PartySaveRequest): string {
  const [name, town] = [party, station].map(tidyName);
  return folded(name).includes(folded(town)) ? `${name} 2` : `${name}, ${town}`;
}

/**
 * If a new party has the name of an existing one, the server takes them for the same party and stores nothing. The new
 * party's visits would then go to another customer. So this asks the user whether they are the same, and returns new
 * names for those that aren't. It doesn't ask if the existing party has the same address, town and phone: that one was
 * stored by an earlier upload, whose response was lost.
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
  // Without a town, there is nothing to tell the new party's name from the existing one.
  const joined = sent.filter(entry => entry['station'] && isJoined(entry));
  if (!joined.length) return names;
  const answer = await firstValueFrom(user.callpartyList()).catch(() => undefined);
  const parties = (!Array.isArray(answer) && answer?.data) || [];
  for (const entry of joined) {
    const recorded = rowOfRecord(entry);
    // The existing party is missing here if the user may not see all parties. Then only its name is known.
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
