import { BillLine, lineOf, rateColumn } from './bill-line';
import { discountAmount, discountBy, recompute } from './recompute';

const item = { NAME: 'Tea', CODE: '7', RATE: '250', RATE2: '118', SGST: '6', CGST: '6', VATPERCENT: '0', WOUTREQ: 'Y' };
const line = (own: Partial<BillLine> = {}): BillLine => ({ ...lineOf(item, 'RATE', '1'), ...own });
const within = (own: Partial<BillLine> = {}) => line({ VATCREDIT: 'Y', RATE: '118', SGST: '9', CGST: '9', ...own });

it('keeps the discount when the quantity changes', () => {
  const tea = line();
  recompute(tea);
  discountBy(tea, '10');
  tea.QNTY = 2;
  recompute(tea);
  expect(tea).toMatchObject({ DISCAMT: '50.00', amttax: '504.00', RATE: '250' });
});

it('keeps a tax-inclusive rate until another is typed where rates are editable', () => {
  const tea = within();
  recompute(tea);
  tea.QNTY = 2;
  recompute(tea);
  expect(tea).toMatchObject({ RATE: '100.00', DX_RATE: '118', amttax: 236 });
  tea.DX_RATE = '59';
  recompute(tea);
  expect(tea.amttax).toBe(236);
  recompute(tea, { rate_editable: 'Y' });
  expect(tea).toMatchObject({ org_rate: '59', RATE: '50.00', amttax: 118 });
});

it.each([
  ['exclusive of tax', line],
  ['inclusive of tax', within],
])('discounts all items that allow it, and clears the amount with the percentage (%s)', (_, make) => {
  const [taking, other] = [make(), make({ WOUTREQ: 'N' })];
  for (const each of [taking, other]) recompute(each, { tax: '10' });
  expect([taking.DISCOUNT, Number(taking.DISCAMT) > 0, other.DISCOUNT]).toEqual(['10', true, undefined]);
  discountBy(taking, '');
  expect(Number(taking.DISCAMT)).toBe(0);
  expect(Number(taking.amttax)).toBe(Number(make === line ? '280.00' : 118));
});

it('keeps a typed discount if taxes are included, else only until the next change', () => {
  const [top, inside] = [line(), within()];
  for (const each of [top, inside]) {
    recompute(each);
    discountAmount(each, '18');
    expect(Number(each.amttax)).toBe(each === top ? 259.84 : 100);
    recompute(each);
  }
  expect([top.amttax, inside.amttax]).toEqual(['280.00', 100]);
});

it.each([
  ['exclusive of tax', line],
  ['inclusive of tax', within],
])('limits a discount to the line amount, also on a return (%s)', (_, make) => {
  for (const QNTY of [2, -2]) {
    for (const give of [discountAmount, discountBy]) {
      const tea = make({ QNTY });
      recompute(tea);
      give(tea, '9999');
      expect(Number(tea.amttax)).toBeCloseTo(0);
    }
  }
});

it.each([
  [true, 'RATE2', 'ZOMATO', 'RATE2'],
  [true, 'RATE7', '', 'RATE'],
  [false, 'RATE2', 'ZOMATO', 'CP'],
  [false, 'RATE2', 'SWIGGY', 'MP'],
  [false, 'RATE2', 'DINE IN', 'RATE'],
])('retail %s, rate %s, channel "%s": sells at %s', (retail, add_rate, home_del, column) =>
  expect(rateColumn(retail, add_rate, home_del)).toBe(column),
);
