import { GentblRow } from '../session/rows';
import { UserService } from '../session/user/user.service';
import { custCallNo, NumberedType, numberedType, prefixOf } from '../shared/task/task-number';

export interface CallType extends NumberedType {
  /** The number that the customer is told: the date and the complaint's serial number. */
  cust_callno: string;
  /** "NO DETAIL" if complaints of this type have no details; "NO SMS" if new ones aren't reported by SMS. */
  enqDetail: string;
  smsAllowed: string;
}

/** The type and the numbers of a complaint that exists already. */
export type TakenComplaint = Pick<CallType, 'calltype' | 'complaint_no' | 'comp_blno' | 'cust_callno'>;

interface TypeSources {
  entry: { taken?: TakenComplaint; calltype: string };
  /** The only type with which this user works, if the company has set one. */
  fixed: string;
  rows: GentblRow[];
}

const marks = (row?: GentblRow) => ({ enqDetail: row?.OTHREG ?? '', smsAllowed: row?.PREREG ?? '' });

/** The type and numbers of the complaint on the form. An existing one keeps its own; a new one gets the next number. */
export function typeOf({ entry, fixed, rows }: TypeSources, user: UserService, now = new Date()): CallType {
  if (entry.taken) {
    const { taken } = entry;
    const comp_seq = prefixOf(taken.complaint_no);
    const alike = rows.filter(({ PRODISC }) => PRODISC === comp_seq);
    return { ...taken, comp_seq, ...marks(alike.find(({ NAME }) => NAME === taken.calltype) ?? alike[0]) };
  }
  const calltype = entry.calltype || fixed || (rows.length === 1 ? (rows[0].NAME ?? '') : '');
  const row = rows.find(({ NAME }) => NAME === calltype);
  const type = { ...numberedType({ ...row, NAME: calltype }, user.varUsr), ...marks(row) };
  if (!type.comp_seq || user.complaint_allowed !== 'Y') return { ...type, complaint_no: '', cust_callno: '' };
  return { ...type, cust_callno: user.cust_complaint_show === 'Y' ? custCallNo(type.comp_blno, now) : '' };
}
