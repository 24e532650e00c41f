import { paymentRemark, renumbered } from './payment';

const cash = { rect_type: 'A', rect_no: '12', paymt: 'CASH', amt: '500', remark: '' };

describe('paymentRemark', () => {
  it.each([
    [{}, 'CASH (500) A 12'],
    [{ rect_type: '', rect_no: '' }, 'CASH (500)'],
    [{ amt: '' }, ''],
    [{ remark: 'Paid at the gate' }, 'Paid at the gate'],
  ])('with %o is "%s"', (typed, remark) => expect(paymentRemark({ ...cash, ...typed })).toBe(remark));
});

it.each([
  ['the proposed number', {}, { rect_type: 'A', rect_start_no: '13', rect_no: '13' }],
  [
    'and the remark that names it',
    { remark: 'CASH (500) A 12' },
    { rect_type: 'A', rect_start_no: '13', rect_no: '13', remark: 'CASH (500) A 13' },
  ],
  ['not one that was typed', { rect_no: '7' }, {}],
  ['nor one whose book is gone', { rect_type: 'B' }, {}],
])('a refused receipt gets the next number: %s', (_, typed, next) => {
  const books = [{ PRODCONS: 'A', MAX_RECEIPT_NO: '13' }];
  expect(renumbered({ ...cash, rect_start_no: '12', ...typed }, books)).toEqual(next);
});
