import { Component, computed, inject, OnInit, signal } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonPopover } from '@ionic/angular/ion-popover';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { defer, switchMap } from 'rxjs';
import { getFormatDt, onlyMonth, readDate } from '../../platform/dates';
import { sort_data } from '../../platform/rows';
import { onNewDay, today } from '../../platform/today';
import { isShown } from '../../platform/windows';
import type { GentblRow, VisitListsReply } from '../../session/rows/common';
import type { VisitRow } from '../../session/rows/visits';
import { UserService } from '../../session/user/user.service';
import { AfterLogin } from '../../shared/login/after-login';
import { answerOf } from '../../shared/request/answer';
import { FieldComponent } from '../../shared/controls/field.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { LoadingComponent } from '../../shared/loading/loading.component';
import { LongTextComponent } from '../../shared/table/long-text.component';
import { MarkDirective } from '../../shared/table/mark.directive';
import { matchRows } from '../../shared/table/match-rows';
import { MoreRowsComponent, pagesOf } from '../../shared/table/more-rows.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { NewestRequest } from '../../shared/request/newest-request';
import { Overlays } from '../../shared/picker/overlays.service';
import { Period, thisDay } from '../../shared/report/periods';
import { Pickers } from '../../shared/picker/pickers.service';
import { SearchFieldComponent } from '../../shared/search-field/search-field.component';
import { copiedUsers } from '../../shared/task/stored-task';
import { hasTableRoom } from '../../shared/table/table-room';
import { ChosenPeriod, PeriodChoice } from '../period-choice';
import { PickedNames, pickNames } from '../pick-names';
import { moreActions, periodStates } from './console-choices';
import { ConsoleReports, Covered } from './console-reports';

const searched = ['ALLOCATE_TO', 'REMARKS', 'PARTY', 'DT'];
function yesterday(): string {
  const day = readDate(today());
  return getFormatDt(day.setDate(day.getDate() - 1));
}

/** Lists the visits or tasks in a period, of all users whom the user may see, with filters and reports. */
@Component({
  selector: 'app-vstconsole',
  templateUrl: './vstconsole.page.html',
  styleUrl: './vstconsole.page.scss',
  imports: [
    FieldComponent,
    IconButtonComponent,
    IconComponent,
    IonContent,
    IonHeader,
    IonPopover,
    IonToolbar,
    LoadingComponent,
    LongTextComponent,
    MarkDirective,
    MoreRowsComponent,
    NetworkBannerComponent,
    SearchFieldComponent,
  ],
  providers: [ConsoleReports, NewestRequest],
})
export class VstconsolePage implements OnInit, ViewWillEnter, Covered {
  protected readonly user = inject(UserService);
  protected readonly request = inject(NewestRequest);
  private readonly reports = inject(ConsoleReports);
  private readonly overlays = inject(Overlays);
  private readonly pickers = inject(Pickers);
  private readonly periods = inject(PeriodChoice);
  private readonly afterLogin = inject(AfterLogin);
  protected readonly hasTableRoom = hasTableRoom;
  protected readonly copiedUsers = copiedUsers;
  protected readonly ofTasks = this.user.app_type === 'TASK';
  protected readonly ofProjects = this.user.app_type === 'PROJECT';
  protected readonly actions = moreActions(this.user.app_type, this.user.agent_dealer === 'ADMIN');
  protected readonly showsReceiver = ['PROJECT', 'COMPLAINT', 'TASK'].includes(this.user.app_type);

  // The period and the filters, which also apply to the reports
  curstatus = 'ALL';
  shwfdt = yesterday();
  shwtdt = today();
  /** Whether the user has picked the period. Otherwise, it moves on with the date. */
  private isPicked = false;
  usernm = '';
  private userColumn?: 'USR' | 'ALLOCATE_TO';
  calltypefltr = '';
  followupfltr = '';
  filterType: Covered['filterType'] = '';
  fltrname = '';
  hide_end_of_day = '';
  /** The day in whose month the user picks a week. */
  private dt = this.shwtdt;

