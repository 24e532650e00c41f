import { NgTemplateOutlet } from '@angular/common';
import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonPopover } from '@ionic/angular/ion-popover';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { firstValueFrom } from 'rxjs';
import { pairs } from '../../platform/form';
import { GentblRow, StatusReply, VisitRow } from '../../session/rows';
import { SaveKey } from '../../session/save-key';
import { answerOf } from '../../shared/request/answer';
import { ComplaintSettings } from '../../shared/task/complaint-settings';
import { BackComponent } from '../../shared/bar/back.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { audienceOf, hasComplainant, tellComplainant, tellUsers } from '../../shared/task/notices';
import { Overlays } from '../../shared/picker/overlays.service';
import { Pickers } from '../../shared/picker/pickers.service';
import { ReminderLists } from '../../shared/reminders/reminder-lists';
import { SearchFieldComponent } from '../../shared/search-field/search-field.component';
import { userPictures } from '../../shared/photo/user-picture';
import { MessageBarComponent } from '../message-bar/message-bar.component';
import { complaintNews, messageNews, Said } from '../notices';
import { ChatDayGroup, ChatMessageRow, ThreadReply } from '../records';
import { ClosedFootComponent } from '../closed-foot.component';
import { MayBeLeft } from '../../shared/form/leaving';
import { SeenByComponent } from '../seen-by/seen-by.component';
import { downloadSheet } from '../../shared/report/report-file';
import { daysSince, formatDates, isReminder } from '../thread';
import { ThreadBase } from '../thread-base';
import { ThreadComponent } from '../thread/thread.component';
import { AddReminderComponent } from './add-reminder.component';
import { newReminder, newReminderMail, reminderLine } from './new-reminder';
import { TextSearch } from './text-search';

/** The chat of a task. The page that opens it puts the task's row into `chat_comp_id`. */
@Component({
  selector: 'app-chat',
  templateUrl: './chat.page.html',
  styleUrl: './chat.page.scss',
  imports: [
    AddReminderComponent,
    BackComponent,
    ClosedFootComponent,
    FormsModule,
    IconButtonComponent,
    IconComponent,
    IonContent,
    IonFooter,
    IonHeader,
    IonPopover,
    IonToolbar,
    MessageBarComponent,
    NetworkBannerComponent,
    NgTemplateOutlet,
    SearchFieldComponent,
    SeenByComponent,
    ThreadComponent,
  ],
  providers: [ComplaintSettings],
  host: { '[class.wide]': 'wide' },
})
export class ChatPage extends ThreadBase implements ViewWillEnter, ViewWillLeave {
  private readonly overlays = inject(Overlays);
  private readonly pickers = inject(Pickers);
  private readonly settings = inject(ComplaintSettings);
  protected pictures = new Map<string, string>();

  // The task
  protected handedOver: VisitRow = {};
  protected my_arr: VisitRow[] = [];
  protected task_status = 'XX';
  protected diff = 0;
  protected follow_user_show = '';
  private asked?: Promise<void>;
  /** The number of the latest request for the task. Responses to earlier ones are ignored. */
  private asks = 0;
  /** How the task's users are notified */
  private addresses?: Promise<GentblRow[]>;

  // Reminders
  protected OpenPopover = false;
  private reminders = new ReminderLists(this.user, '');
  protected remind = newReminder('', '');
  protected remindKey = new SaveKey();

  // The search
  protected searching_chat = false;
  protected searchTerm = '';
  private load_id = 0;
  private current_id = 0;
  private readonly marks = new TextSearch();
  /** Whether the thread must be reloaded after the search, for messages that arrived during it. */
  private isBehind = false;

  private Type_main: MainType[] = [];
  protected menu?: Event;
  protected readonly heading = ({ dt, days }: ChatDayGroup): string => formatDates(dt) + (days ? ` (${days})` : '');

  protected get wide(): boolean {
    return this.user.varplatform === 'core';
  }

  protected get canWrite(): boolean {
    return this.task_status !== 'CLOSE' && this.state !== 'REFUSED';
  }

  protected get taskDate(): string {
    return formatDates(this.dt);
  }

  protected get canComplain(): boolean {
    return this.handedOver.CURRENTCALL_TYPE === 'Complaint';
  }

  protected get age(): string {
    return this.diff === 0 ? '(Today)' : `(${this.diff} Days Ago)`;
  }

  // Entering and leaving

