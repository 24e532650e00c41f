import { SaveReply, StatusReply } from './common';

/** Money that the user spent, or collected from a customer. */
export type ExpenseMode = 'EXPENSE' | 'COLLECTION';

type Amount = string | number | null;

/** An entry as the form shows it again for editing. */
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

/** `EXPENSE` holds the entries. If it is missing, `MESSAGE` says why. */
export interface ExpenseListReply {
  EXPENSE?: ExpenseListRow[];
  MESSAGE?: string;
}

/** An entry as the expense console shows it. */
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
  /** The bill number of a collection. */
  REMARK_TO?: string | null;
  IMG?: string | null;
  /** "Y" if there is a picture at `IMG_PATH1`. Only companies that keep pictures as files use it. */
  FLAT_IMG_EXISTS?: string | null;
  IMG_PATH1?: string | null;
  /** "EXPENSE" for expenses and collections. Other kinds of records share the table. */
  VAR1?: string | null;
}

interface CountedReply extends StatusReply {
  COUNT?: number;
}
export type ExpenseUsersReply = CountedReply & { USERS?: { USR?: string }[] };
export type ExpenseMerchantsReply = CountedReply & { MERCHANTS?: { MERCHANTS?: string }[] };
export type ExpenseConsoleReply = CountedReply & { EXPENSES?: ExpenseConsoleRow[] };

/** A number series for collections, with its next number. */
export interface CollectionSequenceRow {
  NAME?: string;
  BLNO?: string | number;
}

export type ExpenseSaveReply = SaveReply & { sno?: string };

/** The total of one category in a period. */
export interface ExpenseCategoryRow {
  CTG?: string | null;
  AMT?: Amount;
}

export interface ExpenseSumsReply {
  EXPENSE?: ExpenseCategoryRow[];
  EXPENSE_SUM?: Amount;
}

export interface ExpenseDetailRow {
  DT?: string | null;
  PARTY?: string | null;
  AMT?: Amount;
}
