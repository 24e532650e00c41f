import { inject, Injectable } from '@angular/core';
import { numeric } from '../platform/money';
import { bareNumbers, tenDigits } from '../platform/phone';
import type { BankRow, CashCardRow } from '../session/rows/pos';
import { UserService } from '../session/user/user.service';
import { Overlays } from '../shared/picker/overlays.service';
import { Bill } from './bill';
import { Amount, fixed2 } from './bill-math';
import { applyBank, applyNobody, dropBank } from './bill-party';
import { Masters } from './masters';

const paise = (value: number): number => Number(fixed2(value));

/** Handles how the total of the bill is paid: in cash, by card or both, by cash card, or later. */
@Injectable()
export class Payment {
  private readonly user = inject(UserService);
  private readonly bill = inject(Bill);
  private readonly masters = inject(Masters);
  private readonly overlays = inject(Overlays);

  private get total(): number {
    return numeric(this.bill.gtotal);
  }
  /** Whether the counter saves bills without a payment step. */
  private get isDirect(): boolean {
    return this.masters.pos_payment === 'N';
  }

  /** Sums up the lines and adjusts the payment to the new total. */
  g_tot(): void {
    const { bill } = this;
    const former = this.total;
    bill.sumUp();
    if (bill.paidByCashCard) {
      if (bill.gcash_cardamt === former && this.total > 0) bill.gcash_cardamt = this.total;
      this.paid(0, 0);
    } else if (bill.isCredit) this.received(0);
    else if (bill.card || (bill.gcard && (bill.typedCash || bill.typedCard))) this.share();
    else if (bill.retail || (bill.packing && this.isDirect)) this.paid(this.total, 0);
    else if (bill.gcash || bill.gcard) this.received(paise(bill.gcash + bill.gcard - this.total));
    else bill.write({ gbal: 0, amtrec: '', bal: '' });
  }

  /**
   * Keeps the amount that the cashier typed, and puts the rest into the other box. The typed amount is kept even when
   * the total falls below it, because the total may rise again. A return is paid back to the card if its box is ticked.
   */
  private share(): void {
    const { total } = this;
    const { card: isTicked, typedCash, typedCard } = this.bill;
    if (typedCash > total && (typedCash || !isTicked)) return this.change(typedCash);
    const card = typedCard ? Math.min(typedCard, total) : total - typedCash;
    this.paid(paise(total - card), paise(card));
  }

  private paid(cash: number, card: number): void {
    this.bill.gcash = cash;
    this.bill.gcard = card;
    this.received(0);
  }

  private change(cash: number): void {
    this.paid(cash, 0);
    this.received(paise(cash - this.total));
  }

  /** `over` is what was received beyond the total. It is negative if some of the total is still missing. */
  private received(over: number): void {
    this.bill.gbal = Math.max(over, 0);
    this.bill.amtrec = over ? paise(this.total + over) : this.bill.gtotal;
    this.bill.bal = fixed2(over);
  }

  /** Splits the total after the cashier has typed an amount into one of the two boxes. */
  calcash(value: Amount, which: 'cash' | 'card'): void {
    const { bill, total } = this;
    const typed = paise(numeric(value));
    this.dropCashCard();
    bill.typedCash = bill.typedCard = 0;
    if (which === 'card' && typed > Math.max(total, 0)) {
      this.user.showtoast('Card amount cannot be greater than total.');
      bill.write({ gcash: 0, gcard: 0, gbal: 0, amtrec: 0, bal: '0.00' });
      return;
    }
    if (which === 'card') {
      // A card that pays the whole total also pays for products that are added later.
      bill.typedCard = typed < total ? Math.max(typed, 0) : 0;
      this.paid(paise(total - typed), typed);
    } else {
      bill.typedCash = Math.max(typed, 0);
      if (typed > total) this.change(typed);
      else this.paid(typed, paise(total - typed));
    }
    if (which === 'cash' && !bill.gcard && bill.card) this.cardOff();
  }

  /** Called when the card's box is ticked or cleared. */
  async card_val(on: boolean): Promise<void> {
    const { bill, masters } = this;
    // Ignores the second half of a double tap, which arrives while the list of banks is opening.
    if (this.isAsking) return;
    if (!on) return this.backToCash();
    bill.card = true;
    bill.chasis = 'CD';
    this.dropCashCard();
    const { typedCash } = bill;
    // If the typed cash covers the total, the customer gets it back, and the card pays everything.
    if (typedCash >= this.total) bill.typedCash = 0;
    this.share();
    const banks = masters.bank_list;
    if (!banks.length) return this.withoutBank();
    const bank = banks.length > 1 ? await this.card_mdl(banks) : banks[0];
    // Cash that the cashier typed in the meantime may have covered the total and cleared the card's box.
    if (!bill.card) return;
    if (bank) return applyBank(bill, bank);
    this.backToCash();
    bill.typedCash = typedCash;
  }

  private async card_mdl(list: BankRow[]): Promise<BankRow | undefined> {
    const inputs = { list, pageLabel: 'Select Bank', colnm: '', colValue: '', cols: ['PARTY'] };
    this.isAsking = true;
    try {
      return (await this.overlays.modal<BankRow[]>('lists', inputs))?.[0];
    } finally {
      this.isAsking = false;
    }
  }

