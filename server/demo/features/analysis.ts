import type { Company } from '../../data';

/** The tables of this feature alone. */
export type AnalysisTables = object;

/** What the analyses, reports and maps add to a demo company. */
export function addAnalysis(_company: Company): void {
  // Its tables, settings, login flags and rows come here.
}
