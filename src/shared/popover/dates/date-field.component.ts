import { Component, input, model } from '@angular/core';
import { FieldComponent } from '../../controls/field.component';
import { FormsModule } from '@angular/forms';

/** A day as "2026-01-05", or an empty text. */
@Component({
  selector: 'app-date-field',
  template: `
    <label [appField]="label()" icon="calendar-outline">
      &ngsp;<ng-content />
      <input type="date" max="9999-12-31" [min]="min()" [(ngModel)]="value" />
    </label>
  `,
  imports: [FormsModule, FieldComponent],
})
export class DateFieldComponent {
  readonly label = input.required<string>();
  readonly min = input('');
  readonly value = model.required<string>();
}
