import { two } from '../../platform/dates';
import { GentblRow } from '../../session/rows';

/** The call type's name, and the number that the user's next record of this type gets. */
export interface NumberedType {
  calltype: string;
  /** The number's prefix. */
  comp_seq: string;
  comp_blno: string | number;
  complaint_no: string;
}

/** The prefix of a record's number, which stands for its type */
export const prefixOf = (number: string): string => number.split('-')[0];

/**
 * The user's next number for a call type. Types without a prefix have no numbers; those of an unused type begin with
 * `first`.
 */
export function numberedType({ NAME, PRODISC, BLNO }: GentblRow, user: string, first = 0): NumberedType {
  const calltype = NAME ?? '';
  if (!PRODISC) return { calltype, comp_seq: '', comp_blno: 0, complaint_no: '' };
  const comp_blno = BLNO ?? first;
  return { calltype, comp_seq: PRODISC, comp_blno, complaint_no: [PRODISC, user, comp_blno].join('-') };
}

/** The complaint number that the customer sees: the date, then the serial number. */
export const custCallNo = (comp_blno: string | number, now = new Date()): string =>
  `${[now.getFullYear() % 100, now.getMonth() + 1, now.getDate()].map(two).join('')}-${comp_blno}`;
