import { csvText } from './reports';

it.each([
  ['=HYPERLINK("x")', `"'=HYPERLINK(""x"")"`],
  ['-2+3', `"'-2+3"`],
  ['-', '"-"'],
  ['+91 98765-43210', '"+91 98765-43210"'],
  [-12.5, '"-12.5"'],
  [null, '"null"'],
])('exports %s to CSV without creating a formula', (value, written) =>
  expect(csvText([{ REMARKS: value }], 'Orders', true)).toBe(`Orders\r\n\nREMARKS\r\n${written}\r\n`),
);
