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

/** A group, category or unit that can be chosen for a product. */
export type ProductDetailRow = Columns<'DETAIL'>;
export type HsnRow = Columns<'HSNTRSNO' | 'SGST' | 'CGST'>;

/** A line of a sale order. The server expects the keys in this order. */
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

/** A product as the search of the product master or the import of a spreadsheet finds it. */
export type ProductRow = Columns<'NAME' | 'CODE' | 'ALTCODE' | 'UNIT' | 'BARCODE'> & { RATE?: string | number | null };
export type ImportedRow = ProductRow & { QUANTITY?: string | number; AMT?: string | number };
export type RejectedRow = Partial<Record<'ALTCODE' | 'CODE' | 'CCODE' | 'QUANTITY' | 'error', string | number>>;

export interface DepartmentRow {
  CODE: string;
  TOSHOW: string;
}

/** A line of a month's orders. The last row of the response holds the month's total. */
export type MonthOrderRow = Columns<'NAME' | 'PARTY' | 'DT' | 'INDBL' | 'ALTCODE' | 'ICODE' | 'ENTUSR'> & {
  AMT?: string | number | null;
  QNTY?: string | number | null;
};

export type SaleOrderViewLine = Columns<'ICODE' | 'NAME' | 'PARTY' | 'CTG' | 'REGREM' | 'INDBL' | 'INDDT'> &
  Partial<Record<'QNTY' | 'RATE' | 'AMT', string | number | null>>;

/** An order or a group of orders. The `DETAIL` of a category holds its parties, which are rows of the same type. */
export type SaleOrderViewRow = Columns<'PARTY' | 'INDBL' | 'ENTDT' | 'ENTUSR'> & {
  GRAND?: string | number | null;
  DETAIL?: (SaleOrderViewLine | SaleOrderViewRow)[];
};

export type PosCategoryRow = Columns<'CTG' | 'CIMGS'>;

export type RequisitionItemRow = Columns<'NAME' | 'ICODE' | 'ALTCODE' | 'RATE' | 'UNITS' | 'REMARK'>;

/** A line of a requisition. The server expects the keys in this order. */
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
