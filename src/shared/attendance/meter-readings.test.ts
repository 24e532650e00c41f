import { endRefusal, meteredDay, startRefusal } from './meter-readings';

const own = { dttm: '04-MAR-2026 9:00', TRANSPORT_MODE: 'CAR', meter_reading: '1000' };
const next = { DTTM: '05-MAR-2026 9:02:11', TRANSPORT_MODE: 'CAR', INITIAL_METER: 1080 };

it.each<[string, number, object[], string]>([
  ['is refused if too high', 1150, [own, next], 'The meter stood at 1080 when the day of 05-MAR-2026 09:02 AM began.'],
  ['may equal the first one of the next day', 1080, [own, next], ''],
  ['is not compared with another vehicle', 1150, [{ ...next, TRANSPORT_MODE: 'BIKE' }], ''],
  ['is not compared with another meter', 1150, [{ ...next, INITIAL_METER: '12' }], ''],
  ['is not compared with a day without a reading', 1150, [{ ...next, INITIAL_METER: '' }], ''],
  ['is not compared with a running day in the future', 1150, [{ ...next, DTTM: '05-MAR-2027 9:00' }], ''],
  ['is not compared with an earlier day', 1150, [{ ...next, DTTM: '03-MAR-2026 9:00:00' }], ''],
])('at the end of a day, the meter reading %s', (_, meter_out, days, reason) => {
  expect(endRefusal(meteredDay({ ...own, meter_out }), days.map(meteredDay), Date.UTC(2026, 2, 7))).toBe(reason);
});

const ended = { ...own, COUTDEVDT: '04-MAR-2026 13:00:00', meter_out: '1040' };
const again = { ...own, dttm: '04-MAR-2026 14:00' };

it.each<[string, number, object[], string]>([
  ['is refused below the last one of the date', 1030, [ended], 'The meter stood at 1040 when the last day ended.'],
  ['may equal the last one of the date', 1040, [ended], ''],
  ['is not compared with another vehicle', 1030, [{ ...ended, TRANSPORT_MODE: 'BIKE' }], ''],
  ['is not compared with another date', 1030, [{ ...ended, COUTDEVDT: '03-MAR-2026 13:00:00' }], ''],
  ['is not compared with a running day', 1030, [own], ''],
])('at the start of a day, the meter reading %s', (_, meter_reading, days, reason) => {
  expect(startRefusal(meteredDay({ ...again, meter_reading }), days.map(meteredDay))).toBe(reason);
});
