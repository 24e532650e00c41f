import { catchError, firstValueFrom, Observable, throwError } from 'rxjs';
import { pairs } from '../../platform/form';
import { settings } from '../../platform/settings';
import { firstLine } from '../../platform/text';
import { AnyRow, StatusReply } from '../rows';
import { askForList, CompanyLists } from './company-lists';
import { UserReports } from './reports';

/** What a task or reminder mail says. The receiver's address is filled in here. */
export type MailRecord = Record<string, string> & { subject: string; task_no: string; receiver_email: string };

/** Notices by messenger, SMS and mail. */
export class UserMessaging extends UserReports {
  /**
   * A list of the company as the device keeps it. Where the login could not load it, it is asked for now: without it
   * nobody could be chosen, or hear of anything.
   */
  async companyList<Key extends keyof CompanyLists>(key: Key): Promise<CompanyLists[Key][]> {
    const held = await this.storage.get<CompanyLists[Key][]>(key);
    if (held) return held;
    const { varCusr } = this;
    const rows = await firstValueFrom(askForList[key](this)).catch(() => undefined);
    // Who has logged out meanwhile leaves nothing behind.
    if (rows?.length && varCusr === this.varCusr) void this.storage.set(key, rows);
    return rows ?? [];
  }

  /** The text comes encoded. The address holds the token, so a failure must not carry it into a log. */
  sendtelegram(text: string, chatId: string): Observable<unknown> {
    const address = `${settings.bot_api}/bot${settings.bot_token}/sendmessage`;
    return this.servicecall('', `${address}?chat_id=${encodeURIComponent(chatId)}&text=${text}`).pipe(
      catchError((failure: { error?: unknown }) => throwError(() => new Error(reasonOf(failure.error)))),
    );
  }

  /** The link that opens a task's chat without a login, plain. The service's mark makes it good for this user alone. */
  urlForwhatsapp(taskNo: string, user: string, mark?: string): string {
    const link = { id1: taskNo, id2: user, id3: this.varCusr, ...(mark && { id4: mark }) };
    return `${settings.share_host}/tesmar/?${pairs(link).slice(1)}`;
  }

  send_sms(text: string): Observable<StatusReply> {
    const account = { key: this.smsusr, companignid: this.smspwd, routerid: this.smsapi };
    return this.p_service('complaint_sms.php', text + pairs(account));
  }

  send_sms_phno = (text: string): Observable<StatusReply> => this.p_service('dorvik_sms.php', text);

  callMktWhtsapp(
    fields: Record<'uploadpath' | 'uploadpdf' | 'whatsapp_nos' | 'filenm' | 'cus_phno' | 'msg' | 'data', string>,
  ): Observable<StatusReply> {
    const { uploadpath, uploadpdf, whatsapp_nos, filenm, cus_phno, msg, data } = fields;
    const body = { uploadpath, uploadpdf, whatsapp_nos, filenm, cus_phno, msg, data };
    return this.p_service('mktWhatsApp_test.php', pairs(body));
  }

  /** Mails a task notice or a reminder to one user; without a known address nothing is sent. */
  async sendEmail(mail: MailRecord, user: string, kind: 'TASK' | 'REMINDER'): Promise<void> {
    this.compno = mail.task_no;
    await this.mailTo(mail, [user], kind === 'REMINDER' ? 'reminder_email_ics.py' : 'email_ics.py');
  }

  /** Mails a reminder to each user of a comma-separated list. */
  sendEmailR(mail: MailRecord, users: string): Promise<void> {
    const names = users.split(',').map(user => user.trim());
    return this.mailTo(mail, names.filter(Boolean), 'reminder_email_ics.py');
  }

  /** One message tells how all mails went. */
  private async mailTo(mail: MailRecord, users: string[], script: string): Promise<void> {
    const addresses = await this.companyList('Task_Emails');
    const known = users.flatMap(user => addresses.find(({ USR }) => USR === user) ?? []);
    // The lines below it would break the subject, and stand in the mail itself.
    const subject = firstLine(mail.subject);
    const outcomes = known.map(({ EMAIL }) => this.postMail({ ...mail, subject, receiver_email: EMAIL }, script));
    this.showtoast([...new Set(await Promise.all(outcomes))].filter(Boolean).join(' '));
  }

  private async postMail(mail: MailRecord, script: string): Promise<string> {
    const form = new FormData();
    Object.entries(mail).forEach(([name, value]) => form.append(name, value));
    try {
      const answer = this.http.post(settings.email_service + script, form, { responseType: 'text' });
      const [reply] = JSON.parse(await firstValueFrom(answer)) as StatusReply[];
      return (reply.STATUS && reply.MESSAGE) || '';
    } catch {
      return 'There was a problem with the fetch operation:';
    }
  }

  /** The task-status mail's raw answer; a refused request fails. */
  callservice_mail = (body: string, script: string): Observable<string> =>
    this.postRaw(body, settings.status_mail + script);

  // Nothing calls this yet
  /** The same link, encoded to stand inside a messenger text. */
  urlForTelegram = (taskNo: string, user: string): string => encodeURIComponent(this.urlForwhatsapp(taskNo, user));
}

/** Why the messenger refused a text, in its own words; empty when it wasn't reached. */
function reasonOf(body: unknown): string {
  try {
    return (JSON.parse(String(body)) as { description?: string }).description ?? '';
  } catch {
    return '';
  }
}

export type SmsRequest = AnyRow & { type: string };
