import { Component, inject, OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonPopover } from '@ionic/angular/ion-popover';
import { take, tap } from 'rxjs';
import { getFormatDt } from '../../platform/dates';
import { pairs } from '../../platform/form';
import { removeDuplicates } from '../../platform/rows';
import { toInitialCap } from '../../platform/text';
import { GentblRow, StatusReply, VisitRow } from '../../session/rows';
import { answerOf, answerToSave } from '../../shared/request/answer';
import { confirmed } from '../../session/user/question';
import { codeEntered, shortened } from '../../shared/task/closing-questions';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { LogoComponent } from '../../shared/login/logo.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { audienceOf, hasComplainant, tellComplainant, tellUsers } from '../../shared/task/notices';
import { Overlays } from '../../shared/picker/overlays.service';
import { MessageBarComponent } from '../message-bar/message-bar.component';
import { closingNews, complaintClosingNews, linkComplaintNews, linkMessageNews, NewsTexts, Said } from '../notices';
import { ChatDayGroup, ThreadReply } from '../records';
import { ClosedFootComponent } from '../closed-foot.component';
import { SeenByComponent } from '../seen-by/seen-by.component';
import { forCustomer } from '../thread';
import { ThreadBase } from '../thread-base';
import { ThreadComponent } from '../thread/thread.component';

interface CompanyReply extends StatusReply {
  DATA?: { CONNSTR: string; COMPANY: string; APP_TYPE: string; TIMEZONE: string }[];
}

type TaskReply = StatusReply & { DATA?: VisitRow[] } & Partial<
    Record<'TASK TELEGRAM' | 'COMPLAINT_CLOSE_OTP' | 'COMMUNICATION_Y_N', GentblRow[]>
  >;

/** The chat of a task for the users of a shared link. The link identifies the user, so there is no login. */
@Component({
  selector: 'app-urlchat',
  templateUrl: './urlchat.page.html',
  styleUrl: './urlchat.page.scss',
  imports: [
    ClosedFootComponent,
    IconButtonComponent,
    IonContent,
    IonFooter,
    IonHeader,
    IonPopover,
    LogoComponent,
    MessageBarComponent,
    NetworkBannerComponent,
    SeenByComponent,
    ThreadComponent,
  ],
})
export class UrlchatPage extends ThreadBase implements OnInit {
  private readonly route = inject(ActivatedRoute);
  private readonly overlays = inject(Overlays);
  /** The part of the link that proves it is valid for its task and user. */
  private mark = '';

  /** Resolves when the task and the data for notifying its users are loaded, with false after a failure */
  private task?: Promise<boolean>;
  private telegram_task: GentblRow[] = [];
  private sno?: string | null;
  protected FOLLOWACTION = '';
  private FOLLOWDT = '';
  private TARGET_DT = '';
  private CLOSE_DT = '';
  private COMPLAINT_CLOSE_OTP = 'NO';
  private COMMUNICATION_Y_N = 'YES';
  protected closing = false;

  protected readonly toInitialCap = toInitialCap;
  protected readonly heading = ({ dt }: ChatDayGroup): string => dt;

  protected get canWrite(): boolean {
    return this.FOLLOWACTION !== 'CLOSE' && this.state !== 'REFUSED';
  }

  protected get canClose(): boolean {
    return this.canWrite && [this.allocated_by, this.allocated_to].includes(this.user.varUsr);
  }

  constructor() {
    super();
    // `expired` emits when the server rejects the connection string, e.g. because the account was closed. `load` then
    // gets a new one, or the reason.
    this.user.expired.pipe(take(1), takeUntilDestroyed()).subscribe(() => void this.load());
  }

  ngOnInit(): void {
    const { id1 = '', id2, id3, id4 = '' } = this.route.snapshot.queryParams as Record<string, string>;
    this.complaintno = id1;
    if (!id1 || !id2 || !id3) return this.refuse('This link is not complete. Please ask for a new one.');
    this.mark = id4;
    this.user.varUsr = id2;
    this.user.connusr = this.user.varCusr = id3;
    this.tousr = this.user.varUsr;
    void this.load();
  }

  /** Loads the company's connection string first, which all other requests need. */
  protected readonly load = async (): Promise<void> => {
    this.state = 'WAITING';
    const link = { id1: this.complaintno, id2: this.user.varUsr, id4: this.mark };
    const request = this.user.p_service<CompanyReply>('get_compinfo.php', pairs({ cnusr: this.user.varCusr, ...link }));
    const answer = await answerOf(this.user, request);
    const [company] = (answer?.STATUS === 'success' && answer.DATA) || [];
    if (!company) return answer?.MESSAGE ? this.refuse(answer.MESSAGE) : this.fail(this.load);
    this.user.varCstr = company.CONNSTR;
    this.user.varCompany = company.COMPANY;
    this.user.app_type = company.APP_TYPE;
    this.user.timezone = company.TIMEZONE;
    this.user.setvarParam();
    this.gettaskdetail();
    this.getmsg();
  };

  private get taskPairs(): string {
    return pairs({ COMPLAINT_NO: this.complaintno, unm: this.user.connusr });
  }

  protected readonly gettaskdetail = (): void => {
    this.task = this.askTask();
  };

