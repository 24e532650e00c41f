import { inject, Injectable } from '@angular/core';
import { today } from '../platform/today';
import { newKey } from '../session/save-key';
import { UserService } from '../session/user/user.service';
import { BillLine, blankLine } from './bill-line';
import { Amount, totals } from './bill-math';

/** All fields of a bill with their initial values. `reset` replaces them all, so that nothing reaches the next one. */
class BillFields {
  // Lines: blank entry lines first, then the products, the newest on top
  lists: BillLine[] = [blankLine()];
  /** The line whose detail sheet covers the page. */
  close_pop?: BillLine = undefined;

  // Discounts: the percent for all items, and the password that unlocks the discount fields
  tax: Amount = '';
  disc_pass = '';

  // Customer
  srchTerm = 'CASH';
  gstin = '';
  state = '';
  add1 = '';
  add2 = '';
  pm_phno = '';
  manual_party: 'Y' | 'N' = 'N';
  /** Whether the party is the bank account of a card payment instead of a customer. */
  ofBank = false;
  slt_party = 'Select Party';

  // Payment
  cshcred = '';
  chasis = 'CA';
  card = false;
  gcash = 0;
  gcard = 0;
  /** The amount that the cashier typed into the cash box or the card box. The other box gets the rest. */
  typedCash = 0;
  typedCard = 0;
  gbal = 0;
  amtrec: Amount = '';
  bal = '';
  rm1 = '';
  bankname = '';
  gcash_cardno = '';
  gcash_cardamt = 0;
  gcash_cardsamt: Amount = 0;
  gcash_cardbamt: Amount = 0;
  gcash_cardcode = '';
  g_cshcrd_v: 'INVALID' | 'VALID' | 'BAL LOW' = 'INVALID';

  // Kind of bill
  home_del = 'DINE IN';
  appname = 'DINE IN';
  prfsbi = '';
  todt = today();

  // Panels that are shown instead of the lines
  cashcard_detail = false;
  ctg_div = false;

  // Saving
  /** The bill's local number, assigned when it is first saved. */
  SNO_LOCAL?: number = undefined;
  /**
   * Identifies the bill when it is sent again or from a duplicated tab. `SNO_LOCAL` isn't enough for that, because two
   * tills may create a bill in the same millisecond.
   */
  SAVE_KEY = newKey();
  show_save_load = false;
  /** Whether the server has the bill. It can't be saved again before the next bill begins. */
  saved = false;
}

/** The open bill, and the mode of the counter. */
@Injectable()
export class Bill extends BillFields {
  private readonly user = inject(UserService);

  type = '';
  totals = totals([]);

  /** Begins the next bill. */
  reset(): void {
    Object.assign(this, new BillFields());
    this.takeDefaults();
    this.sumUp();
  }

  /** The fields to store: without the state of the screen, and without the password, which must not be stored. */
  get fields(): Partial<BillFields> {
    const names = Object.keys(new BillFields()) as (keyof BillFields)[];
    const now = { close_pop: undefined, show_save_load: false, disc_pass: '' };
    return { ...Object.fromEntries(names.map(name => [name, this[name]])), ...now };
  }

  write(fields: Partial<BillFields>): void {
    Object.assign(this, fields);
  }

  resume(fields: Partial<BillFields>): void {
    this.write(fields);
    this.sumUp();
  }

  takeDefaults(): void {
    this.cshcred = this.user.dx_cshcred;
    this.chasis = this.cshcred === 'CREDIT' ? 'CR' : 'CA';
  }

  /** Sets `home_del` to the label of the counter's mode. A packing counter uses the label of its department. */
  takeLabel(): void {
    if (this.packing) return;
    if (this.restaurant) this.home_del = 'RESTAURANT';
    else this.home_del = this.retail ? 'RETAIL POS' : 'DINE IN';
  }

  sumUp(): void {
    this.totals = totals(this.lists);
  }

  get retail(): boolean {
    return this.user.k_calledfrom === 'RETAILPOS';
  }
  get restaurant(): boolean {
    return this.user.k_calledfrom === 'RESTAURANTS';
  }
  get packing(): boolean {
    return this.type === 'PKG';
  }

  get gtotal(): string {
    return this.totals.gtotal;
  }
  get noofitems(): number {
    return this.lists.filter(({ NAME }) => NAME).length;
  }
  /** Whether a detail sheet covers the page. */
  get focus_img(): boolean {
    return !!this.close_pop;
  }

  get isCredit(): boolean {
    return this.cshcred === 'CREDIT';
  }
  /** Whether the bill names no customer. */
  get isWalkIn(): boolean {
    return ['', 'CASH'].includes(this.srchTerm);
  }
  get lacksParty(): boolean {
    return this.isCredit && this.isWalkIn;
  }
  get paidByCashCard(): boolean {
    return this.g_cshcrd_v === 'VALID' && this.gcash_cardamt > 0;
  }
}
