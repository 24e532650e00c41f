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

/**
 * The common base of the chat page and of the chat behind a shared link. Each page defines how the thread is loaded,
 * and how a message is saved and announced.
 */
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
  /** The server's reason for refusing the thread, which can then be neither read nor written. */
  protected refusal = '';
  /** Whether the thread is being reloaded because a message was sent. */
  protected justSent = false;
  private request?: Subscription;
  /** The messages that were already reported to the server as read. */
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
  /**
   * Loads the settings that decide who may read a message. Returns false if they can't be loaded; then nothing may be
   * sent.
   */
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

  // Failures

  /**
   * Adds an action to the page's Retry, for failures that no other button can repeat. A single Retry runs all of them.
   * Without a thread, that Retry is shown in the thread's place.
   */
  protected repeatLater(repeat: () => unknown, { loads } = this.user.failures): void {
    loads.add(repeat);
  }

  // The thread

  /** Loads the thread, and cancels an earlier request. */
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

  /** Shows why the server refuses the thread: the task is gone, or isn't this user's. */
  protected refuse(reason: string): void {
    this.state = 'REFUSED';
    this.refusal = reason;
    this.mymsgs = [];
  }

  /**
   * Whether the user can see the thread. It has no client rects under another page, or after the user has gone back.
   */
  protected get isSeen(): boolean {
    return !document.hidden && !!this.thread()?.element.getClientRects().length;
  }

  protected onShown(): void {
    // The user hasn't asked for this reload, so it is left out offline instead of showing an error.
    if (this.isSeen && navigator.onLine && this.state === 'LOADED') this.catchUp();
  }

  /** Reloads task and thread when the app is visible again, for messages that arrived in the meantime. */
  protected catchUp(): void {
    this.gettaskdetail();
    this.getmsg();
  }

  protected show(days: ChatDayGroup[]): void {
    const isLonger = lastOf(days) !== lastOf(this.mymsgs);
    this.mymsgs = days;
    void this.read_status();
    // Without a new message, the thread keeps its scroll position.
    if (isLonger) setTimeout(() => this.thread()?.showLast());
  }

  /** Reports messages as read. The thread is reloaded after each message, so only those not reported yet are sent. */
  protected async read_status(): Promise<void> {
    // If the user left before the thread arrived, nothing was read. The thread is reloaded when the user returns.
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

  /**
   * Once the text is emptied, the next message gets a new save key. With the old one it could replace a message that
   * the server has stored, although the response got lost.
   */
  protected write(text: string): void {
    this.msg = text;
    if (!text) this.key.renew();
  }

  /**
   * Asks about unsent text even while it is being sent, so that the user can leave without waiting for the response.
   */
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
      // Keeps the text and the quote if the user has changed them in the meantime.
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

  /**
   * Saves a message, and returns whether that succeeded. After a failure the same message is sent under the same key,
   * so that it is stored only once.
   */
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
    // A colleague may have closed the task in the meantime, or given it to another user, who must then be notified.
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

  /** Quotes a message in the next one. Does nothing in a read-only thread, which has no input. */
  quote(message: ChatMessageRow): void {
    if (!this.canWrite) return;
    this.reply_txt = quoteOf(message);
    this.reply_sno = message.SNO;
    // A long press also selects a word. The input then gets no focus, so that the selection stays and can be copied.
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
