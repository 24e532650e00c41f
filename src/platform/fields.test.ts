import { guardFields } from './fields';

guardFields();
const write = vi.fn();
document.execCommand = write;

function fieldOf(marks: string): HTMLInputElement {
  document.body.innerHTML = `<input ${marks} />`;
  return document.querySelector('input') as HTMLInputElement;
}

it.each([
  ['type="number"', '7', true, undefined],
  ['type="number"', '-0.5', true, undefined],
  ['type="number"', ',', false, undefined],
  ['type="number"', 'e', false, undefined],
  ['type="number"', '.', true, undefined],
  ['type="number"', '₹ 1,250.50', false, '1250.50'],
  ['type="number"', 'Rs. 1250', false, '1250'],
  ['type="number"', 'Rs.1,250.50/-', false, '1250.50'],
  ['inputmode="decimal"', '1,250.50', false, '1250.50'],
  ['inputmode="numeric"', '1,250', false, '1250'],
  ['type="tel" inputmode="numeric"', '9', true, undefined],
  ['type="tel" inputmode="numeric"', '\u202A+91 98110-00001\u202C', false, '9811000001'],
  ['type="tel"', '+91 98', true, undefined],
  ['', '\u200BAdel\u00A0Traders\u2069', false, 'Adel Traders'],
  ['', '1,250', true, undefined],
])('a field with %s takes "%s" as it is: %s', (marks, data, taken, written) => {
  write.mockClear();
  const event = new InputEvent('beforeinput', { data, bubbles: true, cancelable: true });
  expect(fieldOf(marks).dispatchEvent(event)).toBe(taken);
  expect(write.mock.lastCall?.at(-1)).toBe(written);
});

it('what a voice or a keyboard composes is not written twice', () => {
  write.mockClear();
  fieldOf('type="number"').dispatchEvent(new InputEvent('beforeinput', { data: '1,250', bubbles: true }));
  expect(write).not.toHaveBeenCalled();
});

it('the wheel over a number takes the focus away, and leaves it where the page is scrolled beside it', () => {
  const field = fieldOf('type="number"');
  const hasFocus = (): boolean => document.activeElement === field;
  field.focus();
  document.body.dispatchEvent(new WheelEvent('wheel', { bubbles: true }));
  expect(hasFocus()).toBe(true);
  field.dispatchEvent(new WheelEvent('wheel', { bubbles: true }));
  expect(hasFocus()).toBe(false);
});
