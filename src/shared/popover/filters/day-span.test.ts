import { daySpan, mostDays } from './day-span';

it.each([
  [['10', '9', null, ''], { min: 9, max: 10 }],
  [[0, -3], { min: -3, max: 0 }],
  [[null], { min: undefined, max: undefined }],
])('finds the smallest and the largest number of %j', (days, span) => {
  expect(
    daySpan(
      days.map(CDAYS => ({ CDAYS })),
      'CDAYS',
    ),
  ).toEqual(span);
});

it.each([
  [[-14, 6, -2], 14, 6],
  [[3, 8], undefined, 8],
  [[-5], 5, undefined],
  [[], undefined, undefined],
])('for the days %j, the longest delay is %s and the longest time left %s', (days, overdue, near) => {
  const groups = [{ DATA: null }, { DATA: days.map(DAYS => ({ DAYS })) }];
  expect([mostDays(groups, true), mostDays(groups, false)]).toEqual([overdue, near]);
});
