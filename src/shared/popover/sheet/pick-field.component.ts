import { Component, input, model, output } from '@angular/core';
import { FieldComponent } from '../../controls/field.component';
import { IconComponent } from '../../controls/icon.component';
import { FormsModule } from '@angular/forms';
import type { IconName } from '../../controls/icons';

/** A text that the user types or picks from a list, which a tap or the Down key opens. */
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
  /** Whether the value must come from the list and can't be typed. */
  readonly pickOnly = input(false);
  readonly value = model.required<string>();
  readonly pick = output();
}
