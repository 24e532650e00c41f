import { tenDigits } from './phone';
import { ownDigits } from './text';

/**
 * How this browser draws the numbers of its fields: in Marathi "-०.५", in German "-0,5". It can't read such digits beside
 * others, and shows them to a page as its selected text alone.
 */
function drawnSigns(): string[] {
  const latin = ['-', '0', '.'];
  if ((-0.5).toLocaleString() === '-0.5') return latin;
  const field = document.createElement('input');
  Object.assign(field, { type: 'number', value: '-0.5' });
  document.body.append(field);
  field.focus();
  field.select();
  const text = String(getSelection());
  field.remove();
  return /^(\D+)(\p{Nd})(\D)\p{Nd}$/u.exec(text)?.slice(1) ?? latin;
}
let [minus, zero, point] = ['-', '0', '.'];

const drawn = (number: string): string =>
  number
    .replace(/\d/g, digit => String.fromCodePoint((zero.codePointAt(0) ?? 0) + Number(digit)))
    .replace('.', point)
    .replace('-', minus);

const isInput = (field: unknown): field is HTMLInputElement => field instanceof HTMLInputElement;
const isNumber = (field: unknown): field is HTMLInputElement => isInput(field) && field.type === 'number';

/** Some numbers stand in text fields, which say by their keyboard what they take. */
const takesNumber = (field: unknown): field is HTMLInputElement =>
  isNumber(field) ||
  (isInput(field) && field.matches(':not([type])[inputmode=numeric], :not([type])[inputmode=decimal]'));

/** It takes ten digits, and no country. */
const takesMobile = (field: unknown): field is HTMLInputElement =>
  isInput(field) && field.matches('[type=tel][inputmode=numeric]');

/** The comma of "1.250,50" stands before decimals, and alone it does so where the browser writes one there. */
function withPoint(number: string): string {
  const hasComma = /\.\d{3},\d+\s*$/.test(number) || (point === ',' && !number.includes('.'));
  return hasComma ? number.replaceAll('.', '').replace(',', '.') : number;
}

/** "Rs. 1,250/- for 2" is 1250: no dot or hyphen of a word belongs to the number, nor what follows behind one. */
function numberIn(typed: string): string {
  let text = ownDigits(typed).replaceAll('٫', '.');
  if (text.length > 1) {
    const [first] = /^\D*\d[\d\s.,]*/.exec(text) ?? [''];
    text = first.replace(/[^\d\s.,-]+\.?|[.-](?!\d)/g, '');
  }
  return withPoint(text).replace(/[^\d.-]/g, '');
}

/** Contacts and messengers put marks around names and numbers that nobody sees, but every search and check does. */
const unseen = /[\u200B\u200E\u200F\u202A-\u202E\u2060\u2066-\u2069\uFEFF]/g;

/** What of a text belongs into the field. */
function ownOf(field: EventTarget | null, text: string): string {
  if (isNumber(field)) return drawn(numberIn(text));
  if (takesNumber(field)) return numberIn(text);
  if (takesMobile(field)) return tenDigits(ownDigits(text));
  // It may be shown while it is typed. Copied from a message it may bring a blank, which nobody sees among the dots.
  if (isInput(field) && field.matches('[type=password], [autocomplete$=password]')) return text.trim() || text;
  // A phone would write a pasted chat for seconds, line by line.
  if (!isInput(field) && /\n./.test(text)) return text;
  const own = isInput(field) && field.type === 'tel' ? ownDigits(text) : text;
  return own.replace(unseen, '').replaceAll('\u00A0', ' ');
}

/** No other way writes at the cursor here, and keeps the browser's undo. */
const write = (text: string): boolean => document.execCommand('insertText', false, text);

/** What a field has refused since it last took something. */
let refused = '';
let refusedBy: EventTarget | null = null;

/** Typed letter by letter, the dot of "Rs." and the hyphen of "1250/-" come alone. A slip before ".5" is one letter. */
const endsWord = (field: EventTarget | null, data: string): boolean =>
  field === refusedBy &&
  takesNumber(field) &&
  ((data === '.' && /\p{L}{2}$/u.test(refused)) || (data === '-' && refused.endsWith('/')));

