import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular';
import { localServer } from '../../tests/local-server';
import type { SaleOrderLine, SaleOrderViewRow } from '../session/rows/orders';
import { PreordersPage } from './preorders/preorders.page';
import {
  RequisitionEntryLine,
  refusal as requisitionRefusal,
  totals,
  withItems,
  withLess,
} from './preorders/requisition';
import { firstPhoto, nextCode } from './productmaster/product';
import { emptyHead, grandTotal, OrderHead, refusal, withLine } from './saleord-fre/sale-order';
import { OrderList, queuedRows } from './viewsaleord/order-list';

const line = (name: string, amt: number) => ({ name, amt }) as SaleOrderLine;
const names = (lines: { name: string }[]): string => lines.map(({ name }) => name).join('');

describe('a sale order', () => {
  const head: OrderHead = { ...emptyHead(), selectedcode: 'FOOD', dt: '05-JAN-2026', byorddt: '05-JAN-2026' };

  it.each<[string, Partial<OrderHead>, number, string | undefined]>([
    ['refused without a department', { selectedcode: '', dt: '' }, 0, 'Select Department'],
    ['refused without a date', { byorddt: '' }, 0, 'Select date'],
    ['refused without lines', {}, 0, 'Insert Item'],
    ['refused without a party', {}, 1, 'Please Select Party'],
    ['accepted when complete', { current_party: 'Lotus' }, 1, undefined],
  ])('is %s', (_, change, lines, reason) => {
    expect(refusal({ ...head, ...change }, Array(lines).fill(line('a', 1)))?.[1]).toBe(reason);
  });

  it('adds a new line at the end, and replaces a line that was opened', () => {
    const lines = [line('a', 0.1), line('b', 0.2)];
    expect(names(withLine(lines, { current_item: line('c', 1), status: 'new', i_ndex: '' }))).toBe('abc');
    expect(names(withLine(lines, { current_item: line('c', 1), status: 'old', i_ndex: 0 }))).toBe('cb');
    expect(grandTotal(lines)).toBe(0.3);
  });
});

describe('the orders of a date range', () => {
  const order = (PARTY: string, GRAND: string | null, ...categories: string[]): SaleOrderViewRow => ({
    PARTY,
    GRAND,
    DETAIL: categories.map(CTG => ({ CTG })),
  });
  const shown = (list: OrderList): unknown[] => [
    list
      .view_order()
      .map(({ PARTY }) => PARTY)
      .join(''),
    list.GrandTotal(),
  ];

  it('keep their filter and total when sorted, until the next load', () => {
    const list = new OrderList();
    const rows = [order('a', '9', 'OIL', 'TEA'), order('b', '10.5', 'TEA'), order('c', null, 'OIL')];
    list.take(rows);
    list.filter_product('TEA');
    expect(shown(list)).toEqual(['ab', 19.5]);
    list.sort_data();
    expect(shown(list)).toEqual(['ba', 19.5]);
    list.detail(list.view_order()[1]);
    expect(list.detail_list()).toEqual([{ CTG: 'TEA' }]);
    list.filter_product('');
    expect(shown(list)).toEqual(['bac', 19.5]);
    list.filter_product('OIL');
    list.take(rows);
    expect([...shown(list), list.ctg()]).toEqual(['abc', 19.5, '']);
  });

  it('by category open into parties and lines, and close again', () => {
    const list = new OrderList();
    list.viewfilter.set('C');
    list.take([
      { PARTY: 'OIL', GRAND: 1, DETAIL: [] },
      { PARTY: 'TEA', GRAND: 5, DETAIL: [order('a', '2'), order('b', '3')] },
    ]);
    list.filter_product('TEA');
    expect(shown(list)).toEqual(['TEA', 5]);
    list.detail(list.view_order()[0]);
    list.sort_data();
    expect(shown(list)).toEqual(['ba', 5]);
    list.detail(list.view_order()[0]);
    expect(list.detail_total()).toBe(3);
    list.close_detail();
    expect(shown(list)).toEqual(['ba', 5]);
    list.close_cat_detail();
    expect(shown(list)).toEqual(['TEA', 5]);
  });

  it('include the bills queued on the device', () => {
    const item = { icode: '501', name: 'Rice', ctg: 'STAPLES', rate: 40, qnty: 2, amta: 84 };
    const bill = { dt: '05-JAN-2026', party: 'Counter', i_data: [item], b_data: [{ grand: '84' }] };
    const [, second] = queuedRows([{ data: [bill] }, { data: [bill] }], 'RAVI');
    expect(second).toMatchObject({ INDBL: '2', ENTUSR: 'RAVI', GRAND: '84', DETAIL: [{ AMT: 84, CTG: 'STAPLES' }] });
  });
});

