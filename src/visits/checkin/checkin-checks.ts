import { getFormatDt, isDate } from '../../platform/dates';
import { VisitRow } from '../../session/rows/visits';
import { UserService } from '../../session/user/user.service';
import { isOfDay } from '../../shared/attendance/base-party';
import { Coordinate, numberOf } from '../../shared/party/distance';
import { noLocation, outOfRange } from '../../shared/party/party-position';
import { Refusal } from '../../shared/form/refuse';
import { Visibility } from '../../shared/visit/visibility';
import { CheckinEntry } from './checkin-entry';

/** What the checks need to know besides the entry. */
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
  /** No working day is running. */
  dayClosed: boolean;
  /** "Y" if the company has follow-ups for the party's territory. */
  ALLOW_FOLLWUP: string;
  visit_image_mandatory: string;
  /** "Y" if each visit needs a remark, for which the form then shows the field. */
  visit_remark_mandatory: string;
  /** "Y" if the remark can't be edited. */
  remark_disable: string;
  /** Metres to the party, and how many are allowed. Two flags tell whether that counts for visits and day starts. */
  distancem?: number;
  location_msg: string;
  allowed_mtr: Coordinate;
  required_meter_range: string;
  required_meter_range_attendance: string;
  located: boolean;
  /** Whether the user has receipt books. */
  hasBooks: boolean;
  /** The user's follow-ups, which tell the stations to visit on a day. */
  todaystation_list: VisitRow[];
}

/** Whether follow-ups are asked for at this party. */
export const hasFollowup = ({ user, vis_followdt, ALLOW_FOLLWUP }: CheckinRules): boolean =>
  vis_followdt === 'Y' && (user.SUBTYPE_ALLOWED === 'N' || (user.SUBTYPE_ALLOWED === 'Y' && ALLOW_FOLLWUP === 'Y'));

/** Companies ask for the transport at each visit, only at the start of a day, or never. */
export function showsTransport({ action }: CheckinEntry, user: CheckinRules['user']): boolean {
  const { shwtransport, transport_attendance_checkin_visible: onlyDay } = user;
  return shwtransport === 'Y' && (onlyDay === 'N' || (onlyDay === 'Y' && action === 'ATTENDANCE'));
}

/** Lists why the entry can't be saved; the user is told the first reason. Only fields that are shown are checked. */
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
    // Users who may work without GPS need no position.
    [user.allowed_gpssave === 'Y' && user.allowed_withoutgps !== 'Y' && !rules.located, 'location', noLocation],
    [rules.visit_remark_mandatory === 'Y' && lacksRemark, 'remark', 'Remark is missing'],
    [user.live_offline === 'LIVE' && rated && lacksPhoto, 'photo', 'Please Add Meter image'],
    [rules.visit_image_mandatory === 'Y' && !isStart && lacksPhoto, 'photo', 'Please Add image'],
  ];
  return checks.filter(([refused]) => refused).map(([, field, reason]) => [field, reason]);
}

/** False as long as the distance is unknown: the party has no stored position, or the device hasn't found its own. */
export function isTooFar({ action }: CheckinEntry, rules: CheckinRules): boolean {
  // A leave may be marked from home, for example by someone who is ill.
  if (action === 'ON LEAVE') return false;
  const limited = action === 'ATTENDANCE' ? rules.required_meter_range_attendance : rules.required_meter_range;
  const allowed = numberOf(rules.allowed_mtr);
  return limited === 'Y' && !!allowed && !rules.location_msg && (rules.distancem ?? 0) > allowed;
}

/** If the user has follow-ups on the chosen date, the party must be at one of their stations. */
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

/**
 * The follow-up date as it is sent. "NaN-undefined-NaN" is the server's text for a missing date. If the party has no
 * follow-ups, it gets "" instead.
 */
export function sentFollowdt(followdt: string, { user, vis_followdt, ALLOW_FOLLWUP }: CheckinRules): string {
  const none = [user.shwfollowdt, vis_followdt, user.SUBTYPE_ALLOWED].every(flag => flag === 'Y');
  return !followdt && none && ALLOW_FOLLWUP === 'N' ? '' : getFormatDt(followdt);
}
