import { utils, write } from '@e965/xlsx';
import { sheetRows } from './sheet-rows';

it('reads the rows below the headings despite case and spaces', async () => {
  const lines = [
    ['Order Quantity of March'],
    [],
    ['Code ', 'Quantity', '', 'Alt Code', 'QUANTITY'],
    [501, 4, 'urgent', '', 9],
    ['', 2, '', 'A534'],
    ['', '', 'Thank you'],
  ];
  const content = write(utils.book_new(utils.aoa_to_sheet(lines)), { type: 'array' }) as ArrayBuffer;
  const file = { arrayBuffer: () => Promise.resolve(content) } as File;
  expect(await sheetRows(file)).toEqual([
    { CODE: 501, QUANTITY: 4 },
    { ALTCODE: 'A534', QUANTITY: 2 },
  ]);
});

it('finds no rows in a PDF file', async () => {
  const text = '%PDF-1.4\n<< /Length 12 /Filter /FlateDecode >>\nstream\n';
  const content = Uint8Array.from(text, letter => letter.charCodeAt(0)).buffer;
  expect(await sheetRows({ arrayBuffer: () => Promise.resolve(content) } as File)).toEqual([]);
});
