import { Component, inject, output } from '@angular/core';
import { money } from '../../../platform/money';
import { UserService } from '../../../session/user/user.service';
import { FieldComponent } from '../../../shared/controls/field.component';
import { IconButtonComponent } from '../../../shared/controls/icon-button.component';
import { TotalComponent } from '../../../shared/table/total.component';
import { Bill } from '../../bill';
import { num } from '../../bill-math';
import { Lines } from '../../lines';
import { Payment } from '../../payment';
import { scannerGap } from '../../scanner';

/** How the customer pays: cash, card, both, or a cash card. */
@Component({
  selector: 'app-payment',
  imports: [FieldComponent, IconButtonComponent, TotalComponent],
  templateUrl: './payment.component.html',
  styleUrl: './payment.component.scss',
})
export class PaymentComponent {
  protected readonly user = inject(UserService);
  protected readonly bill = inject(Bill);
  protected readonly lines = inject(Lines);
  protected readonly payment = inject(Payment);
  readonly saved = output();

  protected readonly money = money;
  /** Whether the number still has to be looked up: leaving the field after Enter asks nothing again. */
  private unknown = false;
  private counting?: ReturnType<typeof setTimeout>;

  protected pymt_close(): void {
    this.bill.cashcard_detail = false;
  }

  protected card_val(box: HTMLInputElement): void {
    void this.payment.card_val(box.checked).then(() => (box.checked = this.bill.card));
  }

  /** A scanner types here, too, and its code is no amount: only what stands for a moment counts. */
  protected typed(field: HTMLInputElement, which: 'cash' | 'card'): void {
    clearTimeout(this.counting);
    this.counting = setTimeout(() => this.count(field, which), 2 * scannerGap);
  }

  protected count(field: HTMLInputElement, which: 'cash' | 'card'): void {
    clearTimeout(this.counting);
    const { bill } = this;
    if (field.value === String(bill[`g${which}`] || '')) return;
    this.payment.calcash(field.value, which);
    // More than the total was refused, so it leaves its box as well.
    if (which === 'card' && !bill.gcard && num(field.value)) field.value = '';
  }

  protected typeNumber(number: string): void {
    this.bill.gcash_cardno = number;
    this.unknown = true;
  }

  protected get_cshcrd(again: boolean): void {
    if (!again && !this.unknown) return;
    this.unknown = false;
    this.payment.get_cshcrd();
  }
}
