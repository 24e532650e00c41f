import { Component, computed, input, model } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { getFormatDt } from '../../../platform/dates';
import { FieldComponent } from '../../controls/field.component';

/**
 * A field for a date, with a value such as "2026-01-05" or an empty text. While it has no focus, it shows the date as
 * the rest of the app does.
 */
@Component({
  selector: 'app-date-field',
  template: `
    <label [appField]="label()" icon="calendar-outline">
      &ngsp;<ng-content />
      <input type="date" [min]="min()" [max]="max()" [class.written]="written()" [(ngModel)]="value" />
      <output aria-hidden="true">{{ written() }}</output>
    </label>
  `,
  styles: `
    .written:not(:focus),
    input:focus + output {
      opacity: 0;
    }
    output {
      pointer-events: none;
    }
  `,
  imports: [FormsModule, FieldComponent],
})
export class DateFieldComponent {
  readonly label = input.required<string>();
  readonly min = input('');
  /** The last day that the calendar offers. Later days can still be typed. */
  readonly max = input('9999-12-31');
  readonly value = model.required<string>();
  protected readonly written = computed(() => this.value() && getFormatDt(this.value()));
}
