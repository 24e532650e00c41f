import { endRefusal, meteredDay, startRefusal } from './meter-readings';

const own = { dttm: '04-MAR-2026 9:00', TRANSPORT_MODE: 'CAR', meter_reading: '1000' };
const next = { DTTM: '05-MAR-2026 9:02:11', TRANSPORT_MODE: 'CAR', INITIAL_METER: 1080 };

it.each<[string, number, object[], string]>([
  ['runs into the next one', 1150, [own, next], 'The meter stood at 1080 when the day of 05-MAR-2026 09:02 AM began.'],
  ['ends where the next one began', 1080, [own, next], ''],
  ['was driven with another vehicle', 1150, [{ ...next, TRANSPORT_MODE: 'BIKE' }], ''],
  ['is followed by one with another meter', 1150, [{ ...next, INITIAL_METER: '12' }], ''],
  ['is followed by one without a reading', 1150, [{ ...next, INITIAL_METER: '' }], ''],
  ['is followed by one that is yet to come', 1150, [{ ...next, DTTM: '05-MAR-2027 9:00' }], ''],
  ['follows the other one', 1150, [{ ...next, DTTM: '03-MAR-2026 9:00:00' }], ''],
])('a day that %s, ended at %i: "%s"', (_, meter_out, days, reason) => {
  expect(endRefusal(meteredDay({ ...own, meter_out }), days.map(meteredDay), Date.UTC(2026, 2, 7))).toBe(reason);
});

const ended = { ...own, COUTDEVDT: '04-MAR-2026 13:00:00', meter_out: '1040' };
const again = { ...own, dttm: '04-MAR-2026 14:00' };

it.each<[string, number, object[], string]>([
  ['below the last one of the date', 1030, [ended], 'The meter stood at 1040 when the last day ended.'],
  ['where the last one ended', 1040, [ended], ''],
  ['with another vehicle', 1030, [{ ...ended, TRANSPORT_MODE: 'BIKE' }], ''],
  ['on another date', 1030, [{ ...ended, COUTDEVDT: '03-MAR-2026 13:00:00' }], ''],
  ['while the last one runs', 1030, [own], ''],
])('a day that begins %s, at %i', (_, meter_reading, days, reason) => {
  expect(startRefusal(meteredDay({ ...again, meter_reading }), days.map(meteredDay))).toBe(reason);
});
