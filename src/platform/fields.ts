import { tenDigits } from './phone';

const foreign = (0.5).toLocaleString().includes(',') ? /[^\d.,-]/g : /[^\d.-]/g;

const isNumber = (field: unknown): field is HTMLInputElement =>
  field instanceof HTMLInputElement && field.type === 'number';

/** Some numbers stand in text fields, which say by their keyboard what they take. */
const takesNumber = (field: unknown): boolean =>
  isNumber(field) ||
  (field instanceof HTMLInputElement &&
    field.matches(':not([type])[inputmode=numeric], :not([type])[inputmode=decimal]'));

/** "Rs. 1,250/-" is 1250: neither the dot of a word nor a hyphen at the end belongs to the number. */
function numberIn(text: string): string {
  const bare = text.length > 1 ? text.replace(/[^\d\s.,-]+\.?|[.-](?!\d)/g, '') : text;
  return bare.replace(foreign, '');
}

/** Contacts and messengers put marks around names and numbers that nobody sees, but every search and check does. */
const unseen = /[\u200B\u200E\u200F\u202A-\u202E\u2060\u2066-\u2069\uFEFF]/g;

/** What of a text belongs into the field. */
function ownOf(field: EventTarget | null, text: string): string {
  if (takesNumber(field)) return numberIn(text);
  const isPhone = field instanceof HTMLInputElement && field.matches('[type=tel][inputmode=numeric]');
  return isPhone ? tenDigits(text) : text.replace(unseen, '').replaceAll('\u00A0', ' ');
}

/**
 * What isn't part of a number never reaches its field. Browsers take in letters and the comma of "1,250" and then hand
 * over an empty value, or what follows the comma. What is pasted comes without them.
 */
function refuseForeign(event: InputEvent): void {
  const { target, data, cancelable } = event;
  // Nobody can refuse what is spoken or composed: a second text would stand beside it.
  if (!data || !cancelable) return;
  const own = ownOf(target, data);
  if (own === data) return;
  event.preventDefault();
  // No other way writes at the cursor here, and keeps the browser's undo.
  if (own) document.execCommand('insertText', false, own);
}

/** The wheel scrolls the page. A field that has the focus would count up or down under it. */
function leaveToPage({ target }: Event): void {
  if (isNumber(target) && target === document.activeElement) target.blur();
}

/** For every field of the app, also those that come later. */
export function guardFields(): void {
  document.addEventListener('beforeinput', refuseForeign);
  document.addEventListener('wheel', leaveToPage, { passive: true });
}
