import { monthParts, monthPeriod, partPeriod } from './periods';

it.each([
  [monthPeriod('FEB', 2024), '01-FEB-2024', '29-FEB-2024'],
  [monthPeriod('FEB', 2026), '01-FEB-2026', '28-FEB-2026'],
  [partPeriod('WEEK2', 'MAR', 2026), '08-MAR-2026', '14-MAR-2026'],
  [partPeriod('L10', 'FEB', 2024), '21-FEB-2024', '29-FEB-2024'],
  [partPeriod('L10', 'DEC', 2026), '21-DEC-2026', '31-DEC-2026'],
])('a period lasts from $1 to $2', ({ from, to }, first, last) => expect([from, to]).toEqual([first, last]));

it('names the last part of a month by its number of days', () =>
  expect([monthParts('FEB', 2024), monthParts('JAN', 2026)].map(parts => parts.at(-1)?.label)).toEqual([
    'Last 9 Days',
    'Last 11 Days',
  ]));

it('uses last year for a month that has not begun yet', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-01-05T08:00') });
  document.dispatchEvent(new Event('visibilitychange'));
  expect([monthPeriod('DEC').to, monthPeriod('JAN').to, monthParts('FEB').at(-1)?.label]).toEqual([
    '31-DEC-2025',
    '31-JAN-2026',
    'Last 8 Days',
  ]);
  vi.useRealTimers();
});
