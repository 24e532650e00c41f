import { Component, input, model, output } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { chevronDownOutline, locationOutline, mapOutline, personOutline } from 'ionicons/icons';

/** A text that is picked from a list by a tap or the Down key, or typed. */
@Component({
  selector: 'app-pick-field',
  template: `
    <label class="field">
      <ion-icon [name]="icon()" aria-hidden="true" />
      <span>{{ label() }} <ion-icon name="chevron-down-outline" aria-hidden="true" /></span>
      <input aria-haspopup="dialog" [(ngModel)]="value" (click)="pick.emit()" (keydown.arrowdown)="pick.emit()" />
    </label>
  `,
  styles: `
    span ion-icon {
      vertical-align: -2px;
    }
  `,
  imports: [FormsModule, IonIcon],
})
export class PickFieldComponent {
  readonly label = input.required<string>();
  readonly icon = input.required<string>();
  readonly value = model.required<string>();
  readonly pick = output();

  constructor() {
    addIcons({ chevronDownOutline, locationOutline, mapOutline, personOutline });
  }
}
