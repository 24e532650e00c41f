import type { ExpenseMode } from '../../src/session/rows/expenses';

/** Money that a user spent, or collected from a customer. */
export interface ExpenseEntry {
  SNO: string;
  USR: string;
  /** Always "EXPENSE", also for collections: the app shows only such rows. */
  VAR1: 'EXPENSE';
  COLLECTION_EXPENSE: ExpenseMode;
  /** The day on which the money was spent or collected, and the time of the entry. */
  DT: string;
  DTTM: string;
  /** The merchant of an expense, or the customer of a collection. */
  PARTY: string;
  /** The category of an expense; empty for a collection. */
  CTG: string;
  /** The means of transport. */
  TRANSACTID: string;
  AMT: number;
  PYMTMODE: string;
  REMARKS: string;
  /** The receipt number of a collection, such as "RCT-RAVI-12". */
  REMARK_TO: string;
  /** The address of the bill's picture. */
  IMG: string;
  LATI: string;
  LNG: string;
}

export interface ExpenseTables {
  expenses: ExpenseEntry[];
}
