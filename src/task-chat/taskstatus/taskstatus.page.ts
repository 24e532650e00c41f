import { NgTemplateOutlet } from '@angular/common';
import { Component, inject, OnInit } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonPopover } from '@ionic/angular/ion-popover';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { pairs } from '../../platform/form';
import { onNewDay, today } from '../../platform/today';
import { VisitRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { BackComponent } from '../../shared/bar/back.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { LoadingComponent } from '../../shared/loading/loading.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { NewestRequest } from '../../shared/request/newest-request';
import { Overlays } from '../../shared/picker/overlays.service';
import { Pickers } from '../../shared/picker/pickers.service';
import { hasTableRoom } from '../../shared/table/table-room';
import { CardListComponent } from './card-list/card-list.component';
import { DateRangeComponent } from '../../shared/report/date-range.component';
import { lastDay } from '../../shared/report/periods';
import { ShownUser } from './shown-user';
import { Movement, Segment, segments, StatusAnswer, StatusLists } from './status-lists';
import { StatusReports } from './status-reports';
import { closedColumns, openColumns, TaskColumn } from './task-table/task-columns';
import { TaskTableComponent } from './task-table/task-table.component';
import type { IconName } from '../../shared/controls/icons';

type ReportName = 'PDF' | 'EXCEL' | 'MAIL';

/**
 * One user's tasks of a date range in four lists: pending and closed, both of own tasks and of those given to others.
 */
@Component({
  selector: 'app-taskstatus',
  templateUrl: './taskstatus.page.html',
  styleUrl: './taskstatus.page.scss',
  imports: [
    BackComponent,
    CardListComponent,
    DateRangeComponent,
    IconButtonComponent,
    IconComponent,
    IonButtons,
    IonContent,
    IonHeader,
    IonPopover,
    IonToolbar,
    LoadingComponent,
    NetworkBannerComponent,
    NgTemplateOutlet,
    TaskTableComponent,
  ],
  providers: [NewestRequest, ShownUser, StatusReports],
})
export class TaskstatusPage implements OnInit {
  protected readonly user = inject(UserService);
  protected readonly shown = inject(ShownUser);
  protected readonly request = inject(NewestRequest);
  private readonly reports = inject(StatusReports);
  private readonly overlays = inject(Overlays);
  private readonly pickers = inject(Pickers);

  protected readonly segments = segments;
  protected readonly movements: [value: Movement, label: string][] = [
    ['M', 'Moved'],
    ['IN', 'Inactive'],
    ['ALL', 'All'],
  ];
  protected readonly reportNames: [name: ReportName, label: string, icon: IconName][] = [
    ['PDF', 'Pdf Report', 'document-text-outline'],
    ['EXCEL', 'Excel Report', 'download-outline'],
    ['MAIL', 'E-Mail', 'mail-outline'],
  ];
  protected readonly hasTableRoom = hasTableRoom;
  protected readonly openColumns = openColumns;
  protected readonly closedColumns = closedColumns;

  protected segmentval = segments[0];
  protected lists = new StatusLists();
  protected fdt = today();
  protected tdt = this.fdt;
  /**
   * Whether the date range comes from the server or from the user. While it is undefined, `getData` asks the server for
   * a range first.
   */
  private range?: 'PROPOSED' | 'CHOSEN';
  /** The date range that the rows on screen belong to. Undefined until there are any. */
  protected loaded?: { fdt: string; tdt: string };

  constructor() {
    onNewDay(() => {
      if (this.range === 'CHOSEN') return;
      this.range = undefined;
      this.getData();
    });
  }

  /** Starts with the date range that covers all of the user's tasks. */
  ngOnInit(): void {
    this.user.taskStUser = this.shown.name;
    this.getData();
    void this.shown.getUserList();
    void this.reports.getEmails();
  }

  protected get rows(): VisitRow[] {
    return this.lists[this.segmentval.shown];
  }

  protected getData(): void {
    if (!this.range) return this.askRange();
    const range = { fdt: this.fdt, tdt: this.tdt };
    const asked = this.shown.asker() + pairs({ ...range, usr: this.shown.name });
    this.request.ask(this.user.p_service<StatusAnswer>('taskStatus.php', asked), answer => {
      if (this.lists.take(answer)) this.loaded = range;
    });
  }

  private askRange(): void {
    const asked = this.shown.asker() + pairs({ usr: this.shown.name });
    const answer = this.user.p_service<{ DATA?: { MINDT: string; MAXDT: string }[] }>('taskUsrMinDt.php', asked);
    this.request.ask(answer, ({ DATA }) => {
      // The user may have chosen a date range in the meantime.
      const { MINDT, MAXDT } = DATA?.[0] ?? {};
      if (!this.range) this.setRange(MINDT || undefined, lastDay(MAXDT), 'PROPOSED');
      if (DATA !== undefined) this.getData();
    });
  }

  // Choosing what is shown

  protected setRange(fdt = this.fdt, tdt = this.tdt, range: 'PROPOSED' | 'CHOSEN' = 'CHOSEN'): void {
    [this.fdt, this.tdt] = [fdt, tdt];
    this.range = range;
  }

  protected segment(segment: Segment): void {
    this.segmentval = segment;
  }

  protected async presentPopover(event: Event): Promise<void> {
    const range = await this.pickers.days(event, this.fdt, this.tdt);
    if (!range) return;
    this.setRange(range.from, range.to);
    this.getData();
  }

  /** Removes the previous user's tasks immediately, so that they aren't shown, or mailed, under the new name. */
  protected readonly filter_usr = async (): Promise<void> => {
    if (!(await this.shown.choose(this.filter_usr))) return;
    this.lists = new StatusLists();
    this.loaded = undefined;
    this.getData();
  };

  protected async projectList(): Promise<void> {
    const picked = await this.pick('Select Project / Department', 'PARTY', this.lists.PROJECT_DATA);
    if (picked) this.lists.ofProject(picked['PARTY']);
  }

  protected async filterUser(): Promise<void> {
    const people = this.lists.people(this.segmentval).map(ENTUSR => ({ ENTUSR }));
    const picked = await this.pick('Select User', 'ENTUSR', people);
    if (picked) this.lists.ofUser(this.segmentval, picked['ENTUSR']);
  }

  private async pick(pageLabel: string, column: string, list: object[]): Promise<Record<string, string> | undefined> {
    const inputs = { list, pageLabel, colnm: '', colValue: '', cols: [column], bgrp: '' };
    return (await this.overlays.modal<Record<string, string>[]>('lists', inputs))?.[0];
  }

  protected sort({ show, id }: TaskColumn): void {
    this.lists.sort(show, this.segmentval, id ?? '');
  }

  // Opening other pages

  protected async modifyTask(task_list: VisitRow): Promise<void> {
    if (await this.pickers.task({ task_list, called_from: 'TASK_STATUS' })) this.getData();
  }

  protected async getDetCard(row: VisitRow): Promise<void> {
    if (await this.pickers.taskCard(row, this.segmentval.status)) this.getData();
  }

  protected getPerformance(): void {
    void this.user.navCtrl.navigateForward('/performance');
  }

  protected getPage(): void {
    void this.user.navCtrl.navigateForward('/productdash');
  }

  protected callFunc(name: ReportName): void {
    const range = this.loaded ?? { fdt: this.fdt, tdt: this.tdt };
    const report = { segment: this.segmentval, rows: this.rows, ...range, usernm: this.shown.name };
    if (name === 'PDF') this.reports.pdfReportCall(report);
    else if (name === 'EXCEL') void this.reports.downloadExls(report);
    else void this.reports.sendEmail(report);
  }
}
