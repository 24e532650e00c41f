import { two } from '../../platform/dates';
import { GentblRow } from '../../session/rows';

/** What choosing a call type gives a record: its name, and the number that the user's next record of that type takes. */
export interface NumberedType {
  calltype: string;
  /** What the number begins with. */
  comp_seq: string;
  comp_blno: string | number;
  complaint_no: string;
}

/** The part of a record's number that names its type */
export const prefixOf = (number: string): string => number.split('-')[0];

/** Records of a type without a prefix have no number of their own. `first` is that of a type which nobody has used yet. */
export function numberedType({ NAME, PRODISC, BLNO }: GentblRow, user: string, first = 0): NumberedType {
  const calltype = NAME ?? '';
  if (!PRODISC) return { calltype, comp_seq: '', comp_blno: 0, complaint_no: '' };
  const comp_blno = BLNO ?? first;
  return { calltype, comp_seq: PRODISC, comp_blno, complaint_no: [PRODISC, user, comp_blno].join('-') };
}

/** The number under which a customer knows the complaint: the day, then the serial. */
export const custCallNo = (comp_blno: string | number, now = new Date()): string =>
  `${[now.getFullYear() % 100, now.getMonth() + 1, now.getDate()].map(two).join('')}-${comp_blno}`;
