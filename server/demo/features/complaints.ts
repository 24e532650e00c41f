import type { Company } from '../../data';

/** The tables of this feature alone. */
export type ComplaintTables = object;

/** What complaints, projects and checklists add to a demo company. */
export function addComplaints(_company: Company): void {
  // Its tables, settings, login flags and rows come here.
}