  private async askTask(): Promise<boolean> {
    const answer: TaskReply | undefined = await answerOf(
      this.user,
      this.user.taskDetUrl_s(this.taskPairs),
      this.gettaskdetail,
    );
    const [task] = answer?.DATA ?? [];
    if (!answer || !task) return false;
    this.takeTask(task);
    this.FOLLOWACTION = task.FOLLOWACTION ?? '';
    this.FOLLOWDT = task.FOLLOWDT ?? '';
    this.TARGET_DT = task.TARGET_DT ?? '';
    this.CLOSE_DT = task.CLOSE_DT ?? '';
    this.telegram_task = answer['TASK TELEGRAM'] ?? [];
    this.COMPLAINT_CLOSE_OTP = answer.COMPLAINT_CLOSE_OTP?.[0]?.NAME ?? this.COMPLAINT_CLOSE_OTP;
    this.COMMUNICATION_Y_N = answer.COMMUNICATION_Y_N?.[0]?.NAME ?? this.COMMUNICATION_Y_N;
    this.sno = task.SNO;
    return true;
  }

  protected loadThread = () => this.user.getchat_s<ThreadReply>(this.taskPairs).pipe(tap(() => void this.tellSeen()));

  /** Marks the task as seen when its thread arrives, unless the user has left by then. */
  private async tellSeen(): Promise<void> {
    if (this.isCustomers || !this.isSeen || !(await this.task)) return;
    const seen = pairs({ sno: this.sno, taskno: this.complaintno });
    this.user.p_service('updateReadStatus.php', seen).subscribe({ error: () => undefined });
  }

  /** Whether the link belongs to the customer of a complaint. Such a link contains the name of the assignee. */
  private get isCustomers(): boolean {
    return hasComplainant(this.user, this.complaintno);
  }

  protected override show(days: ChatDayGroup[]): void {
    super.show(this.isCustomers ? forCustomer(days) : days);
  }

  /**
   * Doesn't report messages that a customer reads: the link has the assignee's name, for whom they are still unread.
   */
  protected override async read_status(): Promise<void> {
    if (!this.isCustomers) await super.read_status();
  }

  /** The settings for notifications and the task's users arrive together with the task. */
  protected mayAnnounce = async (): Promise<boolean> => {
    if (!(await this.task)) this.gettaskdetail();
    return (await this.task) ?? false;
  };
  protected save = (text: string, key: string) =>
    this.user.sendchat_url(text + pairs({ unm: this.user.connusr }) + key);

  protected presentPopover(event: Event): void {
    const urlData = [
      {
        ALLOCATE_BY: this.allocated_by,
        ALLOCATE_TO: this.allocated_to,
        FOLLOW_USER: this.follow_user,
        TARGET_DT: this.TARGET_DT,
        FOLLOW_DT: this.FOLLOWDT,
        CLOSE_DT: this.CLOSE_DT,
      },
    ];
    void this.overlays.panel('TASK DETAILS', event, {}, 'my-custom-class', { urlData });
  }

  protected async announce(said: Said): Promise<void> {
    await this.task;
    this.tell(linkMessageNews(this, { ...said, user: this.writer }), linkComplaintNews(this, said));
  }

  private get writer(): string {
    const { user, party } = this;
    return this.isCustomers ? `${user.varUsr} (${party})` : user.varUsr;
  }

  /** Notifies each user once, even if the task lists the name several times. */
  private tell(texts: NewsTexts, text: string): void {
    const taskNo = this.complaintno;
    const batch = { script: 'urlWhatappMsg.php', own: { unm: this.user.connusr } };
    const audience = audienceOf(this.user, taskNo, this.COMMUNICATION_Y_N);
    const { allocated_to: allocatedTo, complainant_phno: phone } = this;
    if (audience === 'complainant') tellComplainant(this.user, { taskNo, allocatedTo, phone, text }, batch);
    // The assignee is notified of a customer's message even if the company doesn't send notifications to customers.
    const team = audience === 'users' ? [this.user.varUsr, allocatedTo, ...this.follow_user] : [allocatedTo];
    tellUsers(this.user, this.telegram_task, { taskNo, names: removeDuplicates(team), ...texts }, batch);
  }

  // Closing the task

  protected async close_task(): Promise<void> {
    if (this.closing) return;
    this.closing = true;
    const header = `Close Task -${shortened(this.remarks)}`;
    const subHeader = 'Do you really want to close Task?';
    const byCode = this.isCustomers && this.COMPLAINT_CLOSE_OTP === 'YES';
    const sure = await confirmed(this.user, { header, subHeader, no: 'NO' });
    if (sure && byCode) this.code ??= await this.askCode();
    if (sure && (!byCode || this.code)) await this.sendClose();
    this.closing = false;
  }

  private askCode(): Promise<string | undefined> {
    const asked = { unm: this.user.connusr, phone: this.complainant_phno, complaint_no: this.complaintno };
    return codeEntered(this.user, asked, { script: 'getOtp_url.php' });
  }

  /** The code with which the customer agrees to the closing, once it was entered. */
  private code?: string;

  private readonly sendClose = async (): Promise<void> => {
    this.user.forgetFailed(this.sendClose);
    const { app_type: type, connusr: unm, varUsr: close_user } = this.user;
    const { code: OTP, complaintno: complaint_no, FOLLOWDT: followdt } = this;
    const task = { sno: '', followdt, action: 'CLOSE', type, complaint_no, ...(OTP && { OTP }) };
    const request = this.user.url_close_lead(pairs({ ...task, unm, close_user }));
    const answer = await answerToSave(this.user, request);
    // Retry sends the request again without repeating the question.
    if (!answer) this.repeatLater(this.sendClose);
    if (answer) this.user.showtoast(answer.MESSAGE ?? '');
    if (answer?.STATUS !== 'success') return;
    this.FOLLOWACTION = 'CLOSE';
    this.CLOSE_DT = getFormatDt(Date.now());
    this.tell(closingNews(this, this.writer), complaintClosingNews(this, close_user));
  };
}
