import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { money } from '../../platform/money';
import { UserService } from '../../session/user/user.service';
import { BarComponent } from '../../shared/bar/bar.component';
import { LongTextComponent } from '../../shared/table/long-text.component';
import { MoreRowsComponent, pagesOf } from '../../shared/table/more-rows.component';
import { dayEnds } from './day-end';

/** Shows the travel report that the visit console has loaded: each user's days, with visits, sums and expenses. */
@Component({
  selector: 'app-dayend-report',
  templateUrl: './dayend-report.page.html',
  styleUrl: '../_day-report.scss',
  imports: [BarComponent, IonContent, LongTextComponent, MoreRowsComponent],
})
export class DayendReportPage {
  private readonly user = inject(UserService);
  protected readonly money = money;
  protected readonly heading = `Day End Report${this.user.vstConsoleUser ? ` : ${this.user.vstConsoleUser}` : ''}`;
  /** An entry for each day. Only the first one of a user has the name, which is the heading for all of them. */
  private readonly days = computed(() =>
    dayEnds(this.user.vstConsoleData).flatMap(({ USR, days }) => days.map((day, i) => ({ ...day, USR: i ? '' : USR }))),
  );
  protected readonly pages = pagesOf(this.days, this.days, 20, ({ visits }) => visits.length);
}
