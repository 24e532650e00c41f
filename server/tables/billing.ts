import type { BatchRow, PosDepartments, PosSettings } from '../../src/session/rows/pos';

/** The tables of this feature alone. */
export interface BillingTables {
  /** The departments, and the banks and rules that come with them. */
  counter: PosDepartments;
  counterSettings: PosSettings;
  batches: BatchRow[];
}
