import { NgTemplateOutlet } from '@angular/common';
import { Component, inject, OnInit } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { forkJoin, ObservableInput } from 'rxjs';
import { getFormatDt, onlyMonth, onlyYear } from '../../platform/dates';
import { filled } from '../../platform/form';
import { grouped, money } from '../../platform/money';
import type { AttendanceDayRow, CollectionReply, DayCountRow, ReportReply } from '../../session/rows/analysis';
import type { VisitRow } from '../../session/rows/visits';
import { UserService } from '../../session/user/user.service';
import { answerOf } from '../../shared/request/answer';
import { BarComponent } from '../../shared/bar/bar.component';
import { ChartComponent, ChartData } from '../../shared/chart/chart.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { openAnalysis, thisMonth } from '../../shared/report/open-analysis';
import { openMap } from '../../shared/report/open-map';
import { monthPeriod, partPeriod, Period } from '../../shared/report/periods';
import { hasTableRoom } from '../../shared/table/table-room';
import { HandedDays, monthBody, workingDays } from '../../shared/attendance/working-days';
import { partColours } from '../colours';
import { BaseLocation, dayVisits, isPlaced, rateOf, rowsOf, totalsOf } from '../user-day';
import { ComputePanelComponent } from './compute-panel.component';

/** Undefined until the response arrives; null if there is nothing to draw. */
type Drawn = ChartData | null | undefined;

interface Week {
  title: string;
  period: Period;
  chart?: Drawn;
  load?: () => unknown;
}

/** Shows one user's month: calls by day and by week, working days with their distances, collections and expenses. */
@Component({
  selector: 'app-vodashdet',
  templateUrl: './vodashdet.page.html',
  styleUrl: './vodashdet.page.scss',
  imports: [
    BarComponent,
    ChartComponent,
    ComputePanelComponent,
    IconButtonComponent,
    IconComponent,
    IonContent,
    NetworkBannerComponent,
    NgTemplateOutlet,
  ],
  providers: [BaseLocation],
})
export class VodashdetPage implements OnInit, ViewWillEnter {
  protected readonly user = inject(UserService);
  protected readonly base = inject(BaseLocation);
  protected readonly money = money;
  protected readonly grouped = grouped;
  protected readonly hasTableRoom = hasTableRoom;

  protected month = '';
  protected weeks: Week[] = [];
  protected calls?: Drawn;
  protected attendance?: AttendanceDayRow[];
  protected totals = totalsOf([]);
  protected collected?: CollectionReply;
  protected show_compute = false;
  /** The loads that failed. */
  private readonly failed = new Set<() => unknown>();
  /** The month's entries. The map writes distances into these rows, so a day that is opened again still has them. */
  private dataList: VisitRow[] = [];
  /** The value of `user.distance_saves` when the shown days were loaded. */
  private distance_saves = this.user.distance_saves;
  private usr = '';

  ngOnInit(): void {
    const { user } = this;
    // Users who open the page by its address see their own month.
    this.usr = user.partyusr ||= user.varUsr;
    if (!user.ana_fdt || !user.vofdt) this.takeThisMonth();
    this.month = onlyMonth(user.ana_fdt);
    this.weeks = weeksOf(this.month, onlyYear(user.ana_fdt));
    void this.no_of_call();
    void this.call_attendace();
    for (const week of this.weeks) void this.weekData(week);
    void this.callData();
    this.base.load();
  }

  /** Loads the days again if a distance was measured or corrected on a map meanwhile. */
  ionViewWillEnter(): void {
    if (this.distance_saves !== this.user.distance_saves) void this.call_attendace();
  }

  protected get lacksAnswers(): boolean {
    return this.failed.size > 0;
  }

  /** For users who come from the dashboard's search, which sets no period. */
  private takeThisMonth(): void {
    const { from, to } = thisMonth();
    this.user.ana_fdt = this.user.vofdt = from;
    this.user.ana_tdt = this.user.votdt = to;
  }

  protected get ta_val(): number {
    return rateOf(this.user.user_tr, this.user.comp_travel_rate_km);
  }
  protected get heading(): string {
    return `360 VIEW : ${this.usr} of Month - ${this.month}`;
  }

  // Loading

  private get analysed(): Period {
    return { from: this.user.ana_fdt, to: this.user.ana_tdt };
  }
  private get analysedRows(): VisitRow[] {
    const { partydata } = this.user;
    return Array.isArray(partydata) ? partydata : [];
  }

  private async ask<T>(request: ObservableInput<T>, load: () => unknown): Promise<T | undefined> {
    this.failed.delete(load);
    const answer = await answerOf(this.user, request, load);
    if (!answer) this.failed.add(load);
    return answer;
  }

  private async counts(period: Period, load: () => unknown): Promise<DayCountRow[] | undefined> {
    const rest = { singleparty: 'N', calltypefltr: '', followupfltr: '', type: '' };
    const request = this.user.p_service<ReportReply<{ USER: string; USERDET: DayCountRow[] }>>(
      'countBasedReport.php',
      monthBody(this.user, this.usr, period, rest),
    );
    const answer = await this.ask(request, load);
    return answer && (answer.DATA?.find(({ USER }) => USER === this.usr)?.USERDET ?? []);
  }

