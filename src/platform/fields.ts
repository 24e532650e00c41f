import { tenDigits } from './phone';
import { ownDigits } from './text';

/**
 * The minus, zero and decimal point that this browser shows in number fields: "-०.५" in Marathi, "-0,5" in German. What
 * the app writes into such a field must use the same ones, since the browser can't read a mixture. A page can learn
 * them only from a field's selected text.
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

/** Whether the field takes a number. Some of these are text fields, recognised by the keyboard that they ask for. */
const takesNumber = (field: unknown): field is HTMLInputElement =>
  isNumber(field) ||
  (isInput(field) && field.matches(':not([type])[inputmode=numeric], :not([type])[inputmode=decimal]'));

/** Whether the field takes a mobile number: ten digits without a country code. */
const takesMobile = (field: unknown): field is HTMLInputElement =>
  isInput(field) && field.matches('[type=tel][inputmode=numeric]');

/**
 * Turns a decimal comma into a point: that of "1.250,50", and a lone one if the browser itself writes decimals with a
 * comma.
 */
function withPoint(number: string): string {
  const hasComma = /\.\d{3},\d+\s*$/.test(number) || (point === ',' && !number.includes('.'));
  return hasComma ? number.replaceAll('.', '').replace(',', '.') : number;
}

/** The first number in a text: "Rs. 1,250/- for 2" is 1250. Dots and hyphens that belong to words are dropped. */
function numberIn(typed: string): string {
  let text = ownDigits(typed).replaceAll('٫', '.');
  if (text.length > 1) {
    const [first] = /^\D*\d[\d\s.,]*/.exec(text) ?? [''];
    text = first.replace(/[^\d\s.,-]+\.?|[.-](?!\d)/g, '');
  }
  return withPoint(text).replace(/[^\d.-]/g, '');
}

/**
 * Invisible marks that contacts and messengers put around names and numbers. Searches and checks would fail on them.
 */
const unseen = /[\u200B\u200E\u200F\u202A-\u202E\u2060\u2066-\u2069\uFEFF]/g;

/** The part of a typed or pasted text that the field should take. */
function ownOf(field: EventTarget | null, text: string): string {
  if (isNumber(field)) return drawn(numberIn(text));
  if (takesNumber(field)) return numberIn(text);
  if (takesMobile(field)) return tenDigits(ownDigits(text));
  // A password copied from a message may have a blank beside it, invisible among the dots. A password that the user has
  // made visible is in a text field, known by its `autocomplete`.
  if (isInput(field) && field.matches('[type=password], [autocomplete$=password]')) return text.trim() || text;
  // Texts of several lines are taken as they are: rewriting them line by line would take a phone seconds.
  if (!isInput(field) && /\n./.test(text)) return text;
  const own = isInput(field) && field.type === 'tel' ? ownDigits(text) : text;
  return own.replace(unseen, '').replaceAll('\u00A0', ' ');
}

/** `execCommand` is deprecated, but nothing else inserts text at the cursor and keeps the browser's undo. */
const write = (text: string): boolean => document.execCommand('insertText', false, text);

/** The characters that the field has refused since it last accepted one. */
let refused = '';
let refusedBy: EventTarget | null = null;

/**
 * Whether a typed dot or hyphen belongs to the refused word before it, as in "Rs." or "1250/-", and not to the number.
 * The dot of ".5" after a single mistyped letter does belong to the number.
 */
const endsWord = (field: EventTarget | null, data: string): boolean =>
  field === refusedBy &&
  takesNumber(field) &&
  ((data === '.' && /\p{L}{2}$/u.test(refused)) || (data === '-' && refused.endsWith('/')));

/**
 * Keeps characters that aren't part of a number out of its field, and inserts pasted text without them. Browsers would
 * accept letters and the comma of "1,250", but then report an empty value, or only what follows the comma.
 */
