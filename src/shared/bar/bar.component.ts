import { Component, inject, input, output } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { IconButtonComponent } from '../controls/icon-button.component';
import { PageStack } from '../form/page-stack';

/**
 * The bar of a page or a modal: the way back, the title, and at the right the buttons that stand inside it. Elements
 * with `below` stand under the bar.
 */
@Component({
  selector: 'app-bar',
  imports: [IconButtonComponent, IonButtons, IonHeader, IonToolbar],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start">
          <button appIconButton="Back" icon="arrow-back-outline" [disabled]="busy()" (click)="back()"></button>
        </ion-buttons>
        <h1>
          {{ heading() }}
          @if (detail()) {
            <small>{{ detail() }}</small>
          }
        </h1>
        <ion-buttons slot="end"><ng-content /></ion-buttons>
      </ion-toolbar>
      <ng-content select="[below]" />
    </ion-header>
  `,
  styles: `
    :host {
      display: contents;
    }
    small {
      display: block;
      color: var(--faint-txt-clr);
      font-size: 13px;
      font-weight: 400;
    }
  `,
})
export class BarComponent {
  readonly heading = input.required<string>();
  /** A second line under the title. */
  readonly detail = input('');
  /** Where the arrow leads when the page was opened by its address. Without it the page hears `left`. */
  readonly home = input('');
  /** A save that runs holds the way back. */
  readonly busy = input(false);
  readonly left = output();
  private readonly nav = inject(NavController);
  private readonly stack = inject(PageStack);

  /** The kit's own button would add an entry to the history, and the device's Back reopen what was just left. */
  protected back(): void {
    if (!this.home()) this.left.emit();
    else if (this.stack.urls.length > 1) this.nav.back();
    else void this.nav.navigateBack(this.home());
  }
}
