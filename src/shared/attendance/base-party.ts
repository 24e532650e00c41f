import { folded } from '../../platform/text';
import { GentblRow, PartyRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';

export { isOfDay } from '../../session/offline/uploads';

export type DayAction = 'ATTENDANCE' | 'ON LEAVE';

/** Where a base party is missing, this one stands in: the app makes it at the first start of a day. */
const startOfDay = 'START OF DAY';

export const isSameParty = (one: unknown, other: unknown): boolean => folded(one) === folded(other);

/** The party at which the user's days begin: the user's own, else the company's for that action; "" where there is none. */
export function baseName(user: UserService, action: DayAction, rows = user.filter_gentbl('FOLLOWUP ACTION')): string {
  const company = rows.findLast(({ NAME }: GentblRow) => NAME === action)?.PRODISC;
  return user.base_location?.trim() || company?.trim() || '';
}

/** The base party's row in the master, or that of the one that stands in; nothing where one has to be made first. */
export const baseParty = (parties: readonly PartyRow[], name: string): PartyRow | undefined =>
  (name ? parties.find(({ PARTY }) => isSameParty(PARTY, name)) : undefined) ??
  parties.find(({ PARTY }) => isSameParty(PARTY, startOfDay));
