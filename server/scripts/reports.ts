import { FastifyInstance } from 'fastify';
import { tablePdf } from '../../src/platform/table-pdf';
import type { AnyRow } from '../../src/session/rows';
import { Call, Scripts } from '../call';
import { whoCalls } from '../login';
import { keepSheet } from '../services';
import { actingOn, findTask } from './chat';
import { namesIn } from './analysis-rows';
import { marketing } from './report-days';
import { statusColumns } from './task-reports';
import type { Data } from '../tables';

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
  DIST_MTR: 'Km',
  DISTANCE_AMT: 'Travel',
  METER_KM: 'Km by meter',
  CHECKOUTRMK: 'Out remark',
  PRODISC: 'Users',
};

/** The columns that reports show, in this order. Rows that have none of these show all their columns. */
const readable =
  `DT,DATE,COMPLAINT_NO,USR,USER,ALLOCATE_TO,PARTY,PRODUCT,REMARKS,INTIME,OUTTIME,CALLS,TARGET_DT,FOLLOWDT,
FOLLOWUPDT,FOLLOWACTION,FOLLOWUPACTION,CLOSE_DT,KM,METER_KM,DIST_MTR,DISTANCE_AMT,CTG,AMT,PHONE,AREA,STATION,FOLLOWUP_USER,CLOSE_USR,RATING`.split(
    /,\s*/,
  );

const inWords = (column: string): string =>
  headings[column] ?? column[0] + column.slice(1).toLowerCase().replaceAll('_', ' ');

/** Whether a column has numbers to add up or compare. Phones and codes are texts. */
const isNumber = (column: string): boolean =>
  /_DAYS$|^(AMT|CALLS|RATING|DIST_MTR|DISTANCE_AMT|KM|METER_KM)$/.test(column);
const asNumber = (value: unknown): unknown => (/^-?\d+(\.\d+)?$/.test(String(value)) ? Number(value) : value);

/** The columns of a report. Task status lists have fixed ones for each type. */
function columnsOf(rows: AnyRow[], listType: string): string[] {
  const holds = (value: unknown): boolean => value !== '' && value != null && typeof value !== 'object';
  const filled = [...new Set(rows.flatMap(row => Object.keys(row).filter(column => holds(row[column]))))];
  const known = statusColumns[listType] ?? readable.filter(column => filled.includes(column));
  // Some lists have the same date or action in two columns, which get the same heading.
  const distinct = known.filter((column, place) => known.findIndex(one => inWords(one) === inWords(column)) === place);
  return distinct.length ? distinct : filled;
}

type Text = (key: string) => string;

/** Returns the first value that isn't empty, since reports send rows and captions under different keys. */
const firstOf = (text: Text, ...keys: string[]): string => keys.map(text).find(Boolean) ?? '';
/** The posted rows. The report on a single complaint posts an object instead of a list. */
const postedRows = (text: Text): AnyRow[] =>
  [JSON.parse(firstOf(text, 'data', 'data1', 't1data', 'DATA') || '[]') as AnyRow | AnyRow[]].flat();

const side = (column: string) => (isNumber(column) ? 'right' : 'left');

/** The columns of reports by user and day. Both have lines of their own there, so they need no column. */
const ofDay = `PARTY,PRODUCT,REMARKS,INTIME,OUTTIME,FOLLOWDT,FOLLOWACTION,DIST_MTR,DISTANCE_AMT,AMT`.split(',');

/** The total distance and pay for the heading of a block, or "" if there is none. */
function travel(lines: (AnyRow | string)[]): string {
  const rows = lines.filter(line => typeof line !== 'string');
  const sum = (column: string): number => rows.reduce((total, row) => total + (Number(row[column]) || 0), 0);
  return sum('DIST_MTR') ? ` : ${sum('DIST_MTR').toFixed(2)} km, ${sum('DISTANCE_AMT').toFixed(2)}` : '';
}

/** Some reports post rows in nested blocks by team, user and day. Each block gets a line with its name and totals. */
const blocks: [rows: string, name: string][] = [
  ['USERS', 'SUBADMIN'],
  ['USRDET', 'USR'],
  ['DETAILS', 'DT'],
];
function laidOut(rows: AnyRow[]): (AnyRow | string)[] {
  return rows.flatMap(row => {
    const [inner, name] = blocks.find(([held]) => Array.isArray(row[held])) ?? [];
    if (!inner || !name) return [row];
    const title = String(row[name] ?? '');
    const held = laidOut(row[inner] as AnyRow[]);
    return title && held.length ? [title + travel(held), ...held] : held;
  });
}

