import { inject, Injectable } from '@angular/core';
import { firstValueFrom, from, Observable, timeout } from 'rxjs';
import { displayForm, getFormatDt, readDate } from '../../platform/dates';
import { pairs } from '../../platform/form';
import { currentPosition } from '../../platform/position';
import { onNewDay } from '../../platform/today';
import { GentblRow, StatusReply, VisitRow } from '../../session/rows';
import { SaveKey } from '../../session/save-key';
import { confirmed, Question } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';
import { answerToSave } from '../../shared/request/answer';
import { shortened } from '../../shared/task/closing-questions';
import { ComplaintRules, isComplaint } from '../../shared/task/complaint-rules';
import { Refusal, refuse } from '../../shared/form/refuse';
import { isClosed, isPassedOn, UnsavedForm } from '../../shared/form/unsaved-form';
import { noLocation, tellNoLocation } from '../../shared/party/party-position';
import { storedTask } from '../../shared/task/stored-task';
import { TaskList } from '../../shared/task/task-list';
import { closedList, taskBody } from '../task-body';
import { editedTaskNews, News, newTaskNews, statusNews, tellOfTask } from '../task-notices';
import { existingTask, newTask, refusal, savedCell, TaskForm, timeOf } from './task-form';

/** The task in the open modal and its actions. Each action returns whether it succeeded; then the modal closes. */
@Injectable()
export class TaskActions {
  private readonly user = inject(UserService);
  private readonly complaint = inject(ComplaintRules);
  private readonly unsaved = inject(UnsavedForm);

  /** The opener's list. Each successful action writes its outcome into it. */
  list!: TaskList;
  task!: TaskForm;
  /** The existing task as last received from the server */
  row?: VisitRow;
  datemon = '';
  disable_save = false;
  /** The action that is running */
  running?: 'SAVE' | 'CLOSE' | 'OPEN';
  private readonly key = new SaveKey();
  /** Set by the modal, which closes if the action succeeds. Retry uses it as well. */
  finish: (action: Promise<boolean>) => Promise<void> = async () => undefined;
  /** Repeats the current action. Retry calls it after a failure. */
  private again: () => Promise<boolean> = async () => false;
  private opn_task = false;
  /** Whether the form opened with the hour that the opener passed. Otherwise the form proposes the next full hour. */
  private isHourChosen = false;
  /** The description that the last save sent. The server may have stored it even if its response got lost. */
  private sent = '';
  private lat?: number;
  private long?: number;
  /** The browser's error code if the position couldn't be read. */
  private failure?: number;

  constructor() {
    onNewDay(() => this.newDay());
  }

  start(list: TaskList): void {
    const today = list.datemon ? readDate(list.datemon) : new Date();
    this.list = list;
    this.datemon = displayForm(today);
    this.row = list.task_list;
    this.task = this.row ? existingTask(this.row, today) : newTask(list, today, this.user.varUsr);
    this.isHourChosen = this.task.currentHour === list.currentHour;
    this.unsaved.begin(this.task);
    if (this.row) void this.refresh();
    this.complaint.load(this.task.party);
    void this.readPosition();
  }

  /** Moves the default dates to the new day, unless the opener passed a date that the user had chosen there. */
  private newDay(): void {
    if (this.list.datemon) return;
    const today = new Date();
    this.datemon = displayForm(today);
    const list = { ...this.list, currentHour: this.isHourChosen ? this.list.currentHour : '' };
    const { followdt, targetdt, currentHour } = newTask(list, today, this.user.varUsr);
    // After an unanswered save the dates stay, since the server may have stored the new task.
    if (!this.row && !this.key.isPending) this.unsaved.renew(this.task, { followdt, targetdt, currentHour });
  }

  // The task as it is stored now

  /**
   * The stored task, without unsaved changes in the form. Questions and notifications about its status go by this one.
   */
  private get held(): TaskForm {
    return existingTask(this.row ?? {});
  }

  get disable_input_change(): boolean {
    const { usr, follow_action } = this.task;
    return usr !== this.user.varUsr || (follow_action === 'CLOSE' && !this.opn_task);
  }

  /** Reloads the task, since the opener's list can be hours old. */
  private readonly refresh = async (): Promise<void> => {
    const rows = await storedTask(this.user, this.row ?? {}, this.refresh);
    if (rows?.length) this.unsaved.renew(this.task, this.take(rows[0]));
    else if (rows) this.user.showtoast(isPassedOn);
  };