  /** The period and the filters of the last request. */
  private asked = '';
  // The loaded rows, and those of them that are shown
  private grdData1: VisitRow[] = [];
  protected readonly grdData = signal<VisitRow[] | undefined>(undefined);
  protected readonly pages = pagesOf(computed(() => this.grdData() ?? []));
  protected srchTerm = '';
  protected sortbool = false;

  private currentcalltype: GentblRow[] = [];
  private followList: GentblRow[] = [];

  constructor() {
    onNewDay(() => this.moveOn());
  }

  ngOnInit(): void {
    void this.loadChoices();
    if (this.ofProjects) {
      this.user.p_service<GentblRow[]>('projectlist.php').subscribe({
        next: rows => rows?.length && (this.currentcalltype = rows),
        error: () => undefined,
      });
    }
    const hidden = 'HIDE END OF DAY';
    this.user.selectdata_parameter('', hidden).subscribe({
      next: answer => (this.hide_end_of_day = answer?.[0]?.[hidden]?.[0]?.NAME ?? ''),
      error: () => undefined,
    });
  }

  /** Loads the newest entries each time the page is entered. The filters stay. */
  ionViewWillEnter(): void {
    this.myngoninit();
  }

  private readonly loadChoices = async (): Promise<void> => {
    const answer = await answerOf(this.user, this.user.p_service<VisitListsReply>('markVstList.php'), this.loadChoices);
    if (!this.ofProjects) this.currentcalltype = answer?.CURRENT_CALL_TYPE ?? [];
    this.followList = answer?.FOLLOWUP ?? [];
  };

  // Loading

  private myngoninit(): void {
    this.curstatus = 'ALL';
    this.dt = today();
    this.show({ from: yesterday(), to: this.dt }, false);
  }

  /** Moves the period on to the new day. A hidden page doesn't need this, as it loads everything when it is entered. */
  private moveOn(): void {
    if (this.isPicked || !isShown('vstconsole')) return;
    if (this.curstatus === 'DAY') this.curday();
    else this.myngoninit();
  }

  private show({ from, to }: Period, isPicked = true): void {
    [this.shwfdt, this.shwtdt] = [from, to];
    this.isPicked = isPicked;
    this.callData();
  }

  private readonly callData = (): void => {
    const { user } = this;
    const [fdt, tdt] = [getFormatDt(this.shwfdt), getFormatDt(this.shwtdt)];
    const visituser = user.agent_dealer === 'ADMIN' ? 'ALL' : user.varUsr;
    const { calltypefltr, followupfltr } = this;
    const asked = [fdt, tdt, calltypefltr, followupfltr].join();
    // The heading already names the new period. If the request fails, the previous rows must not stay below it.
    if (asked !== this.asked) {
      this.grdData1 = [];
      this.grdData.set(undefined);
    }
    this.asked = asked;
    // The request of a leader includes the team, which has to be known first.
    const team = defer(() => this.afterLogin.knowsTeam(this.callData));
    const visits = team.pipe(
      switchMap(() => user.visitData(fdt, tdt, visituser, 'REGULAR', calltypefltr, followupfltr)),
    );
    this.request.ask(visits, answer => {
      this.grdData1 = answer?.VISITS ?? [];
      this.sortbool = false;
      this.showUser();
    });
  };

  // The period

  protected async choosePeriod(): Promise<void> {
    const state = await this.periods.pick('Period', periodStates, this.curstatus);
    if (!state) return;
    if (state === 'ALL') this.myngoninit();
    else if (state === 'DAY') this.curday();
    else if (state === 'WEEK') this.take(state, await this.periods.partOf(onlyMonth(this.dt)));
    else this.take(state, await this.periods.month(onlyMonth(this.dt)));
  }

  private curday(): void {
    this.curstatus = 'DAY';
    this.user.selMonth = onlyMonth(today());
    this.show(thisDay(), false);
  }

  private take(state: string, period?: ChosenPeriod): void {
    this.curstatus = state;
    if (!period) return;
    this.user.selMonth = period.month;
    this.show(period);
  }

