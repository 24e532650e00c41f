import { provideHttpClient } from '@angular/common/http';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { UserService } from '../../session/user/user.service';
import { ByHandDirective } from './by-hand.directive';

@Component({ imports: [ByHandDirective], template: '<input appByHand type="number" value="2" />' })
class QuantityComponent {}

it.each([
  ['removes a scanned barcode without submitting the form', 5, '2', true],
  ['keeps a number that is typed', 60, '200012348', false],
])('%s', (_, gap, value, isScan) => {
  TestBed.configureTestingModule({ providers: [provideHttpClient()] });
  const said = vi.spyOn(TestBed.inject(UserService), 'showtoast').mockReturnValue();
  const page = TestBed.createComponent(QuantityComponent).nativeElement as HTMLElement;
  const field = page.querySelector('input') as HTMLInputElement;
  const press = (key: string, place: number): boolean => {
    const event = new KeyboardEvent('keydown', { key, cancelable: true });
    Object.defineProperty(event, 'timeStamp', { value: 1000 + place * gap });
    return field.dispatchEvent(event);
  };
  [...'00012348'].forEach((key, place) => {
    press(key, place);
    field.value += key;
  });
  expect([press('Enter', 8), field.value, said.mock.calls.length]).toEqual([!isScan, value, Number(isScan)]);
});
