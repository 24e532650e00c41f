import type { Company } from '../../data';

/** The tables of this feature alone. */
export type VisitTables = object;

/** What visits, the working day and the beats add to a demo company. */
export function addVisits(_company: Company): void {
  // Its tables, settings, login flags and rows come here.
}
