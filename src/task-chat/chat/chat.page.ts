import { NgTemplateOutlet } from '@angular/common';
import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonPopover } from '@ionic/angular/ion-popover';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { firstValueFrom, Observable } from 'rxjs';
import { pairs } from '../../platform/form';
import { GentblRow, StatusReply, VisitRow } from '../../session/rows';
import { answerOf } from '../../shared/answer';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { audienceOf, tellComplainant, tellUsers } from '../../shared/notices';
import { Overlays } from '../../shared/overlays.service';
import { Pickers } from '../../shared/pickers.service';
import { ReminderLists } from '../../shared/reminders/reminder-lists';
import { SearchFieldComponent } from '../../shared/search-field/search-field.component';
import { userPictures } from '../../shared/user-picture';
import { MessageBarComponent } from '../message-bar/message-bar.component';
import { complaintNews, messageNews, Said } from '../notices';
import { ChatDayGroup } from '../records';
import { SeenByComponent } from '../seen-by/seen-by.component';
import { downloadSheet } from '../../shared/report-file';
import { daysSince, formatDates } from '../thread';
import { ThreadBase } from '../thread-base';
import { ThreadComponent } from '../thread/thread.component';
import { AddReminderComponent } from './add-reminder.component';
import { newReminder, newReminderMail, reminderLine } from './new-reminder';
import { savedColumns } from './task-modal';
import { TextSearch } from './text-search';