  protected async openCalendar(end: 'from' | 'to'): Promise<void> {
    const value = end === 'from' ? this.shwfdt : this.shwtdt;
    const option = { from: this.user.startdate, to: this.user.enddate, value };
    const day = await this.overlays.modal<string>('calendar', { option });
    if (!day) return;
    if (end === 'from') this.dt = day;
    this.show({ from: end === 'from' ? day : this.shwfdt, to: day });
  }

  protected async presentPopover(event: Event): Promise<void> {
    const range = await this.pickers.days(event, this.shwfdt, this.shwtdt);
    if (range) this.show(range);
  }

  // Filters: by call type or by follow-up, never both

  private async callctype(): Promise<void> {
    const picked = await pickNames(this.pickers, 'CALLLIST_FILTER', this.currentcalltype);
    if (!picked) return;
    this.user.currentcalltype = picked.data;
    this.setFilter('CALLTYPE', picked);
  }

  private async followType(): Promise<void> {
    const picked = await pickNames(this.pickers, 'FOLLOWLIST_FILTER', this.followList);
    if (!picked) return;
    this.user.followupfilter = picked.data;
    this.setFilter('FOLLOWUP', picked);
  }

  private setFilter(filterType: 'CALLTYPE' | 'FOLLOWUP', { data, data1 }: PickedNames): void {
    const byTag = filterType === 'CALLTYPE';
    this.calltypefltr = byTag ? data : '';
    this.followupfltr = byTag ? '' : data;
    this.filterType = filterType;
    this.fltrname = `( ${data1} )`;
    this.myngoninit();
  }

  protected clear(): void {
    this.userColumn = undefined;
    this.usernm = this.fltrname = this.filterType = this.followupfltr = this.calltypefltr = '';
    this.myngoninit();
  }

  protected async filter_usr(column: 'USR' | 'ALLOCATE_TO'): Promise<void> {
    const picked = await this.pickers.userName(this.grdData1.map(row => row[column]));
    if (picked === undefined) return;
    [this.usernm, this.userColumn] = [picked, column];
    this.showUser();
  }

  /** Shows the rows of the chosen user, whom the heading names. The choice also applies to another period or order. */
  private showUser(): void {
    const { usernm, userColumn } = this;
    this.srchTerm = '';
    this.grdData.set(userColumn ? this.grdData1.filter(row => (row[userColumn] ?? '') === usernm) : this.grdData1);
  }

  /** Searches all loaded rows, which ends the choice of a user. */
  protected filter_task(term: string): void {
    this.srchTerm = term;
    this.usernm = '';
    this.userColumn = undefined;
    // Without loaded rows, the page would say that nothing matches.
    if (this.grdData()) this.grdData.set(matchRows(this.grdData1, searched, term));
  }

  protected sort(): void {
    this.sortbool = !this.sortbool;
    this.grdData1 = [...sort_data(this.grdData1, 'DT', 'date', this.sortbool)];
    this.showUser();
  }

  // Opening other pages

  /** Called within the tap, since some reports open a window, which browsers would block later. */
  protected opnMore(action: string): void {
    if (action === 'CALL') void this.callctype();
    else if (action === 'FOLLOWUP') void this.followType();
    else if (action === 'USER') void this.filter_usr('USR');
    else if (action === 'DATEWISE') this.openDatewise();
    else void this.reports.run(action, this);
  }

  private openDatewise(): void {
    const { calltypefltr, followupfltr } = this;
    this.user.anlyfdt = this.shwfdt;
    this.user.anlytdt = this.shwtdt;
    void this.user.navCtrl.navigateForward('/userwiserprt', { state: { calltypefltr, followupfltr } });
  }

  protected openLocations(): void {
    this.user.partytype = 'WHATSAPP_INFO';
    void this.user.navCtrl.navigateForward('/partylist', { state: { partytype: 'WHATSAPP_INFO' } });
  }

  protected async modifyTask(task_list: VisitRow): Promise<void> {
    if (await this.pickers.task({ task_list, called_from: 'TASK_REPORT' })) this.callData();
  }

  protected inSentence = (text?: string | null): string =>
    (text ?? '').charAt(0).toUpperCase() + (text ?? '').slice(1).toLowerCase();
}
