import type { Company } from '../../data';

/** The tables of this feature alone. */
export type BillingTables = object;

/** What the counter adds to a demo company. */
export function addBilling(_company: Company): void {
  // Its tables, settings, login flags and rows come here.
}
