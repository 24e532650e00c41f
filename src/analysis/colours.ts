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

/** Colours for bar charts: ten that repeat, each as a faint fill with a strong border. */
export const barColours = (count: number): { colour: string[]; border: string[] } => ({
  colour: inTurn(count, 0.2),
  border: inTurn(count, 1),
});

/** Colours for doughnut charts. Their parts touch each other, so all colours are strong and different. */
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
