import { numeric, sum } from '../../src/platform/money';
import { readDate, two } from '../../src/platform/dates';
import type { PosBill } from '../../src/session/offline/entries';
import type { AnyRow, StatusReply } from '../../src/session/rows';
import type { MonthOrderRow, SaleOrderViewLine, SaleOrderViewRow } from '../../src/session/rows/orders';
import { Call, Scripts, word } from '../call';
import { presentName } from '../party-table';
import { keepSheet } from '../services';
import { categoriesOf } from './order-parts';

/** Whether the caller may see a record: users see their own, administrators everybody's. */
export const isShownTo = ({ user }: Call, enteredBy: string): boolean =>
  user.agent_dealer === 'ADMIN' || enteredBy === user.USR;

/** Whether a day is in the requested date range. */
export function isInRange({ text }: Call, day: string): boolean {
  const at = readDate(day).getTime();
  return at >= readDate(text('fdt')).getTime() && at <= readDate(text('tdt')).getTime();
}

/** The order lines of a month, of one party or of all, followed by their total. */
function monthOrders(call: Call): MonthOrderRow[] {
  const isMonth = (day: string): boolean => {
    const at = readDate(day);
    return two(at.getMonth() + 1) + at.getFullYear() === call.text('mmyr');
  };
  const party = presentName(call, call.text('party'));
  const orders = call.company.orders.filter(
    ({ ENTUSR, PARTY, DT }) => isShownTo(call, ENTUSR) && (!party || PARTY === party) && isMonth(DT),
  );
  const rows = orders.flatMap(({ lines, PARTY, DT, INDBL, ENTUSR }) =>
    lines.map(({ NAME, AMT, ALTCODE, ICODE, QNTY }) => ({
      NAME,
      PARTY,
      AMT,
      DT,
      INDBL,
      ALTCODE,
      ICODE,
      QNTY,
      ENTUSR,
    })),
  );
  return [...rows, { NAME: 'Total', PARTY: 'X', AMT: sum(rows.map(({ AMT }) => AMT)) }];
}

interface SoldLine extends SaleOrderViewLine {
  PARTY: string;
  NAME: string;
  CTG: string;
  AMT: number;
  /** What the rounding of the bill adds to its total. Only the bill's first line has it. */
  RND?: number;
}

/** A sale order or a counter bill with its lines. */
interface Sold {
  PARTY: string;
  INDBL: string;
  ENTDT: string;
  ENTUSR: string;
  /** The total, if it isn't just the sum of the lines. */
  GRAND?: number;
  DETAIL: SoldLine[];
}

function soldOrders(call: Call): Sold[] {
  const categories = categoriesOf(call);
  return call.company.orders.map(({ PARTY, INDBL, DT, ENTUSR, lines }) => ({
    PARTY,
    INDBL,
    ENTDT: DT,
    ENTUSR,
    DETAIL: lines.map(({ ICODE, NAME, QNTY, RATE, AMT, REMARK }) => ({
      ICODE,
      NAME,
      PARTY,
      CTG: categories.get(ICODE) ?? '',
      QNTY,
      RATE,
      AMT,
      REGREM: REMARK,
      INDBL,
      INDDT: DT,
    })),
  }));
}

/** The counter's bills, as the order lists show them. */
function soldAtCounter(call: Call): Sold[] {
  const categories = categoriesOf(call);
  return call.company.bills.map(row => {
    const { party: PARTY = '', dt: ENTDT = '', b_data, i_data = [] } = row as PosBill;
    const INDBL = word(row['BLNO']);
    const DETAIL = i_data.map(({ icode, name, rate, qnty, amta, ctg, regrem }) => ({
      PARTY,
      INDBL,
      INDDT: ENTDT,
      ICODE: word(icode),
      NAME: word(name),
      CTG: categories.get(word(icode)) ?? word(ctg),
      REGREM: word(regrem),
      QNTY: qnty,
      RATE: rate,
      AMT: numeric(amta),
    }));
    return { PARTY, INDBL, ENTDT, ENTUSR: word(row['USR']), GRAND: numeric(b_data?.[0]?.grand), DETAIL };
  });
}

/** The sale orders and counter bills in the requested date range that the caller may see. */
const soldInRange = (call: Call): Sold[] =>
  [...soldOrders(call), ...soldAtCounter(call)].filter(
    ({ ENTUSR, ENTDT }) => isShownTo(call, ENTUSR) && isInRange(call, ENTDT),
  );

