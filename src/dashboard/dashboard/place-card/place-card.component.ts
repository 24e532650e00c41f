import { Component, inject } from '@angular/core';
import { chatLink } from '../../../platform/phone';
import { openAddress } from '../../../platform/windows';
import { UserService } from '../../../session/user/user.service';
import { IconComponent } from '../../../shared/controls/icon.component';
import { IconButtonComponent } from '../../../shared/controls/icon-button.component';
import { PartyPosition } from '../../../shared/party/party-position';

/** Shows that the device's position is being read, or that it can't be read and what the user can do about it. */
@Component({
  selector: 'app-place-card',
  imports: [IconButtonComponent, IconComponent],
  template: `
    @if (shown) {
      <div class="notice" role="status">
        <div>
          @if (place.fetchinglocation === 'ERROR') {
            <strong>{{ place.location_error }}</strong>
            <span>Note:: Enable location services and restart App.</span>
            @if (canShare) {
              <button type="button" (click)="sendwhatsapp()">
                <ion-icon name="logo-whatsapp" />Share Current Location using Whatsapp
              </button>
            }
          } @else {
            <span>Fetching Location..</span>
          }
        </div>
        <button appIconButton="Close" icon="close-outline" (click)="hide_fetchLoc = true"></button>
      </div>
    }
  `,
  styles: `
    .notice {
      display: flex;
      align-items: start;
      margin-bottom: 12px;
      padding: 8px 4px 8px 16px;

      > div {
        display: grid;
        flex: 1;
        gap: 2px;
        padding: 8px 0;
      }
    }
    div > button:not(.icon-button) {
      display: inline-flex;
      align-items: center;
      gap: 8px;
      min-height: var(--target);
      font-weight: 600;
      text-align: start;
    }
    .icon-button {
      color: inherit;
    }
  `,
})
export class PlaceCardComponent {
  private readonly user = inject(UserService);
  protected readonly place = inject(PartyPosition);
  /** Set once the user closes the card, which then stays hidden as long as the page exists. */
  protected hide_fetchLoc = false;

  protected get shown(): boolean {
    const troubled = ['ERROR', 'START'].includes(this.place.fetchinglocation);
    return this.user.allowed_withoutgps !== 'Y' && troubled && !this.hide_fetchLoc;
  }

  protected get canShare(): boolean {
    const { got_location, location_error } = this.place;
    return got_location === 'NO' && location_error.toLowerCase() === 'location unavailable';
  }

  protected sendwhatsapp(): void {
    openAddress(chatLink(this.user.whatspp_no));
  }
}
