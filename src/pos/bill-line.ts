import { bare, numeric } from '../platform/money';
import type { PosItem } from '../session/rows/pos';
import { Amount, Priced } from './bill-math';

/** The columns that are copied unchanged from a product to its line. */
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

/** One line of a bill. A line without a name is an entry line, which the next picked product fills. */
export interface BillLine extends Taken, Priced {
  QNTY: Amount;
  RATE: Amount;
  /** The price column of the product that the rate was taken from. */
  column?: RateColumn;
  /** The rate including taxes, as shown and typed. Only lines whose rate includes taxes have it. */
  DX_RATE?: Amount;
  orgamt?: number;
  regrem?: string | null;
  /** Whether the cashier typed the rate or the remark. Only typed values are written back to the product. */
  typedRate?: boolean;
  typedRemark?: boolean;
  /** "Y" once the parts of a set were chosen. */
  VEGCNT?: 'Y' | 'N';
  AFTERMOD?: 'N';
  accname?: string | null;
  TAGG_ITEM?: string | null;
  PGSHIFT?: Amount;
  /** The quantity that came into stock, and the quantity that was sold of it. */
  CURSTK?: Amount;
  CURSL?: Amount;
  batchno?: string | null;
  lotexpirydt?: string | null;

  // Computed by bill-math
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
export const isSet = ({ SETQNTY }: Pick<PosItem, 'SETQNTY'>): boolean => numeric(SETQNTY) > 0;
/** The line's amount as the customer sees it. */
export const shownAmount = (line: BillLine): Amount => (isInclusive(line) ? line.amttax : line.AMT);
/** The line's amount before its discount. */
export const fullAmount = (line: BillLine): number => numeric(isInclusive(line) ? line.orgamt : line.AMT);
/** Whether the discount exceeds the line's amount. Differences below one paisa come from rounding and don't count. */
export const isOverdrawn = (line: BillLine): boolean =>
  Math.abs(numeric(line.DISCAMT)) - Math.abs(fullAmount(line)) > 0.009;
/** The quantity, converted to the unit in which the stock is kept. */
export const stockQuantity = ({ QNTY, PGSHIFT }: BillLine): number => numeric(QNTY) * numeric(PGSHIFT);

/** Creates the line of a product. If its price in `column` is empty, the line has no rate, and Save asks for one. */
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

/** The price column of a retail counter's department, elsewhere of the delivery service. "RATE" if there is none. */
export function rateColumn(retail: boolean, add_rate: string, home_del: string): RateColumn {
  if (retail) return add_rate === 'RATE1' || add_rate === 'RATE2' || add_rate === 'RATE3' ? add_rate : 'RATE';
  return home_del === 'SWIGGY' ? 'MP' : home_del === 'ZOMATO' ? 'CP' : 'RATE';
}

/** Whether the line is billed as its item's twin, a second product with the same code, but negative. */
const isTwin = ({ CODE }: BillLine): boolean => numeric(CODE) < 0;

/** The name of the item itself. Its twin's name has one more "#"; other names may contain that character, too. */
export const ownName = (line: BillLine): string => (isTwin(line) ? line.NAME?.replace('#', '') : line.NAME) ?? '';
