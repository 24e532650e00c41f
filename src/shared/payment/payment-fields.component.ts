import { booleanAttribute, Component, inject, input } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { GentblRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { FieldComponent } from '../controls/field.component';
import { nextReceipt, Payment, paymentRemark, ReceiptBook } from './payment';
import { Pickers } from '../picker/pickers.service';

/** The payment fields of a form, as far as the company wants them. They write into the form's `entry`. */
@Component({
  selector: 'app-payment-fields',
  imports: [FieldComponent, FormsModule],
  host: { class: 'form-part', '(focusin)': 'remember()' },
  template: `
    @let held = entry();
    @if (user.shwpymt === 'Y') {
      <label appField="Type" icon="receipt-outline" class="half">
        <select name="rect_type" [ngModel]="held.rect_type" (ngModelChange)="rect($event)">
          <option value=""></option>
          @for (book of books(); track book.PRODCONS) {
            <option [value]="book.PRODCONS">{{ book.PRODISC }}</option>
          }
        </select>
      </label>
      <label appField="Receipt No" icon="key-outline" class="half">
        <input autocomplete="off" [(ngModel)]="held.rect_no" (blur)="correct()" />
      </label>
      <button appField="Mode" icon="card-outline" class="half" (click)="callPymt()">
        <output>{{ held.paymt }}</output>
      </button>
    }
    @if (user.shwamt === 'Y') {
      <label appField="Amount" icon="cash-outline" class="half" [class.wanted]="lacking()">
        <input
          name="amt"
          inputmode="decimal"
          autocomplete="off"
          [readonly]="needsBook() && user.shwpymt === 'Y' && !!books().length && !held.rect_type"
          [(ngModel)]="held.amt"
          (blur)="onamt()"
        />
      </label>
    }
  `,
  styles: `
    /* Full width on a phone, where half of it would cut off the number of a receipt book. */
    @media (max-width: 440px) {
      label:has(> :is(select, [name='amt'])) {
        grid-column: 1 / -1;
      }
    }
  `,
})
export class PaymentFieldsComponent {
  protected readonly user = inject(UserService);
  private readonly pickers = inject(Pickers);

  readonly entry = input.required<Payment>();
  /** The user's receipt books, and the company's modes of payment. */
  readonly books = input.required<ReceiptBook[]>();
  readonly modes = input.required<GentblRow[]>();
  /** Loads the modes when the user picks one, in place of `modes`. */
  readonly ask = input<() => Promise<GentblRow[] | undefined>>();
  /** Whether Save would refuse the form because its amount is missing. */
  readonly lacking = input(false);
  /** Makes the user choose a receipt book, if they have any, before they can enter an amount. */
  readonly needsBook = input(false, { transform: booleanAttribute });

  /** The remark generated from the payment as it was before the user's latest change. */
  private written = '';

  protected remember(): void {
    this.written = paymentRemark({ ...this.entry(), remark: '' });
  }

  protected rect(book: string): void {
    Object.assign(this.entry(), nextReceipt(this.books(), book));
    this.correct();
  }

  protected async callPymt(): Promise<void> {
    // `focusin` may not have done this: some browsers don't focus a tapped button.
    this.remember();
    const ask = this.ask();
    const modes = ask ? await ask() : this.modes();
    const picked = modes && (await this.pickers.value('PAYMENTLIST', modes));
    if (!picked) return;
    this.entry().paymt = picked.NAME ?? '';
    this.onamt();
  }

  /** Updates the generated remark after a change of the payment. A remark that the user has written stays. */
  protected onamt(): void {
    const entry = this.entry();
    if (entry.remark && entry.remark !== this.written) return;
    entry.remark = this.written = paymentRemark({ ...entry, remark: '' });
  }

  protected correct(): void {
    if (this.entry().remark) this.onamt();
  }
}
