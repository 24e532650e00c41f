import type { MapRow } from '../../session/rows/analysis';
import {
  cal_dist,
  calulate_distance,
  keepLeg,
  missingLegs,
  noteDifferences,
  routeRuns,
  withTyped,
} from './day-distances';

const day = (stored: (number | null)[]): MapRow[] => stored.map((DIST_MTR, i) => ({ SNO: String(i + 1), DIST_MTR }));
const none = (count: number): null[] => Array<null>(count).fill(null);

it.each([
  ['25 rows, none stored', none(25), [9, 10, 5]],
  ['12 rows, the first 5 stored', [0, 1, 1, 1, 1, ...none(7)], [7]],
  ['all stored', [0, 500, 700], []],
  ['only the first row missing', [null, 5], []],
])('batches the missing distances: %s', (_, stored, batches) => {
  const rows = day(stored);
  const legs = missingLegs(rows);
  expect(legs.map(({ length }) => length)).toEqual(batches);
  for (const { from, to } of legs.flat()) expect(rows.indexOf(to)).toBe(rows.indexOf(from) + 1);
});

it('splits a long route into overlapping runs', () => {
  expect(routeRuns([1])).toEqual([]);
  expect(routeRuns([1, 2, 3, 4, 5, 6], 3)).toEqual([
    [1, 2, 3],
    [3, 4, 5],
    [5, 6],
  ]);
  expect(routeRuns(none(60)).map(({ length }) => length)).toEqual([27, 27, 8]);
});

it('counts a leg that the map service cannot measure as 0, and leaves it missing', () => {
  const rows = day([null, null, null]);
  expect(keepLeg(rows[1], 4000) + keepLeg(rows[2], undefined)).toBe(4000);
  expect(cal_dist(rows, false)).toBe(4000);
  expect(rows.map(({ DIST_MTR }) => DIST_MTR)).toEqual([0, 4000, null]);
  expect(missingLegs(rows)).toHaveLength(1);
});

it('excludes the leg to the first row if only part of a day is shown', () => {
  expect(cal_dist(day([900, 4000]), true)).toBe(4000);
});

it.each([
  [{ MANUAL_DISTANCE: 3.5 }, '3.50', '0.50'],
  [{ MANUAL_DISTANCE: 0 }, '4.00', '4.00'],
  [{ MANUAL_DISTANCE: '', KM_DIFF: '0.50' }, '4.00', undefined],
  [{ MANUAL_DISTANCE: 3.5, STATION: 'OFFICE' }, '0.00', '0.50'],
  [{ MANUAL_DISTANCE: 3.5, PARTY: ' START OF DAY' }, '0.00', '0.50'],
])('a leg of 4 km with %o: total %s, difference %s', (entered, total, difference) => {
  const rows: MapRow[] = [{ DX_DISTANCE: 0 }, { DX_DISTANCE: '4.0 km', ...entered }];
  noteDifferences(rows);
  expect(calulate_distance(rows)).toBe(total);
  expect(rows[1].KM_DIFF).toBe(difference);
});

it('sends only the typed distances, and an emptied one as an empty string', () => {
  const rows: MapRow[] = [{ MANUAL_DISTANCE: 3 }, { MANUAL_DISTANCE: null }, { MANUAL_DISTANCE: 5 }];
  const typed = new Map([rows[1], rows[2]].map(row => [row, {}]));
  expect(JSON.stringify(withTyped(rows, typed))).toBe('[{},{"MANUAL_DISTANCE":""},{"MANUAL_DISTANCE":5}]');
});
