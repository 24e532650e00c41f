import { inject, Injectable } from '@angular/core';
import { today } from '../platform/today';
import { newKey } from '../session/save-key';
import { UserService } from '../session/user/user.service';
import { BillLine, blankLine } from './bill-line';
import { Amount, totals } from './bill-math';

/** Everything that belongs to one bill, with what it starts with: no field of one bill reaches the next. */
class BillFields {
  // Lines: entry lines first, then the newest on top
  lists: BillLine[] = [blankLine()];
  /** The line whose detail covers the page. */
  close_pop?: BillLine = undefined;

  // Discounts: the percent for all items, and the password that opens the fields
  tax: Amount = '';
  disc_pass = '';

  // Who buys
  srchTerm = 'CASH';
  gstin = '';
  state = '';
  add1 = '';
  add2 = '';
  pm_phno = '';
  manual_party: 'Y' | 'N' = 'N';
  /** The party is the account of a card payment, not a customer. */
  ofBank = false;
  slt_party = 'Select Party';

  // How it is paid
  cshcred = '';
  chasis = 'CA';
  card = false;
  gcash = 0;
  gcard = 0;
  /** What the cashier has typed himself, into one of the two boxes. */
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

  // What kind of bill it is
  home_del = 'DINE IN';
  appname = 'DINE IN';
  prfsbi = '';
  todt = today();

  // Which panel stands in for the lines
  cashcard_detail = false;
  ctg_div = false;

  // Its save
  /** The bill's own number, from its first save on. */
  SNO_LOCAL?: number = undefined;
  /** By which it is known: sent again, and from a duplicated tab. Two tills may make a bill in the same millisecond. */
  SAVE_KEY = newKey();
  show_save_load = false;
  /** The service has it. Until the next bill begins, nothing may save it again. */
  saved = false;
}

/** The bill at the counter, and the counter's mode. */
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

  /** The bill as it stands, but for what only this moment shows, and for the password: it is written down nowhere. */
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

  /** The service label of the counter's mode. A packing counter gets its department's. */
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
  /** Whether nobody is named on it. */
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
