import { Observable } from 'rxjs';
import { hasOneWindow } from '../../platform/device';
import { Fields, pairs, stamp } from '../../platform/form';
import { settings } from '../../platform/settings';
import type { TablePdf } from '../../platform/table-pdf';
import { downloadFile, downloadText, postForm } from '../../platform/windows';
import { AnyRow, StatusReply, VisitRow } from '../rows';
import { UserBillingCalls } from './billing-calls';

/** Returns a function that opens a PDF report. `names` are the form fields in the order that the script expects. */
const pdf =
  <Name extends string>(script: string, ...names: Name[]) =>
  (fields: Record<Name, unknown>): void =>
    postForm(settings.report_folder + script, pick(fields, names));

const pick = <Name extends string>(fields: Record<Name, unknown>, names: readonly Name[]): Fields =>
  Object.fromEntries(names.map(name => [name, fields[name]]));

const heads = ['topheader', 'subheader1', 'subheader2'] as const;
const userHeads = ['data1', 'visituser', ...heads] as const;

/** Requests for reports. PDFs open in their own window; for spreadsheets, the response names a file to download. */
export class UserReports extends UserBillingCalls {
  commonPDF = (script: string, fields: Fields): void => postForm(settings.report_folder + script, fields);

  analysis_report = pdf('dorvik_usrwisePdf.php', ...userHeads, 'usrdata', 'reportname', 'reporttype', 'hide_endday');
  distance_report = pdf(
    'usrDstAmtPdf.php',
    ...userHeads,
    'usrdata',
    'reportname',
    'reporttype',
    'loginuser',
    'subadmin',
  );
  distance_report_without_subadm = pdf(
    'disTravelWithout_Subadmin.php',
    ...userHeads,
    'usrdata',
    'reportname',
    'reporttype',
    'loginuser',
    'subadmin',
  );
  distance_report_summ = pdf('dayEndSumPdf.php', 'meter_exist', ...userHeads, 'usrdata', 'reportname', 'reporttype');
  dailyRprt = pdf('dailyMktPdf.php', ...userHeads, 'usrdata', 'reportname');
  timingSheet = pdf('dorvikAttndReport.php', ...userHeads, 'subheader3', 'reportname', 'type');
  userMarPdf = pdf('user_markingPdf.php', 'data', ...heads);
  userDetPdf = pdf('dorvik_usrDet.php', 'data', ...heads);

  expense_report(fields: Record<(typeof userHeads)[number] | 'mode', unknown>): void {
    const names = [...userHeads, 'mode'] as const;
    this.commonPDF('expensePdf.php', { ...pick(fields, names), collection_expense: this.collection_expense });
  }

  p_complaintPdf(data: string): void {
    this.commonPDF('complaint_singlepdf.php', { data, ...this.asker() });
  }

  private asker = (): Fields => ({
    company: this.varComp,
    loggedinuser: this.varUsr,
    CNSTR: this.varCstr,
    USR: this.varCusr,
    IMGPATH: this.varimgpath,
    bgrp: this.varBgrp,
    shortcompnm: this.shortcompnm,
  });

  // Spreadsheets: the response names the file that `download.php` sends.
  taskStatus_xls(fields: Record<(typeof statusSheet)[number], unknown>): Observable<string> {
    return this.sheet('taskStatus_excel.php', pick(fields, statusSheet));
  }

  expense_report_xls(fields: Record<(typeof expenseSheet)[number] | 'mode', unknown>): Observable<string> {
    const own = { mode: fields.mode, apptype: this.app_type };
    return this.sheet('collectionExcel.php', { ...own, ...pick(fields, expenseSheet) });
  }

  private sheet(script: string, fields: Fields): Observable<string> {
    const connection = { cnusr: this.varCusr, cnstr: this.varCstr, totallenc: '', totallenu: '' };
    return this.servicecall(pairs({ ...fields, ...connection }) + stamp() + this.tz(), this.varUrl + script);
  }

