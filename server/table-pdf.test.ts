import Fastify from 'fastify';
import { inflateSync } from 'node:zlib';
import { tablePdf } from '../src/platform/table-pdf';
import { freshData } from './data';
import { addReports } from './scripts/reports';

function textOf(document: Buffer): string {
  const streams = [...document.toString('latin1').matchAll(/stream\n([^]*?)\nendstream/g)];
  return streams.map(([, held]) => inflateSync(Buffer.from(held, 'latin1')).toString('latin1')).join('');
}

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
  const text = textOf(Buffer.from(await document.arrayBuffer()));
  expect(text).toContain('(Rs. 5 ??)');
  expect(text).toContain('(Note Rs.)');
  expect(text).toContain('(It\x92s \x96 \x93ok\x94\x85)');
  // A long word is broken, so that it leaves room for the columns beside it.
  expect(text).toContain(`(${'x'.repeat(30)} ${'x'.repeat(10)})`);
});

it('prints the kilometres and the pay of each day, user and team', async () => {
  const app = Fastify();
  addReports(app, freshData());
  const way = (DIST_MTR: number, DISTANCE_AMT: number) => ({ PARTY: 'Orchid', DIST_MTR, DISTANCE_AMT });
  const days = [
    { DT: '05-JAN-2026', DETAILS: [way(5, 20), way(2.5, 10)] },
    { DT: '06-JAN-2026', DETAILS: [way(1, 4)] },
  ];
  const team = { SUBADMIN: 'MEENA', USERS: [{ USR: 'AMIT', USRDET: days }] };
  const { rawPayload } = await app.inject({
    method: 'POST',
    url: '/dorvik/TCPDF/reports/usrDstAmtPdf.php',
    headers: { 'content-type': 'text/plain' },
    payload: String(new URLSearchParams({ data1: JSON.stringify([team]) })),
  });
  const printed = textOf(rawPayload).match(/\(.* km, .*\)/g);
  expect(printed).toEqual([
    '(MEENA : 8.50 km, 34.00)',
    '(AMIT : 8.50 km, 34.00)',
    '(05-JAN-2026 : 7.50 km, 30.00)',
    '(06-JAN-2026 : 1.00 km, 4.00)',
  ]);
});