/**
 * What isn't part of a number never reaches its field. Browsers take in letters and the comma of "1,250" and then hand
 * over an empty value, or what follows the comma. What is pasted comes without them.
 */
function refuseForeign(event: InputEvent): void {
  const { target, data, cancelable } = event;
  // Nobody can refuse what is spoken or composed: a second text would stand beside it.
  if (!data || !cancelable) return;
  const own = endsWord(target, data) ? '' : ownOf(target, data);
  refused = own ? '' : (target === refusedBy ? refused : '') + data;
  refusedBy = target;
  if (own === data) return;
  event.preventDefault();
  if (own) write(own);
}

function rewrite(field: HTMLInputElement, text: string): void {
  // What the browser fills in may stand beside the field that has the cursor.
  if (field === document.activeElement) {
    field.select();
    if (write(isNumber(field) ? drawn(text) : text)) return;
  }
  // Nor does a browser write while it is writing itself.
  field.value = text;
  field.dispatchEvent(new Event('input', { bubbles: true }));
}

/** What the field held before the keyboard began to compose. */
let before = '';
function startComposing({ target, data }: CompositionEvent): void {
  before = takesNumber(target) ? target.value.replace(data, '') : '';
}

/** A field for a number doesn't tell what it can't read, but the keyboard does. */
function endComposing({ target, data }: CompositionEvent): void {
  if (takesMobile(target)) mendMobile(target);
  else if (takesNumber(target) && ownOf(target, data) !== data) {
    const number = numberIn(data);
    if (number === data) redraw(data);
    else rewrite(target, before + number);
  }
}

/** The digits before the cursor as the browser draws them. */
function redraw(digits: string): void {
  for (let count = digits.length; count; count--) document.execCommand('delete');
  write(drawn(digits));
}

function mendMobile(field: HTMLInputElement): void {
  const own = tenDigits(ownDigits(field.value));
  if (own.length === 10 && own !== field.value) rewrite(field, own);
}

/** Only the last digit tells that the first was a zero before the number. What the browser fills in comes whole. */
function mendTyped({ target, isComposing, inputType }: InputEvent): void {
  if (takesMobile(target) && !isComposing && !inputType?.startsWith('history')) mendMobile(target);
}

/** The wheel scrolls the page. A field that has the focus would count up or down under it. */
function leaveToPage({ target }: Event): void {
  if (isNumber(target) && target === document.activeElement) target.blur();
}

/** What had the focus when its form went to rest. */
let left: HTMLElement | undefined;

/**
 * In WebKit whoever saves by Enter still writes in a form that rests, and the service may get half of it. Where the form
 * stays open he goes on where he was, unless he has turned to something else.
 */
function followRest(): void {
  const field = document.activeElement as HTMLElement | null;
  if (field?.closest('[inert]')) {
    left = field;
    field.blur();
  } else if (left && !left.closest('[inert]')) {
    if (!field?.matches('button, input, select, textarea')) left.focus();
    left = undefined;
  }
}

/** A dialog that rests has nothing to go to: the next key would press what lies below it. */
function stayInDialog(event: KeyboardEvent): void {
  const isIdle = document.activeElement === document.body && left?.isConnected;
  if (event.key === 'Tab' && isIdle && left?.closest('ion-modal, ion-popover')) event.preventDefault();
}

/** What the page proposes as the next field must not take the letters of this one. */
export const isTyping = (): boolean => !!document.activeElement?.matches('input, textarea');

/** For every field of the app, also those that come later. */
export function guardFields(): void {
  [minus, zero, point] = drawnSigns();
  document.addEventListener('beforeinput', refuseForeign);
  // The form reads the field behind them.
  document.addEventListener('input', event => mendTyped(event as InputEvent), { capture: true });
  document.addEventListener('compositionstart', startComposing);
  document.addEventListener('compositionend', endComposing, { capture: true });
  document.addEventListener('wheel', leaveToPage, { passive: true });
  document.addEventListener('keydown', stayInDialog);
  new MutationObserver(followRest).observe(document, { subtree: true, attributeFilter: ['inert'] });
}
