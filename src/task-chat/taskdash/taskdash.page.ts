import { Component, inject, OnInit } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { getFormatDt_s } from '../../platform/dates';
import { pairs } from '../../platform/form';
import { onNewDay, today } from '../../platform/today';
import { UserService } from '../../session/user/user.service';
import { BackComponent } from '../../shared/bar/back.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { DateRangeComponent } from '../../shared/report/date-range.component';
import { NewestRequest } from '../../shared/request/newest-request';
import { hasTableRoom } from '../../shared/table/table-room';
import { ShownUser } from '../taskstatus/shown-user';
import { CountsComponent } from './counts/counts.component';
import { cards, closedTasks, CountCell, summary, summaryPdf, TaskCountRow, userOf } from './task-counts';

/**
 * Counts a user's tasks, messages and reminders in a date range. Administrators can also see a summary of all users.
 */
@Component({
  selector: 'app-taskdash',
  templateUrl: './taskdash.page.html',
  styleUrl: './taskdash.page.scss',
  imports: [
    BackComponent,
    CountsComponent,
    DateRangeComponent,
    IconButtonComponent,
    IonButtons,
    IonContent,
    IonHeader,
    IonToolbar,
    NetworkBannerComponent,
  ],
  providers: [NewestRequest, ShownUser],
})
export class TaskdashPage implements OnInit {
  protected readonly user = inject(UserService);
  protected readonly shown = inject(ShownUser);
  protected readonly request = inject(NewestRequest);
  protected readonly cards = cards;
  protected readonly closedTasks = closedTasks;
  protected readonly summary = summary;
  protected readonly userOf = userOf;
  protected readonly hasTableRoom = hasTableRoom;

  protected fdt = today();
  protected tdt = today();
  /** The date range that the counts on screen belong to. */
  protected counted = { fdt: this.fdt, tdt: this.tdt };
  protected COUNTS_DATA: TaskCountRow[] = [];
  protected showSumm = false;
  protected lastread_status = '';

  constructor() {
    onNewDay(ended => this.newDay(ended));
  }

  /** Moves the dates that were set to today on to the new day. */
  private newDay(ended: string): void {
    if (this.fdt === ended) this.fdt = today();
    if (this.tdt === ended) this.tdt = today();
    if (this.showSumm) this.getSummary();
    else this.getData();
  }

  ngOnInit(): void {
    this.getData();
    void this.shown.getUserList();
  }

  protected getData(): void {
    this.showSumm = false;
    this.load('taskDashboard.php', { usr: this.shown.name });
  }

  protected getSummary(): void {
    this.showSumm = true;
    this.load('taskDashAll.php');
  }

  private load(script: string, whose = {}): void {
    const range = { fdt: this.fdt, tdt: this.tdt };
    const asked = this.shown.asker() + pairs({ ...range, ...whose });
    this.request.ask(this.user.p_service<{ COUNTS_DATA?: TaskCountRow[] }>(script, asked), ({ COUNTS_DATA }) => {
      if (COUNTS_DATA === undefined) return;
      this.COUNTS_DATA = COUNTS_DATA ?? [];
      this.counted = range;
      this.lastread_status = '';
      if (this.COUNTS_DATA.length) this.showLastRead(this.COUNTS_DATA[0]);
    });
  }

  protected showLastRead(row: TaskCountRow): void {
    this.lastread_status = `${userOf(row)} on ${row.LAST_READ_DT}`;
  }

  /** Removes the previous user's counts immediately, so that they aren't shown under the new name. */
  protected readonly filter_usr = async (): Promise<void> => {
    if (!(await this.shown.choose(this.filter_usr))) return;
    this.COUNTS_DATA = [];
    this.lastread_status = '';
    this.getData();
  };

  protected openTasks(row: TaskCountRow, { code, tasks }: CountCell): void {
    if (!code || !tasks) return;
    this.user.taskDashData = row[tasks] ?? [];
    this.user.taskDashType = code;
    void this.user.navCtrl.navigateForward('/taskdash-det');
  }

  protected printSummary(): void {
    void this.user.jspdf_download(summaryPdf(this.COUNTS_DATA, this.counted.fdt, this.counted.tdt));
  }

  /** "05-JAN to 07-JAN" */
  protected get range(): string {
    return `${this.firstDay} to ${getFormatDt_s(this.counted.tdt)}`;
  }
  protected get firstDay(): string {
    return getFormatDt_s(this.counted.fdt);
  }
}
