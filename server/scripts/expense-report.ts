import { FastifyInstance } from 'fastify';
import { tablePdf } from '../../src/platform/table-pdf';
import type { ExpenseConsoleRow } from '../../src/session/rows/expenses';
import { Call } from '../call';
import { keepSheet } from '../services';

type Text = (key: string) => string;
type Column = [name: keyof ExpenseConsoleRow, heading: string];

const columns: Column[] = [
  ['UDT', 'Date'],
  ['USR', 'User'],
  ['PARTY', 'Party'],
  ['CTG', 'Category'],
  ['TRANSACTID', 'Transport'],
  ['REMARKS', 'Remarks'],
  ['REMARK_TO', 'Bill No'],
  ['PYMTMODE', 'Payment Mode'],
  ['AMT', 'Amount'],
];

interface Report {
  /** The columns that have values. Expenses have no bill number, and collections no category. */
  columns: Column[];
  groups: { name: string; rows: ExpenseConsoleRow[]; sum: number }[];
  sum: number;
}

const sumOf = (rows: ExpenseConsoleRow[]): number =>
  Math.round(rows.reduce((sum, { AMT }) => sum + (Number(AMT) || 0), 0) * 100) / 100;

/** Groups the posted rows by user or by day, with their totals. */
export function expenseReport(text: Text): Report {
  const rows = JSON.parse(text('data1') || '[]') as ExpenseConsoleRow[];
  const by = text('mode') === 'USERWISE' ? 'USR' : 'UDT';
  const names = [...new Set(rows.map(row => row[by] ?? ''))];
  const groups = names.map(name => {
    const own = rows.filter(row => (row[by] ?? '') === name);
    return { name, rows: own, sum: sumOf(own) };
  });
  const filled = columns.filter(([name]) => name !== by && rows.some(row => row[name] || name === 'AMT'));
  return { columns: filled, groups, sum: sumOf(rows) };
}

const money = (amount: unknown): string => (Number(amount) || 0).toFixed(2);

function reportPdf(text: Text): Blob {
  const { columns: shown, groups, sum } = expenseReport(text);
  const isAmount = (name: string): boolean => name === 'AMT';
  const sumLine = (label: string, amount: number) => [
    { content: label, colSpan: shown.length - 1, styles: { fontStyle: 'bold' as const } },
    { content: money(amount), styles: { fontStyle: 'bold' as const } },
  ];
  return tablePdf({
    orientation: shown.length > 6 ? 'l' : 'p',
    head: [shown.map(([name, content]) => ({ content, styles: { halign: isAmount(name) ? 'right' : 'left' } }))],
    body: [
      ...groups.flatMap(group => [
        [{ content: group.name, colSpan: shown.length }],
        ...group.rows.map(row => shown.map(([name]) => (isAmount(name) ? money(row[name]) : (row[name] ?? '')))),
        sumLine(`Total ${group.name}`, group.sum),
      ]),
      sumLine('Total', sum),
    ],
    columnStyles: Object.fromEntries(
      shown.map(([name], place) => [place, { cellPadding: 4, halign: isAmount(name) ? 'right' : 'left' }]),
    ),
    company: text('topheader'),
    title: `${text('collection_expense') === 'COLLECTION' ? 'Collections' : 'Expenses'}, ${text('subheader2')}`,
    from: '',
    to: text('subheader1'),
    note: `User : ${text('visituser')}`,
    printedBy: '',
  });
}

/** Stores the report as a spreadsheet, and returns its file name. */
export function expenseSheet(call: Call): string {
  const { columns: shown, groups, sum } = expenseReport(call.text);
  const by = call.text('mode') === 'USERWISE' ? 'User' : 'Date';
  const total = (name: string, amount: number) => ({ [by]: name, Amount: amount });
  const lines = groups.flatMap(group => [
    ...group.rows.map(row => ({
      [by]: group.name,
      ...Object.fromEntries(shown.map(([name, heading]) => [heading, row[name] ?? ''])),
    })),
    total(`Total ${group.name}`, group.sum),
  ]);
  const title = (call.text('filename') || 'Report').replace(/\W+/g, '_');
  return keepSheet(call.data, title, [...lines, total('Total', sum)]);
}

/** Adds the script that prints the report of the expense console. The request brings the rows. */
export function addExpensePdf(app: FastifyInstance): void {
  app.post('/dorvik/TCPDF/reports/expensePdf.php', async (request, reply) => {
    const values = new URLSearchParams(String(request.body ?? ''));
    const pdf = reportPdf(key => values.get(key) ?? '');
    return reply.type('application/pdf').send(Buffer.from(await pdf.arrayBuffer()));
  });
}