describe('the lines of a requisition', () => {
  const items = [
    { NAME: 'Rice', ICODE: '1', RATE: '12.5' },
    { NAME: 'Tea', ICODE: '2', RATE: '3' },
  ];
  const numbered = [{ NAME: 'Flour #2', ICODE: '3', RATE: '1' }];
  const shown = (lines: RequisitionEntryLine[]) => lines.map(({ NAME, QNTY, AMT }) => `${NAME} ${QNTY} ${AMT}`);

  it('add a piece to an existing item, also if its name is marked with #', () => {
    const marked = withItems([], items).map(row => ({ ...row, NAME: `#${row.NAME}` }));
    const twice = withItems(withItems(marked, items.slice(0, 1)), [...items, { NAME: 'Rice', ICODE: '9', RATE: '1' }]);
    expect(shown(twice)).toEqual(['#Rice 2 25.00', '#Tea 1 3.00', 'Rice 0 0.00']);
    expect(totals(twice)).toEqual({ totqty: 3, totamt: 28 });
    expect(shown(withItems(withItems([], numbered), numbered))).toEqual(['Flour #2 1 1.00']);
  });

  it('lose a piece, and disappear at one piece or less', () => {
    const lines = withItems([], items);
    const afterLess = (QNTY: number): RequisitionEntryLine[] => withLess([{ ...lines[0], QNTY }, lines[1]], 0);
    expect([3, 1, 0.5, 0].map(quantity => afterLess(quantity).length)).toEqual([2, 1, 1, 1]);
    expect([3, 1.125].map(quantity => shown(afterLess(quantity))[0])).toEqual(['Rice 2 25.00', 'Rice 0.125 1.56']);
  });

  it('need a quantity; the error names the last one without', () => {
    const lines = withItems([], items);
    expect(requisitionRefusal([], 'FOOD')?.[1]).toBe('Please enter items.');
    expect(requisitionRefusal(lines, 'FOOD')?.[1]).toBe('Enter Quantity for Tea');
    expect(
      requisitionRefusal(
        [
          { ...lines[0], QNTY: '-3' },
          { ...lines[1], QNTY: 1 },
        ],
        'FOOD',
      )?.[1],
    ).toMatch(/Rice/);
  });
});

it("keeps a party's requisition when the next one is saved", async () => {
  const { company, interceptor } = localServer('MARKETING', 'JOSEPH');
  TestBed.configureTestingModule({
    providers: [provideHttpClient(withInterceptors([interceptor])), provideIonicAngular()],
  });
  const page = TestBed.createComponent(PreordersPage).componentInstance;
  await vi.waitFor(() => expect(page['selectedcode']).not.toBe(''), 10_000);
  const before = company.requisitions.length;
  for (const more of [1, 2]) {
    page['head'].party = 'Lotus Steel';
    page['lists'].set([{ ...withItems([], [{ NAME: 'Rice', ICODE: '501', RATE: '40' }])[0], QNTY: more }]);
    await page['save']();
    expect(company.requisitions).toHaveLength(before + more);
  }
});

describe('a product', () => {
  it('gets the highest code plus one', () => {
    expect(nextCode([{ CODE: '12' }, { CODE: 'X99' }, { CODE: null }, { CODE: '7' }])).toBe(13);
    expect(nextCode([])).toBe(1);
  });

  it('finds its first photo from another one', () => {
    expect(firstPhoto('/imgs/shop-2/501-2.jpg', 2)).toBe('/imgs/shop-2/501-1.jpg');
    expect(firstPhoto('/imgs/501-1.jpg', 1)).toBe('/imgs/501-1.jpg');
  });
});
