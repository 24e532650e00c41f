import { getFormatDt, isDate } from '../../platform/dates';
import { VisitRow } from '../../session/rows/visits';
import { UserService } from '../../session/user/user.service';
import { isOfDay } from '../../shared/attendance/base-party';
import { Coordinate, numberOf } from '../../shared/party/distance';
import { noLocation, outOfRange } from '../../shared/party/party-position';
import { Refusal } from '../../shared/form/refuse';
import { Visibility } from '../../shared/visit/visibility';
import { CheckinEntry } from './checkin-entry';

/** What the checks know besides the entry. */
export interface CheckinRules extends Visibility {
  user: Pick<
    UserService,
    | 'shwamt'
    | 'shwcalltype'
    | 'shwfollowaction'
    | 'shwfollowdt'
    | 'shwmeter'
    | 'shwproduct'
    | 'shwtransport'
    | 'phoneyn'
    | 'SUBTYPE_ALLOWED'
    | 'allowed_gpssave'
    | 'allowed_withoutgps'
    | 'live_offline'
    | 'camera_allowed'
    | 'transport_attendance_checkin_visible'
  >;
  /** No day is open. */
  dayClosed: boolean;
  /** "Y" where the party's territory has follow-ups. */
  ALLOW_FOLLWUP: string;
  visit_image_mandatory: string;
  /** "Y" where the form shows the remark because each visit needs one. */
  visit_remark_mandatory: string;
  /** "Y" where nobody may type a remark. */
  remark_disable: string;
  /** Metres from the party, and how many the company allows for visits and for the start of a day. */
  distancem?: number;
  location_msg: string;
  allowed_mtr: Coordinate;
  required_meter_range: string;
  required_meter_range_attendance: string;
  located: boolean;
  /** The user writes receipts. */
  hasBooks: boolean;
  /** Where the user's follow-ups are. */
  todaystation_list: VisitRow[];
}

/** Whether follow-ups are asked for at this party. */
export const hasFollowup = ({ user, vis_followdt, ALLOW_FOLLWUP }: CheckinRules): boolean =>
  vis_followdt === 'Y' && (user.SUBTYPE_ALLOWED === 'N' || (user.SUBTYPE_ALLOWED === 'Y' && ALLOW_FOLLWUP === 'Y'));

/** Some companies want the transport of a day alone, and some want none. */
export function showsTransport({ action }: CheckinEntry, user: CheckinRules['user']): boolean {
  const { shwtransport, transport_attendance_checkin_visible: onlyDay } = user;
  return shwtransport === 'Y' && (onlyDay === 'N' || (onlyDay === 'Y' && action === 'ATTENDANCE'));
}

/** Why the entry can't be saved as it stands, in the order in which the user is told. Only what is shown is asked for. */
export function refusals(entry: CheckinEntry, rules: CheckinRules): Refusal[] {
  const { user } = rules;
  const isStart = entry.action === 'ATTENDANCE';
  const isVisit = !isOfDay(entry.action);
  const followup = hasFollowup(rules);
  const asksCallType = user.shwcalltype === 'Y' && rules.vis_calltype === 'Y';
  const rated = isStart && user.shwmeter === 'Y' && entry.mode_transport_rs !== 0;
  const withTransport = isStart && user.shwmeter === 'Y' && showsTransport(entry, user);
  const lacksRemark = !entry.remark && rules.remark_disable !== 'Y';
  const lacksPhoto = !entry.webcamImage && user.camera_allowed === 'Y';
  const station = stationRefusal(entry, rules.todaystation_list);

  const checks: [refused: boolean, field: string, reason: string][] = [
    [rules.dayClosed && isVisit, 'attendance', 'Please mark Attendance to save visits'],
    [withTransport && !entry.mode_transport, 'mode_transport', 'Please Select Mode of Transport'],
    [withTransport && rated && !Number(entry.meter), 'meter', 'Please Enter Meter'],
    [!entry.party, 'party', 'Please select Party.'],
    [user.shwamt === 'Y' && !isStart && !Number(entry.amt), 'amt', 'Please Add Amount.'],
    [rules.hasBooks && !isStart && !!Number(entry.amt) && !entry.rect_type, 'rect_type', 'Please select Receipt Type.'],
    [!!station, 'party', station],
    [isTooFar(entry, rules), 'party', outOfRange],
    [user.shwproduct === 'Y' && isVisit && !entry.prodpitch, 'prodpitch', 'Please enter Product Pitch.'],
    [asksCallType && isVisit && !entry.calltype, 'calltype', 'Please enter Call Type.'],
    [rules.vis_remarks === 'Y' && lacksRemark, 'remark', 'Please enter Remark.'],
    [
      user.phoneyn === 'Y' && isVisit && !/^\d{10}$/.test(entry.visit_phone),
      'visit_phone',
      'Please Enter Valid Phone number.',
    ],
    [user.shwfollowaction === 'Y' && followup && !entry.action, 'action', 'Please select Followup action.'],
    [user.shwfollowdt === 'Y' && followup && !isDate(entry.followdt), 'followdt', 'Please select Followup Date.'],
    // Who may work without a position has none to give.
    [user.allowed_gpssave === 'Y' && user.allowed_withoutgps !== 'Y' && !rules.located, 'location', noLocation],
    [rules.visit_remark_mandatory === 'Y' && lacksRemark, 'remark', 'Remark is missing'],
    [user.live_offline === 'LIVE' && rated && lacksPhoto, 'photo', 'Please Add Meter image'],
    [rules.visit_image_mandatory === 'Y' && !isStart && lacksPhoto, 'photo', 'Please Add image'],
  ];
  return checks.filter(([refused]) => refused).map(([, field, reason]) => [field, reason]);
}

/** Nobody is too far from a party that was never located, nor before the first reading. */
export function isTooFar({ action }: CheckinEntry, rules: CheckinRules): boolean {
  // Who is ill marks a leave from home.
  if (action === 'ON LEAVE') return false;
  const limited = action === 'ATTENDANCE' ? rules.required_meter_range_attendance : rules.required_meter_range;
  const allowed = numberOf(rules.allowed_mtr);
  return limited === 'Y' && !!allowed && !rules.location_msg && (rules.distancem ?? 0) > allowed;
}

/** A user who has follow-ups at other stations on that day goes there first. */
function stationRefusal({ party, party_station, followdt }: CheckinEntry, rows: VisitRow[]): string {
  if (!rows.length) return '';
  if (!party_station) return `Please add Station/State with ${party}`;
  if (!isDate(followdt)) return '';
  const due = rows.filter(row => row.STATION && isDate(row.FOLLOWDT) && sameDay(row.FOLLOWDT, followdt));
  const stations = [...new Set(due.map(({ STATION }) => STATION))];
  return stations.length && !stations.includes(party_station) ? `You have Follow-ups in ${stations.join(',')}` : '';
}
const sameDay = (one: string | null | undefined, other: string): boolean =>
  getFormatDt(one ?? '') === getFormatDt(other);

/** The follow-up date as it is sent. A missing one has the service's own text, but where the party has no follow-ups. */
export function sentFollowdt(followdt: string, { user, vis_followdt, ALLOW_FOLLWUP }: CheckinRules): string {
  const none = [user.shwfollowdt, vis_followdt, user.SUBTYPE_ALLOWED].every(flag => flag === 'Y');
  return !followdt && none && ALLOW_FOLLWUP === 'N' ? '' : getFormatDt(followdt);
}
