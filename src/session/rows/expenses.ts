import { SaveReply, StatusReply } from './common';

/** Whether money was spent, or collected from a customer. */
export type ExpenseMode = 'EXPENSE' | 'COLLECTION';

type Amount = string | number | null;

/** An entry as the form looks it up again. */
export interface ExpenseListRow {
  SNO: string;
  PARTY?: string | null;
  REMARKS?: string | null;
  PYMTMODE?: string | null;
  UDT?: string | null;
  CTG?: string | null;
  AMT?: Amount;
  /** The means of transport. */
  TRANSACTID?: string | null;
  IMGL?: 'EXIST' | 'NOT EXIST';
  IMG?: string | null;
}

/** Entries come in `EXPENSE`; without it the answer says why. */
export interface ExpenseListReply {
  EXPENSE?: ExpenseListRow[];
  MESSAGE?: string;
}

/** An entry as the console shows it. */
export interface ExpenseConsoleRow {
  SNO?: string;
  USR?: string | null;
  UDT?: string | null;
  PARTY?: string | null;
  CTG?: string | null;
  AMT?: Amount;
  PYMTMODE?: string | null;
  TRANSACTID?: string | null;
  REMARKS?: string | null;
  /** The number of a collection. */
  REMARK_TO?: string | null;
  IMG?: string | null;
  /** "Y" where a picture lies under `IMG_PATH1`, in the companies that keep files. */
  FLAT_IMG_EXISTS?: string | null;
  IMG_PATH1?: string | null;
  /** "EXPENSE" for expenses and collections; other records share the table. */
  VAR1?: string | null;
}

interface CountedReply extends StatusReply {
  COUNT?: number;
}
export type ExpenseUsersReply = CountedReply & { USERS?: { USR?: string }[] };
export type ExpenseMerchantsReply = CountedReply & { MERCHANTS?: { MERCHANTS?: string }[] };
export type ExpenseConsoleReply = CountedReply & { EXPENSES?: ExpenseConsoleRow[] };

/** A numbering series of collections, with its next number. */
export interface CollectionSequenceRow {
  NAME?: string;
  BLNO?: string | number;
}

export type ExpenseSaveReply = SaveReply & { sno?: string };

/** What was spent on one category in a period. */
export interface ExpenseCategoryRow {
  CTG?: string | null;
  AMT?: Amount;
}

export interface ExpenseSumsReply {
  EXPENSE?: ExpenseCategoryRow[];
  EXPENSE_SUM?: Amount;
}

/** One entry of a category. */
export interface ExpenseDetailRow {
  DT?: string | null;
  PARTY?: string | null;
  AMT?: Amount;
}
