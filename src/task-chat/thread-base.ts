import { DestroyRef, Directive, inject, viewChild } from '@angular/core';
import { firstValueFrom, Observable, Subscription } from 'rxjs';
import { getFormatDt } from '../platform/dates';
import { pairs } from '../platform/form';
import { SaveReply, StatusReply, VisitRow } from '../session/rows';
import { SaveKey } from '../session/save-key';
import { UserService } from '../session/user/user.service';
import { answerToSave, orEmpty } from '../shared/request/answer';
import { MayBeLeft } from '../shared/form/leaving';
import { refuse } from '../shared/form/refuse';
import { MessageBarComponent } from './message-bar/message-bar.component';
import { Said, TaskFacts } from './notices';
import { ChatDayGroup, ChatMessageRow, ChatSaveRequest, ThreadReply } from './records';
import { addresseeOf, quoteOf, readMarks, taskUsers } from './thread';
import { ThreadComponent, ThreadState } from './thread/thread.component';

const lastOf = (days: ChatDayGroup[]): string | undefined => days.at(-1)?.data.at(-1)?.SNO;

/** What the chat of a task does wherever it is opened. The pages say how it is loaded, saved and announced. */
@Directive({ host: { '(document:visibilitychange)': 'onShown()' } })
export abstract class ThreadBase implements TaskFacts {
  readonly user = inject(UserService);
  protected readonly page = inject(DestroyRef);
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

  // The thread
  mymsgs: ChatDayGroup[] = [];
  protected state: ThreadState = 'WAITING';
  /** Why there is no thread to read, and none to write in. */
  protected refusal = '';
  /** The thread is loaded anew because a message went out. */
  protected justSent = false;
  private request?: Subscription;
  /** The messages whose read marks the service has. */
  private readonly marked = new Set<string>();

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

  protected abstract get canWrite(): boolean;
  protected abstract gettaskdetail(): void;
  protected abstract loadThread(): Observable<ThreadReply>;
  /** Waits for what decides who may read a message. Where that can't be had, nothing may go out. */
  protected abstract mayAnnounce(): Promise<boolean>;
  protected abstract save(text: string, key: string): Observable<SaveReply>;
  protected abstract announce(said: Said): unknown;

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

  // What failed

  /** What no button of the page repeats. One Retry does all of it, in the thread's place where there is no thread. */
  protected repeatLater(repeat: () => unknown, { loads } = this.user.failures): void {
    loads.add(repeat);
  }

  // The thread

  /** Loads the thread; an older answer that is still under way no longer counts. */
  readonly getmsg = (): void => {
    this.request?.unsubscribe();
    this.state = 'WAITING';
    const { failures } = this.user;
    this.user.forgetFailed(this.getmsg);
    this.request = this.loadThread().subscribe({
      next: reply => {
        const answer = orEmpty(reply);
        this.justSent = false;
        if (Array.isArray(answer)) {
          this.state = 'LOADED';
          if (answer.length) this.show(answer);
        } else if (answer?.message) this.refuse(answer.message);
        else this.fail(this.getmsg, failures);
      },
      error: () => {
        this.state = 'FAILED';
        this.user.missLoad(failures, this.getmsg);
      },
    });
  };

  protected fail(again: () => unknown, failures = this.user.failures): void {
    this.state = 'FAILED';
    this.repeatLater(again, failures);
  }

  /** The task is gone, or not this user's. */
  protected refuse(reason: string): void {
    this.state = 'REFUSED';
    this.refusal = reason;
    this.mymsgs = [];
  }

  /** Under another page, or once its reader has gone Back, the thread has no place on the screen. */
  protected get isSeen(): boolean {
    return !document.hidden && !!this.thread()?.element.getClientRects().length;
  }

  protected onShown(): void {
    // Nobody asked, so a missing network is no news.
    if (this.isSeen && navigator.onLine && this.state === 'LOADED') this.catchUp();
  }

  /** Whoever takes up the phone again finds what came meanwhile. */
  protected catchUp(): void {
    this.gettaskdetail();
    this.getmsg();
  }

