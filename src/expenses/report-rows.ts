import { firstValueFrom } from 'rxjs';
import { filled, stamp } from '../platform/form';
import { inReportWindow } from '../platform/windows';
import { ExpenseConsoleReply, ExpenseConsoleRow } from '../session/rows/expenses';
import { UserService } from '../session/user/user.service';
import { downloadReport } from '../shared/report/report-file';
import { Period } from '../shared/report/periods';

/** The user, the merchant and the period whose entries the console shows. */
export interface ConsoleScope {
  period: Period;
  /** A user, or "ALL". */
  usr: string;
  merchant: string;
}

export type ReportKind = 'U' | 'U_E' | 'D' | 'D_E';

export const reports: [kind: ReportKind, label: string][] = [
  ['U', 'Userwise Pdf Report'],
  ['U_E', 'Userwise Xls Report'],
  ['D', 'Datewise Pdf Report'],
  ['D_E', 'Datewise Xls Report'],
];

/** Loads the rows of a report, already sorted for it. Returns none if the request fails. */
async function reportRows(user: UserService, { period, usr, merchant }: ConsoleScope, mode: string) {
  const body = filled({
    fdt: period.from,
    tdt: period.to,
    expuser: usr,
    merchant,
    logusrsts: user.agent_dealer,
    PKGMODE: user.pkgmode,
    mode,
    expense_collection: user.collection_expense,
  });
  const request = user.p_service<ExpenseConsoleReply | null>('expconsoleRprt.php', body + stamp());
  const answer = await firstValueFrom(request).catch(() => undefined);
  return answer?.EXPENSES ?? [];
}

/** Prints the console's entries, or writes them into a spreadsheet. */
export async function printReport(user: UserService, scope: ConsoleScope, kind: ReportKind): Promise<void> {
  const byUser = kind.startsWith('U');
  const mode = byUser ? 'USERWISE' : 'DATEWISE';
  const title = byUser ? 'Userwise' : 'Datewise';
  if (kind.endsWith('_E')) {
    const loading = await user.showLoading();
    const rows = await reportRows(user, scope, mode);
    void loading.dismiss();
    if (rows.length) await downloadSheet(user, scope, mode, `${title} Exls Report`, rows);
    return;
  }
  // No loading message here: the report window shows one. Behind it, the browser pauses this page, so a message
  // wouldn't finish opening, and the report would wait for it.
  await inReportWindow(async () => {
    const rows = await reportRows(user, scope, mode);
    if (!rows.length) return false;
    const { from, to } = scope.period;
    user.expense_report({
      data1: JSON.stringify(rows),
      visituser: user.agent_dealer === 'ADMIN' ? scope.usr || 'ALL' : user.varUsr,
      topheader: user.varCompany,
      subheader1: `From : ${from}  To : ${to}`,
      subheader2: `${title} Report`,
      mode,
    });
    return true;
  });
}

async function downloadSheet(
  user: UserService,
  { period }: ConsoleScope,
  mode: string,
  title: string,
  rows: ExpenseConsoleRow[],
): Promise<void> {
  const request = user.expense_report_xls({
    data1: JSON.stringify(rows),
    fromdt: period.from,
    todt: period.to,
    filename: title,
    topheader: user.varCompany,
    subheader1: [user.varCompAdd1, user.varCompAdd2, user.varCompAdd3].map(line => line ?? '').join(''),
    mode,
  });
  const answer = await firstValueFrom(request).catch(() => undefined);
  if (answer) downloadReport(user, answer);
}
