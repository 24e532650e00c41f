/** What a field holds of numbers, which may be two, "98110 00001 / 98110 00002", or none, "NA". */
const numbersIn = (phone: unknown): string[] =>
  String(phone ?? '')
    .replace(/(\d{5}[ -]?\d{5})\s+(?=[\d+])/g, '$1/')
    .split(/[^\d\s+().-]+/)
    .map(number => number.trim())
    .filter(number => number.replace(/\D/g, '').length > 5);

/** The first of them as the telephone service dials it. Who typed the country's code gets no second one. */
export function dialled(phone: unknown): string {
  const [first] = numbersIn(phone);
  if (!first) return '';
  const typed = first.replace(/\D/g, '');
  const digits = typed.replace(/^0+/, '');
  const hasCountry = first.startsWith('+') || /^(00\d{11,}|0*91\d{10})$/.test(typed);
  return hasCountry ? `+${digits}` : `+91${digits}`;
}

/** The same for fields that take ten digits: what is before them is the country's code, or a zero. */
export const tenDigits = (phone: unknown): string =>
  String(phone ?? '')
    .replace(/\D/g, '')
    .replace(/^0*(?:91)?(?=\d{10}$)/, '');

/** All numbers of a field, to compare them with others however they were written. */
export const bareNumbers = (phone: unknown): string[] => numbersIn(phone).map(tenDigits);

/** The messenger's page for a chat with that number. */
export const chatLink = (phone: string): string => `https://wa.me/${phone.replace(/\D/g, '')}`;
