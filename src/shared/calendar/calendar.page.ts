import { Component, inject, ViewEncapsulation } from '@angular/core';
import { IonButtons, IonHeader, IonIcon, IonModalToken, IonTitle, IonToolbar } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { closeCircleOutline } from 'ionicons/icons';
import { DateLike } from '../../platform/dates';
import { DayPickerComponent } from './day-picker.component';

/** Closes with the day that the user picked, as DD-MMM-YYYY. */
@Component({
  selector: 'app-calendar',
  imports: [DayPickerComponent, IonButtons, IonHeader, IonIcon, IonTitle, IonToolbar],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-title>Select Date</ion-title>
        <ion-buttons slot="end">
          <button class="icon-button" type="button" aria-label="Close" (click)="cancel()">
            <ion-icon name="close-circle-outline" aria-hidden="true" />
          </button>
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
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

  constructor() {
    addIcons({ closeCircleOutline });
  }

  onChange(day: string): void {
    void this.overlay?.dismiss(day);
  }

  cancel(): void {
    void this.overlay?.dismiss();
  }
}
