import { Component, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { cloudOfflineOutline } from 'ionicons/icons';
import { UserService } from '../../session/user/user.service';

/** Says that a call failed. Without a network it stays until the user retries. */
@Component({
  selector: 'app-network-banner',
  imports: [IonIcon],
  template: `
    @if (user.netstatus) {
      <div class="banner" role="alert">
        <ion-icon name="cloud-offline-outline" aria-hidden="true" />
        @if (user.netstatus === 'NOT CONNECTED') {
          <span>Internet not connected. Please Try again later.</span>
          <button type="button" (click)="again()">{{ action() }}</button>
        } @else {
          <span>Something went wrong. Please Try again later or contact Brennick.</span>
        }
      </div>
    }
  `,
})
export class NetworkBannerComponent {
  protected readonly user = inject(UserService);
  readonly action = input('Retry');
  readonly retry = output();

  constructor() {
    addIcons({ cloudOfflineOutline });
  }

  again(): void {
    this.user.netstatus = '';
    this.retry.emit();
  }
}