  private withoutBank(): void {
    this.user.showtoast('No data found');
    dropBank(this.bill);
    this.bill.slt_party = 'Select Bank';
    this.bill.chasis = 'CA';
  }

  private cardOff(): void {
    this.bill.card = false;
    this.bill.chasis = this.bill.isCredit ? 'CR' : 'CA';
    dropBank(this.bill);
  }

  /** Resets the payment for the next customer. */
  forget(): void {
    this.dropCashCard();
    this.cardOff();
    this.bill.write({ gcash: 0, gcard: 0, typedCash: 0, typedCard: 0 });
  }

  private backToCash(): void {
    this.dropCashCard();
    this.cardOff();
    this.paid(this.total, 0);
  }

  /** Clears the card's box if the card pays nothing. Otherwise the card's bank would appear on a bill paid in cash. */
  leaveCard(): void {
    if (this.bill.card && !this.bill.gcard) this.backToCash();
  }

  /** Completes the payment before the bill is saved. */
  settle(): void {
    const { bill } = this;
    // A return for which no amounts were typed is paid back in cash, or to the card if its box is ticked.
    if (this.total < 0 && bill.retail && !bill.gcash && !bill.gcard) this.g_tot();
    // The total may have fallen to the typed cash, so that nothing is left for the card.
    if (bill.gcash) this.leaveCard();
  }

  cred(kind: 'CASH' | 'CREDIT'): void {
    const { bill } = this;
    bill.close_pop = undefined;
    this.dropCashCard();
    this.cardOff();
    applyNobody(bill, kind === 'CASH' ? 'CASH' : '');
    bill.cshcred = kind;
    bill.chasis = kind === 'CASH' ? 'CA' : 'CR';
    if (kind === 'CREDIT') bill.write({ gcash: 0, gcard: 0, typedCash: 0, typedCard: 0 });
    // Cash replaces what the removed card would have paid.
    else if (bill.gcard) this.paid(this.total, 0);
    this.g_tot();
  }

  // Cash cards

  /**
   * Whether the user is choosing a bank or a cash card. Save is disabled meanwhile: the tap on Save that leaves the
   * number field would otherwise save the bill before its cash card is chosen.
   */
  isAsking = false;

  private dropCashCard(): void {
    this.bill.write({
      g_cshcrd_v: 'INVALID',
      gcash_cardno: '',
      gcash_cardcode: '',
      gcash_cardamt: 0,
      gcash_cardsamt: 0,
      gcash_cardbamt: 0,
    });
  }

  /** Finds a cash card by its number or its holder's phone. If several match, the user chooses one. */
  get_cshcrd(): void {
    const { bill, masters } = this;
    const typed = bill.gcash_cardno.trim();
    if (!masters.cashcard_list.length) return;
    const phone = tenDigits(typed);
    const held = masters.cashcard_list.filter(
      ({ NAME, PHNO }) => typed && (String(NAME) === typed || bareNumbers(PHNO).includes(phone)),
    );
    this.useCashCard(held.length === 1 ? held[0] : undefined);
    if (held.length > 1) void this.get_cashcard(held);
    else if (typed && !held.length) void this.user.showAlert('Error', 'Cash Card Number does not exist.');
  }

  private useCashCard(card?: CashCardRow): void {
    const { bill } = this;
    const typed = bill.gcash_cardno.trim();
    const counted = bill.paidByCashCard;
    this.dropCashCard();
    if (card) this.takeCashCard(card);
    else bill.gcash_cardno = typed;
    if (counted || bill.paidByCashCard) this.g_tot();
  }

  private takeCashCard({ NAME, CODE, AMT, BAL }: CashCardRow): void {
    const { bill } = this;
    const enough = this.total < numeric(BAL);
    bill.write({ gcash_cardno: String(NAME), gcash_cardcode: CODE ?? '', gcash_cardsamt: AMT, gcash_cardbamt: BAL });
    bill.g_cshcrd_v = enough ? 'VALID' : 'BAL LOW';
    if (!enough) return void this.user.showAlert('Error', 'Balance is Low. Cannot be Used.');
    // The refund of a return is paid in cash, not onto the cash card.
    bill.write({ gcash_cardamt: Math.max(this.total, 0), typedCash: 0, typedCard: 0 });
    this.cardOff();
  }

  /** Sets what the cash card pays. With 0 the card doesn't count, and the total must be paid in another way. */
  cashCardAmount(typed: string): void {
    this.bill.gcash_cardamt = numeric(typed);
    this.g_tot();
  }

  async get_cashcard(cards = this.masters.cashcard_list): Promise<void> {
    const list = cards.map(card => ({ ...card }));
    const cols = ['NAME', 'PHNO', 'CARDHOLDER', 'AMT', 'BAL'];
    const inputs = { list, pageLabel: 'Cashcard', colnm: '', colValue: '', cols };
    this.isAsking = true;
    try {
      const card = (await this.overlays.modal<CashCardRow[]>('lists', inputs))?.[0];
      if (card) this.useCashCard(card);
      // A number that stays in the field would look as if its card paid.
      else if (this.bill.g_cshcrd_v === 'INVALID') this.bill.gcash_cardno = '';
    } finally {
      this.isAsking = false;
    }
  }
}
