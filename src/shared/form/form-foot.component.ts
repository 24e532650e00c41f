import { Component, ElementRef, inject, input, ViewEncapsulation } from '@angular/core';
import { NetworkBannerComponent } from '../network-banner/network-banner.component';

/**
 * The last element of a `form-card`: the network banner, a notice, what is being saved, and the buttons. On a phone it
 * sticks to the bottom of the page, on a desktop it is at the lower right of the card.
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
  // The styles also apply to the buttons, which belong to the page's template.
  encapsulation: ViewEncapsulation.None,
  host: { '(window:resize)': 'uncover()' },
})
export class FormFootComponent {
  /** Tells what is being saved, or "" while no save is running. */
  readonly saving = input('');
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /**
   * Scrolls the focused control out from behind the foot when a phone's keyboard opens. Fields do so themselves, but
   * the cells of a table don't.
   */
  protected uncover(): void {
    const typed = document.activeElement;
    if (this.host.parentElement?.contains(typed)) typed?.scrollIntoView({ block: 'nearest' });
  }
}
