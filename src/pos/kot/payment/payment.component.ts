import { Component, inject, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { arrowBackOutline, listOutline } from 'ionicons/icons';
import { UserService } from '../../../session/user/user.service';
import { Bill } from '../../bill';
import { num } from '../../bill-math';
import { Lines } from '../../lines';
import { Payment } from '../../payment';

/** How the customer pays: cash, card, both, or a cash card. */
@Component({
  selector: 'app-payment',
  imports: [IonIcon],
  templateUrl: './payment.component.html',
  styleUrl: './payment.component.scss',
})
export class PaymentComponent {
  protected readonly user = inject(UserService);
  protected readonly bill = inject(Bill);
  protected readonly lines = inject(Lines);
  protected readonly payment = inject(Payment);
  readonly saved = output();

  protected readonly num = num;
  /** The number that was looked up last: leaving the field after Enter asks nothing again. */
  private looked = '';

  constructor() {
    addIcons({ arrowBackOutline, listOutline });
  }

  protected pymt_close(): void {
    this.bill.cashcard_detail = false;
  }

  protected card_val(box: HTMLInputElement): void {
    void this.payment.card_val(box.checked).then(() => (box.checked = this.bill.card));
  }

  protected get_cshcrd(again: boolean): void {
    if (!again && this.bill.gcash_cardno === this.looked) return;
    this.looked = this.bill.gcash_cardno;
    this.payment.get_cshcrd();
    this.looked = this.bill.gcash_cardno;
  }
}