  private readonly no_of_call = async (): Promise<void> => {
    const days = await this.counts(this.analysed, this.no_of_call);
    if (!days?.length) return void (this.calls = days && null);
    const data = days.map(({ CALLS }) => Number(CALLS));
    const colour = this.user.getlightprimclr();
    const series = [{ label: 'No. of Calls', data, filled: true, colour, border: this.user.getprimclr() }];
    this.calls = { kind: 'line', labels: days.map(({ DATE }) => DATE), series };
  };

  private async weekData(week: Week): Promise<void> {
    week.load ??= () => this.weekData(week);
    const days = await this.counts(week.period, week.load);
    if (!days?.length) return void (week.chart = days && null);
    const data = days.map(({ CALLS }) => Number(CALLS));
    const series = [{ label: 'No. of Calls', data, colour: partColours }];
    week.chart = { kind: 'doughnut', labels: days.map(({ DAY }) => DAY), series };
  }

  /**
   * Loads the working days with all their visits. The analysis may be filtered, and a distance would then be measured
   * past the visits that are missing in its rows.
   */
  private readonly call_attendace = async (): Promise<void> => {
    const { user, usr } = this;
    const { distance_saves } = user;
    const { from, to } = this.analysed;
    const visits = user.visitData(getFormatDt(from), getFormatDt(to), usr, 'REGULAR', '', '');
    const requests = forkJoin([workingDays(user, usr), visits]);
    const [worked, entries] = (await this.ask(requests, this.call_attendace)) ?? [];
    // The user may have opened somebody else's month meanwhile.
    if (!worked || user.partyusr !== usr) return;
    const rows = rowsOf(entries?.VISITS ?? [], usr);
    // Some servers send positions only with the analysis, so its rows are used if these have none.
    this.dataList = [rows, rowsOf(this.analysedRows, usr)].find(list => list.some(isPlaced)) ?? rows;
    user.user_tr = worked.rate;
    this.distance_saves = distance_saves;
    this.attendance = worked.days;
    this.totals = totalsOf(this.attendance);
  };

  private readonly callData = async (): Promise<void> => {
    const { user } = this;
    const period = { from: user.vofdt, to: user.votdt };
    const body = monthBody(user, this.usr, period, { calltypefltr: '', followupfltr: '' });
    const allowed = filled({ collection_allowed: user.expense_colyn });
    const request = user.p_service<CollectionReply>('collection.php', allowed + body);
    const answer = await this.ask(request, this.callData);
    if (!answer) return;
    const { COLLECTION, COLLECTION_SUM, ...others } = answer;
    this.collected = user.expense_colyn === 'Y' ? { ...others, COLLECTION, COLLECTION_SUM } : others;
  };

  protected closeCompute(computed: boolean): void {
    this.show_compute = false;
    if (computed) void this.call_attendace();
  }

  // Opening other pages

  /** Goes back to the list that led here. After a reload of the page there is none, so it opens the month's entries. */
  protected grphDet(): void {
    const { analysedRows, dataList: rows, usr, analysed: period } = this;
    if (analysedRows.length) this.user.navCtrl.back();
    else openAnalysis(this.user, { rows, usr, period });
  }

  protected callAtdPg(): void {
    this.user.attendance_calledby = 'ATTENDANCE';
    this.openDays('/attendance');
  }

  protected expdashboard(): void {
    this.openDays('/expdash');
  }

  /** Opens a page with these days and the month's own rows, into which the maps of the days write their distances. */
  private openDays(page: string): void {
    this.user.vstGrid = this.dataList;
    const { attendance: attend = [], distance_saves } = this;
    const state: HandedDays = { calledfrom: 'VODASHDET', attend, distance_saves };
    void this.user.navCtrl.navigateForward(page, { state });
  }

  protected expense(): void {
    this.user.calledfrom = 'VODASHDET';
    this.user.collection_expense = 'EXPENSE';
    void this.user.navCtrl.navigateForward('/expconsole');
  }

  protected callCollPg(): void {
    void this.user.navCtrl.navigateForward('/collection');
  }

  protected viewmap(day: AttendanceDayRow): void {
    const visits = dayVisits(this.dataList, this.usr, day.DATE);
    if (visits.length) openMap(this.user, { rows: visits, usr: this.usr, day: day.DT1 });
    else this.user.showtoast('No data found.');
  }
}

/** The weeks of a month. The fifth has the days from the 29th on, so most Februaries have only four. */
function weeksOf(month: string, year: number): Week[] {
  const last = monthPeriod(month, year).to;
  const weeks = (['WEEK1', 'WEEK2', 'WEEK3', 'WEEK4'] as const).map((part, i) => {
    const period = partPeriod(part, month, year);
    return { title: `Week${i + 1} (${Number(period.from.slice(0, 2))}-${Number(period.to.slice(0, 2))})`, period };
  });
  const rest = { from: `29-${month}-${year}`, to: last };
  return Number(last.slice(0, 2)) < 29 ? weeks : [...weeks, { title: `Week5 (29-${last.slice(0, 2)})`, period: rest }];
}
