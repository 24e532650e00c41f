import type { StatusReply } from '../src/session/rows';
import { Call } from './call';
import { freshData } from './data';
import { scripts } from './scripts';
import type { Company } from './tables';

const data = freshData();
const company = data.companies.find(({ edition }) => edition === 'MARKETING') as Company;

function ask(name: string, script: string, fields: Record<string, string>): StatusReply {
  const user = company.users.find(({ USR }) => USR === name) as Company['users'][number];
  return scripts[script](new Call(data, company, user, `&${new URLSearchParams(fields)}`)) as StatusReply;
}

it('matches a spreadsheet code to the item itself, not to its open sack', () => {
  const sent = { DATA: JSON.stringify([{ ALTCODE: 'A501', QUANTITY: 2 }]) };
  expect(ask('JOSEPH', 'xls-products.php', sent)).toMatchObject({ DATA: [{ CODE: '501', QUANTITY: 2 }], ERR_DATA: [] });
});

it('lets only administrators change products', () => {
  const item = {
    ccode: '501',
    altcode: 'A501',
    name: 'Rice',
    unit: 'PCS',
    grp: 'FOOD',
    ctg: 'OILS',
    rate: 1,
    hsn: '1006',
    type1: 'F',
  };
  const fields = { mode: 'OLD', data: JSON.stringify(item) };
  const rate = () => Number(company.items[0].RATE);
  const before = rate();
  expect([ask('JOSEPH', 'products_save.php', fields).STATUS, rate()]).toEqual(['error', before]);
  expect([ask('ADMIN', 'products_save.php', fields).STATUS, rate()]).toEqual(['success', 1]);
  // Bills and orders refer to products by their code, so a new product can't have the same one.
  expect(ask('ADMIN', 'products_save.php', { ...fields, mode: 'NEW' }).STATUS).toBe('error');
});

it('keeps the remark of a changed requisition, and computes its amounts', () => {
  const known = company.requisitions.findLast(({ ENTUSER }) => ENTUSER === 'JOSEPH') as Company['requisitions'][number];
  const line = { icode: '501', name: 'Rice', rate: '1.15', qnty: '0.5', amt: '900', unit: 'PCS', remark: '' };
  const request = {
    indbl: known.REQBL,
    billstatus: 'OLD',
    party: known.PARTY,
    dt: known.DT,
    remark: '',
    i_data: [line],
  };
  expect(ask('JOSEPH', 'P_reqsave.php', { data: JSON.stringify([request]) }).STATUS).toBe('success');
  expect(known).toMatchObject({ REMARK: 'For the weekend', lines: [{ AMT: 0.58 }] });
  // A new requisition doesn't replace the one that was open before it.
  const before = company.requisitions.length;
  ask('JOSEPH', 'P_reqsave.php', { data: JSON.stringify([{ ...request, billstatus: 'NEW' }]) });
  expect(company.requisitions).toHaveLength(before + 1);
});

it('deducts a payment from the cash card once, as it was saved last', () => {
  const [card] = company.counterSettings.CASHCARD_LIST ?? [];
  const before = Number(card.BAL);
  const pay = (cardamt: number) => {
    const paid = [{ grand: String(cardamt), cardcode: card.CODE, cardamt }];
    const bill = { SNO_LOCAL: 7, party: 'CASH', i_data: [{ icode: '501', name: 'Rice', qnty: '1' }], b_data: paid };
    return ask('JOSEPH', 'P_pos_v2app.php', { data: JSON.stringify([bill]) });
  };
  [99.9, 120.5].forEach(pay);
  expect(card.BAL).toBe(before - 120.5);
  // A negative payment doesn't add money to the card.
  pay(-500);
  expect(card.BAL).toBe(before);
  // Offline counters have overdrawn the card. A bill that it has paid already, or one paid in cash, is still saved.
  pay(50);
  card.BAL = -60;
  const saved = [{ STATUS: 'saved successfully!!!' }];
  expect([50, 0].map(pay)).toMatchObject([saved, saved]);
  card.BAL = before;
});

it('refuses new payments by a withdrawn cash card, but keeps those of corrected bills', () => {
  const { counterSettings } = company;
  const cards = counterSettings.CASHCARD_LIST ?? [];
  const pay = (SNO_LOCAL: number, cardamt: number, cardcode = cards[0].CODE) => {
    const item = { icode: '501', name: 'Rice', qnty: '1' };
    const bill = { SNO_LOCAL, party: 'CASH', i_data: [item], b_data: [{ grand: '80', cardcode, cardamt }] };
    return (ask('JOSEPH', 'P_pos_v2app.php', { data: JSON.stringify([bill]) }) as unknown as StatusReply[])[0].STATUS;
  };
  const taken = 'saved successfully!!!';
  expect(pay(21, 80)).toBe(taken);
  counterSettings.CASHCARD_LIST = cards.slice(1);
  expect([pay(21, 80), pay(21, 90), pay(22, 80), pay(23, 0, '')]).toEqual([taken, 'error', 'error', taken]);
  counterSettings.CASHCARD_LIST = cards;
});

it('counts new sales in the stock of both the item list and the counter', () => {
  const item = company.items.find(({ CALSTOCK }) => CALSTOCK === 'Y') ?? {};
  const CODE = item.CODE ?? '';
  const sold = () => {
    const list = ask('JOSEPH', 'P_item_list.php', {}) as unknown as typeof company.items;
    const stock = ask('JOSEPH', 'getphysicalstock.php', { CODE }) as { PHYSICAL_STOCK?: { CURSL: number }[] };
    return [Number(list.find(row => row.CODE === CODE)?.CURSL), stock.PHYSICAL_STOCK?.[0].CURSL];
  };
  const [before = 0] = sold();
  for (const SNO_LOCAL of [31, 32]) {
    const bill = { SNO_LOCAL, party: 'CASH', i_data: [{ icode: CODE, name: item.NAME, qnty: '3' }] };
    ask('JOSEPH', 'P_pos_v2app.php', { data: JSON.stringify([bill]) });
  }
  expect(sold()).toEqual([before + 6, before + 6]);
});

