import { NgTemplateOutlet } from '@angular/common';
import { Component, inject, OnInit } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { catchError, defer, delay, of, switchMap } from 'rxjs';
import { getFormatDt, onlyMonth, readDate } from '../../platform/dates';
import { filled, stamp } from '../../platform/form';
import { onNewDay, today } from '../../platform/today';
import { isShown } from '../../platform/windows';
import type { AnalysisDateRow, AnalysisReply, AnalysisUserRow } from '../../session/rows/analysis';
import type { ErrocrRow } from '../../session/rows/common';
import type { VisitRow } from '../../session/rows/visits';
import { UserService } from '../../session/user/user.service';
import { AfterLogin } from '../../shared/login/after-login';
import { ChartComponent, ChartData } from '../../shared/chart/chart.component';
import { FieldComponent } from '../../shared/controls/field.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { LoadingComponent } from '../../shared/loading/loading.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { NewestRequest } from '../../shared/request/newest-request';
import { openAnalysis } from '../../shared/report/open-analysis';
import { Overlays } from '../../shared/picker/overlays.service';
import { thisDay } from '../../shared/report/periods';
import { Pickers } from '../../shared/picker/pickers.service';
import type { AnalysisOptionResult } from '../../shared/popover/options/analysis-options.component';
import { barColours } from '../colours';
import { ChosenPeriod, PeriodChoice } from '../period-choice';
import { pickNames } from '../pick-names';
import { AnalysisRows, sumOf } from './analysis-rows';
import { CountLine, CountTableComponent } from './count-table.component';

const segments = [
  { value: 'MYTASK', label: 'My Task' },
  { value: 'ALLOCATION', label: 'My Allocation' },
  { value: 'CC', label: 'My CC' },
];
const captions = { NO: '', DAY: 'Day', WEEK: 'Week', MONTH: 'Month' };

/** Shows how many entries each user has in a period. The bars, the days and the totals open the lists of entries. */
@Component({
  selector: 'app-vodash',
  templateUrl: './vodash.page.html',
  styleUrl: './vodash.page.scss',
  imports: [
    ChartComponent,
    CountTableComponent,
    FieldComponent,
    IconButtonComponent,
    IconComponent,
    IonContent,
    IonHeader,
    IonToolbar,
    LoadingComponent,
    NetworkBannerComponent,
    NgTemplateOutlet,
  ],
  providers: [NewestRequest],
})
export class VodashPage implements OnInit, ViewWillEnter {
  protected readonly user = inject(UserService);
  protected readonly request = inject(NewestRequest);
  private readonly overlays = inject(Overlays);
  private readonly pickers = inject(Pickers);
  private readonly periods = inject(PeriodChoice);
  private readonly afterLogin = inject(AfterLogin);
  protected readonly segments = segments;
  protected readonly captions = captions;

  // The request
  protected fdt = today();
  protected tdt = today();
  /** The ends of the period that move on with the date. An end that the user has picked stays. */
  private ofToday: ('fdt' | 'tdt')[] = ['tdt'];
  protected curstatus: keyof typeof captions = 'NO';
  protected seg_val = 'MYTASK';
  protected task_mode = 'OPENED';
  private task_instance = 'SINGLE';
  private calltypefltr = '';
  private followupfltr = '';
  protected fltrname = '';

  // The response
  protected rows = new AnalysisRows();
  protected grpData: AnalysisUserRow[] = [];
  protected userLines: CountLine[] = [];
  protected chart?: ChartData;

  // The user's choice, and its entries
  protected filter_usr = '';
  protected shwUser = '';
  protected dtTblData: AnalysisDateRow[] = [];
  protected dateLines: CountLine[] = [];
  protected totalCnt = 0;
  protected showgriddt = '';
  private headclr = '';

  constructor() {
    onNewDay(() => this.moveOn());
  }

  /** Starts with the period from the user's earliest record until today. */
  ngOnInit(): void {
    // Loads the chart library while the server prepares the response, since each analysis begins with a chart.
    void import('../../shared/chart/chart-kit').catch(() => undefined);
    if (this.ofTasks) this.curstatus = 'DAY';
    this.setPeriod({ ...thisDay(), month: onlyMonth(today()) });
    const { varUsr: LLUSR, varComp: COMPNM } = this.user;
    const earliest = this.user
      .p_service<{ DATA?: { MINDT?: string }[] }>('taskUsrMinDt.php', filled({ LLUSR, COMPNM, usr: LLUSR }))
      // If this request fails, the period begins today.
      .pipe(catchError(() => of(null)));
    this.request.ask(earliest, answer => {
      const first = answer?.DATA?.[0]?.MINDT;
      if (first) this.fdt = getFormatDt(first);
      this.callWeb();
    });
  }