const total = (lines: SoldLine[]): number => sum(lines.flatMap(({ AMT, RND = 0 }) => [AMT, RND]));

/** Groups lines by a column, sorted by its values. */
function grouped(lines: SoldLine[], column: 'PARTY' | 'NAME' | 'CTG'): [name: string, lines: SoldLine[]][] {
  const groups = new Map<string, SoldLine[]>();
  for (const line of lines) {
    const group = groups.get(line[column]);
    if (group) group.push(line);
    else groups.set(line[column], [line]);
  }
  return [...groups].sort(([a], [b]) => a.localeCompare(b));
}

const groupRow = ([PARTY, DETAIL]: [string, SoldLine[]]): SaleOrderViewRow => ({ PARTY, GRAND: total(DETAIL), DETAIL });

const views: Record<string, (sold: Sold[]) => SaleOrderViewRow[]> = {
  D: sold => sold.map(row => ({ GRAND: total(row.DETAIL), ...row })),
  P: sold => grouped(linesOf(sold), 'PARTY').map(groupRow),
  I: sold => grouped(linesOf(sold), 'NAME').map(groupRow),
  C: sold =>
    grouped(linesOf(sold), 'CTG').map(([PARTY, lines]) => ({
      PARTY,
      GRAND: total(lines),
      DETAIL: grouped(lines, 'PARTY').map(groupRow),
    })),
};

/** All lines. The rounding of a bill goes to its first line, so that every grouping adds up to what was paid. */
const linesOf = (sold: Sold[]): SoldLine[] =>
  sold.flatMap(({ GRAND, DETAIL }) => {
    const [first, ...others] = DETAIL;
    return GRAND === undefined || !first ? DETAIL : [{ ...first, RND: sum([GRAND, -total(DETAIL)]) }, ...others];
  });

/** Stores rows as a spreadsheet. The response has the file name as its message. */
function exported(call: Call, title: string, rows: AnyRow[]): StatusReply {
  return { STATUS: 'success', MESSAGE: keepSheet(call.data, title, rows) };
}

const posted = ({ json }: Call): AnyRow[] => json<AnyRow[] | null>('data') ?? [];

export const orderListScripts: Scripts = {
  'vieworders.php': monthOrders,

  'view_saleord.php': call => {
    const view = views[call.text('filter_mode')] ?? views['D'];
    return { STATUS: 'success', DATA: view(soldInRange(call)) };
  },

  'sale_order_items_summary.php': call =>
    grouped(linesOf(soldInRange(call)), 'NAME').map(([Item, lines]) => ({
      Code: lines[0].ICODE,
      Item,
      Category: lines[0].CTG,
      Quantity: sum(lines.map(({ QNTY }) => QNTY)),
      Amount: total(lines),
    })),

  'P_viewsaleord_xls_orcl.php': call =>
    exported(
      call,
      'Orders_of_the_month',
      posted(call).map(row => ({
        Date: row['DT'],
        Order: row['INDBL'],
        Party: row['PARTY'] === 'X' ? '' : row['PARTY'],
        Item: row['NAME'],
        Code: row['ICODE'],
        Quantity: row['QNTY'],
        Amount: numeric(row['AMT']),
        User: row['ENTUSR'],
      })),
    ),

  'P_viewsaleord_xls.php': call =>
    exported(
      call,
      'Orders',
      posted(call).map(({ PARTY, ENTDT, INDBL, ENTUSR, GRAND }) => ({
        Name: PARTY,
        ...(call.text('mode') === 'D' && { Date: ENTDT, 'Bill No': INDBL, User: ENTUSR }),
        Amount: numeric(GRAND),
      })),
    ),

  'P_vieword_xls.php': call =>
    exported(
      call,
      'Requisitions',
      posted(call).flatMap(({ PARTY, REQBL, ENTDT, ENTUSER, DETAIL }) =>
        (Array.isArray(DETAIL) ? (DETAIL as AnyRow[]) : []).map(line => ({
          'Bill No': REQBL,
          Date: ENTDT,
          Party: PARTY,
          User: ENTUSER,
          Code: line['ICODE'],
          Item: line['INAME'],
          Rate: numeric(line['RATE']),
          Quantity: numeric(line['REQ_QTY']),
          Amount: numeric(line['AMT']),
        })),
      ),
    ),
};
