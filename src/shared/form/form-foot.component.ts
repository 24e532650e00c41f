import { Component, ElementRef, inject, input, ViewEncapsulation } from '@angular/core';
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
  host: { '(window:resize)': 'uncover()' },
})
export class FormFootComponent {
  /** What is being saved, while it is. */
  readonly saving = input('');
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** Above a phone's keyboard the foot would hide what is typed into. Fields see to it themselves, but not a table's cells. */
  protected uncover(): void {
    const typed = document.activeElement;
    if (this.host.parentElement?.contains(typed)) typed?.scrollIntoView({ block: 'nearest' });
  }
}
