import type { Company } from '../../data';

/** The tables of this feature alone. */
export type PartyTables = object;

/** What the parties and follow-ups add to a demo company. */
export function addParties(_company: Company): void {
  // Its tables, settings, login flags and rows come here.
}
