import { Directive, inject, viewChild } from '@angular/core';
import { firstValueFrom, Observable, Subscription } from 'rxjs';
import { getFormatDt } from '../platform/dates';
import { pairs } from '../platform/form';
import { GentblRow, SaveReply, StatusReply, VisitRow } from '../session/rows';
import { SaveKey } from '../session/save-key';
import { UserService } from '../session/user/user.service';
import { answerToSave } from '../shared/answer';
import { refuse } from '../shared/refuse';
import { MessageBarComponent } from './message-bar/message-bar.component';
import { Said, TaskFacts } from './notices';
import { ChatDayGroup, ChatMessageRow, ChatSaveRequest } from './records';
import { addresseeOf, quoteOf, readMarks, taskUsers } from './thread';
import { ThreadComponent, ThreadState } from './thread/thread.component';

/** What the chat of a task does wherever it is opened. The pages say how it is loaded, saved and announced. */
@Directive()
export abstract class ThreadBase implements TaskFacts {
  readonly user = inject(UserService);
  protected readonly thread = viewChild(ThreadComponent);
  protected readonly messageBar = viewChild(MessageBarComponent);

  // The task
  complaintno = '';
  allocated_by = '';
  allocated_to = '';
  remarks = '';
  dt = '';
  party = '';
  complainant_phno = '';
  follow_user: string[] = [];
  telegram_task: GentblRow[] = [];

  // The thread
  mymsgs: ChatDayGroup[] = [];
  protected state: ThreadState = 'WAITING';
  /** The thread is loaded anew because a message went out. */
  protected justSent = false;
  private request?: Subscription;

  // The message being written
  msg = '';
  private readonly key = new SaveKey();
  tousr = '';
  reply_txt = '';
  reply_sno = '';
  called_once: 'Y' | 'N' = 'N';

  // The seen-by panel
  InfoPopover = false;
  Info_data?: ChatMessageRow;

  protected abstract loadThread(): Observable<unknown>;
  /** Takes whatever the service answers in place of a thread. */
  protected abstract refused(answer: unknown): void;
  protected abstract save(text: string, key: string): Observable<SaveReply>;
  protected abstract announce(said: Said): void;

  protected takeTask(task: VisitRow): void {
    this.allocated_by = task.USR ?? '';
    this.allocated_to = task.ALLOCATE_TO ?? '';
    this.remarks = task.REMARKS ?? '';
    this.dt = task.DT ?? '';
    this.party = task.PARTY ?? '';
    this.complainant_phno = task.PHONE ?? '';
    this.tousr = addresseeOf(task, this.user.varUsr);
    this.follow_user = taskUsers(task);
  }

  /** Loads the thread; an older answer that is still under way no longer counts. */
  readonly getmsg = (): void => {
    this.request?.unsubscribe();
    this.state = 'WAITING';
    this.request = this.loadThread().subscribe({
      next: answer => {
        this.justSent = false;
        this.user.forgetFailed(this.getmsg);
        this.state = Array.isArray(answer) ? 'LOADED' : 'FAILED';
        if (!Array.isArray(answer)) this.refused(answer);
        else if (answer.length) this.show(answer as ChatDayGroup[]);
      },
      error: () => {
        this.state = 'FAILED';
        this.user.internetchecker(this.getmsg);
      },
    });
  };

  protected show(days: ChatDayGroup[]): void {
    this.mymsgs = days;
    setTimeout(() => this.thread()?.showLast());
    setTimeout(() => {
      // The days around the last message have got their true height.
      this.thread()?.showLast();
      void this.read_status();
    }, 100);
  }

  private async read_status(): Promise<void> {
    const data = JSON.stringify(readMarks(this.mymsgs));
    try {
      for (const type of ['INSERT', 'UPDATE']) {
        const request = this.user.p_service<StatusReply | null>('read_status.php', pairs({ type, data }));
        const answer = await firstValueFrom(request);
        if (answer?.STATUS && answer.STATUS !== 'success') this.user.showtoast(answer.MESSAGE ?? '');
      }
    } catch {
      this.user.showtoast('Unable to save data');
    }
  }

  async sendmsg(): Promise<void> {
    if (this.called_once === 'Y') return;
    if (!this.msg.trim()) return refuse(this.user, ['message', 'Please write a message first.']);
    this.called_once = 'Y';
    const message = this.newMessage();
    const request = this.save(pairs({ data: JSON.stringify(message) }), this.key.pair);
    const answer = await answerToSave(this.user, request, () => this.sendmsg());
    if (answer?.status === 'success') this.sent(message);
    this.called_once = 'N';
  }

  private newMessage = (): ChatSaveRequest => ({
    CALLNO: this.complaintno,
    ENTDT: getFormatDt(Date.now()),
    REMARK: this.msg,
    FROM_USR: this.user.varUsr,
    TO_USR: this.tousr,
    READ_BY: null,
    TAG_PREFIX: this.reply_txt,
    TAG_PREFIX_SNO: this.reply_sno,
  });

  private sent({ REMARK, FROM_USR, TAG_PREFIX, TAG_PREFIX_SNO }: ChatSaveRequest): void {
    this.key.renew();
    this.justSent = true;
    // What the user has typed or quoted meanwhile stays.
    if (this.msg === REMARK) this.msg = '';
    if (this.reply_sno === TAG_PREFIX_SNO) this.unquote();
    this.announce({ user: FROM_USR, text: REMARK, quote: TAG_PREFIX });
    this.getmsg();
  }

  quote(message: ChatMessageRow): void {
    this.reply_txt = quoteOf(message);
    this.reply_sno = message.SNO;
    this.messageBar()?.focus();
  }

  unquote(): void {
    this.reply_txt = '';
    this.reply_sno = '';
  }

  showInfo(message: ChatMessageRow): void {
    this.Info_data = message;
    this.InfoPopover = true;
  }

  protected reply(): void {
    this.InfoPopover = false;
    if (this.Info_data) this.quote(this.Info_data);
  }
}
