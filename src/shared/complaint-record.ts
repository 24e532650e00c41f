import { getFormatDt } from '../platform/dates';
import { Fields, filled } from '../platform/form';
import { UserService } from '../session/user/user.service';

/** A visit, follow-up or complaint entry against a party. What it doesn't hold goes out empty. */
export interface ComplaintVisit {
  party: string;
  remark: string;
  followdt: string;
  action: string;
  calltype: string;
  /** Prefix, user and serial joined by hyphens; "" where the entry has no complaint. */
  complaint_no: string;
  comp_blno: string | number;
  allocate_to: string;
  // What only the complaint page knows
  lat?: number | string;
  long?: number | string;
  /** Base64 of the picture, without its head. */
  img?: string;
  prodpitch?: string;
  paymt?: string;
  rect_type?: string;
  rect_start_no?: string;
  rect_no?: string;
  amt?: string | number;
  imgtype?: string;
  maninst?: string;
  distancem?: number;
  otp?: string | null;
  close_remark?: string;
}

/** What every entry against a party sends, in its order. */
export function entryFields(user: UserService, visit: ComplaintVisit, now = new Date()): Fields {
  const today = getFormatDt(now);
  return {
    LLUSR: user.varUsr,
    PARTY: visit.party,
    COMPNM: user.varCompany,
    LATI: visit.lat,
    LNG: visit.long,
    REMARKS: visit.remark,
    IMG: visit.img,
    OPT: 'N',
    PKGMODE: 'REGULAR',
    AREA: '',
    DIST: '',
    DEVICEDT: today,
    DT: today,
    PRODUCT: visit.prodpitch,
    FOLLOWDT: visit.followdt,
    FOLLOWACTION: visit.action,
    PAYMENT: visit.paymt,
    RECEIPT_TYPE: visit.rect_type,
    RECEIPT_START_NO: visit.rect_start_no,
    RECEIPT_NO: visit.rect_no,
    AMOUNT: visit.amt,
    shwproduct: user.shwproduct,
    shwfollowdt: user.shwfollowdt,
    shwfollowaction: user.shwfollowaction,
    shwpayment: user.shwpymt,
    shwamount: user.shwamt,
    imgtyp: visit.imgtype,
    typ: user.shwChkinout,
    manager_inst: visit.maninst,
    currentcalltype: visit.calltype,
  };
}

/** The body of a complaint visit. Each of its two writers leaves out what the other alone sends. */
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