  register_excel(
    data: string,
    fromdt: string,
    type: string,
    fdt: string,
    tdt: string,
    pending: string,
  ): Observable<string> {
    const other = pending === 'PENDING' ? 'complaint_excel_with_pending.php' : 'complaint_excel.php';
    const script = this.app_type === 'TASK' ? 'task_excel_with_pending.php' : other;
    const range = { tdt, fdt, type, app_type: this.app_type, data, fromdt };
    return this.servicecall(pairs({ ...range, ...this.asker() }), this.varUrl + script);
  }

  /** Saves rows as a CSV file. */
  JSONToCSVConvertor(rows: AnyRow[] | string, title: string, withHeader: boolean): void {
    const list = typeof rows === 'string' ? (JSON.parse(rows) as AnyRow[]) : rows;
    downloadText(
      `MyReport_${title.replaceAll(' ', '_')}.csv`,
      'text/csv;charset=utf-8',
      // The byte order mark tells spreadsheet programs that the text is UTF-8.
      `\ufeff${csvText(list, title, withHeader)}`,
    );
  }

  /** Shows a table as a PDF. The window opens first, within the click, because browsers may block it later. */
  async jspdf_download(table: Omit<TablePdf, 'company' | 'printedBy'>): Promise<void> {
    const shown = hasOneWindow ? null : window.open('', '_blank');
    const { tablePdf } = await import('../../platform/table-pdf');
    const document = tablePdf({ ...table, company: this.varCompany, printedBy: this.varUsr });
    const address = URL.createObjectURL(document);
    if (shown) shown.location.href = address;
    // If the browser opened no window, the file is downloaded.
    else downloadFile(address, `${table.title}.pdf`);
  }

  // Nothing calls these yet
  followupCompreport = pdf('followupComplPdf.php', 'data', ...heads, 'report_type');

  registerPdf(fields: Record<'data' | 'DETORSUM' | 'fromtodate' | 'pdftype' | 'usernmpdf', unknown>): void {
    const { data, DETORSUM, fromtodate, pdftype, usernmpdf } = fields;
    this.commonPDF('compliant_sumpdf_PTEST.php', {
      data,
      DETORSUM,
      app_type: this.app_type,
      ...this.asker(),
      fromtodate,
      pdftype,
      usernmpdf,
      feedback_allowed: this.feedback_allowed,
      close_label_allowed: this.close_remark_allow,
      closed_label_remark: this.close_remark_label,
    });
  }

  followupPdf(fdt: string, tdt: string, type: string): Observable<StatusReply & { DATA?: VisitRow[] }> {
    const scope = { subadmin: this.SUBADMINYN, subusers: this.SUBUSERS };
    const own = { agent_dealer: this.agent_dealer, usr: this.varUsr, complaint: this.app_type };
    return this.stampedFirst('followupComplReport.php', pairs({ ...scope, fdt, tdt, type, ...own }));
  }

  exlcall(fields: Record<ExcelField, unknown>): Observable<string> {
    return this.servicecall(pairs(pick(fields, excelFields)), this.varUrl + 'webdealer_excel.php');
  }
}

const excelFields = [
  't1label',
  't1data',
  'h1colnum',
  't2label',
  't2data',
  'h2colnum',
  'total1',
  'total2',
  'fromdt',
  'todt',
  'filename',
  'topheader',
] as const;
type ExcelField = (typeof excelFields)[number];
const statusSheet = ['t1data', 'fromdt', 'todt', 'filename', 'topheader', 'subheader1', 'vtype'] as const;
const expenseSheet = ['data1', 'fromdt', 'todt', 'filename', 'topheader', 'subheader1'] as const;

/** Puts an apostrophe before a text that spreadsheet programs would take for a formula, but not before numbers. */
const asText = (value: string): string =>
  /^[=+\-@\t\r]/.test(value) && !/^[+-][\d\s.,-]*$/.test(value) ? `'${value}` : value;

export function csvText(rows: AnyRow[], title: string, withHeader: boolean): string {
  const quoted = (value: unknown): string => `"${asText(String(value)).replaceAll('"', '""')}"`;
  const header = withHeader && rows.length ? `${Object.keys(rows[0]).join(',')}\r\n` : '';
  return `${title}\r\n\n${header}${rows.map(row => `${Object.values(row).map(quoted).join(',')}\r\n`).join('')}`;
}
