const fills = [
  '72, 145, 218',
  '255, 120, 124',
  '234, 130, 80',
  '91, 49, 255',
  '101, 245, 152',
  '47, 17, 97',
  '0, 63, 92',
  '88, 80, 141',
  '188, 80, 144',
  '51, 102, 214',
];

const inTurn = (count: number, opacity: number): string[] =>
  Array.from({ length: count }, (_, i) => `rgba(${fills[i % fills.length]}, ${opacity})`);

/** Ten colours in turn, one for each person or task: a faint bar with a strong edge. */
export const barColours = (count: number): { colour: string[]; border: string[] } => ({
  colour: inTurn(count, 0.2),
  border: inTurn(count, 1),
});

/** The parts of a doughnut lie side by side, so each needs a full colour of its own. */
export const partColours = [
  '#4891da',
  '#ff787c',
  '#ea8250',
  '#5b31ff',
  '#2fae67',
  '#2f1161',
  '#003f5c',
  '#58508d',
  '#bc5090',
  '#3366d6',
  '#c99a16',
  '#6b7d93',
];
