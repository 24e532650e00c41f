import { Component, inject, model } from '@angular/core';
import { UserService } from '../../session/user/user.service';
import { FieldComponent } from '../controls/field.component';
import { Overlays } from '../picker/overlays.service';

/** The first and the last day of a report, picked from the company's calendar. */
@Component({
  selector: 'app-date-range',
  imports: [FieldComponent],
  template: `
    <button appField="From Date" icon="calendar-outline" (click)="openCalendar('fdt')">
      <output>{{ fdt() }}</output>
    </button>
    <button appField="To Date" icon="calendar-outline" (click)="openCalendar('tdt')">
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

  async openCalendar(end: 'fdt' | 'tdt'): Promise<void> {
    const option = { from: this.user.startdate, to: this.user.enddate, value: this[end]() };
    const day = await this.overlays.modal<string>('calendar', { option });
    if (day) this[end].set(day);
  }
}