  private take(stored: VisitRow): TaskForm {
    const [held, now] = [this.row?.REMARKS ?? '', stored.REMARKS ?? ''];
    const isOwn = this.task.remark !== held || this.unsaved.wasSent('remark');
    // Colleagues append remarks to the description. If the user changed it, the remarks added in the meantime are kept
    // below.
    const known = [held, this.sent].filter(text => `${now}\n`.startsWith(`${text}\n`));
    if (isOwn && known.length) this.task.remark += now.slice(Math.max(...known.map(({ length }) => length)));
    this.row = { ...this.row, ...stored };
    return existingTask(this.row);
  }

  /** Reloads the task before a save, so that fields the user hasn't touched keep the changes of colleagues. */
  private async catchUp(): Promise<boolean> {
    if (!this.row) return true;
    return this.unsaved.catchUp(this.user, this.task, {
      request: storedTask(this.user, this.row),
      again: this.retry,
      read: rows => {
        if (!rows?.length) return isPassedOn;
        return rows[0].FOLLOWACTION === 'CLOSE' ? isClosed : this.take(rows[0]);
      },
    });
  }

  private async readPosition(): Promise<void> {
    if (this.user.allowed_withoutgps === 'Y') return;
    // A device that never returns a position must not block a save.
    const reading = from(currentPosition()).pipe(timeout(10_000));
    const position = await firstValueFrom(reading).catch(({ code }: { code?: number }) => void (this.failure = code));
    this.lat = position?.latitude ?? this.lat;
    this.long = position?.longitude ?? this.long;
  }

  private retry = (): Promise<void> => this.finish(this.again());

  private answer<T>(request: Observable<T>): Promise<T | undefined> {
    return answerToSave(this.user, request, this.retry);
  }

  /**
   * Runs one action at a time, after the user has confirmed its question, if there is one. After a success
   * `disable_save` stays set: the modal closes, and no other action may start.
   */
  private async once(
    name: TaskActions['running'],
    action: () => Promise<boolean>,
    question?: Question,
  ): Promise<boolean> {
    if (this.disable_save) return false;
    this.disable_save = true;
    try {
      const agreed = !question || (await confirmed(this.user, question));
      if (agreed) this.again = () => this.once(name, action);
      if (agreed) this.running = name;
      this.disable_save = agreed && (await action());
    } catch (failure) {
      this.disable_save = false;
      throw failure;
    } finally {
      this.running = undefined;
    }
    return this.disable_save;
  }

  /**
   * Loads the settings that decide whether a complaint's customer is notified. Returns false if they can't be loaded.
   */
  private async mayTell(task: TaskForm): Promise<boolean> {
    const may = !isComplaint(task) || (await this.user.whileSaving(this.complaint.known()));
    if (!may) this.user.internetchecker(this.retry, 'ACTION');
    return may;
  }

  // Saving

  saveVisit(): Promise<boolean> {
    return this.once('SAVE', async () => {
      if (!this.accepts(refusal(this.task) ?? (await this.refusePlace())) || !(await this.catchUp())) return false;
      // Checks again, since a colleague may have moved the follow-up date past this user's target date.
      return this.accepts(refusal(this.task)) && (await this.mayTell(this.task)) && (await this.save());
    });
  }

  private accepts(refused?: Refusal): boolean {
    const tell = (reason: string): void =>
      reason === noLocation ? tellNoLocation(this.user, this.failure) : this.user.showtoast(reason);
    if (refused) refuse(this.user, refused, tell);
    return !refused;
  }

  private async refusePlace(): Promise<Refusal | undefined> {
    if (this.user.allowed_gpssave !== 'Y' || this.user.allowed_withoutgps === 'Y') return undefined;
    if (this.lat === undefined) await this.readPosition();
    return this.lat === undefined ? ['', noLocation] : undefined;
  }

  private async save(): Promise<boolean> {
    const { lat, long, user } = this;
    const task = { ...this.task, followup_usr: closedList(this.task.followup_usr), lat, long };
    const own = {
      FOLLOWTM: timeOf(this.task, this.row),
      UPDATE_TASK: task.task_status,
      SNO: task.sno,
      disable_fields: this.disable_input_change ? 'N' : 'Y',
      complaint_otp: this.complaint.complaint_otp,
      communication_otp: this.complaint.communication,
    };
    this.sent = task.remark;
    const answer = await this.answer(user.saveVisit_task(taskBody(user, task, own) + this.key.pairFor('SAVE')));
    if (!answer) return false;
    user.showtoast(answer.message ?? '');
    if (answer.status !== 'Success' || !(Number(answer.rows) > 0)) return false;

    this.key.renew();
    const { indbl = '', sno = '', blno = '' } = answer;
    const news = task.task_status === 'NEW' ? newTaskNews : editedTaskNews;
    const [told, text] = [{ ...this.task }, news(task, user.varUsr)];
    // The notifications are sent in the background, so that the user doesn't wait for the recipients' addresses.
    void this.addresses().then(rows => (rows.length ? this.tell(told, indbl, rows, text) : undefined));
    this.mail(indbl, own.FOLLOWTM);
    this.list.tasks_grid = savedCell({ ...task, complaint_no: indbl, sno, comp_blno: blno });
    this.list.currentHour = task.currentHour;
    return this.done('SAVED');
  }

