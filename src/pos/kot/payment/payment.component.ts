import { Component, inject } from '@angular/core';
import { money } from '../../../platform/money';
import { UserService } from '../../../session/user/user.service';
import { FieldComponent } from '../../../shared/controls/field.component';
import { IconButtonComponent } from '../../../shared/controls/icon-button.component';
import { Bill } from '../../bill';
import { fixed2 } from '../../bill-math';
import { Lines } from '../../lines';
import { Payment } from '../../payment';
import { TypedDirective } from '../../typed';

/** How the customer pays: cash, card, both, or a cash card. */
@Component({
  selector: 'app-payment',
  imports: [FieldComponent, IconButtonComponent, TypedDirective],
  templateUrl: './payment.component.html',
  styleUrl: './payment.component.scss',
})
export class PaymentComponent {
  protected readonly user = inject(UserService);
  protected readonly bill = inject(Bill);
  protected readonly lines = inject(Lines);
  protected readonly payment = inject(Payment);

  protected readonly money = money;
  protected readonly amount = (value: number): string => (value ? fixed2(value) : '');
  /** Whether the number was typed but not looked up yet. Leaving the field after Enter must not look it up again. */
  private unknown = false;

  protected pymt_close(): void {
    this.bill.cashcard_detail = false;
  }

  protected card_val(box: HTMLInputElement): void {
    void this.payment.card_val(box.checked).then(() => (box.checked = this.bill.card));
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
