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
  ['type="number"', 'Rs.1,250.50/- for 2', false, '1250.50'],
  ['type="number"', '12 - 15', false, '12'],
  ['type="number"', '1.250,50', false, '1250.50'],
  ['type="number"', '१,२५०.५', false, '1250.5'],
  ['inputmode="decimal"', '1,250.50', false, '1250.50'],
  ['inputmode="numeric"', '1,250', false, '1250'],
  ['type="tel" inputmode="numeric"', '9', true, undefined],
  ['type="tel" inputmode="numeric"', '\u202A+91 98110-00001\u202C', false, '9811000001'],
  ['type="tel" inputmode="numeric"', '৯৮', false, '98'],
  ['type="tel"', '+91 98', true, undefined],
  ['', '\u200BAdel\u00A0Traders\u2069', false, 'Adel Traders'],
  ['', '1,250', true, undefined],
  ['', 'क्\u200Dष', true, undefined],
  ['type="password"', 'a\u00A0b', true, undefined],
  ['type="password"', 'secret ', false, 'secret'],
])('lets <input %s> take "%s" unchanged: %s', (marks, data, taken, written) => {
  write.mockClear();
  const event = new InputEvent('beforeinput', { data, bubbles: true, cancelable: true });
  expect(fieldOf(marks).dispatchEvent(event)).toBe(taken);
  expect(write.mock.lastCall?.at(-1)).toBe(written);
});

it.each([
  ['\u200E1.\u00A0Soap\n2. Oil', true],
  ['\u200EAdel\u00A0Traders\n', false],
])('cleans text pasted into a textarea only if it is a single line', (data, taken) => {
  document.body.innerHTML = '<textarea></textarea>';
  const event = new InputEvent('beforeinput', { data, bubbles: true, cancelable: true });
  expect(document.querySelector('textarea')?.dispatchEvent(event)).toBe(taken);
});

it.each([
  ['type="number"', '', 'Rs. 1,250', '1250'],
  ['type="number"', '12', '50/-', '1250'],
  ['inputmode="decimal"', '', '1,250', '1250'],
  ['type="tel" inputmode="numeric"', '', '+91 98110 00001', '9811000001'],
  ['type="tel" inputmode="numeric"', '', '98110-', '98110-'],
  ['', '', '1,250', '1,250'],
])('in <input %s> with "%s", dictating "%s" results in "%s"', (marks, held, data, left) => {
  write.mockClear();
  const field = fieldOf(marks);
  field.value = held;
  field.dispatchEvent(new CompositionEvent('compositionstart', { data: '', bubbles: true }));
  expect(field.dispatchEvent(new InputEvent('beforeinput', { data, bubbles: true }))).toBe(true);
  expect(write).not.toHaveBeenCalled();
  field.value = held + data;
  field.dispatchEvent(new CompositionEvent('compositionend', { data, bubbles: true }));
  expect(field.value).toBe(left);
});

it.each([
  ['', 'Rs. 5', '5'],
  ['1250', '/-', ''],
  ['', '-.5', '-.5'],
  ['', 'l.5', '.5'],
  ['', ',.5', '.5'],
  ['5', 'p.5', '.5'],
])('in a number field with "%s", typing "%s" enters "%s"', (held, typed, taken) => {
  const field = fieldOf('inputmode="decimal"');
  field.value = held;
  const takes = (data: string): boolean =>
    field.dispatchEvent(new InputEvent('beforeinput', { data, bubbles: true, cancelable: true }));
  expect([...typed].filter(takes).join('')).toBe(taken);
});

it.each([
  ['0981100000', '0981100000'],
  ['09811000001', '9811000001'],
  ['+91 98110 00001', '9811000001'],
  ['98110000012', '98110000012'],
])('shows %s in a mobile number field as %s', (text, left) => {
  const field = fieldOf('type="tel" inputmode="numeric"');
  field.value = text;
  field.dispatchEvent(new Event('input', { bubbles: true }));
  expect(field.value).toBe(left);
});

it('takes the focus from a number field if the mouse wheel turns over it, not elsewhere', () => {
  const field = fieldOf('type="number"');
  const hasFocus = (): boolean => document.activeElement === field;
  field.focus();
  document.body.dispatchEvent(new WheelEvent('wheel', { bubbles: true }));
  expect(hasFocus()).toBe(true);
  field.dispatchEvent(new WheelEvent('wheel', { bubbles: true }));
  expect(hasFocus()).toBe(false);
});

it('takes the focus out of an inert form, and returns it when the form is active again', async () => {
  const field = fieldOf('');
  field.focus();
  document.body.toggleAttribute('inert', true);
  await vi.waitFor(() => expect(document.activeElement).not.toBe(field));
  document.body.removeAttribute('inert');
  await vi.waitFor(() => expect(document.activeElement).toBe(field));
});

it.each([
  ['-०.५', '7', '७'],
  ['-०.५', 'Rs. 1,250.50', '१२५०.५०'],
  ['-0,5', '1,250.50', '1250,50'],
])('in a browser that shows -0.5 as "%s", turns "%s" into "%s"', (drawn, data, written) => {
  vi.spyOn(Number.prototype, 'toLocaleString').mockReturnValue(drawn);
  vi.spyOn(window, 'getSelection').mockReturnValue(drawn as never);
  guardFields();
  fieldOf('type="number"').dispatchEvent(new InputEvent('beforeinput', { data, bubbles: true, cancelable: true }));
  expect(write.mock.lastCall?.at(-1)).toBe(written);
});
