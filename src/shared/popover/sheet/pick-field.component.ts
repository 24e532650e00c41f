import { Component, input, model, output } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronDownOutline, locationOutline, mapOutline, personOutline } from 'ionicons/icons';

/** A text that is picked from a list by a tap or the Down key, or typed. */
@Component({
  selector: 'app-pick-field',
  template: `
    <label class="field">
      <ion-icon [name]="icon()" aria-hidden="true" />
      <span>{{ label() }}</span>
      <input
        aria-haspopup="dialog"
        [placeholder]="label()"
        [readOnly]="pickOnly()"
        [(ngModel)]="value"
        (click)="pick.emit()"
        (keydown.arrowdown)="pick.emit()"
      />
      <ion-icon class="down" name="chevron-down-outline" aria-hidden="true" />
    </label>
  `,
  styles: `
    .field > .down {
      grid-area: 1 / 2 / -1;
      justify-self: end;
      font-size: 16px;
    }
  `,
  imports: [FormsModule, IonIcon],
})
export class PickFieldComponent {
  readonly label = input.required<string>();
  readonly icon = input.required<string>();
  /** Only a row of the list will do, not a typed text. */
  readonly pickOnly = input(false);
  readonly value = model.required<string>();
  readonly pick = output();

  constructor() {
    addIcons({ chevronDownOutline, locationOutline, mapOutline, personOutline });
  }
}
