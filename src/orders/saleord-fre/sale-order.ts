import { Injectable } from '@angular/core';
import { readDate } from '../../platform/dates';
import { bare, round2, sum } from '../../platform/money';
import type { ImportedRow, SaleOrderLine } from '../../session/rows/orders';
import type { UserService } from '../../session/user/user.service';
import type { Refusal } from '../../shared/form/refuse';

/** The fields above the lines of an order. */
export interface OrderHead {
  selectedcode: string;
  dt: string;
  byorddt: string;
  byordno: string;
  remark: string;
  current_party: string;
}

export const emptyHead = (): OrderHead => ({
  selectedcode: '',
  dt: '',
  byorddt: '',
  byordno: '',
  remark: '',
  current_party: '',
});

/** A line that was entered on its own page, for the order. */
export interface EnteredLine {
  current_item: SaleOrderLine;
  status: 'new' | 'old';
  i_ndex: number | '';
}

/** Passes the entered line from its page to the order's page, which takes it once it is shown again. */
@Injectable({ providedIn: 'root' })
export class LineHandOver {
  callback?: EnteredLine;
}

/** Adds the entered line at the end, or replaces the one that was opened. */
export function withLine(lines: SaleOrderLine[], { current_item, status, i_ndex }: EnteredLine) {
  const place = status === 'old' && i_ndex !== '' ? i_ndex : lines.length;
  return [...lines.slice(0, place), current_item, ...lines.slice(place + 1)];
}

export const grandTotal = (lines: SaleOrderLine[]): number => round2(sum(lines.map(({ amt }) => amt)));

/** Converts a row of a spreadsheet, after the server has found its product and price. */
export const importedLine = (row: ImportedRow): SaleOrderLine => ({
  icode: row.CODE ?? '',
  name: row.NAME ?? '',
  rate: bare(row.RATE ?? ''),
  qnty: row.QUANTITY ?? '',
  amt: bare(row.AMT ?? ''),
  unit: row.UNIT ?? '',
  rtbfdis: '',
  stlname: '',
  rem: '',
  altcode: row.ALTCODE ?? '',
  disper: '',
  ratefc: '',
  amtfc: '',
});

const isDay = (text: string): boolean => !Number.isNaN(readDate(text).getTime());

/** The reason why the order can't be saved yet, if there is one. */
export function refusal(head: OrderHead, lines: SaleOrderLine[]): Refusal | undefined {
  if (!head.selectedcode) return ['selectedcode', 'Select Department'];
  if (!isDay(head.dt)) return ['dt', 'Select date'];
  if (!isDay(head.byorddt)) return ['byorddt', 'Select date'];
  if (!lines.length) return ['additem', 'Insert Item'];
  return head.current_party ? undefined : ['party', 'Please Select Party'];
}

/** A value of the company from the login. A missing one becomes empty, since JSON would leave out `undefined`. */
const ofCompany = (text: string | null | undefined): string => text ?? '';

/** The order as the server expects it. */
export const requestOf = (head: OrderHead, lines: SaleOrderLine[], user: UserService) => ({
  mydb: 'O',
  homestate: ofCompany(user.varHomeState),
  loginuser: user.varUsr,
  deptcode: head.selectedcode,
  party: head.current_party,
  dt: head.dt,
  add1: ofCompany(user.varCompAdd1),
  add2: ofCompany(user.varCompAdd2),
  add5: ofCompany(user.varCompAdd3),
  gstin: ofCompany(user.varCompGsTin),
  remark10: head.remark,
  dlvdt: '',
  refno: '',
  refdt: '',
  remarks: '',
  byordno: head.byordno,
  byorddt: head.byorddt,
  agent: '',
  fcur: '',
  // The server expects these two, although orders have no terms of their own yet.
  convrate: '66',
  paymentterms: 'pymt terms testing',
  i_data: lines,
  gtot: grandTotal(lines),
});
