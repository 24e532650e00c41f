import type { Company } from '../../data';

/** The tables of this feature alone. */
export type OrderTables = object;

/** What orders, requisitions and products add to a demo company. */
export function addOrders(_company: Company): void {
  // Its tables, settings, login flags and rows come here.
}
