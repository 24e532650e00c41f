import { getFormatDt } from '../../platform/dates';
import { filled } from '../../platform/form';
import { GentblRow, VisitRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { complaintVisit } from '../../shared/task/complaint-record';
import { NumberedType, numberedType } from '../../shared/task/task-number';
import { Refusal } from '../../shared/form/refuse';
import { entryFields } from '../../shared/visit/visit-record';

export interface FollowupEntry extends NumberedType {
  party: string;
  remark: string;
  followdt: string;
  action: string;
  allocate_to: string;
}

const noNumber = { comp_seq: '', comp_blno: 0, complaint_no: '' };

/**
 * Whether the user may not register complaints. In the edition `COMPLAINT`, an entry then continues the row's complaint
 * and keeps its assignee.
 */
export const isUserFixed = ({ complaint_allowed }: UserService): boolean => complaint_allowed === 'N';

/** Whether the call type comes from the row, even if the row has none, and can't be picked by the user. */
export const isTypeFixed = (user: UserService): boolean =>
  isUserFixed(user) && ['COMPLAINT', 'MARKETING'].includes(user.app_type);

/** A new entry that continues a row. */
export function entryOf(row: VisitRow | undefined, user: UserService): FollowupEntry {
  const entry = { party: row?.PARTY ?? '', remark: '', followdt: '', action: '', allocate_to: '', calltype: '' };
  if (!isTypeFixed(user)) return { ...entry, ...noNumber };
  const calltype = row?.CURRENTCALL_TYPE ?? '';
  if (user.app_type !== 'COMPLAINT') return { ...entry, ...noNumber, calltype };
  return {
    ...entry,
    calltype,
    comp_seq: '',
    comp_blno: row?.COMPLAINT_BLNO ?? 0,
    complaint_no: row?.COMPLAINT_NO ?? '',
    allocate_to: row?.ALLOCATE_TO ?? '',
  };
}

/** The entry's values for a picked call type. Only some editions number their calls. */
export const callTypeOf = (type: GentblRow, { app_type, varUsr }: UserService): NumberedType =>
  ['COMPLAINT', 'MARKETING'].includes(app_type)
    ? numberedType(type, varUsr)
    : { calltype: type.NAME ?? '', ...noNumber };

export const wantsType = ({ action }: FollowupEntry, user: UserService): boolean =>
  action !== 'ATTENDANCE' && !isTypeFixed(user);

/** The first reason why the entry can't be saved. `needsUser` says whether the company requires an assignee. */
export function refusalOf(entry: FollowupEntry, user: UserService, needsUser: boolean): Refusal | undefined {
  const checks: (Refusal | false)[] = [
    !entry.party && ['party', 'Please select Party.'],
    !entry.remark && ['remark', 'Please enter Remark.'],
    !entry.action && user.shwfollowaction === 'Y' && ['action', 'Please select Followup action.'],
    wantsType(entry, user) && !entry.calltype && ['calltype', 'Please enter Call Type.'],
    !entry.followdt && user.shwfollowdt === 'Y' && ['followdt', 'Please select Followup Date.'],
    needsUser &&
      user.app_type === 'COMPLAINT' &&
      !isUserFixed(user) &&
      !entry.allocate_to && ['allocate_to', 'Please Select Allocate to'],
  ];
  return checks.find(check => !!check) || undefined;
}

/** Whether the edition saves a follow-up as a visit. The others save it as a complaint entry. */
export const recordsVisit = ({ app_type }: UserService): boolean =>
  ['DORVIK', 'SUPERVISOR', 'MARKETING'].includes(app_type);

export function bodyOf(user: UserService, entry: FollowupEntry): string {
  const followdt = entry.followdt && getFormatDt(entry.followdt);
  const isComplaint = user.app_type === 'COMPLAINT';
  const visit = { ...entry, followdt, complaint_no: isComplaint ? entry.complaint_no : '' };
  if (!recordsVisit(user)) return complaintVisit(user, visit, 'FOLLOWUP');
  const { shwmeter, shwtransport, transport_attendance_checkin, transport_login_detail } = user;
  const travels = [shwmeter, shwtransport, transport_attendance_checkin].every(flag => flag === 'Y');
  const [transport] = travels ? transport_login_detail : [];
  const own = {
    TRANSPORT_MODE: transport?.['TRANSPORT_MODE'],
    TRANSPORT_MODE_RS: transport?.['TRANSPORT_MODE_RS'],
    ALLOW_TRANSPORT: shwtransport,
    ALLOW_METER: shwmeter,
    meter_reading: '',
  };
  return user.varParam + filled({ ...entryFields(user, visit, new Date()), ...own });
}
