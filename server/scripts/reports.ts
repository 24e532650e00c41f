import { FastifyInstance } from 'fastify';
import { tablePdf } from '../../src/platform/table-pdf';
import type { AnyRow } from '../../src/session/rows';
import { Call, Scripts } from '../call';
import { keepSheet } from '../services';
import { findTask } from './chat';
import { statusColumns } from './task-reports';

/** Headings that don't follow from the column's name. */
const headings: Record<string, string> = {
  DT: 'Date',
  USR: 'User',
  REMARKS: 'Remark',
  INTIME: 'In',
  OUTTIME: 'Out',
  TARGET_DT: 'Target date',
  FOLLOWDT: 'Follow up',
  FOLLOWUPDT: 'Follow up',
  T_PENDING_DAYS: 'Days to target',
  T_OVER_DAYS: 'Days over target',
  F_PENDING_DAYS: 'Days to follow up',
  F_OVER_DAYS: 'Days over',
  FOLLOWACTION: 'Action',
  FOLLOWUPACTION: 'Action',
  COMPLAINT_NO: 'Number',
  CLOSE_DT: 'Closed',
  AMT: 'Amount',
};

/** What people read, in the order of reading. Rows with none of these columns show all of theirs. */
const readable =
  `DT,DATE,COMPLAINT_NO,USR,USER,ALLOCATE_TO,PARTY,PRODUCT,REMARKS,INTIME,OUTTIME,CALLS,TARGET_DT,FOLLOWDT,
FOLLOWUPDT,FOLLOWACTION,FOLLOWUPACTION,CLOSE_DT,CTG,AMT,PHONE,STATION,FOLLOWUP_USER,CLOSE_USR,RATING`.split(/,\s*/);

const inWords = (column: string): string =>
  headings[column] ?? column[0] + column.slice(1).toLowerCase().replaceAll('_', ' ');

/** Columns that people add up and compare; a phone or a code is none of them. */
const isNumber = (column: string): boolean => /_DAYS$|^(AMT|CALLS|RATING)$/.test(column);
const asNumber = (value: unknown): unknown => (/^-?\d+(\.\d+)?$/.test(String(value)) ? Number(value) : value);

/** Task status lists say by their type which columns tell their story. */
function columnsOf(rows: AnyRow[], listType: string): string[] {
  const holds = (value: unknown): boolean => value !== '' && value != null && typeof value !== 'object';
  const filled = [...new Set(rows.flatMap(row => Object.keys(row).filter(column => holds(row[column]))))];
  const known = statusColumns[listType] ?? readable.filter(column => filled.includes(column));
  // Some lists carry the same date and action under two names.
  const distinct = known.filter((column, place) => known.findIndex(one => inWords(one) === inWords(column)) === place);
  return distinct.length ? distinct : filled;
}

type Text = (key: string) => string;

/** Report scripts name their rows and their captions differently; they mean the same. */
const firstOf = (text: Text, ...keys: string[]): string => keys.map(text).find(Boolean) ?? '';
const postedRows = (text: Text): AnyRow[] =>
  JSON.parse(firstOf(text, 'data', 'data1', 't1data', 'DATA') || '[]') as AnyRow[];

const side = (column: string) => (isNumber(column) ? 'right' : 'left');

/** The posted rows on paper, in their order. */
function reportPdf(text: Text): Blob {
  const rows = postedRows(text);
  // A page has room for these.
  const columns = columnsOf(rows, text('vtype')).slice(0, 11);
  return tablePdf({
    orientation: columns.length > 6 ? 'l' : 'p',
    head: [columns.map(column => ({ content: inWords(column), styles: { halign: side(column) } }))],
    body: rows.map(row => columns.map(column => String(row[column] ?? ''))),
    columnStyles: Object.fromEntries(columns.map((column, place) => [place, { cellPadding: 4, halign: side(column) }])),
    company: firstOf(text, 'topheader', 'company'),
    title: firstOf(text, 'reportname', 'reportval', 'subheader3') || 'Report',
    from: '',
    to: firstOf(text, 'subheader2', 'fromtodate'),
    note: text('subheader1'),
    printedBy: firstOf(text, 'loggedinuser', 'LLUSR', 'topheader'),
  });
}

/** Whoever comes to a task from a reminder knows only its number. */
const completed = (call: Call, row: AnyRow): AnyRow =>
  Object.keys(row).join() === 'COMPLAINT_NO' ? { ...findTask(call, String(row['COMPLAINT_NO'])) } : row;

/** Writes the posted rows into a file and answers its name. */
function sheet(call: Call): string {
  const { text, data } = call;
  const rows = postedRows(text).map(row => completed(call, row));
  const columns = columnsOf(rows, text('vtype'));
  const title = (firstOf(text, 'filename', 'type') || 'Report').replace(/\W+/g, '_');
  const shown = (row: AnyRow, column: string): unknown =>
    (isNumber(column) ? asNumber(row[column]) : row[column]) ?? '';
  const named = rows.map(row => Object.fromEntries(columns.map(column => [inWords(column), shown(row, column)])));
  return keepSheet(data, title, named);
}

export const reportScripts: Scripts = {
  'task_excel_with_pending.php': sheet,
  'complaint_excel.php': sheet,
  'complaint_excel_with_pending.php': sheet,
  'taskStatus_excel.php': sheet,
};

/** The folder that prints what report windows post. */
export function addReports(app: FastifyInstance): void {
  app.post('/dorvik/TCPDF/reports/:script', async (request, reply) => {
    const values = new URLSearchParams(String(request.body ?? ''));
    const pdf = reportPdf(key => values.get(key) ?? '');
    return reply.type('application/pdf').send(Buffer.from(await pdf.arrayBuffer()));
  });
}
