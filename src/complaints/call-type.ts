import { two } from '../platform/dates';
import { GentblRow } from '../session/rows';
import { UserService } from '../session/user/user.service';

export interface CallType {
  calltype: string;
  /** What the number begins with, the next number, and both with the user between them. */
  comp_seq: string;
  comp_blno: string | number;
  complaint_no: string;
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
    const comp_seq = taken.complaint_no.split('-')[0];
    const alike = rows.filter(({ PRODISC }) => PRODISC === comp_seq);
    return { ...taken, comp_seq, ...marks(alike.find(({ NAME }) => NAME === taken.calltype) ?? alike[0]) };
  }
  const calltype = entry.calltype || fixed || (rows.length === 1 ? (rows[0].NAME ?? '') : '');
  const row = rows.find(({ NAME }) => NAME === calltype);
  const type = { calltype, comp_seq: row?.PRODISC ?? '', ...marks(row) };
  const comp_blno = (type.comp_seq && row?.BLNO) || 0;
  if (!type.comp_seq || user.complaint_allowed !== 'Y')
    return { ...type, comp_blno, complaint_no: '', cust_callno: '' };
  const today = [now.getFullYear() % 100, now.getMonth() + 1, now.getDate()].map(two).join('');
  return {
    ...type,
    comp_blno,
    complaint_no: `${type.comp_seq}-${user.varUsr}-${comp_blno}`,
    cust_callno: user.cust_complaint_show === 'Y' ? `${today}-${comp_blno}` : '',
  };
}
