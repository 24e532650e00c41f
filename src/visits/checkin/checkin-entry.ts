import { getFormatDt } from '../../platform/dates';
import { PartyRow } from '../../session/rows';

/** The values of the check-in form. All of them are stored while the user is at the camera. */
export interface CheckinEntry {
  party: string;
  /** The server's number for the party, since several parties may have the same name. */
  party_code?: string;
  party_address: string;
  party_station: string;
  party_territory: string;
  /** True for attendance and leaves: the party is fixed, and the fields of a visit are hidden. */
  alldisable: boolean;
  /** True if the chosen action determines the party. */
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
  /** The id of the telephone call that led to the party, and the phone number. */
  transid: string;
  dx_phno: string;
  /** The photo as a data URL. */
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

/** Tells the party from others of the same name: by its number, or by its address while it has no number yet. */
export const knownOf = ({ party_code, party_address, party_station }: CheckinEntry): PartyRow =>
  party_code ? { CODEC: party_code } : { ADD1: party_address, STATION: party_station };

/** The date that is `days` days from today. */
export const dayAhead = (days: unknown): string => {
  const date = new Date();
  date.setDate(date.getDate() + (Number(days) || 0));
  return getFormatDt(date);
};