function refuseForeign(event: InputEvent): void {
  const { target, data, cancelable } = event;
  // Dictated and composed text can't be refused, so inserting a cleaned copy would double it. `endComposing` mends it
  // later.
  if (!data || !cancelable) return;
  const own = endsWord(target, data) ? '' : ownOf(target, data);
  refused = own ? '' : (target === refusedBy ? refused : '') + data;
  refusedBy = target;
  if (own === data) return;
  event.preventDefault();
  if (own) write(own);
}

function rewrite(field: HTMLInputElement, text: string): void {
  // `write` needs the focus, which a field that the browser fills in may not have.
  if (field === document.activeElement) {
    field.select();
    if (write(isNumber(field) ? drawn(text) : text)) return;
  }
  // `write` also fails while the browser is inserting text itself.
  field.value = text;
  field.dispatchEvent(new Event('input', { bubbles: true }));
}

/** The field's text before the keyboard began to compose. */
let before = '';
function startComposing({ target, data }: CompositionEvent): void {
  before = takesNumber(target) ? target.value.replace(data, '') : '';
}

/** Cleans composed text. A number field hides what it can't read, so the text comes from the keyboard's event. */
function endComposing({ target, data }: CompositionEvent): void {
  if (takesMobile(target)) mendMobile(target);
  else if (takesNumber(target) && ownOf(target, data) !== data) {
    const number = numberIn(data);
    if (number === data) redraw(data);
    else rewrite(target, before + number);
  }
}

/** Replaces the digits before the cursor with those that the browser uses in number fields. */
function redraw(digits: string): void {
  for (let count = digits.length; count; count--) document.execCommand('delete');
  write(drawn(digits));
}

function mendMobile(field: HTMLInputElement): void {
  const own = tenDigits(ownDigits(field.value));
  if (own.length === 10 && own !== field.value) rewrite(field, own);
}

/**
 * Removes a zero or country code before a mobile number. While it is typed, only the last digit reveals that there is
 * one; numbers that the browser fills in arrive complete.
 */
function mendTyped({ target, isComposing, inputType }: InputEvent): void {
  if (takesMobile(target) && !isComposing && !inputType?.startsWith('history')) mendMobile(target);
}

/** Lets the wheel scroll the page. Otherwise it would change the number in the focused field. */
function leaveToPage({ target }: Event): void {
  if (isNumber(target) && target === document.activeElement) target.blur();
}

/** The element that had the focus when its form became inert. */
let left: HTMLElement | undefined;

/**
 * Takes the focus out of a form that becomes inert while it is saved. In WebKit, a user who saves with Enter could
 * still type there, and only half of that might be sent. When the form is active again, the focus returns, unless the
 * user has moved it to something else.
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

/** Blocks Tab in a dialog that is inert: it has nothing to focus, so the focus would move to the page below. */
function stayInDialog(event: KeyboardEvent): void {
  const isIdle = document.activeElement === document.body && left?.isConnected;
  if (event.key === 'Tab' && isIdle && left?.closest('ion-modal, ion-popover')) event.preventDefault();
}

/** Whether the user is typing. A page that would move the focus to its next field checks this first. */
export const isTyping = (): boolean => !!document.activeElement?.matches('input, textarea');

/** Applies these rules to all fields of the app, also to those of pages that open later. */
export function guardFields(): void {
  [minus, zero, point] = drawnSigns();
  document.addEventListener('beforeinput', refuseForeign);
  // `capture` lets these listeners mend the text before the form reads it.
  document.addEventListener('input', event => mendTyped(event as InputEvent), { capture: true });
  document.addEventListener('compositionstart', startComposing);
  document.addEventListener('compositionend', endComposing, { capture: true });
  document.addEventListener('wheel', leaveToPage, { passive: true });
  document.addEventListener('keydown', stayInDialog);
  new MutationObserver(followRest).observe(document, { subtree: true, attributeFilter: ['inert'] });
}
