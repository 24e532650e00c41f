import { Preset, rangeOf, waitedBetween } from './ranges';

it.each<[Preset, string, string, string]>([
  ['PRV', '2027-01-31', '01-DEC-2026', '31-DEC-2026'],
  ['PRV', '2026-03-31', '01-FEB-2026', '28-FEB-2026'],
  ['CURR', '2028-02-10', '01-FEB-2028', '29-FEB-2028'],
  ['NXTWEEK', '2026-12-25', '25-DEC-2026', '01-JAN-2027'],
  ['TODAY', '2026-12-25', '25-DEC-2026', '25-DEC-2026'],
])('reads the range %s on %s as %s to %s', (preset, now, fdt, tdt) =>
  expect(rangeOf(preset, new Date(`${now}T12:00`))).toEqual({ fdt, tdt }),
);

it.each([
  [{ startno: 3, endno: 12 }, ['7', '11']],
  [{ endno: 7 }, ['0', '3']],
  [{ startno: 12 }, []],
])('filters waiting days by %j to %j', (days, kept) => {
  const rows = ['0', '3', '7', '11', '12', null, undefined].map(CDAYS => ({ CDAYS }));
  expect(waitedBetween(rows, days).map(({ CDAYS }) => CDAYS)).toEqual(kept);
});
