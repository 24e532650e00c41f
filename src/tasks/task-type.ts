import { GentblRow } from '../session/rows';
import { NumberedType, numberedType, prefixOf } from '../shared/task/task-number';

/** The tasks of a new type begin at 1. */
export const applyType = (type: GentblRow, user: string): NumberedType => numberedType(type, user, 1);

/** A complaint has a customer who hears of it and may have to agree to its end. */
export const isComplaint = ({ calltype, complaint_no }: Pick<NumberedType, 'calltype' | 'complaint_no'>): boolean =>
  calltype === 'Complaint' || prefixOf(complaint_no) === 'COM';
