import { Component, inject, input } from '@angular/core';
import { UserService } from '../../session/user/user.service';

/**
 * Says that a call failed. Without a network it stays until the user repeats that call, or puts it away once he has gone
 * on; else it goes after a moment. Whatever the page still lacks then can be asked for again.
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
  /** Where the page's own buttons repeat what failed, the banner is only put away. */
  readonly onlyOk = input(false);
  /** False where the page itself offers to ask again for what it lacks. */
  readonly offersRetry = input(true);
}
