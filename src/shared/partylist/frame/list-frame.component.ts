import { Component, computed, input, model, output } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { BarComponent } from '../../bar/bar.component';
import { BusyDirective } from '../../controls/busy.directive';
import { NetworkBannerComponent } from '../../network-banner/network-banner.component';
import { RowKeysDirective } from '../../table/row-keys.directive';
import { SearchFieldComponent } from '../../search-field/search-field.component';

/**
 * The bar, search field, content and foot of every mode. Content with the attribute `bar` goes to the end of the bar,
 * with `below` under the search field; the rest is the main content.
 */
@Component({
  selector: 'app-list-frame',
  imports: [BarComponent, BusyDirective, IonContent, IonFooter, NetworkBannerComponent, SearchFieldComponent],
  hostDirectives: [RowKeysDirective],
  templateUrl: './list-frame.component.html',
  styleUrl: './list-frame.component.scss',
})
export class ListFrameComponent {
  readonly heading = input('');
  /** A second line under the title. */
  readonly detail = input('');
  /** If undefined, there is no search field. An empty text keeps the search field. */
  readonly placeholder = input<string>();
  readonly term = model('');
  /** Shows grey placeholders while the rows are loading. */
  readonly waiting = input(false);
  /** The label of the main button at the bottom. `busy` disables the button. */
  readonly action = input('');
  readonly busy = input(false);
  readonly acted = output();
  readonly closed = output();
  /** Allows a long title to break after its slashes. */
  protected readonly breakable = computed(() => this.heading().replaceAll('/', '/\u200b'));
}
