import { getFormatDt } from '../../platform/dates';
import { PartyRow } from '../../session/rows';

/** What the check-in form holds. All of it goes to the camera and back. */
export interface CheckinEntry {
  party: string;
  /** The service's number of it, which tells it from others of its name. */
  party_code?: string;
  party_address: string;
  party_station: string;
  party_territory: string;
  /** The day's own party, which the user can't change. */
  alldisable: boolean;
  /** The action itself names the party. */
  fixed: boolean;
  remark: string;
  prodpitch: string;
  calltype: string;
  /** "ATTENDANCE" for a day's start, "ON LEAVE" for a leave, else the follow-up action. */
  action: string;
  followdt: string;
  visit_phone: string;
  leave_from: string;
  leave_to: string;
  paymt: string;
  amt: string;
  rect_type: string;
  rect_no: string;
  rect_start_no: string;
  mode_transport: string;
  mode_transport_rs: number;
  meter: string;
  /** The telephone call that led to the party, and its number. */
  transid: string;
  dx_phno: string;
  /** The photo as a data address. */
  webcamImage: string;
}

export const emptyEntry = (): CheckinEntry => ({
  party: '',
  party_code: '',
  party_address: '',
  party_station: '',
  party_territory: '',
  alldisable: false,
  fixed: false,
  remark: '',
  prodpitch: '',
  calltype: '',
  action: '',
  followdt: '',
  visit_phone: '',
  leave_from: '',
  leave_to: '',
  paymt: '',
  amt: '',
  rect_type: '',
  rect_no: '',
  rect_start_no: '',
  mode_transport: '',
  mode_transport_rs: 0,
  meter: '',
  transid: '',
  dx_phno: '',
  webcamImage: '',
});

/** What tells the form's party from others of its name: its number, or where it is, as long as it has none. */
export const knownOf = ({ party_code, party_address, party_station }: CheckinEntry): PartyRow =>
  party_code ? { CODEC: party_code } : { ADD1: party_address, STATION: party_station };

/** So many days from today. */
export const dayAhead = (days: unknown): string => {
  const date = new Date();
  date.setDate(date.getDate() + (Number(days) || 0));
  return getFormatDt(date);
};
