import { getFormatDt } from '../../../src/platform/dates';
import { lineAmount } from '../../../src/platform/money';
import type { ItemRow } from '../../../src/session/rows';
import type { Company, OrderTables, OrderedLine } from '../../tables';

const day = 86_400_000;
const sellers = ['JOSEPH', 'RAVI', 'MEENA', 'ADMIN'];

/** The address of an item's photo. The app finds the item's other photos by changing only the number at the end. */
export const photoAddress = (tenant: string, code: string, slot = 1): string =>
  `/tesmar/imgs/products/${tenant}/${code}-${slot}.jpg`;

function orderedLine(item: ItemRow, QNTY: number): OrderedLine {
  const { CODE, NAME, ALTCODE, UNIT, RATE } = item;
  const texts = { ICODE: CODE ?? '', NAME: NAME ?? '', ALTCODE: ALTCODE ?? '', UNIT: UNIT ?? '', REMARK: '' };
  return { ...texts, RATE: Number(RATE), QNTY, AMT: lineAmount(RATE, QNTY) };
}

/** Makes order lines with different products. The same number always gives the same lines. */
const someLines = ({ items }: Company, number: number): OrderedLine[] =>
  Array.from({ length: 2 + (number % 4) }, (_, line) =>
    orderedLine(items[(number * 17 + line * 41) % items.length], 1 + ((number + line * 3) % 9)),
  );

/** Adds orders and requisitions for two months, on all days except Sundays. */
function addHistory(company: Company): void {
  const now = Date.now();
  const days = Array.from({ length: 61 }, (_, ago) => now - (60 - ago) * day).filter(at => new Date(at).getDay());
  for (const [place, at] of days.entries()) {
    const common = (number: number) => ({
      PARTY: company.parties[(number * 7) % 40].PARTY ?? '',
      DT: getFormatDt(at),
      lines: someLines(company, number),
    });
    for (let visit = 0; visit < 3; visit++) {
      const INDBL = String(company.orders.length + 1);
      const own = { DEPARTMENT: visit === 2 ? 'HOME' : 'FOOD', ENTUSR: sellers[(place + visit) % sellers.length] };
      const buyer = { BYORDNO: `PO-${400 + Number(INDBL)}`, BYORDDT: getFormatDt(at), REMARK: '' };
      company.orders.push({ INDBL, ...own, ...buyer, ...common(Number(INDBL)) });
    }
    if (place % 2 && at < now - day / 2) continue;
    const REQBL = String(company.requisitions.length + 1);
    const own = { DEPARTMENT: 'FOOD', ENTUSER: sellers[place % sellers.length], REMARK: 'For the weekend' };
    company.requisitions.push({ REQBL, ...own, ...common(Number(REQBL) + 900) });
  }
  Object.assign(company.counters, { ORDER: company.orders.length, REQUISITION: company.requisitions.length });
}

/** Adds the data of orders, requisitions and products to a demo company. */
export function addOrders(company: Company): void {
  Object.assign(company, { orders: [], requisitions: [] } satisfies OrderTables);
  if (!['MARKETING', 'DORVIK'].includes(company.edition)) return;
  const folder = company.settings.find(({ TYPE }) => TYPE === 'PRODUCT IMAGE PATH');
  Object.assign(company.login, {
    app_form: 'RETAILPOS',
    img_cnt: 4,
    img_path: folder?.NAME,
    img_folder: folder?.PRODCONS,
    // With this mode, the sale tile opens the sale orders. In the edition DORVIK, it opens the counter.
    ...(company.edition === 'MARKETING' && { SALE_MODE: 'WEBDEALER' }),
  });
  // Every fifteenth product has a photo.
  for (const item of company.items.filter((_, place) => place % 15 === 0)) {
    item.NAR = photoAddress(company.tenant, item.CODE ?? '');
  }
  addHistory(company);
}
