import { isDate } from '../../platform/dates';
import { UserService } from '../../session/user/user.service';
import { Refusal } from '../../shared/form/refuse';
import { noLocation } from '../../shared/party/party-position';
import { CheckoutEntry } from './checkout-entry';

export interface CheckoutRules {
  user: Pick<
    UserService,
    | 'allowed_gpssave'
    | 'allowed_withoutgps'
    | 'attendance_checkin_form'
    | 'camera_allowed'
    | 'live_offline'
    | 'shwfollowaction'
    | 'shwfollowdt'
    | 'shwmeter'
  >;
  located: boolean;
  vis_followdt: string;
  /** Whether the form asks for the day's order figures. */
  withFigures: boolean;
  visited_parties: number | string;
}

export const tooManyBooked = 'Booked Order can not be greater than Visited Parties';

/** Lists why the check-out can't be saved; the user is told the first reason. */
export function refusals(entry: CheckoutEntry, rules: CheckoutRules): Refusal[] {
  const { user, withFigures } = rules;
  const { visit } = entry;
  const isDay = entry.action === 'ATTENDANCE';
  const asksNext = user.shwfollowdt === 'Y' && rules.vis_followdt === 'N' && !isDay;
  const metered = isDay && user.shwmeter === 'Y';
  // A transport rate of 0 or null needs no meter reading. A missing or empty one needs the reading, but no photo.
  const rate = visit?.TRANSPORT_MODE_RS;
  const free = rate === null || (rate !== undefined && rate !== '' && Number(rate) === 0);
  // Users who may not use the camera see no field for a photo.
  const lacksPhoto = !entry.webcamImage && user.camera_allowed === 'Y';
  const photoOfDay = isDay && !metered && user.attendance_checkin_form === 'Y' && user.live_offline === 'LIVE';

  const checks: [refused: boolean, field: string, reason: string][] = [
    [!visit, 'party', 'Select Party'],
    [user.allowed_gpssave === 'Y' && user.allowed_withoutgps !== 'Y' && !rules.located, 'location', noLocation],
    [asksNext && user.shwfollowaction === 'Y' && !entry.action, 'action', 'Please select Follow-up Action'],
    [asksNext && !isDate(entry.followdt), 'followdt', 'Please select Follow-up date'],
    [withFigures && entry.booked_parties === '', 'booked_parties', 'Please Enter No. of Booked Order'],
    [withFigures && Number(entry.booked_parties) > Number(rules.visited_parties), 'booked_parties', tooManyBooked],
    [withFigures && entry.booked_pcs === '', 'booked_pcs', 'Please Enter No. of Booked pcs'],
    [metered && !free && !Number(entry.out_meter_reading), 'out_meter_reading', 'Please enter Meter'],
    [metered && !!Number(rate) && lacksPhoto, 'photo', 'Please Add Meter image'],
    [photoOfDay && lacksPhoto, 'photo', 'Please take picture'],
  ];
  return checks.filter(([refused]) => refused).map(([, field, reason]) => [field, reason]);
}

/** Asks to confirm a last reading below the first: a missing digit costs kilometres, and can't be corrected later. */
export function meterDoubt({ visit, action, out_meter_reading }: CheckoutEntry): string {
  const [first, last] = [Number(visit?.INITIAL_METER), Number(out_meter_reading)];
  return action === 'ATTENDANCE' && last && last < first
    ? `The meter stood at ${first} when the day began. End it without kilometres?`
    : '';
}