  ionViewWillEnter(): void {
    const row = this.user.chat_comp_id;
    // After a browser reload it isn't known which task was open. `replaceUrl` keeps Back from returning to this page.
    if (!row?.COMPLAINT_NO) return void this.user.navCtrl.navigateRoot('/new-task-in', { replaceUrl: true });
    this.handedOver = row;
    if (this.complaintno !== row.COMPLAINT_NO) [this.mymsgs, this.my_arr] = [[], []];
    this.complaintno = row.COMPLAINT_NO;
    this.task_status = 'XX';
    // Takes the users to notify from this row, in case the task itself can't be loaded.
    this.takeTask(row);
    void userPictures(this.user.storage).then(pictures => (this.pictures = pictures));
    this.refresh_remind();
    this.reminders = new ReminderLists(this.user, row.COMPLAINT_NO);
    this.reminders.getAllReminders();
    this.gettaskdetail();
    this.getmsg();
    this.addresses = this.askAddresses();
    if (this.isComplaint) this.settings.askAhead();
  }

  /** Makes the home page reload its counts of unread messages, whichever way the user leaves this page. */
  ionViewWillLeave(): void {
    this.user.refresh_newtask = 'Y';
  }

  /**
   * During a search the thread isn't reloaded, since that would clear the hits: this waits until the search ends. The
   * messages on screen are reported as read, in case they were loaded while the phone was locked.
   */
  protected override catchUp(): void {
    this.isBehind = this.searching_chat;
    if (this.searching_chat) void this.read_status();
    else super.catchUp();
  }

  closesByBack(): boolean {
    const wasSearching = this.searching_chat;
    if (wasSearching) this.close_chat_search();
    return wasSearching;
  }

  /** Also asks if there is an unsaved reminder, even in the closed panel. */
  override mayBeLeft(): MayBeLeft {
    return this.remind.REMARKS.trim() ? 'ask' : super.mayBeLeft();
  }

  // Loading

  protected readonly gettaskdetail = (): void => {
    this.asked = this.askTask();
  };

  private async askTask(): Promise<void> {
    const ask = ++this.asks;
    const { SNO: sno = '', COMPLAINT_NO: complaint_no } = this.handedOver;
    const asked = this.user.p_getvisitbysno(pairs({ sno, complaint_no, type: this.user.app_type }));
    const rows = await answerOf(this.user, asked, this.gettaskdetail);
    if (!rows?.length || ask !== this.asks) return;
    this.my_arr = rows;
    this.takeTask(rows[0]);
  }

  protected override takeTask(task: VisitRow): void {
    super.takeTask(task);
    this.diff = daysSince(this.dt);
    this.task_status = task.FOLLOWACTION ?? this.task_status;
    this.follow_user_show = (task.FUSER ?? '').replace(/,$/, '');
  }

  /** Uses the list stored on the device if the server doesn't respond. */
  private async askAddresses(): Promise<GentblRow[]> {
    const lists = await firstValueFrom(this.user.gettelegram('TELEGRAM CHATID')).catch(() => undefined);
    const rows = lists?.['TELEGRAM CHATID'] && lists['TASK TELEGRAM'];
    return rows?.length ? rows : this.user.companyList('Task_Telegrams');
  }

  private get isComplaint(): boolean {
    return hasComplainant(this.user, this.complaintno);
  }

  protected get writesToCustomer(): boolean {
    return audienceOf(this.user, this.complaintno, this.settings.communication) === 'complainant';
  }

  protected loadThread = () =>
    this.user.getchat<ThreadReply>(pairs({ data: JSON.stringify({ CALLNO: this.handedOver }) }));
  protected mayAnnounce = async (): Promise<boolean> => !this.isComplaint || (await this.settings.known());
  protected save = (text: string, key: string) => this.user.sendchat(text + key);

  protected override show(days: ChatDayGroup[]): void {
    this.marks.clear();
    super.show(days);
  }

  protected async announce(said: Said): Promise<void> {
    const taskNo = this.complaintno;
    // The row from the previous page may contain no users, so the notification waits for the loaded task.
    await this.asked;
    const audience = audienceOf(this.user, taskNo, this.settings.communication);
    if (audience === 'users') await this.tellTeam(said);
    else if (audience === 'complainant') {
      const [allocatedTo, phone] = [this.allocated_to, this.complainant_phno];
      if (phone) tellComplainant(this.user, { taskNo, allocatedTo, phone, text: complaintNews(this, said) });
      else this.user.showtoast('The customer has no phone number and was not told.');
    }
  }

