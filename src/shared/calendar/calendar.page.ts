import { Component, inject, ViewEncapsulation } from '@angular/core';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { DateLike } from '../../platform/dates';
import { BarComponent } from '../bar/bar.component';
import { DayPickerComponent } from './day-picker.component';

/** Closes with the day that the user picked, as DD-MMM-YYYY. */
@Component({
  selector: 'app-calendar',
  imports: [BarComponent, DayPickerComponent],
  template: `
    <app-bar heading="Select Date" (left)="cancel()" />
    <app-day-picker [from]="option.from" [to]="option.to" [value]="option.value" (picked)="onChange($event)" />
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
  // The modal around it is as large as the month.
  encapsulation: ViewEncapsulation.None,
})
export class CalendarPage {
  private readonly overlay = inject(IonModalToken, { optional: true });

  /** What an opener may set: the first and the last day that may be picked, and the day that is chosen already. */
  option: { from?: DateLike; to?: DateLike; value?: DateLike } = {};

  onChange(day: string): void {
    void this.overlay?.dismiss(day);
  }

  cancel(): void {
    void this.overlay?.dismiss();
  }
}
