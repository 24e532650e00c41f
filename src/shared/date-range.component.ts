import { Component, inject, model } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { calendarOutline } from 'ionicons/icons';
import { UserService } from '../session/user/user.service';
import { Overlays } from './overlays.service';

/** The first and the last day of a report, picked from the company's calendar. */
@Component({
  selector: 'app-date-range',
  imports: [IonIcon],
  template: `
    <button class="field" type="button" (click)="openCalendar('fdt')">
      <ion-icon name="calendar-outline" aria-hidden="true" />
      <span>From Date</span>
      <output>{{ fdt() }}</output>
    </button>
    <button class="field" type="button" (click)="openCalendar('tdt')">
      <ion-icon name="calendar-outline" aria-hidden="true" />
      <span>To Date</span>
      <output>{{ tdt() }}</output>
    </button>
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
    }
    .field {
      flex: 1;
      min-width: 164px;
      white-space: nowrap;
    }
  `,
})
export class DateRangeComponent {
  private readonly user = inject(UserService);
  private readonly overlays = inject(Overlays);
  readonly fdt = model.required<string>();
  readonly tdt = model.required<string>();

  constructor() {
    addIcons({ calendarOutline });
  }

  async openCalendar(end: 'fdt' | 'tdt'): Promise<void> {
    const option = { from: this.user.startdate, to: this.user.enddate, value: this[end]() };
    const day = await this.overlays.modal<string>('calendar', { option });
    if (day) this[end].set(day);
  }
}
