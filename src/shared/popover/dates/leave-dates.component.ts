import { Component } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { getFormatDt, inputDate } from '../../../platform/dates';
import { today } from '../../../platform/today';
import { BusyDirective } from '../../controls/busy.directive';
import { refuse } from '../../form/refuse';
import { Panel } from '../panel';
import { DateFieldComponent } from './date-field.component';
import { earliestLeave, leaveFault } from './day-rules';

export type LeaveDatesResult = [{ type: 'MARK LEAVE'; from: string; to: string }];

/** Asks for the first and the last day of a leave. */
@Component({
  selector: 'app-leave-dates-panel',
  template: `
    <form (ngSubmit)="markLeave()">
      <h2>Mark Leave</h2>
      <app-date-field name="from" label="From date" [min]="earliest()" [(value)]="from" />
      <app-date-field name="to" label="To date" [min]="from || today()" [(value)]="to" />
      <button class="main-action" type="submit" [appBusy]="busy">Save</button>
    </form>
  `,
  imports: [BusyDirective, DateFieldComponent, FormsModule],
})
export class LeaveDatesComponent extends Panel<LeaveDatesResult> {
  private readonly daysBack = this.user.filter_gentbl('LEAVE MIN DATE')[0]?.NAME;
  protected readonly today = (): string => inputDate(today());
  protected readonly earliest = (): string => earliestLeave(this.daysBack);
  protected from = '';
  protected to = '';

  markLeave(): void {
    const fault = leaveFault(this.from, this.to, this.earliest());
    if (fault) refuse(this.user, fault);
    else this.close([{ type: 'MARK LEAVE', from: getFormatDt(this.from), to: getFormatDt(this.to) }]);
  }
}
