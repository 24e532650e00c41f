/** A phone number as the telephone service dials it. Who typed the country's code gets no second one. */
export function dialled(phone: string): string {
  const digits = phone.replace(/\D/g, '').replace(/^0+/, '');
  return phone.trim().startsWith('+') || /^91\d{10}$/.test(digits) ? `+${digits}` : `+91${digits}`;
}

/** The same for fields that take ten digits: what is before them is the country's code, or a zero. */
export const tenDigits = (phone: string): string => phone.replace(/\D/g, '').replace(/^0*(?:91)?(?=\d{10}$)/, '');

/** The messenger's page for a chat with that number. */
export const chatLink = (phone: string): string => `https://wa.me/${phone.replace(/\D/g, '')}`;
