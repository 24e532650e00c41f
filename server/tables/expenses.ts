import type { ExpenseMode } from '../../src/session/rows/expenses';

/** Money that a user spent, or collected from a customer. */
export interface ExpenseEntry {
  SNO: string;
  USR: string;
  /** Other kinds of records would stand beside "EXPENSE", which both modes have. */
  VAR1: 'EXPENSE';
  COLLECTION_EXPENSE: ExpenseMode;
  /** The day of the money, and the moment of the entry. */
  DT: string;
  DTTM: string;
  /** The merchant, or the customer. */
  PARTY: string;
  /** Empty for a collection. */
  CTG: string;
  /** The means of transport. */
  TRANSACTID: string;
  AMT: number;
  PYMTMODE: string;
  REMARKS: string;
  /** The number of a collection in its sequence. */
  REMARK_TO: string;
  /** The address of the bill's picture. */
  IMG: string;
  LATI: string;
  LNG: string;
}

/** The tables of this feature alone. */
export interface ExpenseTables {
  expenses: ExpenseEntry[];
}