  private done(outcome: TaskList['outcome']): true {
    this.list.outcome = outcome;
    return true;
  }

  private mail(task_no: string, time: string): void {
    const { remark, party, followdt, targetdt, allocate_to } = this.task;
    const mail = {
      subject: remark,
      desc: remark,
      receiver_email: '',
      organizer_name: party,
      task_date: `${getFormatDt(followdt)} ${time}`,
      task_no,
      target_date: targetdt && `${getFormatDt(targetdt)} ${time}`,
    };
    void this.user.sendEmail(mail, allocate_to, 'TASK');
  }

  private addresses = (): Promise<GentblRow[]> => this.user.companyList('Task_Telegrams');

  private async tell(task: TaskForm, taskNo: string, rows: GentblRow[], news: News): Promise<void> {
    const phone = isComplaint(task) ? await this.complaint.phoneOf(task.party) : '';
    tellOfTask(this.user, task, { taskNo, rows, communication: this.complaint.communication, phone }, news);
  }

  // Closing

  close_task(): Promise<boolean> {
    const header = `Close Task-${shortened(this.held.remark)}`;
    return this.once('CLOSE', () => this.final_close_code(), {
      header,
      subHeader: 'Do you really want to close Task?',
      no: 'NO',
    });
  }

  private async final_close_code(): Promise<boolean> {
    const OTP = await this.complaint.closingCode(this.held, this.retry);
    if (OTP === undefined) return false;
    const { SNO, FOLLOWDT, COMPLAINT_NO } = this.row ?? {};
    const own = {
      sno: SNO ?? '',
      followdt: FOLLOWDT ?? '',
      action: 'CLOSE',
      type: this.user.app_type,
      complaint_no: COMPLAINT_NO ?? '',
      ...(OTP && { OTP }),
    };
    if (!(await this.accepted(this.user.close_lead(pairs(own))))) return false;
    this.task.follow_action = 'CLOSE';
    void this.tellStatus('closed');
    return this.done('CLOSED');
  }

  // Opening again

  confirmOpenTask(): Promise<boolean> {
    const question = { header: 'Confirm', message: 'Do you want to open this task?', no: 'No' };
    return this.once(
      'OPEN',
      async () => {
        this.opn_task = true;
        return (await this.mayTell(this.held)) && (await this.open_task());
      },
      this.opn_task ? undefined : question,
    );
  }

  private async open_task(): Promise<boolean> {
    const followdt = getFormatDt(this.task.followdt);
    const own = {
      lusr: this.user.varUsr,
      action: 'TASK',
      followdt,
      subadmin: 'N',
      agent_dealer: this.user.agent_dealer,
      data: JSON.stringify(this.row),
      FOLLOWTM: timeOf(this.task, this.row),
    };
    const request = this.user.open_checkin(pairs(own) + this.key.pairFor('OPEN'));
    if (!(await this.accepted(request))) return false;
    this.task.follow_action = 'TASK';
    void this.tellStatus('opened');
    return this.done('OPENED');
  }

  /**
   * Shows the server's message about a change of status, and returns whether the change was accepted. A response
   * without message and status counts as a failure.
   */
  private async accepted(request: Observable<StatusReply>): Promise<boolean> {
    const { STATUS, MESSAGE } = (await this.answer(request)) ?? {};
    if (MESSAGE) this.user.showtoast(MESSAGE);
    else if (!STATUS) this.user.internetchecker(this.retry, 'ACTION');
    return STATUS?.toLowerCase() === 'success';
  }

  private async tellStatus(status: 'closed' | 'opened'): Promise<void> {
    const { complaint_no, remark } = this.held;
    const news = statusNews(complaint_no, remark, status, this.user.varUsr);
    await this.tell(this.held, complaint_no, await this.addresses(), news);
  }
}
