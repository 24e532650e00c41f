import type { Company } from '../../data';

/** The tables of this feature alone. */
export type ExpenseTables = object;

/** What expenses and collections add to a demo company. */
export function addExpenses(_company: Company): void {
  // Its tables, settings, login flags and rows come here.
}
