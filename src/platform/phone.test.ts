import { bareNumbers, dialled, international, tenDigits } from './phone';

it.each(['98110 00001', '098110-00001', '919811000001', '+91 98110 00001', '00919811000001', '+91 (0)98110 00001'])(
  'dials %s with +91, and enters it with ten digits',
  typed => expect([dialled(typed), tenDigits(typed)]).toEqual(['+919811000001', '9811000001']),
);

it.each(['+977 1 42200000', '00977 1 42200000', '+977 (0)1 42200000'])(
  'dials %s with its own country code, and finds who has this number',
  typed => {
    expect(dialled(typed)).toBe('+977142200000');
    expect(bareNumbers(typed)).toEqual([tenDigits(typed)]);
  },
);

it.each([
  ['98110 00001 / +91 98110-00002', ['9811000001', '9811000002']],
  ['9811000001 9811000002', ['9811000001', '9811000002']],
  ['(0161) 240 1234 shop', ['1612401234']],
  ['NA', []],
])('%s holds the numbers %j', (typed, numbers) => expect(bareNumbers(typed)).toEqual(numbers));

it.each([
  ['1800 11 4000', '1800114000', '+911800114000'],
  ['1800 1234', '18001234', '+9118001234'],
  ['+91 1860 266 2666', '18602662666', '+9118602662666'],
  ['+1 800 555 0199', '+18005550199', '+18005550199'],
])('%s is dialled as %s, and messages go to %s', (typed, dial, messaged) =>
  expect([dialled(typed), international(typed)]).toEqual([dial, messaged]),
);