/** The chat of the task whose row the opener put into `chat_comp_id`. */
@Component({
  selector: 'app-chat',
  templateUrl: './chat.page.html',
  styleUrl: './chat.page.scss',
  imports: [
    AddReminderComponent,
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
  host: { '[class.wide]': 'wide' },
})
export class ChatPage extends ThreadBase implements ViewWillEnter, ViewWillLeave {
  private readonly overlays = inject(Overlays);
  private readonly pickers = inject(Pickers);
  protected pictures = new Map<string, string>();

  // The task
  protected handedOver: VisitRow = {};
  protected my_arr: VisitRow[] = [];
  protected task_status = 'XX';
  protected diff = 0;
  protected follow_user_show = '';
  private communication = 'YES';

  // Reminders
  protected OpenPopover = false;
  private reminders = new ReminderLists(this.user, '');
  protected remind = newReminder('', '');

  // The search
  protected searching_chat = false;
  protected searchTerm = '';
  private load_id = 0;
  private current_id = 0;
  private readonly marks = new TextSearch();

  private Type_main: MainType[] = [];
  protected menu?: Event;
  protected readonly heading = ({ dt, days }: ChatDayGroup): string => formatDates(dt) + (days ? ` (${days})` : '');

  protected get wide(): boolean {
    return this.user.varplatform === 'core';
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

  ionViewWillEnter(): void {
    const row = this.user.chat_comp_id;
    // The browser reloaded the page: nobody says which task it was.
    if (!row?.COMPLAINT_NO) return void this.user.navCtrl.navigateRoot('/new-task-in');
    this.handedOver = row;
    if (this.complaintno !== row.COMPLAINT_NO) this.mymsgs = [];
    this.complaintno = row.COMPLAINT_NO;
    // Who hears of a message, should the task's own row not come.
    this.takeTask(row);
    void userPictures(this.user.storage).then(pictures => (this.pictures = pictures));
    this.refresh_remind();
    this.reminders = new ReminderLists(this.user, row.COMPLAINT_NO);
    this.reminders.getAllReminders();
    void this.gettaskdetail();
    this.getmsg();
    void this.loadNoticeSettings();
    void this.loadCommunication();
  }

  private async gettaskdetail(): Promise<void> {
    const { SNO: sno = '', COMPLAINT_NO: complaint_no } = this.handedOver;
    const asked = pairs({ sno, complaint_no, type: this.user.app_type });
    const rows = await firstValueFrom(this.user.p_getvisitbysno(asked)).catch(() => null);
    if (!rows?.length) return;
    this.my_arr = rows;
    const [task] = rows;
    this.takeTask(task);
    this.diff = daysSince(this.dt);
    this.task_status = task.FOLLOWACTION ?? '';
    this.follow_user_show = withoutComma(task.FUSER ?? '');
  }

  private async loadNoticeSettings(): Promise<void> {
    const lists = await answerOf(this.user, this.user.gettelegram('TELEGRAM CHATID'), () => this.loadNoticeSettings());
    const rows = lists?.['TELEGRAM CHATID'] && lists['TASK TELEGRAM'];
    if (rows?.length) this.telegram_task = rows;
  }

  private async loadCommunication(): Promise<void> {
    const asked = this.user.get_gentfield<GentblRow[]>(pairs({ type: 'COMMUNICATION_Y_N' }));
    const [setting] = (await firstValueFrom(asked).catch(() => null)) ?? [];
    this.communication = setting?.NAME ?? this.communication;
  }

  protected loadThread = (): Observable<unknown> =>
    this.user.getchat(pairs({ data: JSON.stringify({ CALLNO: this.handedOver }) }));
  protected refused = (): void => undefined;
  protected save = (text: string, key: string) => this.user.sendchat(text + key);

  protected override show(days: ChatDayGroup[]): void {
    this.marks.clear();
    super.show(days);
  }

  protected announce(said: Said): void {
    const taskNo = this.complaintno;
    const audience = audienceOf(taskNo, this.communication);
    if (audience === 'users') {
      const texts = messageNews(this, said, this.user.tele_compname);
      tellUsers(this.user, this.telegram_task, { taskNo, names: this.follow_user, ...texts });
    } else if (audience === 'complainant') {
      const [allocatedTo, phone] = [this.allocated_to, this.complainant_phno];
      tellComplainant(this.user, { taskNo, allocatedTo, phone, text: complaintNews(this, said) });
    }
  }

  // Reminders

  private refresh_remind(): void {
    this.OpenPopover = false;
    this.remind = newReminder(this.user.varUsr, this.complaintno);
  }

  /** A new reminder is told in the thread, like any message, and mailed to whom it is for. */
  protected reminderSet(message: string): void {
    const set = this.remind;
    this.msg = reminderLine(set);
    void this.sendmsg();
    void this.user.sendEmailR(newReminderMail(set, this.handedOver), set.USR_SHOW);
    this.refresh_remind();
    this.reminders.getAllReminders();
    this.user.showtoast(message);
  }

  protected openReminders(): void {
    void this.overlays.modal('reminders', { lists: this.reminders });
  }

  goback(): void {
    this.user.refresh_newtask = 'Y';
    this.user.navCtrl.back();
  }

  /** The phone's own way back, and any other, leaves read messages behind, too. */
  ionViewWillLeave(): void {
    this.user.refresh_newtask = 'Y';
  }

  // The search

  search_chat(): void {
    this.searching_chat = true;
    setTimeout(() => document.querySelector<HTMLInputElement>('app-chat input[type="search"]')?.focus());
  }

  searchOnChat(term: string): void {
    this.searchTerm = term;
    const thread = this.thread();
    if (!term || !thread) return this.marks.clear();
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
  }

  // The task's actions

  async createNewTask2(row: VisitRow): Promise<void> {
    const result = await this.pickers.task({ task_list: row, called_from: 'ALL', page_from: 'CHAT' });
    if (!result) return;
    const { task_list = {}, tasks_grid } = result;
    if (task_list.FOLLOWACTION === 'CLOSE') {
      this.task_status = 'CLOSE';
      this.goback();
    } else if (tasks_grid) {
      Object.assign(this.my_arr[0], savedColumns(tasks_grid));
      this.allocated_to = tasks_grid.allocate;
      this.remarks = tasks_grid.description;
      this.follow_user_show = withoutComma(tasks_grid.followup);
    } else if (task_list.FOLLOWACTION === 'TASK') {
      const { FOLLOWACTION, FOLLOWUPDT, DD } = task_list;
      Object.assign(this.my_arr[0], { FOLLOWACTION, FOLLOWUPDT, FOLLOWDT: FOLLOWUPDT, DD });
      this.task_status = 'TASK';
    }
  }

  async MainTyp(): Promise<void> {
    const request = this.user.servicecall<StatusReply & { DATA?: MainType[] }>(
      this.user.getvarParam(),
      `${this.user.varUrl}main_typ.php`,
    );
    const { DATA } = (await firstValueFrom(request).catch(() => null)) ?? {};
    if (!DATA) return;
    if (DATA.length) this.Type_main = DATA;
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

const withoutComma = (names: string): string => names.replace(/,$/, '');

interface MainType {
  FIELDNM: string;
}
