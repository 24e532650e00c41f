import { lineAmount, numeric, sum } from '../../src/platform/money';
import type { ImportedRow, RejectedRow, SaleOrderLine } from '../../src/session/rows/orders';
import type { ItemRow } from '../../src/session/rows';
import { searchText, wantedText } from '../../src/platform/rows';
import { Call, changes, Scripts } from '../call';
import { ownParty } from '../party-table';
import { orderListScripts } from './order-lists';
import { requisitionScripts } from './order-requisitions';
import { departments, isOffered, orderedLines } from './order-parts';
import { productScripts } from './product-master';
import type { OrderedLine, SaleOrder } from '../tables';

const refused = (message: string) => [{ errocr: 'Error Occurred', message }];

const saleLine = (line: SaleOrderLine): Omit<OrderedLine, 'AMT'> => ({
  ICODE: String(line.icode ?? ''),
  NAME: String(line.name ?? ''),
  ALTCODE: String(line.altcode ?? ''),
  UNIT: String(line.unit ?? ''),
  RATE: numeric(line.rate),
  QNTY: numeric(line.qnty),
  REMARK: String(line.rem ?? ''),
});

function saveOrder(call: Call) {
  const [order] = call.json<Record<string, unknown>[] | null>('data') ?? [];
  const text = (key: string): string => String(order?.[key] ?? '');
  const party = ownParty(call, text('party'));
  if (!party) return refused('This party is not yours to sell to.');
  if (!departments(call).some(({ CODE }) => CODE === text('deptcode'))) return refused('Choose a department.');
  const lines = orderedLines(order?.['i_data'], saleLine);
  if (!lines) return refused('Each line needs an item and a quantity.');
  const written: Omit<SaleOrder, 'INDBL'> = {
    DEPARTMENT: text('deptcode'),
    PARTY: party.PARTY ?? '',
    DT: text('dt'),
    ENTUSR: call.user.USR,
    BYORDNO: text('byordno'),
    BYORDDT: text('byorddt'),
    REMARK: text('remark10'),
    lines,
  };
  const made = call.once(call.company.orders, 'INDBL', () => ({ INDBL: call.next('ORDER'), ...written }), written);
  return [{ message: 'Saved successfully', ordno: made.INDBL }];
}

function mailOrder(call: Call): null {
  const { orders, info } = call.company;
  const order = orders.find(({ INDBL, ENTUSR }) => INDBL === call.text('ordno') && ENTUSR === call.user.USR);
  if (!order) return null;
  const { INDBL, PARTY, DT, lines } = order;
  const rows = lines.map(({ NAME, QNTY, RATE, AMT }) => `${NAME}: ${QNTY} × ${RATE} = ${AMT}`);
  const total = sum(lines.map(({ AMT }) => AMT));
  call.send('mail', info.EMAIL ?? '', [`Order ${INDBL} of ${PARTY}, ${DT}`, ...rows, `Total: ${total}`].join('\n'));
  return null;
}

const searched = ['NAME', 'CODE', 'ALTCODE', 'BARCODE'] as const;

const productRow = ({ NAME, CODE, ALTCODE, UNIT, RATE, BARCODE }: ItemRow) => ({
  NAME,
  CODE,
  ALTCODE,
  UNIT,
  RATE,
  BARCODE: BARCODE ?? '',
});

/** Finds the products for the rows of an imported spreadsheet. All codes in a row must belong to the same product. */
function matchSheet({ company, json }: Call): { DATA: ImportedRow[]; ERR_DATA: RejectedRow[] } {
  const DATA: ImportedRow[] = [];
  const ERR_DATA: RejectedRow[] = [];
  const columns = ['ALTCODE', 'CODE', 'CCODE'] as const;
  // Reversed, so that the first item with a code wins. Tagged copies of items share codes with them, and come later.
  const byCode = new Map(
    [...company.items]
      .reverse()
      .flatMap(item => columns.map(column => [`${column}/${item[column] ?? ''}`.toUpperCase(), item])),
  );
  for (const row of json<RejectedRow[] | null>('DATA') ?? []) {
    const given = columns.filter(column => String(row[column] ?? '').trim());
    const found = given.map(column => byCode.get(`${column}/${String(row[column]).trim()}`.toUpperCase()));
    const [item] = found;
    const quantity = numeric(row.QUANTITY);
    const { ALTCODE, CODE, CCODE, QUANTITY } = row;
    const reject = (error: string) => ERR_DATA.push({ ALTCODE, CODE, CCODE, QUANTITY, error });
    if (!given.length) reject('No code');
    else if (!item || found.some(other => other !== item)) reject(item ? 'The codes differ' : 'Item not found');
    else if (quantity <= 0) reject('Quantity missing');
    else DATA.push({ ...productRow(item), QUANTITY: quantity, AMT: lineAmount(item.RATE, quantity) });
  }
  return { DATA, ERR_DATA };
}

/** Scripts for sale orders, requisitions and the product master. */
export const orderScripts: Scripts = {
  ...orderListScripts,
  ...requisitionScripts,
  ...productScripts,

  'depart.php': departments,
  'wd_slord.php': changes(saveOrder),
  'slord_mail.php': changes(mailOrder),
  'wd_products.php': ({ company, text }) => {
    const wanted = wantedText(text('SRCHCON').trim());
    return company.items.filter(item => isOffered(item) && searchText(item, searched).includes(wanted)).map(productRow);
  },
  'xls-products.php': matchSheet,
};
