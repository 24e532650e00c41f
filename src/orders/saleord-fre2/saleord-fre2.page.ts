import { Component, DestroyRef, ElementRef, inject, viewChild } from '@angular/core';
import type { ViewDidEnter } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom } from 'rxjs';
import { bare, lineAmount, money, numeric } from '../../platform/money';
import type { ProductRow, SaleOrderLine } from '../../session/rows/orders';
import { UserService } from '../../session/user/user.service';
import { ByHandDirective } from '../../shared/form/by-hand.directive';
import { formParts } from '../../shared/form/form-parts';
import { MayBeLeft } from '../../shared/form/leaving';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { BarComponent } from '../../shared/bar/bar.component';
import { Overlays } from '../../shared/picker/overlays.service';
import { refuse } from '../../shared/form/refuse';
import { orEmpty } from '../../shared/request/answer';
import { LineHandOver } from '../saleord-fre/sale-order';

/** The route state from the order's page: a new line, or one of the order with its index. */
interface OpenedLine {
  status?: 'new' | 'old';
  list?: SaleOrderLine;
  i_ndex?: number;
}

/** One line of a sale order: the product, its quantity and a remark. */
@Component({
  selector: 'app-saleord-fre2',
  templateUrl: './saleord-fre2.page.html',
  styleUrl: './saleord-fre2.page.scss',
  imports: [formParts, BarComponent, ByHandDirective, IonContent],
  providers: [UnsavedForm],
})
export class SaleordFre2Page implements ViewDidEnter {
  private readonly user = inject(UserService);
  private readonly overlays = inject(Overlays);
  private readonly nav = inject(NavController);
  private readonly handOver = inject(LineHandOver);
  private readonly unsaved = inject(UnsavedForm);
  private readonly page = inject(DestroyRef);
  private readonly name = viewChild.required<ElementRef<HTMLElement>>('name');
  private readonly quantity = viewChild.required<ElementRef<HTMLElement>>('quantity');

  protected readonly money = money;
  /** The text to search for, which is also the name of the line. */
  protected NAME = '';
  /** The product that was picked last. */
  private picked: ProductRow = {};
  protected QNTY: string | number | null = null;
  protected rem = '';
  protected searching = false;
  /** Whether the order's page is open below this one. It isn't if this page was opened by its address. */
  private readonly isOpened: boolean;
  private readonly run_mode: 'new' | 'old';
  private readonly run_index: number | '';

  constructor() {
    const { status, list, i_ndex = '' } = (history.state ?? {}) as OpenedLine;
    this.isOpened = !!status;
    const isOld = status === 'old' && !!list;
    this.run_mode = isOld ? 'old' : 'new';
    this.run_index = isOld ? i_ndex : '';
    if (isOld) this.open(list);
    this.unsaved.begin(this.entered);
  }

  ionViewDidEnter(): void {
    if (!this.NAME) this.name().nativeElement.focus();
  }

  private open({ name, icode, altcode, rate, unit, qnty, rem }: SaleOrderLine): void {
    this.take({ NAME: name, CODE: icode, ALTCODE: altcode, RATE: rate, UNIT: unit });
    this.QNTY = qnty;
    this.rem = rem;
  }

  private get entered(): object {
    return { NAME: this.NAME, QNTY: this.QNTY, rem: this.rem };
  }

  /** Once the line is handed to the order, it can't be lost. */
  mayBeLeft(): MayBeLeft {
    return !!this.handOver.callback || this.unsaved.mayBeLeft(this.entered);
  }

  private take(picked: ProductRow): void {
    this.picked = picked;
    this.NAME = picked.NAME ?? '';
  }

  /** The product that is sold. If its name was changed after the choice, it is another item, without code or price. */
  protected get product(): ProductRow {
    return this.NAME.trim() === this.picked.NAME?.trim() ? this.picked : {};
  }

  protected get TOTAL(): number {
    return lineAmount(this.product.RATE, this.QNTY);
  }

  protected async search(): Promise<void> {
    const { user, NAME } = this;
    if (this.searching) return;
    if (NAME.length < 3) return refuse(user, ['NAME', 'Enter atleast 3 character']);
    this.searching = true;
    const loading = await user.showLoading_msg('Searching..');
    const proddata = await firstValueFrom(user.products_codewise(NAME, '0'))
      .then(orEmpty)
      .catch(() => undefined);
    // Not awaited, so that the list already opens while the message fades out.
    void user.dismiss(loading);
    this.searching = false;
    // The user has left the page, and the list would cover the next one.
    if (this.page.destroyed) return;
    if (!Array.isArray(proddata)) return user.showtoast('Some error occurred in service');
    const inputs = { proddata, srchterm: NAME.trim(), calledfrom: 'Book Order' };
    const picked = await this.overlays.modal<ProductRow>('saleord-ratej', inputs);
    // If the user picks nothing, the line keeps its product.
    if (picked || this.picked.NAME) this.take(picked ?? this.picked);
    if (picked) this.quantity().nativeElement.focus();
  }

  protected add(): void {
    // The page is already closing. A second tap would go back once more, past the order.
    if (this.handOver.callback) return;
    const { user, NAME, QNTY, TOTAL } = this;
    const { CODE, ALTCODE, UNIT, RATE } = this.product;
    if (!NAME.trim()) return refuse(user, ['NAME', 'Enter Name']);
    // A quantity this large is a barcode. `appByHand` takes those of slow scanners for typed numbers.
    if (numeric(QNTY) <= 0 || numeric(QNTY) >= 1e10) return refuse(user, ['QNTY', 'Enter Quantity']);
    const current_item: SaleOrderLine = {
      icode: CODE ?? '',
      name: NAME,
      rate: bare(RATE ?? 0),
      qnty: numeric(QNTY),
      amt: TOTAL,
      unit: UNIT ?? '',
      rtbfdis: bare(RATE ?? 0),
      stlname: '',
      rem: this.rem ?? '',
      altcode: ALTCODE ?? '',
      disper: 0,
      ratefc: '',
      amtfc: '',
    };
    this.handOver.callback = { current_item, status: this.run_mode, i_ndex: this.run_index };
    if (this.isOpened) this.nav.back();
    else void this.nav.navigateBack('/saleord-fre', { replaceUrl: true });
  }
}
