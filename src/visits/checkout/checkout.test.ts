import { CheckoutRules, meterDoubt, refusals, tooManyBooked } from './checkout-checks';
import { chosen, dayVisit, diff_meter, emptyCheckout, OpenVisit } from './checkout-entry';

const now = new Date(2026, 2, 5, 18, 7);
const at = '05-MAR-2026 9:02:11';
const base: OpenVisit = { SNO: '7', PARTY: 'HEAD OFFICE', FOLLOWACTION: 'ATTENDANCE', DT: at, INITIAL_METER: '100' };
const visit: OpenVisit = { SNO: '9', PARTY: 'Head Office', FOLLOWACTION: 'MEETING', DT: at };

it.each<[string, OpenVisit[], object, string | undefined]>([
  ['the requested visit', [visit, base, { ...base, SNO: '8' }], { SNO: '8', PARTY: 'Head Office' }, '8'],
  ['the start of the day, not a visit to the same party', [visit, base], { PARTY: 'Head Office' }, '7'],
  ['a visit to that party if nothing else is open', [visit], { PARTY: 'Head Office' }, '9'],
  ['nothing from yesterday', [{ ...base, DT: '04-MAR-2026 9:00:00' }], { PARTY: 'Head Office' }, undefined],
])('closes %s at the end of the day', (_, rows, wanted, sno) => {
  expect(dayVisit(rows, wanted, now)?.SNO).toBe(sno);
});

it('counts no kilometres if the meter reading is below the first one', () => {
  const entry = { ...emptyCheckout(), visit: base };
  expect(diff_meter({ ...entry, out_meter_reading: '142' })).toBe(42);
  expect(diff_meter({ ...entry, out_meter_reading: '99' })).toBe(0);
});

it.each([
  ['5050', ''],
  ['5000', ''],
  ['', ''],
  ['505', 'The meter stood at 5000 when the day began. End it without kilometres?'],
])('after a start at meter 5000 and an end at "%s", asks "%s"', (out_meter_reading, question) => {
  const day = {
    ...emptyCheckout(),
    action: 'ATTENDANCE',
    visit: { ...base, INITIAL_METER: '5000' },
    out_meter_reading,
  };
  expect(meterDoubt(day)).toBe(question);
  expect(meterDoubt({ ...day, action: 'MEETING' })).toBe('');
});

const live = { live_offline: 'LIVE', camera_allowed: 'Y', shwfollowaction: 'Y', shwfollowdt: 'Y' };
const metered = { ...live, shwmeter: 'Y' };
const ofDay = { action: 'ATTENDANCE' };
const figures = { withFigures: true, visited_parties: '2' };

it.each<[string, string[], object, Partial<CheckoutRules>, object]>([
  ['without a visit', ['Select Party'], { visit: undefined }, {}, live],
  ['with a follow-up date', [], {}, { vis_followdt: 'N' }, live],
  ['without a follow-up date', ['Please select Follow-up date'], { followdt: '' }, { vis_followdt: 'N' }, live],
  ['without an action that is not required', [], { action: '' }, { vis_followdt: 'N' }, { ...live, shwfollowdt: 'N' }],
  ['of a day with free transport', [], { ...ofDay, visit: { ...base, TRANSPORT_MODE_RS: 0 } }, {}, metered],
  ['of a day without a transport', ['Please enter Meter'], { ...ofDay, visit: base }, {}, metered],
  [
    'of a day by car',
    ['Please enter Meter', 'Please Add Meter image'],
    { ...ofDay, visit: { ...base, TRANSPORT_MODE_RS: '9' } },
    {},
    metered,
  ],
  ['of a day without a camera', [], ofDay, {}, { ...live, attendance_checkin_form: 'Y', camera_allowed: 'N' }],
  ['without orders', [], { booked_parties: '0', booked_pcs: '0' }, figures, live],
  ['with more orders than visits', [tooManyBooked], { booked_parties: '3', booked_pcs: '9' }, figures, live],
])('lists the problems of a check-out %s: %j', (_, reasons, entry, rules, user) => {
  const given = {
    ...emptyCheckout(),
    visit,
    ...chosen(visit, { varUsr: 'RAVI' }, now),
    followdt: '06-MAR-2026',
    ...entry,
  };
  const all = { user, located: true, vis_followdt: 'Y', withFigures: false, visited_parties: '', ...rules };
  expect(refusals(given, all as CheckoutRules).map(([, reason]) => reason)).toEqual(reasons);
});
