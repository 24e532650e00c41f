import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { money } from '../../platform/money';
import { UserService } from '../../session/user/user.service';
import { BarComponent } from '../../shared/bar/bar.component';
import { LongTextComponent } from '../../shared/table/long-text.component';
import { MoreRowsComponent, pagesOf } from '../../shared/table/more-rows.component';
import { dayEnds } from './day-end';

/** The travel report that the visit console asked for: each user's days with their visits, sums and expenses. */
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
  /** A line for each day; the first of a user carries the name. */
  private readonly days = computed(() =>
    dayEnds(this.user.vstConsoleData).flatMap(({ USR, days }) => days.map((day, i) => ({ ...day, USR: i ? '' : USR }))),
  );
  protected readonly pages = pagesOf(this.days, this.days, 20);
}
