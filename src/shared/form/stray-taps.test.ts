import { StrayTaps } from './stray-taps';

it.each<[string, number[], string[]]>([
  ['removes only one line on quick taps', [0, 150, 300, 600], ['dal', 'tea']],
  ['removes the next line on a later tap', [0, 500], ['tea']],
])('%s', (_, taps, left) => {
  const lines = ['rice', 'dal', 'tea'];
  const stray = new StrayTaps();
  for (const tap of taps) {
    stray.remove(
      () => lines.length,
      () => lines.shift(),
      tap,
    );
  }
  expect(lines).toEqual(left);
});
