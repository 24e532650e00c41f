export interface OrderedLine {
  ICODE: string;
  NAME: string;
  ALTCODE: string;
  UNIT: string;
  RATE: number;
  QNTY: number;
  AMT: number;
  REMARK: string;
}

export interface SaleOrder {
  INDBL: string;
  DEPARTMENT: string;
  PARTY: string;
  DT: string;
  ENTUSR: string;
  BYORDNO: string;
  BYORDDT: string;
  REMARK: string;
  lines: OrderedLine[];
}

export interface Requisition {
  REQBL: string;
  DEPARTMENT: string;
  PARTY: string;
  DT: string;
  ENTUSER: string;
  REMARK: string;
  lines: OrderedLine[];
}

export interface OrderTables {
  orders: SaleOrder[];
  requisitions: Requisition[];
}
