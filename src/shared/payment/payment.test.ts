import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { UserService } from '../../session/user/user.service';
import { Pickers } from '../picker/pickers.service';
import { paymentRemark, renumbered } from './payment';
import { PaymentFieldsComponent } from './payment-fields.component';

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
  ['replaces the proposed number', {}, { rect_type: 'A', rect_start_no: '13', rect_no: '13' }],
  [
    'also replaces the number in the remark',
    { remark: 'CASH (500) A 12' },
    { rect_type: 'A', rect_start_no: '13', rect_no: '13', remark: 'CASH (500) A 13' },
  ],
  ['keeps a number that was typed', { rect_no: '7' }, {}],
  ['keeps the number if its book is gone', { rect_type: 'B' }, {}],
])('after a refused receipt, the form %s', (_, typed, next) => {
  const books = [{ PRODCONS: 'A', MAX_RECEIPT_NO: '13' }];
  expect(renumbered({ ...cash, rect_start_no: '12', ...typed }, books)).toEqual(next);
});

it.each([
  ['CASH (5000)', 'CASH (500)'],
  ['CASH (5000), by his son', 'CASH (5000), by his son'],
  ['', 'CASH (500)'],
])('a corrected amount changes the remark "%s" to "%s"', async (remark, corrected) => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), { provide: Pickers, useValue: {} }] });
  Object.assign(TestBed.inject(UserService), { shwamt: 'Y' });
  const entry = { rect_type: '', rect_no: '', paymt: 'CASH', amt: '5000', remark };
  const fixture = TestBed.createComponent(PaymentFieldsComponent);
  for (const [name, value] of Object.entries({ entry, books: [], modes: [] })) {
    fixture.componentRef.setInput(name, value);
  }
  fixture.autoDetectChanges();
  await fixture.whenStable();
  const amount = (fixture.nativeElement as HTMLElement).querySelector('input') as HTMLInputElement;
  amount.dispatchEvent(new Event('focusin', { bubbles: true }));
  amount.value = '500';
  amount.dispatchEvent(new Event('input'));
  amount.dispatchEvent(new Event('blur'));
  expect(entry.remark).toBe(corrected);
});
