import { folded } from '../../platform/text';
import { GentblRow, PartyRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';

export { isOfDay } from '../../session/offline/uploads';

export type DayAction = 'ATTENDANCE' | 'ON LEAVE';

/** Days begin at this party if the base party is missing. The app creates it when it is first needed. */
const startOfDay = 'START OF DAY';

export const isSameParty = (one: unknown, other: unknown): boolean => folded(one) === folded(other);

/** The name of the party at which the user's days begin: the user's own, else the company's for this action, or "". */
export function baseName(user: UserService, action: DayAction, rows = user.filter_gentbl('FOLLOWUP ACTION')): string {
  const company = rows.findLast(({ NAME }: GentblRow) => NAME === action)?.PRODISC;
  return user.base_location?.trim() || company?.trim() || '';
}

/** The base party's row in the party master, else that of the fallback party. Undefined if neither exists yet. */
export const baseParty = (parties: readonly PartyRow[], name: string): PartyRow | undefined =>
  (name ? parties.find(({ PARTY }) => isSameParty(PARTY, name)) : undefined) ??
  parties.find(({ PARTY }) => isSameParty(PARTY, startOfDay));
