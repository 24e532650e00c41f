import { Component, input, model, output } from '@angular/core';
import { FieldComponent } from '../../controls/field.component';
import { IconComponent } from '../../controls/icon.component';
import { FormsModule } from '@angular/forms';
import type { IconName } from '../../controls/icons';

/** A text that is picked from a list by a tap or the Down key, or typed. */
@Component({
  selector: 'app-pick-field',
  template: `
    <label [appField]="label()" [icon]="icon()">
      <input
        aria-haspopup="dialog"
        [readOnly]="pickOnly()"
        [(ngModel)]="value"
        (click)="pick.emit()"
        (keydown.arrowdown)="pick.emit()"
      />
      <ion-icon class="down" name="chevron-down-outline" />
    </label>
  `,
  styles: `
    .field > .down {
      grid-area: 1 / 2 / -1;
      justify-self: end;
      font-size: 16px;
    }
  `,
  imports: [FieldComponent, FormsModule, IconComponent],
})
export class PickFieldComponent {
  readonly label = input.required<string>();
  readonly icon = input.required<IconName>();
  /** Only a row of the list will do, not a typed text. */
  readonly pickOnly = input(false);
  readonly value = model.required<string>();
  readonly pick = output();
}
