import { Component, inject, OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { ExpenseCategoryRow, ExpenseSumsReply, TravelDayRow } from '../../session/rows/expenses';
import { UserService } from '../../session/user/user.service';
import { BarComponent } from '../../shared/bar/bar.component';
import { ChartComponent, ChartData } from '../../shared/chart/chart.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { NewestRequest } from '../../shared/newest-request';
import { TotalComponent } from '../../shared/total.component';
import { analysedTitle, askExpenses, sumOf } from '../expense-period';

const colours = '#1d5fbf #b9480e #1b7f3b #8a2c6b #c48a00 #0b6b6a #6a3fa0 #b3261e #4a5a9b #75451c #5b8c2a #42526a'.split(
  ' ',
);
const coloured = (rows: unknown[]): string[] => rows.map((_, i) => colours[i % colours.length]);

const chart = (kind: ChartData['kind'], label: string, rows: ExpenseCategoryRow[]): ChartData => ({
  kind,
  labels: rows.map(({ CTG }) => CTG ?? ''),
  series: [{ label, data: rows.map(({ AMT }) => Number(AMT) || 0), colour: coloured(rows) }],
});

/** What a user travelled and spent in the period of the analysis. */
@Component({
  selector: 'app-expdash',
  templateUrl: './expdash.page.html',
  styleUrl: './expdash.page.scss',
  imports: [BarComponent, ChartComponent, IonContent, NetworkBannerComponent, TotalComponent],
  providers: [NewestRequest],
})
export class ExpdashPage implements OnInit {
  private readonly user = inject(UserService);
  protected readonly request = inject(NewestRequest);
  private readonly nav = inject(NavController);

  protected readonly heading = analysedTitle(this.user, 'Travel & Expenses');
  /** The user's days come from the analysis. A page that is loaded anew no longer knows whose they were. */
  private readonly attenddata = (this.user.vofdt && (history.state as { attend?: TravelDayRow[] }).attend) || [];
  protected readonly travel = sumOf(this.attenddata.map(({ DISTANCE_AMT }) => DISTANCE_AMT));
  protected readonly totdistance = `${sumOf(this.attenddata.map(({ CAL_DISTANCE }) => CAL_DISTANCE)).toFixed(2)}km`;
  protected expense_sum: ExpenseSumsReply['EXPENSE_SUM'] = 0;
  protected alltot = 0;

  protected readonly distance: ChartData = {
    kind: 'line',
    labels: this.attenddata.map(({ DATE }) => DATE ?? ''),
    series: [
      {
        label: 'Total Distance',
        data: this.attenddata.map(({ CAL_DISTANCE }) => Number(CAL_DISTANCE) || 0),
        filled: true,
      },
    ],
  };
  protected expenses?: ChartData;
  protected total?: ChartData;

  ngOnInit(): void {
    const own = { calltypefltr: '', followupfltr: '' };
    this.request.ask(askExpenses<ExpenseSumsReply | null>(this.user, 'collection.php', own), answer => {
      if (answer?.EXPENSE) this.draw(answer.EXPENSE, answer.EXPENSE_SUM);
    });
  }

  private draw(rows: ExpenseCategoryRow[], sum: ExpenseSumsReply['EXPENSE_SUM']): void {
    this.expense_sum = sum ?? 0;
    this.alltot = Number(sum) + this.travel;
    this.expenses = chart('bar', 'Expenses', rows);
    const travel = this.travel ? [{ CTG: 'TRAVEL', AMT: this.travel }] : [];
    this.total = chart('doughnut', 'Total', [...rows, ...travel]);
  }

  protected openCategory(name: string): void {
    this.user.expsense_ctg = name;
    void this.nav.navigateForward('/expdashdet');
  }

  protected openPart(name: string): void {
    if (name !== 'TRAVEL') return this.openCategory(name);
    this.user.expsense_ctg = name;
    this.user.attendance_calledby = 'EXPDASH';
    void this.nav.navigateForward('/attendance', { state: { calledfrom: 'VODASHDET', attend: this.attenddata } });
  }
}