  /** Updates the page after the user has changed tasks or collected feedback in a list that was opened from here. */
  ionViewWillEnter(): void {
    const { rating, rating_complaint, refreshanalysis } = this.user;
    if (rating_complaint && rating && rating !== '0') {
      for (const row of this.rows.visits) if (row.COMPLAINT_BLNO === rating_complaint) row.FEEDBACK = rating;
      this.user.rating = '0';
      this.user.rating_complaint = '';
    }
    if (refreshanalysis !== 'YES') return;
    this.user.refreshanalysis = 'NO';
    this.callWeb();
  }

  protected get ofTasks(): boolean {
    return this.user.app_type === 'TASK';
  }
  protected get isAdmin(): boolean {
    return this.user.agent_dealer === 'ADMIN';
  }
  protected get leads(): boolean {
    return this.isAdmin || ['Y', 'ADMIN'].includes(this.user.SUBADMINYN);
  }

  // Loading

  protected readonly callWeb = (): void => {
    if (readDate(this.fdt) > readDate(this.tdt)) return;
    this.take({});
    const { user } = this;
    // The request of a leader includes the team, which has to be known first.
    const team = defer(() => this.afterLogin.knowsTeam(this.callWeb));
    const analysis = team.pipe(
      switchMap(() => user.p_service<AnalysisReply | ErrocrRow[]>('dashboard_vpfo_complaint.php', this.asked())),
      // Parsing a hundred thousand rows blocks the page. The delay lets it handle the taps made meanwhile first.
      delay(0),
    );
    this.request.ask(analysis, answer => {
      if (Array.isArray(answer)) {
        if (answer[0]?.errocr === 'error') user.showtoast(answer[0].message ?? '');
      } else if (answer?.STATUS === 'success') {
        this.take(answer);
        if (!this.rows.visits.length) user.showtoast('Analysis data not found.');
      }
    });
  };

  private asked(): string {
    const { user } = this;
    return (
      filled({
        subadmin: user.SUBADMINYN,
        subusers: user.SUBUSERS,
        LLUSR: user.varUsr,
        COMPNM: user.varComp,
        visituser: this.isAdmin ? 'ALL' : user.varUsr,
        fdt: this.fdt,
        tdt: this.tdt,
      }) +
      stamp() +
      filled({
        complaint: user.app_type,
        calltypefltr: this.calltypefltr,
        followupfltr: this.followupfltr,
        partytypefltr: '',
        chatallowed: user.chatallowed,
        segment_val: this.seg_val,
        task_mode: this.task_mode,
        task_instance: this.task_instance,
        feedback_allowed: user.feedback_allowed,
        book_data: user.filter_gentbl('END DAY ORDER FIELDS')[0]?.NAME === 'Y' ? 'Y' : '',
      })
    );
  }

  private take(answer: AnalysisReply): void {
    const given = this.ofTasks && this.seg_val === 'ALLOCATION';
    this.rows = new AnalysisRows(answer, given ? 'ALLOCATE_TO' : 'USR');
    this.user.vstGrid = this.rows.visits;
    this.user.usrDtData = answer.DATEUSRWISECOUNT ?? [];
    const { users, visits } = this.rows;
    this.chart = visits.length && users.length ? this.chartOf(users) : undefined;
    this.showUsers(users);
    this.fltrDtData(users[0]?.FDO ?? '', '');
  }

  private chartOf(users: AnalysisUserRow[]): ChartData {
    const data = users.map(({ CNT }) => Number(CNT));
    const labels = users.map(({ FDO }) => FDO);
    return { kind: 'bar', labels, series: [{ label: 'No. of Tasks', data, ...barColours(users.length) }] };
  }

  private showUsers(users: AnalysisUserRow[]): void {
    this.grpData = users;
    this.userLines = users.map(({ FDO, CNT }) => ({ name: FDO, count: CNT }));
  }

  // From a count to its entries

  protected openBar(index: number): void {
    const { FDO } = this.rows.users[index];
    this.headclr = barColours(index + 1).colour[index];
    this.fltrDtData(FDO, 'GRAPH');
  }

  /** Chooses a user. With a `code`, for a tap on a bar or on the total of the days, also opens the user's entries. */
  protected fltrDtData(user: string, code: '' | 'GRAPH' | 'GRIDTOTAL'): void {
    this.shwUser = user;
    this.dtTblData = this.rows.daysOf(user);
    this.dateLines = this.dtTblData.map(({ FMTDT, CNT }) => ({ name: FMTDT, count: CNT }));
    this.totalCnt = sumOf(this.dtTblData);
    if (!code) return;
    if (!navigator.onLine) return this.user.internetchecker();
    this.openList(this.rows.visitsOf(user), user);
  }

  protected fltrVstData({ FDO, FMTDT }: AnalysisDateRow): void {
    this.showgriddt = FMTDT;
    const ofDay = this.rows.visitsOf(FDO).filter(({ DT }) => DT === FMTDT);
    const rows = this.ofTasks ? ofDay.filter(({ SNO, MIN_SNO }) => SNO === MIN_SNO) : ofDay;
    this.openList(rows, FDO, FMTDT);
  }

  protected shwAll(): void {
    this.openList(this.rows.visits, 'ALL');
  }

