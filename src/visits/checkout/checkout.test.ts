import { CheckoutRules, meterDoubt, refusals, tooManyBooked } from './checkout-checks';
import { chosen, dayVisit, diff_meter, emptyCheckout, OpenVisit } from './checkout-entry';

const now = new Date(2026, 2, 5, 18, 7);
const at = '05-MAR-2026 9:02:11';
const base: OpenVisit = { SNO: '7', PARTY: 'HEAD OFFICE', FOLLOWACTION: 'ATTENDANCE', DT: at, INITIAL_METER: '100' };
const visit: OpenVisit = { SNO: '9', PARTY: 'Head Office', FOLLOWACTION: 'MEETING', DT: at };

it.each<[string, OpenVisit[], object, string | undefined]>([
  ['the one that was named', [visit, base, { ...base, SNO: '8' }], { SNO: '8', PARTY: 'Head Office' }, '8'],
  ['a start of the day, not a visit at the same party', [visit, base], { PARTY: 'Head Office' }, '7'],
  ['the visit there where nothing else is open', [visit], { PARTY: 'Head Office' }, '9'],
  ['none of yesterday', [{ ...base, DT: '04-MAR-2026 9:00:00' }], { PARTY: 'Head Office' }, undefined],
])('the end of a day closes %s', (_, rows, wanted, sno) => {
  expect(dayVisit(rows, wanted, now)?.SNO).toBe(sno);
});

it('a valid reading after a wrong one counts, and a wrong one after it counts nothing', () => {
  const entry = { ...emptyCheckout(), visit: base };
  expect(diff_meter({ ...entry, out_meter_reading: '142' })).toBe(42);
  expect(diff_meter({ ...entry, out_meter_reading: '99' })).toBe(0);
});

it.each([
  ['5050', ''],
  ['5000', ''],
  ['', ''],
  ['505', 'The meter stood at 5000 when the day began. End it without kilometres?'],
])('a day that began at 5000 and ends at "%s" asks "%s"', (out_meter_reading, question) => {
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
  ['that says what follows', [], {}, { vis_followdt: 'N' }, live],
  ['that does not', ['Please select Follow-up date'], { followdt: '' }, { vis_followdt: 'N' }, live],
  ['where nobody asks for it', [], { action: '' }, { vis_followdt: 'N' }, { ...live, shwfollowdt: 'N' }],
  ['of a day with free transport', [], { ...ofDay, visit: { ...base, TRANSPORT_MODE_RS: 0 } }, {}, metered],
  ['of a day without any', ['Please enter Meter'], { ...ofDay, visit: base }, {}, metered],
  [
    'of a day by car',
    ['Please enter Meter', 'Please Add Meter image'],
    { ...ofDay, visit: { ...base, TRANSPORT_MODE_RS: '9' } },
    {},
    metered,
  ],
  ['of a day without a camera', [], ofDay, {}, { ...live, attendance_checkin_form: 'Y', camera_allowed: 'N' }],
  ['with no orders', [], { booked_parties: '0', booked_pcs: '0' }, figures, live],
  ['with more orders than visits', [tooManyBooked], { booked_parties: '3', booked_pcs: '9' }, figures, live],
])('a check-out %s: %j', (_, reasons, entry, rules, user) => {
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
