import { Component, computed, inject, OnInit, signal } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { numeric, sum } from '../../platform/money';
import { ExpenseCategoryRow, ExpenseSumsReply } from '../../session/rows/expenses';
import { UserService } from '../../session/user/user.service';
import { BarComponent } from '../../shared/bar/bar.component';
import { ChartComponent, ChartData } from '../../shared/chart/chart.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { NewestRequest } from '../../shared/request/newest-request';
import { TotalComponent } from '../../shared/table/total.component';
import { GivenDays } from '../../shared/attendance/working-days';
import { analysedTitle, askExpenses } from '../expense-period';

const colours = '#1d5fbf #b9480e #1b7f3b #8a2c6b #c48a00 #0b6b6a #6a3fa0 #b3261e #4a5a9b #75451c #5b8c2a #42526a'.split(
  ' ',
);
const coloured = (rows: unknown[]): string[] => rows.map((_, i) => colours[i % colours.length]);

const chart = (kind: ChartData['kind'], label: string, rows: ExpenseCategoryRow[]): ChartData => ({
  kind,
  labels: rows.map(({ CTG }) => CTG ?? ''),
  series: [{ label, data: rows.map(({ AMT }) => numeric(AMT)), colour: coloured(rows) }],
});

/** Shows what a user travelled and spent in the period of the analysis. */
@Component({
  selector: 'app-expdash',
  templateUrl: './expdash.page.html',
  styleUrl: './expdash.page.scss',
  imports: [BarComponent, ChartComponent, IonContent, NetworkBannerComponent, TotalComponent],
  providers: [GivenDays, NewestRequest],
})
export class ExpdashPage implements OnInit, ViewWillEnter {
  private readonly user = inject(UserService);
  protected readonly request = inject(NewestRequest);
  private readonly nav = inject(NavController);

  protected readonly heading = analysedTitle(this.user, 'Travel & Expenses');
  private readonly given = inject(GivenDays);
  private readonly days = this.given.days;
  private readonly spent = signal<ExpenseSumsReply | undefined>(undefined);

  protected readonly travel = computed(() => sum(this.days().map(({ DISTANCE_AMT }) => DISTANCE_AMT)));
  protected readonly expense_sum = computed(() => this.spent()?.EXPENSE_SUM ?? 0);
  protected readonly alltot = computed(() => (this.spent() ? sum([this.expense_sum(), this.travel()]) : 0));

  protected readonly totdistance = computed(
    () => `${sum(this.days().map(({ CAL_DISTANCE }) => CAL_DISTANCE)).toFixed(2)}km`,
  );
  protected readonly distance = computed<ChartData>(() => {
    const data = this.days().map(({ CAL_DISTANCE }) => Number(CAL_DISTANCE) || 0);
    const labels = this.days().map(({ DATE }) => DATE);
    const [colour, border] = [this.user.getlightprimclr(), this.user.getprimclr()];
    return { kind: 'line', labels, series: [{ label: 'Total Distance', data, filled: true, colour, border }] };
  });
  protected readonly expenses = computed(() => {
    const rows = this.spent()?.EXPENSE;
    return rows && chart('bar', 'Expenses', rows);
  });
  protected readonly total = computed(() => {
    const rows = this.spent()?.EXPENSE;
    const travel = this.travel() ? [{ CTG: 'TRAVEL', AMT: this.travel() }] : [];
    return rows && chart('doughnut', 'Total', [...rows, ...travel]);
  });

  ngOnInit(): void {
    const own = { calltypefltr: '', followupfltr: '' };
    this.request.ask(askExpenses<ExpenseSumsReply | null>(this.user, 'collection.php', own), answer => {
      if (answer?.EXPENSE) this.spent.set(answer);
    });
  }

  ionViewWillEnter(): void {
    this.given.renew();
  }

  protected openCategory(name: string): void {
    this.user.expsense_ctg = name;
    void this.nav.navigateForward('/expdashdet');
  }

  protected openPart(name: string): void {
    if (name !== 'TRAVEL') return this.openCategory(name);
    this.user.expsense_ctg = name;
    this.user.attendance_calledby = 'EXPDASH';
    void this.nav.navigateForward('/attendance', { state: this.given.handOver });
  }
}