  protected show(days: ChatDayGroup[]): void {
    const isLonger = lastOf(days) !== lastOf(this.mymsgs);
    this.mymsgs = days;
    void this.read_status();
    // Who reads further up stays there.
    if (isLonger) setTimeout(() => this.thread()?.showLast());
  }

  /** A long thread is loaded anew after each message: only what is new in it has to be marked. */
  protected async read_status(): Promise<void> {
    // Whoever had left before it came has read nothing of it. It is loaded again when he comes back.
    if (!this.isSeen) return;
    const marks = readMarks(this.mymsgs).filter(({ SNO }) => !this.marked.has(SNO));
    if (!marks.length) return;
    const data = JSON.stringify(marks);
    try {
      for (const type of ['INSERT', 'UPDATE']) {
        const request = this.user.p_service<StatusReply | null>('read_status.php', pairs({ type, data }));
        const answer = await firstValueFrom(request);
        if (answer?.STATUS && answer.STATUS !== 'success') this.user.showtoast(answer.MESSAGE ?? '');
      }
      for (const { SNO } of marks) this.marked.add(SNO);
    } catch {
      this.user.showtoast('Unable to save data');
    }
  }

  // Writing

  /** A message that is begun anew never takes the place of one whose answer got lost. */
  protected write(text: string): void {
    this.msg = text;
    if (!text) this.key.renew();
  }

  /** Also while the message is on its way: who can't wait for the answer may leave it. */
  mayBeLeft(): MayBeLeft {
    return this.msg.trim() ? 'ask' : true;
  }

  async sendmsg(): Promise<void> {
    if (this.called_once === 'Y') return;
    if (!this.msg.trim()) return refuse(this.user, ['message', 'Please write a message first.']);
    this.called_once = 'Y';
    const message = this.newMessage(this.msg, this.reply_txt, this.reply_sno);
    const saved = await this.post(message, this.key);
    if (saved) {
      // What the user has typed or quoted meanwhile stays.
      if (this.msg === message.REMARK) this.msg = '';
      if (this.reply_sno === message.TAG_PREFIX_SNO) this.unquote();
    }
    this.called_once = 'N';
  }

  protected newMessage = (REMARK: string, TAG_PREFIX = '', TAG_PREFIX_SNO = ''): ChatSaveRequest => ({
    CALLNO: this.complaintno,
    ENTDT: getFormatDt(Date.now()),
    REMARK,
    FROM_USR: this.user.varUsr,
    TO_USR: this.tousr,
    READ_BY: null,
    TAG_PREFIX,
    TAG_PREFIX_SNO,
  });

  /** Tells whether the message is in the thread. After a failure the same one goes out again under the same key. */
  protected async post(
    message: ChatSaveRequest,
    key: SaveKey,
    announce = (said: Said): unknown => this.announce(said),
  ): Promise<boolean> {
    if (!(await this.mayAnnounce())) {
      this.user.internetchecker(undefined, 'ACTION');
      return false;
    }
    const answer = await answerToSave(this.user, this.save(pairs({ data: JSON.stringify(message) }), key.pair));
    // A colleague may have closed the task meanwhile, or given it to somebody else, who has to hear of the message.
    if (answer) this.gettaskdetail();
    if (answer?.status !== 'success') {
      if (answer?.message) this.user.showtoast(answer.message);
      return false;
    }
    key.renew();
    this.justSent = true;
    void announce({ user: message.FROM_USR, text: message.REMARK, quote: message.TAG_PREFIX });
    this.getmsg();
    return true;
  }

  /** A thread that only can be read has no place that would show the quote. */
  quote(message: ChatMessageRow): void {
    if (!this.canWrite) return;
    this.reply_txt = quoteOf(message);
    this.reply_sno = message.SNO;
    // A finger that rests on a text marks a word, too. Without the focus it can still be copied.
    if (!getSelection()?.toString()) this.messageBar()?.focus();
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
