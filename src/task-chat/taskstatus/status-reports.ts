import { HttpErrorResponse } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { getFormatDt } from '../../platform/dates';
import { pairs } from '../../platform/form';
import { StatusReply, VisitRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { downloadSheet } from '../../shared/report/report-file';
import { Segment } from './status-lists';

export interface StatusReport {
  segment: Segment;
  /** The rows on screen, in the same order. */
  rows: VisitRow[];
  fdt: string;
  tdt: string;
  usernm: string;
}

/** The report's title. For another user's tasks it contains that user's name instead of "My". */
const titleOf = ({ varUsr }: UserService, { segment, usernm }: StatusReport): string =>
  usernm === varUsr ? segment.status : `${segment.status.replace('My ', '')} of ${usernm}`;

type EmailReply = StatusReply & { IDS?: { USR: string; EMAIL: string }[] };

/** Exports a status list as a PDF, a spreadsheet or a mail. The server creates them from the rows that it is sent. */
@Injectable()
export class StatusReports {
  private readonly user = inject(UserService);
  private email_list?: EmailReply['IDS'];

  async getEmails(): Promise<void> {
    const answer = await firstValueFrom(this.user.p_service<EmailReply | null>('getEmail.php')).catch(() => undefined);
    if (answer?.STATUS === 'SUCCESS') this.email_list = answer.IDS;
    else if (answer?.STATUS) this.user.showtoast(answer.MESSAGE ?? 'Error While fetching Emails');
  }

  private headings() {
    const { varCompany, varCompAdd1, varCompAdd2, varCompAdd3 } = this.user;
    return { topheader: varCompany, subheader1: [varCompAdd1, varCompAdd2, varCompAdd3].filter(Boolean).join('') };
  }

  pdfReportCall(report: StatusReport): void {
    const { segment, rows, ...range } = report;
    const { varCstr, varCusr, varCompany, varUsr, varComp, agent_dealer } = this.user;
    const [fdt, tdt] = [getFormatDt(range.fdt), getFormatDt(range.tdt)];
    this.user.commonPDF('taskStatusPdf.php', {
      CNSTR: varCstr,
      USR: varCusr,
      company: varCompany,
      LLUSR: varUsr,
      COMPNM: varComp,
      visituser: agent_dealer === 'ADMIN' ? 'ALL' : '',
      fdt,
      tdt,
      DATA: JSON.stringify(rows),
      vtype: segment.code,
      ...this.headings(),
      subheader2: `From : ${fdt}  To : ${tdt}`,
      reportval: titleOf(this.user, report),
    });
  }

  downloadExls(report: StatusReport): Promise<void> {
    const { segment, rows, fdt, tdt } = report;
    const sheet = this.user.taskStatus_xls({
      t1data: JSON.stringify(rows),
      fromdt: fdt,
      todt: tdt,
      filename: titleOf(this.user, report),
      ...this.headings(),
      vtype: segment.code,
    });
    return downloadSheet(this.user, sheet);
  }

  async sendEmail(report: StatusReport): Promise<void> {
    const { segment, rows, usernm } = report;
    if (segment.person === 'ALLOCATE_TO') {
      return this.user.showAlert('Notice !!!', 'Email send only for Pendency and closures');
    }
    // The mail addresses are missing if the page was opened offline.
    if (!this.email_list) await this.getEmails();
    const to = this.email_list?.filter(({ USR }) => USR === usernm).at(-1)?.EMAIL;
    if (!to) return this.user.showAlert('Notice!!!', 'Email not defined for selected user.');
    const loading = await this.user.showLoading_msg('Sending Email...');
    const body = pairs({ vtype: segment.code, usr: usernm, to, data: JSON.stringify(rows) });
    const outcome = await firstValueFrom(this.user.callservice_mail(body, 'taskStatusMail.php')).then(
      () => ({ header: 'Success', message: 'E-Mail Sent Successfully' }),
      failure => ({ header: 'error', message: reasonOf(failure) }),
    );
    await this.user.dismiss(loading);
    if (outcome.message) await this.user.showAlert(outcome.header, outcome.message);
    else this.user.internetchecker(() => this.sendEmail(report), 'ACTION');
  }
}

/** The reason why the mail server refused, or undefined if it couldn't be reached. */
function reasonOf(failure: unknown): string | undefined {
  try {
    return (JSON.parse((failure as HttpErrorResponse).error) as StatusReply).MESSAGE;
  } catch {
    return undefined;
  }
}
