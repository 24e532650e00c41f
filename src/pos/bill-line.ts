import { bare } from '../platform/money';
import type { PosItem } from '../session/rows/pos';
import { Amount, num, Priced } from './bill-math';

/** The columns of the product that its line takes over as they are. */
const taken = [
  ...([
    'NAME',
    'ALTCODE',
    'CODE',
    'UNIT',
    'CESS',
    'CGST',
    'SGST',
    'IGST',
    'VATPERCENT',
    'VATCREDIT',
    'WOUTREQ',
  ] as const),
  ...(['CTG', 'GRP', 'HSNTRSNO', 'MP', 'LOT_BASED', 'SETQNTY', 'NAR', 'CALSTOCK', 'FDESC'] as const),
] as const;

type Taken = Pick<PosItem, Exclude<(typeof taken)[number], keyof Priced>>;

/** One line of a bill. A line without a name is an entry line: the next product goes into it. */
export interface BillLine extends Taken, Priced {
  QNTY: Amount;
  RATE: Amount;
  /** The price column of the product from which the rate came. */
  column?: RateColumn;
  /** The rate with its taxes, as shown and typed, on a line whose rate includes them. */
  DX_RATE?: Amount;
  orgamt?: number;
  regrem?: string | null;
  /** What the cashier typed himself: only that may become the product's own. */
  typedRate?: boolean;
  typedRemark?: boolean;
  /** "Y" once the parts of a set were chosen. */
  VEGCNT?: 'Y' | 'N';
  AFTERMOD?: 'N';
  accname?: string | null;
  TAGG_ITEM?: string | null;
  PGSHIFT?: Amount;
  /** What came into stock and what was sold of it. */
  CURSTK?: Amount;
  CURSL?: Amount;
  batchno?: string | null;
  lotexpirydt?: string | null;

  // What bill-math finds
  AMT: Amount;
  AMTAD?: string;
  c_sgst?: Amount;
  c_cgst?: Amount;
  c_igst?: Amount;
  c_vat?: Amount;
  c_cess?: Amount;
  amttax?: Amount;
  ratewithtaxes?: number;
}

export type RateColumn = 'RATE' | 'RATE1' | 'RATE2' | 'RATE3' | 'MP' | 'CP';

export const blankLine = (): BillLine => ({ ALTCODE: '', CODE: '', NAME: '', UNIT: '', RATE: '', QNTY: '', AMT: '' });

export const isInclusive = ({ VATCREDIT }: BillLine): boolean => VATCREDIT === 'Y';
export const isSet = ({ SETQNTY }: Pick<PosItem, 'SETQNTY'>): boolean => num(SETQNTY) > 0;
/** What the customer sees as the line's amount. */
export const shownAmount = (line: BillLine): Amount => (isInclusive(line) ? line.amttax : line.AMT);
/** What the line comes to without its discount. */
export const fullAmount = (line: BillLine): number => num(isInclusive(line) ? line.orgamt : line.AMT);
/** Whether its discount is more than the line. The halves of a paisa that a rounding adds don't count. */
export const isOverdrawn = (line: BillLine): boolean =>
  Math.abs(num(line.DISCAMT)) - Math.abs(fullAmount(line)) > 0.009;
/** The quantity in the unit in which the stock is kept. */
export const stockQuantity = ({ QNTY, PGSHIFT }: BillLine): number => num(QNTY) * num(PGSHIFT);

/** `column` is the price list that counts. What has no price in it comes without one, which Save then asks for. */
export function lineOf(item: PosItem, column: RateColumn, QNTY: Amount): BillLine {
  return {
    ...(Object.fromEntries(taken.map(name => [name, item[name]])) as Taken),
    RATE: bare(item[column] ?? ''),
    column,
    QNTY,
    AMT: '',
    regrem: item.REMARK,
    VEGCNT: 'N',
    accname: item.HRDHEAD,
    TAGG_ITEM: item.CGHSDESCP,
    PGSHIFT: item.PGSHIFT ?? 0,
    CURSTK: item.CURSTK ?? 0,
    CURSL: item.CURSL ?? 0,
  };
}

/** Which of a product's prices counts: the counter's own by its department, elsewhere that of the order's channel. */
export function rateColumn(retail: boolean, add_rate: string, home_del: string): RateColumn {
  if (retail) return add_rate === 'RATE1' || add_rate === 'RATE2' || add_rate === 'RATE3' ? add_rate : 'RATE';
  return home_del === 'SWIGGY' ? 'MP' : home_del === 'ZOMATO' ? 'CP' : 'RATE';
}

/** Whether a line is billed as its item's twin, whose code is negative. */
const isTwin = ({ CODE }: BillLine): boolean => num(CODE) < 0;

/** A twin's name has one mark more than its item's. Other names may have such a mark of their own. */
export const ownName = (line: BillLine): string => (isTwin(line) ? line.NAME?.replace('#', '') : line.NAME) ?? '';
