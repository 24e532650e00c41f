import { Component, ViewEncapsulation } from '@angular/core';
import { DateLike } from '../../platform/dates';
import { BarComponent } from '../bar/bar.component';
import { leaveModal } from '../picker/leave-modal';
import { DayPickerComponent } from './day-picker.component';

/** A modal that shows a month. It closes with the day that the user picks, as DD-MMM-YYYY. */
@Component({
  selector: 'app-calendar',
  imports: [BarComponent, DayPickerComponent],
  template: `
    <app-bar heading="Select Date" (left)="close()" />
    <app-day-picker [from]="option.from" [to]="option.to" [value]="option.value" (picked)="close($event)" />
  `,
  styles: `
    ion-modal.custom-modal:has(> app-calendar) {
      --width: min(400px, 100% - 32px);
      --height: auto;
      --border-radius: var(--radius);
    }
    app-calendar.ion-page {
      position: relative;
      contain: content;
    }
  `,
  // The styles also fit the surrounding modal to the size of the month.
  encapsulation: ViewEncapsulation.None,
})
export class CalendarPage {
  protected readonly close = leaveModal();

  /** Set by the opener: the first and the last day that may be picked, and the day that is already chosen. */
  option: { from?: DateLike; to?: DateLike; value?: DateLike } = {};
}
