import type { BatchRow, PosDepartments, PosSettings } from '../../src/session/rows/pos';

export interface BillingTables {
  /** The counter's departments, and the banks and rules that the app downloads with them. */
  counter: PosDepartments;
  counterSettings: PosSettings;
  batches: BatchRow[];
}
