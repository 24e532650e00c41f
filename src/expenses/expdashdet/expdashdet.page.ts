import { Component, inject, OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { money, sum } from '../../platform/money';
import { ExpenseDetailRow } from '../../session/rows/expenses';
import { UserService } from '../../session/user/user.service';
import { BarComponent } from '../../shared/bar/bar.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { NewestRequest } from '../../shared/request/newest-request';
import { TotalComponent } from '../../shared/table/total.component';
import { analysedTitle, askExpenses } from '../expense-period';

/** Lists the expenses of the category that the user tapped on the expense dashboard. */
@Component({
  selector: 'app-expdashdet',
  templateUrl: './expdashdet.page.html',
  styleUrl: './expdashdet.page.scss',
  imports: [BarComponent, IonContent, NetworkBannerComponent, TotalComponent],
  providers: [NewestRequest],
})
export class ExpdashdetPage implements OnInit {
  private readonly user = inject(UserService);
  protected readonly request = inject(NewestRequest);

  protected readonly money = money;
  private readonly ctg = this.user.expsense_ctg;
  /** There is no category if the page was opened by its address. It then shows the expenses of all. */
  protected readonly heading = this.ctg
    ? `${analysedTitle(this.user, 'Expense Details', '')} [Ctg : ${this.ctg} ]`.trim()
    : analysedTitle(this.user, 'Expense Details');
  protected detailData?: ExpenseDetailRow[];
  protected totamt = 0;

  ngOnInit(): void {
    const request = askExpenses<{ EXPENSE?: ExpenseDetailRow[] } | null>(this.user, 'expDashDet.php', {
      ctg: this.ctg,
    });
    this.request.ask(request, answer => {
      this.detailData = answer?.EXPENSE ?? [];
      this.totamt = sum(this.detailData.map(({ AMT }) => AMT));
    });
  }
}
