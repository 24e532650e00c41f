import { Fields, filled } from '../../platform/form';
import { UserService } from '../../session/user/user.service';
import { entryFields, PartyEntry } from '../visit/visit-record';

/** A visit, follow-up or complaint recorded for a party. */
export interface ComplaintVisit extends PartyEntry {
  calltype: string;
  /** The prefix, the user and the serial number, joined by hyphens; empty if the entry has no complaint. */
  complaint_no: string;
  comp_blno: string | number;
  allocate_to: string;
  // Only set by the complaint page
  otp?: string | null;
  close_remark?: string;
}

/** The request body of a complaint visit. Follow-ups and complaints each send some fields that the other doesn't. */
export function complaintVisit(
  user: UserService,
  visit: ComplaintVisit,
  writer: 'FOLLOWUP' | 'COMPLAINT',
  now = new Date(),
): string {
  const byComplaint = writer === 'COMPLAINT';
  const fields: Fields = {
    ...entryFields(user, visit, now),
    ...(byComplaint && { diffmtr: visit.distancem }),
    COMPLAINT_BLNO: visit.comp_blno || '0',
    COMPLAINT_NO: visit.complaint_no,
    ALLOCATE_TO: visit.allocate_to,
    GEN_COMPLAINT: visit.complaint_no && user.app_type === 'COMPLAINT' ? 'Y' : 'N',
    GEN_COMPNO: user.complaint_allowed,
    ...(byComplaint
      ? { OTP: visit.otp, remark_new: visit.close_remark, close_remark_allowed: user.close_remark_allow }
      : { CALLED_ADD: 'Y' }),
  };
  return user.varParam + filled(fields);
}
