import { today } from '../../platform/today';
import { PartyRow, VisitRow } from '../../session/rows';
import { ComplaintFieldRow } from '../../session/rows/complaints';
import { PickedParty } from '../../session/user/party';
import { UserService } from '../../session/user/user.service';
import { isOfDay } from '../../shared/attendance/base-party';
import { ComplaintVisit } from '../../shared/task/complaint-record';
import { noLocation } from '../../shared/party/party-position';
import { MachineRow, machineRows } from '../../shared/party/party-record';
import { Refusal } from '../../shared/form/refuse';
import { CallType, TakenComplaint } from '../call-type';
import { asksDetails, missingDetail, pastDetail, shownFields } from '../detail-fields/detail-fields';
import type { WorkEntry } from '../work-form/work-form';

/** The values of the complaint form. The complaint's type and number are derived from them by `typeOf`. */
export interface ComplaintEntry extends WorkEntry {
  party_address: string;
  party_station: string;
  party_pincode: string;
  party_phone: string;
  contact_list: MachineRow[];
  /** The code that the customer tells the user, so that the complaint can be closed. */
  com_otp: string;
  taken?: TakenComplaint;
  /** The type that the user chose. */
  calltype: string;
  allocate_phone: string;
  prodpitch: string;
  /** The remark for closing the complaint. */
  remark_new: string;
  rect_type: string;
  rect_start_no: string;
  rect_no: string;
  paymt: string;
  amt: string;
}

const noParty = () => ({
  party: '',
  party_address: '',
  party_station: '',
  party_pincode: '',
  party_phone: '',
  party_remark: '',
  contact_list: [],
  party_lat: undefined,
  party_long: undefined,
  allowed_mtr: undefined,
  com_otp: '',
  taken: undefined,
});

export const emptyEntry = (): ComplaintEntry => ({
  ...noParty(),
  calltype: '',
  allocate_to: '',
  allocate_phone: '',
  prodpitch: '',
  remark: '',
  action: '',
  remark_new: '',
  rect_type: '',
  rect_start_no: '',
  rect_no: '',
  paymt: '',
  amt: '',
  webcamImage: '',
  alldisable: false,
  followdt: today(),
});

/** Fills in the party at which the working day is marked. Without a row the user can choose a party again. */
export const dayEntry = (row?: PartyRow): Partial<ComplaintEntry> => ({
  ...noParty(),
  ...(row && {
    party: row.PARTY ?? '',
    party_address: row.ADD1 ?? '',
    party_station: row.STATION ?? '',
    party_pincode: row.PINCODE ?? '',
    party_lat: row.LATITUDE,
    party_long: row.LONGITUDE,
    allowed_mtr: row.ALLOWED_MTR,
    followdt: today(),
  }),
  alldisable: !!row,
});

/** The values that a picked party brings. If the user works on complaints, the complaint's own state is among them. */
export function takeParty(picked: PickedParty, user: UserService): Partial<ComplaintEntry> {
  const works = user.app_type === 'COMPLAINT' && user.complaint_allowed === 'N';
  const party = {
    party: picked.party ?? '',
    party_address: picked.add ?? '',
    party_station: picked.station ?? '',
    party_pincode: picked.pincode ?? '',
    party_phone: picked.phone ?? '',
    party_remark: picked.remarks ?? '',
    contact_list: machineRows(picked.contact_info).filter(({ MODELNO }) => MODELNO),
    party_lat: picked.latitude,
    party_long: picked.longitude,
    allowed_mtr: picked.allowed_mtr,
    com_otp: picked.otp ?? '',
  };
  if (!works) return { ...party, taken: undefined };
  return {
    ...party,
    action: picked.followaction ?? '',
    allocate_to: picked.allocate_to ?? '',
    allocate_phone: '',
    taken: {
      calltype: picked.currentcall_type ?? '',
      complaint_no: picked.complaint_no ?? '',
      comp_blno: picked.complaint_blno ?? 0,
      cust_callno: picked.cust_complaint_no ?? '',
    },
  };
}

/** The stored values of a complaint, which others may have changed. The action is "TASK" until something was done. */
export const storedComplaint = (row: VisitRow, { taken, party_phone }: ComplaintEntry): Partial<ComplaintEntry> => ({
  party: row.PARTY ?? '',
  party_phone: row.PHONE || party_phone,
  party_remark: row.REMARKS ?? '',
  allocate_to: row.ALLOCATE_TO ?? '',
  action: row.FOLLOWACTION === 'TASK' ? '' : (row.FOLLOWACTION ?? ''),
  taken: taken && { ...taken, calltype: row.CURRENTCALL_TYPE ?? '' },
});

/** Everything besides the form's values that decides whether a complaint can be saved. */
export interface SaveRules {
  type: CallType;
  fields: ComplaintFieldRow[];
  product_for_other: string;
  allocate_to_required?: string;
  /** Whether the device's position is known. */
  located: boolean;
}

/** The first reason why the form can't be saved, and the field that causes it. */
export function refusal(entry: ComplaintEntry, rules: SaveRules, user: UserService): Refusal | undefined {
  const { action } = entry;
  const marksDay = isOfDay(action);
  const chooses = choosesWork(user, action);
  const needsProduct = asksProduct(user, rules.product_for_other) && !marksDay;
  if (!entry.party.trim()) return ['party', 'Please select Party.'];
  if (needsProduct && !entry.prodpitch.trim()) return ['prodpitch', 'Please enter Product Name.'];
  if (chooses && !rules.type.calltype) return ['calltype', 'Please enter Call Type.'];
  if (!entry.remark.trim()) return ['remark', 'Please enter Remark.'];
  if (!action && user.shwfollowaction === 'Y') return ['action', 'Please select Followup action.'];
  if (chooses && rules.allocate_to_required === 'Y' && !entry.allocate_to) {
    return ['allocate_to', 'Please Select Allocate to'];
  }
  if (user.allowed_gpssave === 'Y' && !rules.located) return ['', noLocation];
  if (marksDay || !asksDetails(rules.type.enqDetail, user)) return undefined;
  const fields = shownFields(rules.fields, user);
  const missing = missingDetail(fields, user);
  if (missing) return [missing.NAME ?? '', `${missing.LABEL} is missing.`];
  const past = pastDetail(fields);
  return past && [past.NAME ?? '', `${past.LABEL} can not be before today`];
}

export const asksProduct = (user: UserService, product_for_other: string): boolean =>
  user.shwproduct === 'Y' && product_for_other === 'Y' && user.complaint_allowed === 'N';

/** Whether the user chooses the complaint's type and assignee. For users who work on complaints both are given. */
export const choosesWork = (user: UserService, action: string): boolean =>
  user.complaint_allowed !== 'N' && !isOfDay(action);

/** Identifies the record for its save key, by fields that stay the same when the user corrects others. */
export const recordOf = ({ action, party, followdt, taken }: ComplaintEntry): string[] => {
  if (isOfDay(action)) return [action, party, followdt];
  return taken?.complaint_no ? [taken.complaint_no] : ['', party];
};

/** The complaint as it is sent. A mark of the working day has neither complaint number nor assignee. */
export function visitOf(entry: ComplaintEntry, type: CallType): ComplaintVisit {
  const marksDay = isOfDay(entry.action);
  return {
    ...entry,
    calltype: type.calltype,
    complaint_no: marksDay ? '' : type.complaint_no,
    comp_blno: marksDay ? 0 : type.comp_blno,
    allocate_to: marksDay ? '' : entry.allocate_to,
    img: entry.webcamImage.split(',')[1],
    otp: entry.com_otp,
    close_remark: entry.remark_new,
  };
}