  private tellTeam = async (said: Said): Promise<void> => {
    await this.asked;
    const { complaintno: taskNo, follow_user: names } = this;
    const texts = messageNews(this, said, this.user.tele_compname);
    tellUsers(this.user, (await this.addresses) ?? [], { taskNo, names, ...texts });
  };

  /**
   * A reply is sent together with the text that it quotes. So reminders can't be quoted if a complaint's customer is
   * notified of messages.
   */
  override quote(message: ChatMessageRow): void {
    if (!this.writesToCustomer || !isReminder(message)) super.quote(message);
    else if (this.canWrite) this.user.showtoast('The customer would read the reminder with your answer.');
  }

  // Reminders

  private refresh_remind(): void {
    this.OpenPopover = false;
    this.remind = newReminder(this.user.varUsr, this.complaintno);
    this.remindKey = new SaveKey();
  }

  /**
   * Posts a new reminder in the thread and mails it to its recipients. Only the team is notified, not a complaint's
   * customer.
   */
  protected reminderSet(message: string): void {
    const set = this.remind;
    const [line, key] = [this.newMessage(reminderLine(set)), new SaveKey()];
    const { failures } = this.user;
    const tell = async (): Promise<void> => {
      if (!(await this.post(line, key, this.tellTeam))) this.repeatLater(tell, failures);
    };
    void tell();
    void this.user.sendEmailR(newReminderMail(set, this.handedOver), set.USR_SHOW);
    this.refresh_remind();
    this.reminders.getAllReminders();
    this.user.showtoast(message);
  }

  protected openReminders(): void {
    void this.overlays.modal('reminders', { lists: this.reminders });
  }

  // The search

  search_chat(): void {
    this.searching_chat = true;
    setTimeout(() => document.querySelector<HTMLInputElement>('app-chat input[type="search"]')?.focus());
  }

  searchOnChat(term: string): void {
    this.searchTerm = term;
    const thread = this.thread();
    if (!term.trim() || !thread) return this.marks.clear();
    thread.complete();
    this.load_id = this.current_id = this.marks.mark(thread.element, term);
    this.marks.show(this.load_id);
  }

  search_up(): void {
    (document.activeElement as HTMLElement | null)?.blur();
    this.scrollToText(this.current_id > 1 ? this.current_id - 1 : this.load_id);
  }

  search_down(): void {
    this.scrollToText(this.current_id < this.load_id ? this.current_id + 1 : 1);
  }

  private scrollToText(match: number): void {
    if (this.marks.show(match)) this.current_id = match;
    else this.user.showtoast('Not Found');
  }

  close_chat_search(): void {
    this.searchOnChat('');
    this.searching_chat = false;
    if (this.isBehind) this.catchUp();
  }

  // The task's actions

  async createNewTask2(row: VisitRow): Promise<void> {
    const result = await this.pickers.task({
      task_list: row,
      called_from: 'ALL',
      page_from: 'CHAT',
      mayEnd: () => this.mayBeLeft(),
    });
    if (!result?.outcome) return;
    this.gettaskdetail();
    if (result.outcome !== 'CLOSED') return;
    this.task_status = 'CLOSE';
    // Discards the unsent message and reminder, as the user has agreed to before closing the task.
    this.write('');
    this.refresh_remind();
    this.user.navCtrl.back();
  }

  async MainTyp(): Promise<void> {
    const request = this.user.servicecall<StatusReply & { DATA?: MainType[] }>(
      this.user.getvarParam(),
      `${this.user.varUrl}main_typ.php`,
    );
    const { DATA } = (await answerOf(this.user, request)) ?? {};
    // If the user has opened another chat by now, this list would seem to belong to it.
    if (DATA === undefined || this.page.destroyed) return;
    if (DATA?.length) this.Type_main = DATA;
    const picked = await this.overlays.modal<MainType[]>('lists', {
      list: this.Type_main,
      pageLabel: 'Select MAINTYPE',
    });
    if (picked?.length) await this.Product_typ(picked[0].FIELDNM);
  }

  private async Product_typ(product_typ: string): Promise<void> {
    const list = { product_typ, compno: this.complaintno, usr: this.handedOver.USR };
    await this.overlays.modal('complaint-form', { list });
  }

  task_xls(): void {
    const rows = JSON.stringify([this.handedOver]);
    void downloadSheet(this.user, this.user.register_excel(rows, '', 'DATEWISE', '', '', ''));
  }
}

interface MainType {
  FIELDNM: string;
}
