import { catchError, firstValueFrom, Observable, throwError } from 'rxjs';
import { pairs } from '../../platform/form';
import { settings } from '../../platform/settings';
import { firstLine } from '../../platform/text';
import { AnyRow, StatusReply } from '../rows';
import { askForList, CompanyLists } from './company-lists';
import { UserReports } from './reports';

/** The contents of a task or reminder mail. `mailTo` fills in the receiver's address. */
export type MailRecord = Record<string, string> & { subject: string; task_no: string; receiver_email: string };

/** Notices by messenger, SMS and mail. */
export class UserMessaging extends UserReports {
  /**
   * Returns a stored list of the company. If it isn't stored yet, it is requested now: without it, the user couldn't
   * choose or notify anybody.
   */
  async companyList<Key extends keyof CompanyLists>(key: Key): Promise<CompanyLists[Key][]> {
    const held = await this.storage.get<CompanyLists[Key][]>(key);
    if (held) return held;
    const { varCusr } = this;
    const rows = await firstValueFrom(askForList[key](this)).catch(() => undefined);
    // If the user has logged out meanwhile, nothing of the company may be stored.
    if (rows?.length && varCusr === this.varCusr) void this.storage.set(key, rows);
    return rows ?? [];
  }

  /** `text` must be URL-encoded. Failures are replaced, because they contain the address with the bot's token. */
  sendtelegram(text: string, chatId: string): Observable<unknown> {
    const address = `${settings.bot_api}/bot${settings.bot_token}/sendmessage`;
    return this.servicecall('', `${address}?chat_id=${encodeURIComponent(chatId)}&text=${text}`).pipe(
      catchError((failure: { error?: unknown }) => throwError(() => new Error(reasonOf(failure.error)))),
    );
  }

  /**
   * The link that opens a task's chat without a login, not yet encoded. `mark` is the server's proof that the link
   * belongs to this user.
   */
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

  /** Sends a mail to each user with a known address, and shows one message with all results. */
  private async mailTo(mail: MailRecord, users: string[], script: string): Promise<void> {
    const addresses = await this.companyList('Task_Emails');
    const known = users.flatMap(user => addresses.find(({ USR }) => USR === user) ?? []);
    // A subject can't have several lines. The mail itself contains the whole text.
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

  /** Sends a task-status mail and returns the raw response. */
  callservice_mail = (body: string, script: string): Observable<string> =>
    this.postRaw(body, settings.status_mail + script);

  // Nothing calls this yet
  /** The link of `urlForwhatsapp`, encoded for the text of a messenger notice. */
  urlForTelegram = (taskNo: string, user: string): string => encodeURIComponent(this.urlForwhatsapp(taskNo, user));
}

/** The messenger's own reason for refusing a text. Empty if it wasn't reached. */
function reasonOf(body: unknown): string {
  try {
    return (JSON.parse(String(body)) as { description?: string }).description ?? '';
  } catch {
    return '';
  }
}

export type SmsRequest = AnyRow & { type: string };
