import { exclusive, fixed2, inclusive, percentWithin, Priced, totals } from './bill-math';

const gst = (percent: number): Priced => ({ SGST: percent, CGST: String(percent), VATPERCENT: '0' });
const vat = (VATPERCENT: number, CESS: number): Priced => ({ VATPERCENT, CESS, SGST: 9, CGST: 9 });

it.each([
  [0.125, '0.13'],
  [-0.125, '-0.13'],
  [1.005, '1.00'],
  [-0.001, '0.00'],
])('%d is written as %s', (value, text) => expect(fixed2(value)).toBe(text));

it.each<[string, Priced, object]>([
  [
    'GST and a percentage discount',
    { RATE: 250, QNTY: 3, DISCOUNT: 10, ...gst(6) },
    {
      AMT: 750,
      DISCAMT: '75.00',
      AMTAD: '675.00',
      c_sgst: '40.50',
      c_cgst: '40.50',
      amttax: '756.00',
      ratewithtaxes: 277,
    },
  ],
  [
    'VAT and a cess on it',
    { RATE: '80', QNTY: '2', ...vat(12.5, 4) },
    { AMTAD: '160.00', c_vat: '20.00', c_cess: '0.80', c_sgst: 0, amttax: '180.80' },
  ],
  [
    'fractions of a paisa',
    { RATE: 33.33, QNTY: 3, ...gst(2.5) },
    { AMTAD: '99.99', c_sgst: '2.50', c_cgst: '2.50', amttax: '104.99' },
  ],
  [
    'a return',
    { RATE: 120, QNTY: -1, DISCOUNT: 10, ...gst(2.5) },
    { AMT: -120, DISCAMT: '-12.00', AMTAD: '-108.00', c_sgst: '-2.70', amttax: '-113.40', ratewithtaxes: 125 },
  ],
  [
    'an emptied discount percentage',
    { RATE: 45, QNTY: 1, DISCOUNT: '', DISCAMT: '5' },
    { DISCAMT: '0.00', AMTAD: '45.00' },
  ],
])('prices a line exclusive of tax: %s', (_, line, amounts) => expect(exclusive(line)).toMatchObject(amounts));

it('keeps a typed discount amount until the line is priced again', () => {
  const line = { RATE: 100, QNTY: 1, DISCAMT: '12.5', ...gst(6) };
  expect(exclusive(line, true)).toMatchObject({ AMTAD: '87.50', amttax: '98.00' });
  expect(exclusive(line)).toMatchObject({ DISCAMT: 0, AMTAD: '100.00' });
  expect(exclusive({ ...line, QNTY: -1 }, true)).toMatchObject({ DISCAMT: -12.5, AMTAD: '-87.50', amttax: '-98.00' });
});

it.each<[string, Priced, object]>([
  [
    'even amounts',
    { org_rate: 118, QNTY: 1, ...gst(9) },
    { AMT: '100.00', RATE: '100.00', c_sgst: '9.00', c_cgst: '9.00', amttax: 118, ratewithtaxes: 118 },
  ],
  [
    'a percentage discount',
    { org_rate: 118, QNTY: 1, DISCOUNT: 10, ...gst(9) },
    { DISCAMT: '11.80', c_sgst: '8.10', AMT: '90.00', amttax: 106.2 },
  ],
  ['a rounding difference', { org_rate: 100, QNTY: 1, ...gst(9) }, { RATE: '84.75', c_sgst: '7.63', AMT: '84.74' }],
  [
    'a rounding difference with a discount',
    { org_rate: 100, QNTY: 1, DISCOUNT: '5', ...gst(9) },
    { DISCAMT: '5.00', c_sgst: '7.25', c_cgst: '7.25', AMT: '80.50', AMTAD: '80.50' },
  ],
  [
    'VAT and a cess on it',
    { org_rate: 110, QNTY: 1, VATPERCENT: 5, CESS: 5 },
    { RATE: '100.00', c_vat: '5.00', c_cess: '0.25', AMT: '104.75' },
  ],
  [
    'VAT and an equal discount',
    { org_rate: 1292, QNTY: 1, DISCOUNT: 10, VATPERCENT: 12.5 },
    { c_vat: '129.20', AMT: '1033.60', amttax: 1162.8 },
  ],
  ['a typed discount amount', { org_rate: 100, QNTY: 3, DISCAMT: '10', ...gst(9) }, { amttax: 290 }],
  ['a return', { org_rate: 118, QNTY: -1, ...gst(9) }, { AMT: '-100.00', amttax: -118 }],
  ['a return with a discount amount', { org_rate: 118, QNTY: -1, DISCAMT: '18', ...gst(9) }, { amttax: -100 }],
  ['no quantity (rate stays)', { org_rate: 118, QNTY: 0, RATE: '100.00', ...gst(9) }, { RATE: '100.00', amttax: 0 }],
])('prices a line inclusive of tax: %s', (_, line, amounts) => expect(inclusive(line)).toMatchObject(amounts));

it.each([
  ['25', '10', '10'],
  ['8', '10', '8'],
  ['', '10', ''],
  ['5', 0, 0],
  ['-10', '10', ''],
])('a discount of "%s" percent, at most %s, becomes "%s"', (typed, limit, given) =>
  expect(percentWithin(typed, limit)).toBe(given),
);

it.each([
  [['756.00', '180.80'], '937.00', '0.20'],
  [['10.49'], '10.00', '-0.49'],
  [['10.50'], '11.00', '0.50'],
  [['-10.50'], '-10.00', '0.50'],
  [['-0.20'], '0.00', '0.20'],
  [[], '0.00', '0.00'],
])('lines of %j total %s, rounded by %s', (amounts, gtotal, rnd) =>
  expect(totals(amounts.map(amttax => ({ amttax })))).toMatchObject({ gtotal, rnd }),
);

it('rounds the sale amount per line, leaves VAT unrounded, and sums all taxes', () => {
  expect(totals([{ AMT: 0.125 }, { AMT: 0.125 }, { AMT: 0.125 }]).itm_tot).toBe(0.39);
  const taxed = totals([{ c_vat: '0.10' }, { c_vat: '0.20', c_cess: '0.01' }, { c_sgst: '2.50', c_cgst: '2.50' }]);
  expect(taxed).toMatchObject({ vat_tot: 0.30000000000000004, cess_tot: '0.01', sgst_tot: '2.50', tot_tax: 5.31 });
});
