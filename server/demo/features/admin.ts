import type { Company } from '../../data';

/** The tables of this feature alone. */
export type AdminTables = object;

/** What the dashboard and administration add to a demo company. */
export function addAdministration(_company: Company): void {
  // Its tables, settings, login flags and rows come here.
}
