import { Component, inject, input } from '@angular/core';
import { UserService } from '../../session/user/user.service';

/**
 * Tells the user that a request failed. Without a network the banner stays until the user taps Retry or Ok. If only the
 * server failed, and always for offline users, it disappears after a moment. If the page still lacks data then, a
 * second banner offers to load it.
 */
@Component({
  selector: 'app-network-banner',
  template: `
    @if (user.netstatus) {
      <div class="banner" role="alert">
        <svg viewBox="0 0 512 512" aria-hidden="true">
          <path
            d="M93.72 183.25C49.49 198.05 16 233.1 16 288c0 66 54 112 120 112h184.37M467.82 377.74C485.24 363.3 496 341.61 496 312c0-59.82-53-85.76-96-88-8.89-89.54-71-144-144-144-26.16 0-48.79 6.93-67.6 18.14M448 448 64 64"
          />
        </svg>
        @if (user.netstatus === 'NOT CONNECTED') {
          <span>Internet not connected. Please Try again later.</span>
          @if (user.canRetry && !onlyOk()) {
            <button type="button" (click)="user.retryFailed()">Retry</button>
          } @else {
            <button type="button" (click)="user.hideBanner()">Ok</button>
          }
        } @else {
          <span>Something went wrong. Please Try again later or contact Brennick.</span>
        }
      </div>
    } @else if (offersRetry() && user.lacksAnswers) {
      <div class="banner" role="alert">
        <span>The answer did not arrive.</span>
        <button type="button" (click)="user.retryFailed()">Retry</button>
      </div>
    }
  `,
})
export class NetworkBannerComponent {
  protected readonly user = inject(UserService);
  /** Shows Ok instead of Retry, for pages whose own buttons repeat the request. */
  readonly onlyOk = input(false);
  /** False if the page has its own way to load missing data again. */
  readonly offersRetry = input(true);
}
