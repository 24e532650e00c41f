import { Component, ElementRef, inject, viewChild } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom } from 'rxjs';
import type { ProductRow, SaleOrderLine } from '../../session/rows/orders';
import { UserService } from '../../session/user/user.service';
import { BarComponent } from '../../shared/bar/bar.component';
import { FieldComponent } from '../../shared/controls/field.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { Overlays } from '../../shared/overlays.service';
import { refuse } from '../../shared/refuse';
import { lineAmount, numeric } from '../../platform/money';
import { LineHandOver } from '../saleord-fre/sale-order';

/** What the order hands over: an empty line to fill in, or one of its own with its place. */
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
  imports: [BarComponent, FieldComponent, FormsModule, IconButtonComponent, IonContent, IonFooter],
})
export class SaleordFre2Page {
  private readonly user = inject(UserService);
  private readonly overlays = inject(Overlays);
  private readonly nav = inject(NavController);
  private readonly handOver = inject(LineHandOver);
  private readonly quantity = viewChild.required<ElementRef<HTMLElement>>('quantity');

  protected NAME = '';
  protected CODE = '';
  protected ALTCODE = '';
  protected UNIT = '';
  protected RATE: string | number = 0;
  protected QNTY: string | number | null = null;
  protected rem = '';
  protected searching = false;
  /** The order lies below, unless this page was opened by its address. */
  private readonly isOpened: boolean;
  private readonly run_mode: 'new' | 'old';
  private readonly run_index: number | '';

  constructor() {
    const { status, list, i_ndex = '' } = (history.state ?? {}) as OpenedLine;
    this.isOpened = !!status;
    const isOld = status === 'old' && !!list;
    this.run_mode = isOld ? 'old' : 'new';
    this.run_index = isOld ? i_ndex : '';
    if (!isOld) return;
    const { name: NAME, icode: CODE, altcode: ALTCODE, rate: RATE, unit: UNIT, qnty: QNTY, rem } = list;
    Object.assign(this, { NAME, CODE, ALTCODE, RATE, UNIT, QNTY, rem });
  }

  protected get TOTAL(): number {
    return lineAmount(this.RATE, this.QNTY);
  }

  protected async search(): Promise<void> {
    const { user, NAME } = this;
    if (this.searching) return;
    if (NAME.length < 3) return refuse(user, ['NAME', 'Enter atleast 3 character']);
    this.searching = true;
    await user.showLoading_msg('Searching..');
    const proddata = await firstValueFrom(user.products_codewise(NAME, '0')).catch(() => undefined);
    // The list opens while the overlay fades.
    void user.dismiss();
    this.searching = false;
    if (!Array.isArray(proddata)) return user.showtoast('Some error occurred in service');
    const inputs = { proddata, srchterm: NAME.trim(), calledfrom: 'Book Order' };
    const picked = await this.overlays.modal<ProductRow>('saleord-ratej', inputs);
    if (!picked) return;
    this.NAME = picked.NAME ?? '';
    this.CODE = picked.CODE ?? '';
    this.ALTCODE = picked.ALTCODE ?? '';
    this.UNIT = picked.UNIT ?? '';
    this.RATE = picked.RATE ?? 0;
    this.quantity().nativeElement.focus();
  }

  protected add(): void {
    // A second tap would go back once more, past the order.
    if (this.handOver.callback) return;
    const { user, NAME, CODE, ALTCODE, UNIT, RATE, QNTY, TOTAL } = this;
    if (!NAME.trim()) return refuse(user, ['NAME', 'Enter Name']);
    if (numeric(QNTY) <= 0) return refuse(user, ['QNTY', 'Enter Quantity']);
    const current_item: SaleOrderLine = {
      icode: CODE,
      name: NAME,
      rate: RATE,
      qnty: numeric(QNTY),
      amt: TOTAL,
      unit: UNIT,
      rtbfdis: RATE,
      stlname: '',
      rem: this.rem ?? '',
      altcode: ALTCODE,
      disper: 0,
      ratefc: '',
      amtfc: '',
    };
    this.handOver.callback = { current_item, status: this.run_mode, i_ndex: this.run_index };
    if (this.isOpened) this.nav.back();
    else void this.nav.navigateBack('/saleord-fre', { replaceUrl: true });
  }
}
