import { inflateSync } from 'node:zlib';
import { tablePdf } from '../src/platform/table-pdf';

it('replaces characters that the font lacks, and breaks long words', async () => {
  const document = tablePdf({
    orientation: 'p',
    head: [['Müller ₹']],
    body: [['₹ 5 हि'], ['x'.repeat(40)], ['It’s – “ok”…']],
    title: '',
    from: '',
    to: '',
    note: 'Note ₹',
    company: '',
    printedBy: 'RAVI',
  });
  const file = Buffer.from(await document.arrayBuffer()).toString('latin1');
  const streams = [...file.matchAll(/stream\n([^]*?)\nendstream/g)];
  const text = streams.map(([, held]) => inflateSync(Buffer.from(held, 'latin1')).toString('latin1')).join('');
  expect(text).toContain('(Rs. 5 ??)');
  expect(text).toContain('(Note Rs.)');
  expect(text).toContain('(It\x92s \x96 \x93ok\x94\x85)');
  // A long word is broken, so that it leaves room for the columns beside it.
  expect(text).toContain(`(${'x'.repeat(30)} ${'x'.repeat(10)})`);
});
