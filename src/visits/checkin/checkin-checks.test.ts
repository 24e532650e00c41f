import { CheckinRules, refusals, sentFollowdt } from './checkin-checks';
import { CheckinEntry, emptyEntry } from './checkin-entry';

const visit = {
  party: 'Delta',
  party_station: 'Pune',
  prodpitch: 'Pump',
  calltype: 'Visit',
  remark: 'Met Anil',
  action: 'MEETING',
  followdt: '05-MAR-2026',
  visit_phone: '9811005510',
};
const user: Partial<CheckinRules['user']> = {
  shwproduct: 'Y',
  shwcalltype: 'Y',
  shwfollowaction: 'Y',
  shwfollowdt: 'Y',
  phoneyn: 'Y',
  SUBTYPE_ALLOWED: 'N',
  live_offline: 'LIVE',
  camera_allowed: 'Y',
};
const rules: Partial<CheckinRules> = {
  vis_calltype: 'Y',
  vis_remarks: 'Y',
  vis_followdt: 'Y',
  location_msg: '',
  located: true,
  todaystation_list: [],
  allowed_mtr: '500',
  distancem: 500,
  required_meter_range: 'Y',
};
const told = (entry: Partial<CheckinEntry>, own: Partial<CheckinRules> = {}, flags: object = {}) =>
  refusals({ ...emptyEntry(), ...visit, ...entry }, {
    ...rules,
    ...own,
    user: { ...user, ...flags },
  } as CheckinRules).map(([, reason]) => reason);

const start = { action: 'ATTENDANCE', visit_phone: '' };
const far = { distancem: 943_210, required_meter_range_attendance: 'Y' };
const meter = { shwmeter: 'Y', shwtransport: 'Y', transport_attendance_checkin_visible: 'N' };

it.each<[string, string[], Parameters<typeof told>]>([
  ['a complete visit', [], [{}]],
  ['a visit before the start of the day', ['Please mark Attendance to save visits'], [{}, { dayClosed: true }]],
  ['the start of the day itself', [], [start, { dayClosed: true }]],
  ['a visit too far from the party', ["you're not inside allowed meter range."], [{}, { distancem: 510 }]],
  ['a distant visit without a distance check', [], [{}, { distancem: 510, required_meter_range: 'N' }]],
  ['a distant start of the day', [], [start, { distancem: 510 }]],
  ['a distant start with a distance check', ["you're not inside allowed meter range."], [start, far]],
  ['a leave from home', [], [{ action: 'ON LEAVE' }, far]],
  [
    'a leave without a required position',
    ['Location not available'],
    [{ action: 'ON LEAVE' }, { located: false }, { allowed_gpssave: 'Y' }],
  ],
  ['a visit to a party without a location', [], [{}, { distancem: 510, location_msg: 'none' }]],
  ['a leave without an amount', ['Please Add Amount.'], [{ action: 'ON LEAVE' }, {}, { shwamt: 'Y' }]],
  ['a payment without a receipt', ['Please select Receipt Type.'], [{ amt: '500' }, { hasBooks: true }]],
  ['a payment with a receipt', [], [{ amt: '500', rect_type: 'A' }, { hasBooks: true }]],
  ['a phone number with a plus sign', ['Please Enter Valid Phone number.'], [{ visit_phone: '+981100551' }]],
  ['a visit without a follow-up date', ['Please select Followup Date.'], [{ followdt: 'NaN-undefined-NaN' }]],
  ['no date at a party without follow-ups', [], [{ followdt: '' }, { ALLOW_FOLLWUP: 'N' }, { SUBTYPE_ALLOWED: 'Y' }]],
  ['a start of the day without a transport', ['Please Select Mode of Transport'], [start, {}, meter]],
  [
    'a start by car without meter and photo',
    ['Please Enter Meter', 'Please Add Meter image'],
    [{ ...start, mode_transport: 'CAR', mode_transport_rs: 9 }, {}, meter],
  ],
  ['a visit without a required photo', ['Please Add image'], [{}, { visit_image_mandatory: 'Y' }]],
  ['a start of the day without that photo', [], [start, { visit_image_mandatory: 'Y' }]],
  ['a visit without a photo or camera', [], [{}, { visit_image_mandatory: 'Y' }, { camera_allowed: 'N' }]],
  ['a missing call type that the form hides', [], [{ calltype: '' }, { vis_calltype: 'N' }]],
  ['a missing transport that the form hides', [], [start, {}, { ...meter, transport_attendance_checkin_visible: '' }]],
  [
    'a visit away from the follow-ups of the day',
    ['You have Follow-ups in Surat,Jaipur'],
    [{}, { todaystation_list: ['Surat', 'Jaipur', 'Surat'].map(STATION => ({ STATION, FOLLOWDT: '05-MAR-2026' })) }],
  ],
])('lists the problems of %s: %j', (_, reasons, given) => {
  expect(told(...given)).toEqual(reasons);
});

it('sends no placeholder for a missing date if the party has no follow-ups', () => {
  const without = { user: { ...user, SUBTYPE_ALLOWED: 'Y' }, vis_followdt: 'Y', ALLOW_FOLLWUP: 'N' } as CheckinRules;
  expect(sentFollowdt('', without)).toBe('');
  expect(sentFollowdt('', { ...without, vis_followdt: 'N' })).toBe('NaN-undefined-NaN');
});