/** The number of columns that fit on a page. */
const mostColumns = 12;
/** If there are too many columns, leaves out those of tasks, so that the payments at the end aren't cut off. */
function fitting(columns: string[]): string[] {
  const spare = ['CLOSE_DT', 'TARGET_DT', 'ALLOCATE_TO', 'COMPLAINT_NO'].filter(column => columns.includes(column));
  const given = spare.slice(0, Math.max(columns.length - mostColumns, 0));
  return columns.filter(column => !given.includes(column));
}
/** A line across all columns. */
const inOneCell = (content: string) => [{ content, colSpan: mostColumns }];

/** The titles of reports that don't send one. In its place, they send the active filter. */
const titles: Record<string, string> = {
  'complaint_singlepdf.php': 'Complaint',
  'usrDstAmtPdf.php': 'Day End Report',
  'disTravelWithout_Subadmin.php': 'Day End Report',
  'dayEndSumPdf.php': 'Day End Summary',
  'dailyMktPdf.php': 'Daily Mkt Report',
  'sumMrktRprt.php': 'Summary Mkt Report',
};

/** The title of a visit report. The same script prints what users did and the history of one customer. */
function visitsTitle(text: Text, rows: AnyRow[], isByDay: boolean): string {
  if (text('visituser') === 'ALL' && !isByDay) return `Customer History of ${String(rows[0]?.['PARTY'])}`;
  const names = namesIn(text('visituser')).filter(name => !['ALL', 'SUBADMIN'].includes(name));
  return names.length === 1 ? `General Report of ${names[0]}` : 'General Report';
}

/** Prints the posted rows in their order. */
function reportPdf(script: string, text: Text, posted = postedRows(text)): Blob {
  const lines = laidOut(posted);
  const rows = lines.filter(line => typeof line !== 'string');
  const isByDay = rows.length < lines.length;
  const isOfVisits = script === 'dorvik_usrwisePdf.php';
  const name = isOfVisits ? visitsTitle(text, rows, isByDay) : titles[script];
  // Lists without a period send their name in this field.
  const heading = firstOf(text, 'subheader2', 'fromtodate');
  const [period, caption] = /\d/.test(heading) ? [heading, ''] : ['', heading];
  const silent = (JSON.parse(text('usrdata') || '[]') as { USR?: string }[]).map(({ USR }) => USR).join(', ');
  const held = columnsOf(rows, text('vtype'));
  const known = isOfVisits ? fitting(held) : held;
  const columns = (isByDay ? ofDay.filter(column => known.includes(column)) : known).slice(0, mostColumns);
  return tablePdf({
    orientation: columns.length > 6 ? 'l' : 'p',
    head: [columns.map(column => ({ content: inWords(column), styles: { halign: side(column) } }))],
    body: [
      ...lines.map(line =>
        typeof line === 'string' ? inOneCell(line) : columns.map(column => String(line[column] ?? '')),
      ),
      ...(silent ? [inOneCell(`No entry: ${silent}`)] : []),
    ],
    columnStyles: Object.fromEntries(columns.map((column, place) => [place, { cellPadding: 4, halign: side(column) }])),
    company: firstOf(text, 'topheader', 'company'),
    title:
      [name, firstOf(text, 'reportname', 'reportval', 'subheader3'), caption].filter(Boolean).join(', ') || 'Report',
    from: '',
    to: period,
    note: text('subheader1'),
    printedBy: firstOf(text, 'LLUSR', 'loggedinuser', 'loginuser'),
  });
}

/** Adds the stored task to a row that has only a task number, as rows from a reminder do. */
function completed(call: Call, row: AnyRow): AnyRow {
  const task = Object.keys(row).join() === 'COMPLAINT_NO' ? findTask(call, String(row['COMPLAINT_NO'])) : undefined;
  return actingOn(call, task) ? { ...task } : row;
}

/** Stores the posted rows as a spreadsheet, and returns its file name. */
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

/** Adds the scripts that print reports as PDF. */
export function addReports(app: FastifyInstance, data: Data): void {
  app.post('/dorvik/TCPDF/reports/:script', async (request, reply) => {
    const body = String(request.body ?? '');
    const values = new URLSearchParams(body);
    let rows: AnyRow[] | undefined;
    const { script } = request.params as { script: string };
    // This report sends no rows. The server collects those that the caller may see.
    if (script === 'sumMrktRprt.php') {
      const caller = whoCalls(data, body);
      if (!caller) return reply.code(401).send('Please log in.');
      rows = marketing(new Call(data, caller.company, caller.user, body)) as unknown as AnyRow[];
    }
    const pdf = reportPdf(script, key => values.get(key) ?? '', rows);
    return reply.type('application/pdf').send(Buffer.from(await pdf.arrayBuffer()));
  });
}
