import { Component, inject, OnInit, signal } from '@angular/core';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import type { ProductRow } from '../../session/rows/orders';
import { UserService } from '../../session/user/user.service';
import { MoreRowsComponent, pagesOf } from '../../shared/table/more-rows.component';
import { ListFrameComponent } from '../../shared/partylist/frame/list-frame.component';

/** Shows the products that a search has found, and closes with the one that the user taps. */
@Component({
  selector: 'app-saleord-ratej',
  templateUrl: './saleord-ratej.page.html',
  styleUrl: './saleord-ratej.page.scss',
  imports: [ListFrameComponent, MoreRowsComponent],
})
export class SaleordRatejPage implements OnInit {
  private readonly user = inject(UserService);
  private readonly overlay = inject(IonModalToken, { optional: true });

  // Set by the code that opens the modal
  proddata: ProductRow[] = [];
  srchterm = '';
  calledfrom = '';

  private readonly found = signal<ProductRow[]>([]);
  protected readonly rows = pagesOf(this.found);

  ngOnInit(): void {
    this.found.set(this.proddata);
  }

  protected async close(picked?: ProductRow): Promise<void> {
    if (this.overlay) await this.overlay.dismiss(picked);
    else await this.user.navCtrl.navigateBack('/saleord-fre');
  }
}