it.each([
  ['refuses a discount above the line total', { rate: '50', itmdscrs: '9999' }, 'error'],
  [
    'refuses a discount above the total of a line with taxes in its rate',
    { rate: '-95.00', szqty2: '100', itmdscrs: '200' },
    'error',
  ],
  [
    'accepts a discount of the whole line, rounded up',
    { rate: '33.5', qnty: '0.25', itmdscrs: '8.38' },
    'saved successfully!!!',
  ],
  ['accepts a discount of a whole return', { rate: '50', qnty: '-1', itmdscrs: '-50' }, 'saved successfully!!!'],
])('%s', (_, own, STATUS) => {
  const bill = { SNO_LOCAL: Math.random(), party: 'CASH', i_data: [{ icode: '501', name: 'Rice', qnty: '1', ...own }] };
  expect(ask('JOSEPH', 'P_pos_v2app.php', { data: JSON.stringify([bill]) })).toMatchObject([{ STATUS }]);
});

it("lists a counter bill among the seller's orders, with the paid amount", () => {
  const day = { fdt: '05-JAN-2030', tdt: '05-JAN-2030' };
  const line = { icode: '501', name: 'Rice', qnty: '3', rate: '33.33', amta: '104.99' };
  const bill = { SNO_LOCAL: 1, party: 'CASH', dt: day.fdt, i_data: [line], b_data: [{ grand: '105.00' }] };
  ask('JOSEPH', 'P_pos_v2app.php', { data: JSON.stringify([bill]) });
  const shownTo = (name: string) => ask(name, 'view_saleord.php', { ...day, filter_mode: 'D' });
  expect(shownTo('JOSEPH')).toMatchObject({ DATA: [{ PARTY: 'CASH', GRAND: 105, DETAIL: [{ AMT: 104.99 }] }] });
  expect(shownTo('RAVI')).toMatchObject({ DATA: [] });
  for (const filter_mode of ['P', 'I', 'C']) {
    expect(ask('JOSEPH', 'view_saleord.php', { ...day, filter_mode })).toMatchObject({ DATA: [{ GRAND: 105 }] });
  }
  // The bill is listed under the present category of its products, like orders.
  const rice = company.items.find(({ CODE }) => CODE === '501');
  Object.assign(rice ?? {}, { CTG: 'GRAINS' });
  const byCategory = ask('JOSEPH', 'view_saleord.php', { ...day, filter_mode: 'C' });
  expect(byCategory).toMatchObject({ DATA: [{ PARTY: 'GRAINS' }] });
});

it('tells which uploaded bills it could not store, and marks no order in the beat of a colleague', () => {
  const own = company.beats.filter(({ USERNM }) => USERNM === 'JOSEPH')[0];
  const other = company.beats.filter(({ USERNM }) => USERNM === 'RAVI')[0];
  const entry = (beat: typeof own, qnty: string) => {
    const i_data = [{ icode: '501', name: 'Rice', qnty }];
    return { data: [{ SNO_LOCAL: Math.random(), dttm: '05-JAN-2030 9:00', beat_sno: beat.SNO, i_data }] };
  };
  const data = JSON.stringify([entry(own, '2'), entry(other, '2'), entry(own, '')]);
  const answer = ask('JOSEPH', 'pos_offline_retail.php', { data }) as { response?: StatusReply[] };
  expect(answer.response?.map(({ STATUS }) => STATUS)).toEqual(['SUCCESS', 'SUCCESS', 'ERROR']);
  expect([own.ORDER_DT, other.ORDER_DT]).toEqual(['05-JAN-2030 9:00', undefined]);
});

it('lists the batches of one item alone, and accepts a batch number once for each item', () => {
  const save = (icode: string, SAVE_KEY: string) =>
    ask('JOSEPH', 'saveLot.php', { data: JSON.stringify({ icode, lotno: 'L-240' }), SAVE_KEY }).STATUS;
  expect([save('501', 'a'), save('502', 'b'), save('501', 'c')]).toEqual(['success', 'success', 'error']);
  expect(ask('JOSEPH', 'viewLot.php', { code: '501' })).toMatchObject({ DATA: [{ ICODE: '501', LOTNO: 'L-240' }] });
});

it.each([
  ["a retail counter to its department's price list", 'RETAIL POS', 'RATE2'],
  ['a restaurant to the usual price', 'RESTAURANT', 'RATE'],
  ["a delivery service to that service's price", 'SWIGGY', 'MP'],
] as const)('writes a typed rate of %s, if the seller may change rates', (_, arno, list) => {
  const [seller] = company.users;
  const item = company.items[3];
  const before = { ...item };
  const i_data = [{ icode: item.CODE, name: item.NAME, qnty: '1', rate: '77' }];
  const bill = { SNO_LOCAL: Math.random(), party: 'CASH', deptcode: 'POS2', i_data, b_data: [{ grand: '77', arno }] };
  ask(seller.USR, 'P_pos_v2app.php', { data: JSON.stringify([bill]) });
  const rewritten = (mod_rate: string) => {
    seller.login = { ...seller.login, mod_rate };
    ask(seller.USR, 'updaterate_rem.php', { items: JSON.stringify(i_data) });
    return { ...item };
  };
  expect(rewritten('N')).toEqual(before);
  expect(rewritten('Y')).toEqual({ ...before, [list]: '77' });
});
