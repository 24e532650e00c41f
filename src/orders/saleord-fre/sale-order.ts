import { Injectable } from '@angular/core';
import { readDate } from '../../platform/dates';
import { bare, round2, sum } from '../../platform/money';
import type { ImportedRow, SaleOrderLine } from '../../session/rows/orders';
import type { UserService } from '../../session/user/user.service';
import type { Refusal } from '../../shared/form/refuse';

/** What stands above the lines of an order. */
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

/** What the line entry hands back. */
export interface EnteredLine {
  current_item: SaleOrderLine;
  status: 'new' | 'old';
  i_ndex: number | '';
}

/** Where the line entry leaves its line for the order, which waits below it and takes it once. */
@Injectable({ providedIn: 'root' })
export class LineHandOver {
  callback?: EnteredLine;
}

/** The lines with the entered one at the end, or in the place of the one that was opened. */
export function withLine(lines: SaleOrderLine[], { current_item, status, i_ndex }: EnteredLine) {
  const place = status === 'old' && i_ndex !== '' ? i_ndex : lines.length;
  return [...lines.slice(0, place), current_item, ...lines.slice(place + 1)];
}

export const grandTotal = (lines: SaleOrderLine[]): number => round2(sum(lines.map(({ amt }) => amt)));

/** A spreadsheet's row as the service matched and priced it. */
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

/** Why an order can't be saved as it stands. */
export function refusal(head: OrderHead, lines: SaleOrderLine[]): Refusal | undefined {
  if (!head.selectedcode) return ['selectedcode', 'Select Department'];
  if (!isDay(head.dt)) return ['dt', 'Select date'];
  if (!isDay(head.byorddt)) return ['byorddt', 'Select date'];
  if (!lines.length) return ['additem', 'Insert Item'];
  return head.current_party ? undefined : ['party', 'Please Select Party'];
}

/** What the login says of the company. A column that it lacks keeps its place in the order, empty. */
const ofCompany = (text: string | null | undefined): string => text ?? '';

/** The order as the service takes it, key by key. */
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
  // Orders carry no terms of their own yet; the service expects these two.
  convrate: '66',
  paymentterms: 'pymt terms testing',
  i_data: lines,
  gtot: grandTotal(lines),
});
