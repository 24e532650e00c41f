import { grouped, lineAmount, money, round2, sum } from './money';

it.each([
  [1.15, 0.5, 0.58],
  [12.345, 3, 37.04],
  [1.005, 3, 3.02],
  ['12.5', '3', 37.5],
  ['1,250.00', 2, 2500],
  [null, '', 0],
])('%s × %s is %s', (rate, quantity, amount) => expect(lineAmount(rate, quantity)).toBe(amount));

it('adds amounts without binary rounding errors, and keeps their decimals', () => {
  expect(sum([0.1, '0.2', null, undefined])).toBe(0.3);
  expect(sum([1.234, 1])).toBe(2.234);
  expect(sum(Array(20_000).fill(0.1))).toBe(2000);
  expect(round2(1e-9)).toBe(0);
});

it.each([
  [130, '130.00'],
  ['89.5', '89.50'],
  [1.005, '1.01'],
  [-0.001, '0.00'],
  [0, '0.00'],
  [9999.5, '9999.50'],
  [3184532.4, '31,84,532.40'],
  ['', ''],
  [' ', ' '],
  [null, ''],
  ['1,200', '1,200'],
])('shows the amount %j as "%s"', (value, text) => expect(money(value)).toBe(text));

it.each([
  [42001255, '4,20,01,255'],
  ['-12500.50', '-12,500.5'],
  [9999, '9999'],
  ['250.50', '250.50'],
  [null, ''],
])('shows %j with its own decimals as "%s"', (value, text) => expect(grouped(value)).toBe(text));
