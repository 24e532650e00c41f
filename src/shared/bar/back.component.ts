import { Component, inject, input } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { IconButtonComponent } from '../controls/icon-button.component';
import { PageStack } from '../form/page-stack';

/**
 * The back arrow in a page's bar. Ionic's own back button would add an entry to the history, and the device's Back
 * would then reopen the page that was just left.
 */
@Component({
  selector: 'app-back',
  imports: [IconButtonComponent],
  template: '<button appIconButton="Back" icon="arrow-back-outline" [disabled]="busy()" (click)="back()"></button>',
  styles: ':host { display: contents; }',
})
export class BackComponent {
  /** The route to open if there is no page to go back to, as when this one was opened by its address. */
  readonly home = input.required<string>();
  /** Disables the arrow while a save is running. */
  readonly busy = input(false);
  private readonly nav = inject(NavController);
  private readonly stack = inject(PageStack);
  private leaving = false;

  /**
   * Ignores the second tap of a double tap: it would go back one more page, or cancel the first navigation before the
   * user is asked about unsaved input.
   */
  protected async back(): Promise<void> {
    if (this.leaving) return;
    const { pages, urls } = this.stack;
    // If there is a page below, the navigation's guard calls `closesByBack`. After a reload there is none.
    if (urls.length < 2 && pages.at(-1)?.closesByBack?.()) return;
    this.leaving = true;
    if (urls.length > 1) {
      this.nav.back();
      // `nav.back()` doesn't tell when it is done, and may close only a panel instead of the page.
      setTimeout(() => (this.leaving = false), 500);
    } else await this.nav.navigateBack(this.home()).finally(() => (this.leaving = false));
  }
}
