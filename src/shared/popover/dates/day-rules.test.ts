import { earliestLeave, leaveFault, targetFault } from './day-rules';

const now = new Date(2026, 2, 2, 0, 30).getTime();

it.each([
  ['3', '2026-02-27'],
  ['0', '2026-03-02'],
  ['-2', '2026-03-02'],
  ['soon', '2026-03-02'],
  [undefined, '2026-03-02'],
])('with "%s" past days allowed, a leave begins on %s or later', (days, first) => {
  expect(earliestLeave(days, now)).toBe(first);
});

it.each([
  ['', '2026-03-04', ['from', 'Select From date']],
  ['2026-03-04', '', ['to', 'Select To date']],
  ['2026-03-01', '2026-03-04', ['from', 'From date can not be before 02-MAR-2026']],
  ['2026-03-05', '2026-03-04', ['to', 'To date can not be before From date']],
  ['2026-03-04', '2026-03-04', undefined],
])('a leave from "%s" to "%s" gives the error %j', (from, to, fault) => {
  expect(leaveFault(from, to, '2026-03-02')).toEqual(fault);
});

it('moves a target date only to today or later', () => {
  const faults = ['', '2026-03-01', '2026-03-02'].map(day => targetFault(day, '2026-03-02'));
  expect(faults).toEqual(['Select New Target Date', 'New Target Date can not be before today', '']);
});
