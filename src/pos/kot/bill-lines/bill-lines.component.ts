import { NgTemplateOutlet } from '@angular/common';
import { Component, inject, input } from '@angular/core';
import { money, numeric } from '../../../platform/money';
import { toInitialCap } from '../../../platform/text';
import { UserService } from '../../../session/user/user.service';
import { IconComponent } from '../../../shared/controls/icon.component';
import { IconButtonComponent } from '../../../shared/controls/icon-button.component';
import { StrayTaps } from '../../../shared/form/stray-taps';
import { Bill } from '../../bill';
import { BillLine, isInclusive, shownAmount } from '../../bill-line';
import { fixed2 } from '../../bill-math';
import { Lines } from '../../lines';
import { Masters } from '../../masters';
import { Picking } from '../../picking';
import { PictureDirective } from '../../../shared/photo/picture';
import { quantityField, rateField } from '../../save-checks';
import { TypedDirective } from '../../typed';

/** The lines of the bill, as cards or as a table, with their rate, quantity and amount. */
@Component({
  selector: 'app-bill-lines',
  imports: [IconButtonComponent, IconComponent, NgTemplateOutlet, PictureDirective, TypedDirective],
  templateUrl: './bill-lines.component.html',
  styleUrl: './bill-lines.component.scss',
})
export class BillLinesComponent {
  protected readonly user = inject(UserService);
  protected readonly bill = inject(Bill);
  protected readonly lines = inject(Lines);
  protected readonly masters = inject(Masters);
  protected readonly picking = inject(Picking);
  readonly table = input(false);

  protected readonly title = toInitialCap;
  protected readonly quantityField = quantityField;
  protected readonly rateField = rateField;

  private readonly taps = new StrayTaps();

  protected less(line: BillLine): void {
    this.taps.remove(
      () => this.bill.noofitems,
      () => this.lines.del(line),
    );
  }

  protected amount = (line: BillLine): string => money(fixed2(numeric(shownAmount(line))));
  protected rate = (line: BillLine) => (isInclusive(line) ? line.DX_RATE : line.RATE);

  /** Where the quantity box stops counting down. `takesReturns` decides whether negative quantities are accepted. */
  protected get least(): number | null {
    return !this.bill.retail && this.user.dis_invpay === 'Y' ? null : 0;
  }

  protected count(line: BillLine, field: HTMLInputElement): void {
    // A scan that ran into the field leaves the quantity unchanged. Repricing would drop a typed discount amount.
    if (field.value === String(line.QNTY ?? '')) return;
    line.QNTY = field.value;
    this.lines.amt(line);
    // Shows the corrected quantity if the counter doesn't accept the typed one.
    field.value = String(line.QNTY);
  }

  protected enter(line: BillLine, field: HTMLInputElement): void {
    this.count(line, field);
    this.lines.addrow(line, line === this.bill.lists[0]);
    // The next scan must add a product, not be typed into the quantity.
    field.blur();
  }
}