  private openList(rows: VisitRow[], usr: string, day?: string): void {
    openAnalysis(this.user, {
      rows,
      usr,
      day,
      colour: usr === 'ALL' ? '' : this.headclr,
      period: { from: this.fdt, to: this.tdt },
      state: { TASK_INSTANCE: this.task_instance, SEGMENT_VAL: this.seg_val, TASK_MODE: this.task_mode },
    });
  }

  // The period

  private setPeriod({ from, to, month }: ChosenPeriod): void {
    [this.fdt, this.tdt] = [from, to];
    this.user.selMonth = month;
    this.user.ana_fdt = from;
    this.user.ana_tdt = to;
  }

  protected async day_options(event: Event): Promise<void> {
    this.choose(await this.overlays.panel<AnalysisOptionResult>('VODASH_DAYOPT', event));
  }
  protected async filter_options(event: Event): Promise<void> {
    this.choose(await this.overlays.panel<AnalysisOptionResult>('VODASH_FLTOPT', event));
  }
  protected async oth_options(event: Event): Promise<void> {
    const inputs = { TASK_MODE: this.task_mode, TASK_INSTANCE: this.task_instance };
    this.choose(await this.overlays.panel<AnalysisOptionResult>('VODASH_MORE', event, inputs));
  }

  private choose(result?: AnalysisOptionResult): void {
    if (!result) return;
    const [choice] = result;
    if (choice.VAL1 !== undefined) {
      this.task_mode = choice.VAL;
      this.task_instance = choice.VAL1;
      return this.callWeb();
    }
    const choices: Record<string, () => unknown> = {
      T: () => this.curday(),
      W: () => this.shwWeek(),
      M: () => this.shwMonth(),
      C: () => this.callctype(),
      F: () => this.followType(),
    };
    void choices[choice.VAL]?.();
  }

  private curday(): void {
    this.curstatus = 'DAY';
    this.load({ ...thisDay(), month: onlyMonth(today()) }, ['fdt', 'tdt']);
  }
  private async shwWeek(): Promise<void> {
    this.curstatus = 'WEEK';
    this.load(await this.periods.partOf(onlyMonth(this.fdt)));
  }
  private async shwMonth(): Promise<void> {
    this.curstatus = 'MONTH';
    this.load(await this.periods.month(onlyMonth(this.fdt)));
  }
  private load(period?: ChosenPeriod, ofToday: typeof this.ofToday = []): void {
    if (!period) return;
    this.setPeriod(period);
    this.ofToday = ofToday;
    this.callWeb();
  }

  /** Moves the period on to the new day. If another page covers this one, the data is loaded on the way back. */
  private moveOn(): void {
    if (!this.ofToday.length) return;
    for (const end of this.ofToday) this[end] = today();
    this.user.refreshanalysis = 'YES';
    if (isShown('vodash')) this.ionViewWillEnter();
  }

  protected async openCalendar(end: 'fdt' | 'tdt'): Promise<void> {
    const option = { from: this.user.startdate, to: this.user.enddate, value: this[end] };
    const day = await this.overlays.modal<string>('calendar', { option });
    if (!day) return;
    this[end] = getFormatDt(day);
    this.ofToday = this.ofToday.filter(held => held !== end);
    this.callWeb();
  }

  // Filters: by call type or by follow-up, never both

  protected segmentChanged(value: string): void {
    this.seg_val = value;
    this.filter_usr = '';
    this.callWeb();
  }

  private async callctype(): Promise<void> {
    const picked = await pickNames(this.pickers, 'CALLLIST_FILTER', this.user.filter_gentbl('CURRENT CALL TYPE'));
    if (!picked) return;
    this.user.currentcalltype = picked.data;
    this.setFilter(picked.data, '', picked.data1);
  }
  private async followType(): Promise<void> {
    const picked = await pickNames(this.pickers, 'FOLLOWLIST_FILTER', this.user.filter_gentbl('FOLLOWUP ACTION'));
    if (!picked) return;
    this.user.followupfilter = picked.data;
    this.setFilter('', picked.data, picked.data1);
  }
  private setFilter(calltypefltr: string, followupfltr: string, names: string): void {
    this.calltypefltr = calltypefltr;
    this.followupfltr = followupfltr;
    this.fltrname = names ? `( ${names} )` : '';
    this.callWeb();
  }

  protected clear(): void {
    this.setFilter('', '', '');
  }

  protected async usr_filter(): Promise<void> {
    const users = this.rows.users.map(({ FDO }) => ({ USR: FDO }));
    const picked = await this.pickers.oneUser(users, 'COMPLAINT_USERS');
    if (!picked) return;
    this.filter_usr = picked.USR ?? '';
    this.showUsers(this.rows.users.filter(({ FDO }) => (FDO ?? '') === this.filter_usr));
    this.fltrDtData(this.filter_usr, '');
  }
  protected clear_usr_filter(): void {
    this.filter_usr = '';
    this.showUsers(this.rows.users);
  }
}
