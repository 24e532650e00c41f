import { getFormatDt } from '../platform/dates';
import { Fields, pairs } from '../platform/form';
import { UserService } from '../session/user/user.service';
import { NumberedType } from '../shared/task/task-number';

/** The fields that every save of a task sends. The dates may be in any format. */
export interface TaskToSave extends Omit<NumberedType, 'comp_seq'> {
  party: string;
  remark: string;
  allocate_to: string;
  followup_usr: string;
  followdt: string;
  targetdt: string;
  lat?: number;
  long?: number;
}

/** The server expects a comma after every user, including the last one. */
export const closedList = (users: string): string => (!users || users.endsWith(',') ? users : `${users},`);

/**
 * Builds the body of a save. The server relies on the order of these pairs. `own` overrides some of them in place, and
 * its other pairs are added at the end.
 */
export function taskBody(user: UserService, task: TaskToSave, own: Fields = {}): string {
  const today = getFormatDt(Date.now());
  const numbered = task.complaint_no && ['COMPLAINT', 'TASK'].includes(user.app_type);
  const fields: Fields = {
    LLUSR: user.varUsr,
    PARTY: task.party,
    COMPNM: user.varCompany,
    LATI: task.lat,
    LNG: task.long,
    REMARKS: task.remark,
    IMG: '',
    OPT: 'N',
    PKGMODE: 'REGULAR',
    AREA: '',
    DIST: '',
    DEVICEDT: today,
    DT: today,
    PRODUCT: '',
    FOLLOWDT: task.followdt ? getFormatDt(task.followdt) : user.shwfollowdt === 'Y' ? today : '',
    FOLLOWACTION: 'TASK',
    PAYMENT: '',
    RECEIPT_TYPE: '',
    RECEIPT_START_NO: '',
    RECEIPT_NO: '',
    AMOUNT: '',
    shwproduct: user.shwproduct,
    shwfollowdt: user.shwfollowdt,
    shwfollowaction: user.shwfollowaction,
    shwpayment: user.shwpymt,
    shwamount: user.shwamt,
    imgtyp: '',
    typ: user.shwChkinout,
    manager_inst: '',
    currentcalltype: task.calltype,
    diffmtr: '',
    COMPLAINT_BLNO: task.comp_blno || 0,
    COMPLAINT_NO: task.complaint_no,
    ALLOCATE_TO: task.allocate_to,
    GEN_COMPLAINT: numbered ? 'Y' : 'N',
    GEN_COMPNO: user.complaint_allowed,
    FOLLOWUP_USER: closedList(task.followup_usr),
    TARGETDT: task.targetdt && getFormatDt(task.targetdt),
    ...own,
  };
  const given = Object.entries(fields).map(([key, value]) => [key, value ?? '']);
  return user.varParam + pairs(Object.fromEntries(given));
}
