import { Component, inject, input } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { IconButtonComponent } from '../controls/icon-button.component';
import { PageStack } from '../form/page-stack';

/**
 * The arrow at the start of a page's bar. The kit's own would add an entry to the history, and the device's Back reopen
 * what was just left.
 */
@Component({
  selector: 'app-back',
  imports: [IconButtonComponent],
  template: '<button appIconButton="Back" icon="arrow-back-outline" [disabled]="busy()" (click)="back()"></button>',
  styles: ':host { display: contents; }',
})
export class BackComponent {
  /** Where it leads when the page was opened by its address. */
  readonly home = input.required<string>();
  /** A save that runs holds the way back. */
  readonly busy = input(false);
  private readonly nav = inject(NavController);
  private readonly stack = inject(PageStack);
  private leaving = false;

  /** The second tap of a double one would go back another page, or cancel the first without its question. */
  protected async back(): Promise<void> {
    if (this.leaving) return;
    const { pages, urls } = this.stack;
    // With a page below, the way back asks this itself. A page that was loaded anew has none.
    if (urls.length < 2 && pages.at(-1)?.closesByBack?.()) return;
    this.leaving = true;
    if (urls.length > 1) {
      this.nav.back();
      // A way back that only closes a panel never says that it is over.
      setTimeout(() => (this.leaving = false), 500);
    } else await this.nav.navigateBack(this.home()).finally(() => (this.leaving = false));
  }
}
