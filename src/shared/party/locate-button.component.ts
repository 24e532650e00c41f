import { Component, inject } from '@angular/core';
import { UserService } from '../../session/user/user.service';
import { IconButtonComponent } from '../controls/icon-button.component';
import { PartyPosition } from './party-position';

/** Reads the device's position again. The button's colour tells whether it was found. */
@Component({
  selector: 'app-locate-button',
  imports: [IconButtonComponent],
  template: `
    @if (user.allowed_withoutgps === 'N') {
      <button
        appIconButton="Read the location"
        icon="locate-outline"
        [class.found]="place.got_location === 'YES'"
        (click)="place.getLocation()"
      ></button>
    }
  `,
  styles: `
    .found {
      color: var(--sec-clr);
    }
  `,
})
export class LocateButtonComponent {
  protected readonly user = inject(UserService);
  protected readonly place = inject(PartyPosition);
}
