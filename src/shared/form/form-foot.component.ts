import { Component, input, ViewEncapsulation } from '@angular/core';
import { NetworkBannerComponent } from '../network-banner/network-banner.component';

/**
 * The foot of a form, last in its `form-card`: what went wrong, what is being saved, and the buttons. On a phone it
 * sticks to the page's foot, on a desktop it stands in the card's lower right corner.
 */
@Component({
  selector: 'app-form-foot',
  imports: [NetworkBannerComponent],
  template: `
    <app-network-banner />
    <ng-content select=".notice" />
    <div class="actions">
      @if (saving(); as text) {
        <p role="status">{{ text }}</p>
      }
      <ng-content />
    </div>
  `,
  styleUrl: './form-foot.component.scss',
  // The buttons are the page's own.
  encapsulation: ViewEncapsulation.None,
})
export class FormFootComponent {
  /** What is being saved, while it is. */
  readonly saving = input('');
}
