import { guardNumbers } from './number-fields';

guardNumbers();
const write = vi.fn();
document.execCommand = write;

function fieldOf(type: string): HTMLInputElement {
  document.body.innerHTML = `<input type="${type}" />`;
  return document.querySelector('input') as HTMLInputElement;
}

it.each([
  ['number', '7', true, undefined],
  ['number', '-0.5', true, undefined],
  ['number', ',', false, undefined],
  ['number', 'e', false, undefined],
  ['number', '₹ 1,250.50', false, '1250.50'],
  ['text', '1,250', true, undefined],
])('a %s field takes "%s" as it is: %s', (type, data, taken, written) => {
  write.mockClear();
  const event = new InputEvent('beforeinput', { data, bubbles: true, cancelable: true });
  expect(fieldOf(type).dispatchEvent(event)).toBe(taken);
  expect(write.mock.lastCall?.at(-1)).toBe(written);
});

it('the wheel over a number takes the focus away, and leaves it where the page is scrolled beside it', () => {
  const field = fieldOf('number');
  const hasFocus = (): boolean => document.activeElement === field;
  field.focus();
  document.body.dispatchEvent(new WheelEvent('wheel', { bubbles: true }));
  expect(hasFocus()).toBe(true);
  field.dispatchEvent(new WheelEvent('wheel', { bubbles: true }));
  expect(hasFocus()).toBe(false);
});
