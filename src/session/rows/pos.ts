import type { Columns, GentblRow } from './common';
import type { ItemRow } from './orders';

/** A product as the counter lists it. */
export type PosItem = ItemRow & Columns<'BARCODE'>;

export type PosCategoryRow = Columns<'CTG' | 'CIMGS'>;

export type PosDepartmentRow = Columns<'CODE' | 'DEPTT' | 'CHK3' | 'FLD3' | 'MXDT' | 'PYMT' | 'PICK'>;

/** An account that takes the money of card payments. */
export type BankRow = Columns<'PARTY' | 'GSTIN' | 'CARDNAME' | 'CARDBANK' | 'STATE' | 'ADD1' | 'ADD2'>;

/** The first row of the department response, which also holds the lists and rules of the counter. */
export interface PosDepartments {
  errocr?: string;
  message?: string;
  DEPART?: PosDepartmentRow[];
  BANK_LIST?: BankRow[];
  STOCKCHK?: string;
  VAL?: string;
  POS_DISCPWD?: GentblRow[];
  POS_CUST_CHK?: GentblRow[];
}

/** A prepaid card. `AMT` was paid in, `BAL` is what is left. */
export interface CashCardRow {
  NAME: string;
  PHNO?: string | null;
  CARDHOLDER?: string | null;
  CODE?: string | null;
  AMT?: string | number | null;
  BAL?: string | number | null;
  TAMT?: string | number | null;
}

/** A printer, and the address of the print service that drives it. */
export type PrinterRow = Columns<'NAME' | 'UNIT'>;

/** The company's settings for the counter, with a list for each. */
export type PosSettings = { STATUS?: string; CASHCARD_LIST?: CashCardRow[]; PRINTER?: PrinterRow[] } & {
  [
    type in 'DISCOUNT LIMIT' | 'SELECT VEGGIES' | 'RETAIL POS QUANTITY' | 'PACKING' | 'MEMBER TYPE' | 'TELEGRAM_CHATID'
  ]?: GentblRow[];
};

export type BatchRow = Columns<'SNO' | 'LOTNO' | 'REM' | 'EXPIRYDT' | 'ICODE' | 'NAME'>;

export interface BatchAnswer {
  STATUS?: string;
  MESSAGE?: string;
  DATA?: BatchRow[];
  MAXSNO?: { MAXSNO: string | number }[];
}
