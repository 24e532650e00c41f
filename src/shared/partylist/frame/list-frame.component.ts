import { Component, computed, input, model, output } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { BarComponent } from '../../bar/bar.component';
import { BusyDirective } from '../../controls/busy.directive';
import { NetworkBannerComponent } from '../../network-banner/network-banner.component';
import { RowKeysDirective } from '../../table/row-keys.directive';
import { SearchFieldComponent } from '../../search-field/search-field.component';

/**
 * Bar, search field, content and foot of every mode. Elements with `bar` go to the end of the bar, those with `below`
 * under the search field; the rest is the content.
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
  /** Without a placeholder, not even an empty one, there is no search field. */
  readonly placeholder = input<string>();
  readonly term = model('');
  /** Shows the shape of the rows that are on their way. */
  readonly waiting = input(false);
  /** The main action at the foot, locked while it runs. */
  readonly action = input('');
  readonly busy = input(false);
  readonly acted = output();
  readonly closed = output();
  /** A long title may go on in a second line after its slashes. */
  protected readonly breakable = computed(() => this.heading().replaceAll('/', '/\u200b'));
}
