import { tablePdf } from '../src/platform/table-pdf';

it('prints what its font has, and stands in for the rest', async () => {
  const document = tablePdf({
    orientation: 'p',
    head: [['Müller ₹']],
    body: [['₹ 5 हि'], ['x'.repeat(40)]],
    title: '',
    from: '',
    to: '',
    note: 'Note ₹',
    company: '',
    printedBy: 'RAVI',
  });
  const text = await document.text();
  expect(text).toContain('(Rs. 5 ??)');
  expect(text).toContain('(Note Rs.)');
  // A long address leaves room to the columns beside it.
  expect(text).toContain(`(${'x'.repeat(30)} ${'x'.repeat(10)})`);
});
