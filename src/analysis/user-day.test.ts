import type { AttendanceDayRow } from '../session/rows/analysis';
import type { VisitRow } from '../session/rows/visits';
import { dayVisits, rateOf, totalsOf } from './user-day';

const visit = (USR: string, DTTM: string, place: [unknown, unknown] = ['28.6', 77.2], own: VisitRow = {}) => ({
  ...own,
  USR,
  DTTM,
  DT: DTTM.split(' ')[0],
  LATITUDE: place[0] as string,
  LONGITUDE: place[1] as string,
});

it("lists only the user's visits of that day with a position, by time", () => {
  const rows = [
    visit('RAM', '05-MAR-2026 14:00', undefined, { SNO: '10' }),
    visit('RAM', '05-MAR-2026 14:00', undefined, { SNO: '9' }),
    visit('RAM', '05-MAR-2026 20:00', undefined, { FOLLOWUPACTION: 'ON LEAVE' }),
    visit(' ram ', '05-MAR-2026 9:30'),
    visit('RAMESH', '05-MAR-2026 10:00'),
    visit('RAM', '06-MAR-2026 10:00'),
    visit('RAM', '05-MAR-2026 11:00', ['', '']),
    visit('RAM', '05-MAR-2026 11:00', ['undefined', 77]),
    visit('RAM', '05-MAR-2026 11:00', [28, null]),
  ];
  expect(dayVisits(rows, 'Ram', '05-MAR-2026')).toEqual([rows[3], rows[1], rows[0]]);
});

it.each([
  [5, 3, 5],
  [0, '3', 3],
  ['', 0, 0],
])('own rate %s and company rate %s give %s', (own, company, rate) => expect(rateOf(own, company)).toBe(rate));

it('totals skip days with no distance', () => {
  const days = [
    { TOTAL_DISTANCE: '12.5 km', DISTANCE_AMT: 40.4 },
    { TOTAL_DISTANCE: '7.25 km', DISTANCE_AMT: '40.2' },
    { TOTAL_DISTANCE: null, DISTANCE_AMT: null },
  ] as AttendanceDayRow[];
  expect(totalsOf(days)).toEqual({ ta_tot: 81, dist_tot: 19.8 });
  expect(totalsOf([])).toEqual({ ta_tot: 0, dist_tot: 0 });
});
