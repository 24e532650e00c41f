import { Component, input, output } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { IconButtonComponent } from '../controls/icon-button.component';
import { BackComponent } from './back.component';

/**
 * The bar of a page or a modal: the back arrow, the title, and at the right the buttons that are passed as content.
 * Content with the attribute `below` goes under the bar.
 */
@Component({
  selector: 'app-bar',
  imports: [BackComponent, IconButtonComponent, IonButtons, IonHeader, IonToolbar],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start">
          @if (home()) {
            <app-back [home]="home()" [busy]="busy()" />
          } @else {
            <button appIconButton="Back" icon="arrow-back-outline" [disabled]="busy()" (click)="left.emit()"></button>
          }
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
    /* Three lines at most: the names of a hundred ticked people would cover the page. */
    small {
      display: -webkit-box;
      overflow: hidden;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 3;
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
  /** The route that the arrow opens if there is no page to go back to. If empty, the arrow emits `left` instead. */
  readonly home = input('');
  /** Disables the arrow while a save is running. */
  readonly busy = input(false);
  readonly left = output();
}
