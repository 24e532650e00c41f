import { Component } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { FieldComponent } from '../../controls/field.component';
import { Panel } from '../panel';
import { daySpan } from './day-span';

export interface DaysFilterResult {
  startno?: number;
  endno?: number;
}

const withDay = (label: string, day?: number): string => (day === undefined ? label : `${label} - (${day})`);

/** Narrows the follow-up list to a range of waiting days. */
@Component({
  selector: 'app-days-filter-panel',
  template: `
    <form (ngSubmit)="done()">
      <h2>Filter Followups</h2>
      <label [appField]="startLabel" icon="hourglass-outline">
        <input
          type="number"
          name="start"
          [placeholder]="startLabel"
          [attr.min]="days.min"
          [attr.max]="days.max"
          [(ngModel)]="start"
        />
      </label>
      <label [appField]="endLabel" icon="hourglass-outline">
        <input
          type="number"
          name="end"
          [placeholder]="endLabel"
          [attr.min]="days.min"
          [attr.max]="days.max"
          [(ngModel)]="end"
        />
      </label>
      <button class="main-action" type="submit">Done</button>
    </form>
  `,
  imports: [FieldComponent, FormsModule],
})
export class DaysFilterComponent extends Panel<DaysFilterResult> {
  protected readonly days = daySpan(this.user.followlistfilter, 'CDAYS');
  protected readonly startLabel = withDay('Start Day', this.days.min);
  protected readonly endLabel = withDay('To Date', this.days.max);
  protected start: number | null = null;
  protected end: number | null = null;

  done(): void {
    this.close({ startno: this.start ?? undefined, endno: this.end ?? undefined });
  }
}
