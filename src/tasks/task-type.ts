import { GentblRow } from '../session/rows';

/** What choosing a type gives a task: its name, and the number that the user's next task of that type takes. */
export interface TypedTask {
  calltype: string;
  comp_seq: string;
  comp_blno: string | number;
  complaint_no: string;
}

/** The part of a task's number that names its type */
export const prefixOf = (taskNo: string): string => taskNo.split('-')[0];

/** Tasks of a type without a prefix have no number of their own. */
export function applyType({ NAME, PRODISC, BLNO }: GentblRow, user: string): TypedTask {
  const calltype = NAME ?? '';
  if (!PRODISC) return { calltype, comp_seq: '', comp_blno: 0, complaint_no: '' };
  const comp_blno = BLNO ?? 1;
  return { calltype, comp_seq: PRODISC, comp_blno, complaint_no: [PRODISC, user, comp_blno].join('-') };
}

/** A complaint has a customer who hears of it and may have to agree to its end. */
export const isComplaint = ({ calltype, complaint_no }: Pick<TypedTask, 'calltype' | 'complaint_no'>): boolean =>
  calltype === 'Complaint' || prefixOf(complaint_no) === 'COM';
