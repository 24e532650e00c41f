import { Columns } from './common';

export type ItemRow = Columns<
  | 'CODE'
  | 'NAME'
  | 'ALTCODE'
  | 'SAVICTG'
  | 'CCODE'
  | 'BARCODE'
  | 'MRP'
  | 'RATE'
  | 'RATE1'
  | 'RATE2'
  | 'RATE3'
  | 'CP'
  | 'MP'
  | 'UNIT'
  | 'REMARK'
  | 'CESS'
  | 'CGST'
  | 'SGST'
  | 'IGST'
  | 'VATPERCENT'
  | 'VATCREDIT'
  | 'CTG'
  | 'GRP'
  | 'HSNTRSNO'
  | 'RATELIST'
  | 'WOUTREQ'
  | 'LOT_BASED'
  | 'SETQNTY'
  | 'SEQCODE'
  | 'HRDHEAD'
  | 'CRATE'
  | 'CALSTOCK'
  | 'PGSHIFT'
  | 'FDESC'
  | 'CURSTK'
  | 'CURSL'
  | 'CGHSDESCP'
  | 'NAR'
  | 'TYPE1'
  | 'IMGPATH'
>;

/** A group, category or unit that items are entered with. */
export type ProductDetailRow = Columns<'DETAIL'>;
export type HsnRow = Columns<'HSNTRSNO' | 'SGST' | 'CGST'>;

/** A line of a sale order, in the order in which the service expects its keys. */
export interface SaleOrderLine {
  icode: string;
  name: string;
  rate: string | number;
  qnty: string | number;
  amt: string | number;
  unit: string;
  rtbfdis: string | number;
  stlname: '';
  rem: string;
  altcode: string;
  disper: string | number;
  ratefc: '';
  amtfc: '';
}

/** What a search of the product master finds, and a spreadsheet's matched row. */
export type ProductRow = Columns<'NAME' | 'CODE' | 'ALTCODE' | 'UNIT' | 'BARCODE'> & { RATE?: string | number | null };
export type ImportedRow = ProductRow & { QUANTITY?: string | number; AMT?: string | number };
export type RejectedRow = Partial<Record<'ALTCODE' | 'CODE' | 'CCODE' | 'QUANTITY' | 'error', string | number>>;

export interface DepartmentRow {
  CODE: string;
  TOSHOW: string;
}

/** One line of a month's orders. The last row of an answer holds the month's total. */
export type MonthOrderRow = Columns<'NAME' | 'PARTY' | 'DT' | 'INDBL' | 'ALTCODE' | 'ICODE' | 'ENTUSR'> & {
  AMT?: string | number | null;
  QNTY?: string | number | null;
};

export type SaleOrderViewLine = Columns<'ICODE' | 'NAME' | 'PARTY' | 'CTG' | 'REGREM' | 'INDBL' | 'INDDT'> &
  Partial<Record<'QNTY' | 'RATE' | 'AMT', string | number | null>>;

/** An order or a group of orders. A category's `DETAIL` holds its parties, each in the same form. */
export type SaleOrderViewRow = Columns<'PARTY' | 'INDBL' | 'ENTDT' | 'ENTUSR'> & {
  GRAND?: string | number | null;
  DETAIL?: (SaleOrderViewLine | SaleOrderViewRow)[];
};

export type PosCategoryRow = Columns<'CTG' | 'CIMGS'>;

export type RequisitionItemRow = Columns<'NAME' | 'ICODE' | 'ALTCODE' | 'RATE' | 'UNITS' | 'REMARK'>;

/** A line of a requisition as it is saved, in the order in which the service expects its keys. */
export interface RequisitionLine {
  icode: string;
  name: string;
  rate: string | number;
  qnty: string | number;
  amt: string | number;
  unit: string;
  remark: string;
}

export interface RequisitionSaveRequest {
  indbl: string;
  billstatus: 'NEW' | 'OLD';
  loginuser: string;
  deptcode: string;
  dt: string;
  party: string;
  remark: string;
  totqty: number;
  totamt: number;
  i_data: RequisitionLine[];
}

export type RequisitionListRow = Columns<'PARTY' | 'REQBL' | 'ENTUSER' | 'ENTDT' | 'REMARK'> & {
  DETAIL?: (Columns<'INAME' | 'ICODE'> & Partial<Record<'RATE' | 'REQ_QTY' | 'AMT', string | number | null>>)[];
  expand?: boolean;
};
