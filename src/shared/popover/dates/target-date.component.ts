import { Component } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { defer, finalize, switchMap } from 'rxjs';
import { getFormatDt, inputDate } from '../../../platform/dates';
import { today } from '../../../platform/today';
import { pairs } from '../../../platform/form';
import { MilestoneRow } from '../../../session/rows/complaints';
import { BusyDirective } from '../../controls/busy.directive';
import { FieldComponent } from '../../controls/field.component';
import { IconComponent } from '../../controls/icon.component';
import { refuse } from '../../form/refuse';
import { Panel } from '../panel';
import { DateFieldComponent } from './date-field.component';
import { targetFault } from './day-rules';

export type TargetDateResult = [{ status: 'SUCCESS'; target: string }];

const failure = 'Please Try again Later.';

/** Moves the target date of a project's task. */
@Component({
  selector: 'app-target-date-panel',
  template: `
    <form (ngSubmit)="moveTarget()">
      <button class="panel-head" type="button" (click)="close()">
        <h2>Change Target Date</h2>
        <ion-icon name="close-outline" aria-label="Close" />
      </button>
      <label appField="Previous Target" icon="flag-outline">
        <input readonly [value]="row.TARGET_DATE ?? ''" />
      </label>
      <app-date-field name="target" label="New Target Date" [min]="today()" [(value)]="target" />
      <button class="main-action" type="submit" [appBusy]="busy">Save</button>
    </form>
  `,
  imports: [BusyDirective, DateFieldComponent, FieldComponent, FormsModule, IconComponent],
})
export class TargetDateComponent extends Panel<TargetDateResult> {
  protected readonly row = this.user.dx_list as MilestoneRow;
  protected readonly today = (): string => inputDate(today());
  protected target = '';

  async moveTarget(): Promise<void> {
    const fault = targetFault(this.target, this.today());
    if (fault) return refuse(this.user, ['target', fault]);
    const target = getFormatDt(this.target);
    const moved = pairs({ project_record: JSON.stringify(this.row), targetdt: target });
    const request = defer(() => this.user.showLoading()).pipe(
      switchMap(loading => this.user.savetargetdt(moved).pipe(finalize(() => void loading.dismiss()))),
    );
    const answer = await this.send(request, failure);
    if (answer === undefined) return;
    if (answer?.status !== 'success') return this.user.showtoast(answer?.message ?? failure);
    this.close([{ status: 'SUCCESS', target }]);
    this.user.showtoast('Updated Successfully');
  }
}
