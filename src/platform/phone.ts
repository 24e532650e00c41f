/** The field's text without the zero in "+44 (0)20 7946 0018", which is only dialled within the country. */
const written = (phone: unknown): string => String(phone ?? '').replaceAll('(0)', '');

/** The phone numbers in a field, which may hold two, "98110 00001 / 98110 00002", or none, "NA". */
const numbersIn = (phone: unknown): string[] =>
  written(phone)
    .replace(/(\d{5}[ -]?\d{5})\s+(?=[\d+])/g, '$1/')
    .split(/[^\d\s+().-]+/)
    .map(number => number.trim())
    .filter(number => number.replace(/\D/g, '').length > 5);

/** The field's first number with its country code, which is +91 unless it was typed with another one. */
export function international(phone: unknown): string {
  const [first] = numbersIn(phone);
  if (!first) return '';
  const typed = first.replace(/\D/g, '');
  // Some people type this zero without brackets: "+91 098110 00001".
  const digits = typed.replace(/^0+/, '').replace(/^910(?=\d{10}$)/, '91');
  const hasCountry = first.startsWith('+') || /^00\d{11,}$/.test(typed) || /^91\d{10}$/.test(digits);
  return hasCountry ? `+${digits}` : `+91${digits}`;
}

/** The field's first number as a telephone dials it. India's toll-free numbers can't be dialled with the country code. */
export const dialled = (phone: unknown): string => international(phone).replace(/^\+91(?=18[06]0\d{4,7}$)/, '');

/** The number for fields that take ten digits: a zero or the country code before them is removed. */
export const tenDigits = (phone: unknown): string =>
  written(phone)
    .replace(/\D/g, '')
    .replace(/^0*(?:910?)?(?=\d{10}$)/, '');

/** All numbers of a field, in a form that can be compared however they were typed. */
export const bareNumbers = (phone: unknown): string[] => numbersIn(phone).map(tenDigits);

/** The address that opens a WhatsApp chat with this number. */
export const chatLink = (phone: string): string => `https://wa.me/${phone.replace(/\D/g, '')}`;
