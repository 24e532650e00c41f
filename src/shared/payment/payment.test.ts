import { paymentRemark } from './payment';

describe('paymentRemark', () => {
  const cash = { rect_type: 'A', rect_no: '12', paymt: 'CASH', amt: '500', remark: '' };
  it.each([
    [{}, 'CASH (500) A 12'],
    [{ rect_type: '', rect_no: '' }, 'CASH (500)'],
    [{ amt: '' }, ''],
    [{ remark: 'Paid at the gate' }, 'Paid at the gate'],
  ])('with %o is "%s"', (typed, remark) => expect(paymentRemark({ ...cash, ...typed })).toBe(remark));
});
