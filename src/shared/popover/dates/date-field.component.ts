import { Component, input, model } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { calendarOutline } from 'ionicons/icons';

/** A day as "2026-01-05", or an empty text. */
@Component({
  selector: 'app-date-field',
  template: `
    <label class="field">
      <ion-icon name="calendar-outline" aria-hidden="true" />
      <span>{{ label() }} <ng-content /></span>
      <input type="date" max="9999-12-31" [min]="min()" [(ngModel)]="value" />
    </label>
  `,
  imports: [FormsModule, IonIcon],
})
export class DateFieldComponent {
  readonly label = input.required<string>();
  readonly min = input('');
  readonly value = model.required<string>();

  constructor() {
    addIcons({ calendarOutline });
  }
}
