import { GentblRow } from '../session/rows';
import { UserService } from '../session/user/user.service';
import { custCallNo, NumberedType, numberedType, prefixOf } from '../shared/task/task-number';

export interface CallType extends NumberedType {
  /** The number that the customer is told: the day and the next number. */
  cust_callno: string;
  /** "NO DETAIL" and "NO SMS" where the type has none. */
  enqDetail: string;
  smsAllowed: string;
}

/** A complaint that exists: its number and kind are given. */
export type TakenComplaint = Pick<CallType, 'calltype' | 'complaint_no' | 'comp_blno' | 'cust_callno'>;

interface TypeSources {
  entry: { taken?: TakenComplaint; calltype: string };
  /** The one type with which the user works. */
  fixed: string;
  rows: GentblRow[];
}

const marks = (row?: GentblRow) => ({ enqDetail: row?.OTHREG ?? '', smsAllowed: row?.PREREG ?? '' });

/** The type and number of the complaint, whatever arrived first: one that exists keeps its own. */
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
