import { inject, Injectable } from '@angular/core';
import { numeric, sum } from '../platform/money';
import { today } from '../platform/today';
import type { PosItem } from '../session/rows/pos';
import { newKey } from '../session/save-key';
import { UserService } from '../session/user/user.service';
import { Batches } from './batches';
import { Bill } from './bill';
import { BillLine, blankLine, isInclusive, isSet, lineOf, ownName, rateColumn } from './bill-line';
import { Amount, percentWithin } from './bill-math';
import { Masters } from './masters';
import { Payment } from './payment';
import { AmountRules, discountAmount, discountBy, forAll, recompute } from './recompute';
import { StockCheck } from './stock';

const isEmpty = (value: Amount): boolean => value == null || value === '';

/** Changes the lines of the bill: adds products, and updates quantities, prices and discounts. */
@Injectable()
export class Lines {
  private readonly user = inject(UserService);
  private readonly bill = inject(Bill);
  private readonly masters = inject(Masters);
  private readonly payment = inject(Payment);
  private readonly stock = inject(StockCheck);
  private readonly batches = inject(Batches);

  private picked?: BillLine;

  /** The line of the product that was picked last, if it is still on the bill. */
  get latest(): BillLine | undefined {
    return this.bill.lists.find(line => line === this.picked);
  }

  /** Whether the bill can't be saved now. */
  get disabled_kot(): boolean {
    const { saved, show_save_load, noofitems } = this.bill;
    return saved || show_save_load || !noofitems || this.stock.isWaiting || this.payment.isAsking;
  }

  private get rules(): AmountRules {
    return { tax: this.bill.tax, rate_editable: this.user.rate_editable };
  }

  /** Adds one piece of a product, to its line or on a new line at the top. */
  passdata(item: PosItem): void {
    if (this.masters.dx_membertype === 'Y' && this.bill.srchTerm === 'CASH') {
      return this.user.showtoast('Select Customer');
    }
    if (!this.masters.selectedcode) return this.user.showtoast('Select Department');
    this.picked = this.lineOf(item);
    if (this.picked) this.addqnty(this.picked);
    else this.passdata1(item);
  }

  /**
   * Finds the line to which another piece of the product is added. A set whose parts were chosen is a dish of its own,
   * so the next set gets another line.
   */
  private lineOf(item: PosItem): BillLine | undefined {
    const choosing = this.masters.veg_flg === 'Y' && isSet(item);
    return this.bill.lists.find(line => {
      if (ownName(line) !== item.NAME) return false;
      return choosing ? line.regrem == null : line.CODE?.replace('-', '') === item.CODE;
    });
  }

  private passdata1(item: PosItem): void {
    const { bill, masters } = this;
    const column = rateColumn(bill.retail, masters.add_rate, bill.home_del);
    // A page that was left open overnight would otherwise date the first bill of the day to yesterday.
    if (!bill.noofitems) bill.todt = today();
    const line = lineOf(item, column, masters.retail_pos_qnty === 'Y' ? '1' : '');
    if (bill.lists[0]?.NAME || !bill.lists.length) this.pushrow();
    if (bill.packing) line.AFTERMOD = 'N';
    bill.lists[bill.lists.findLastIndex(({ NAME }) => !NAME)] = this.picked = line;
    this.amt(line);
    if (bill.retail && line.LOT_BASED === 'Y') {
      void this.batches.callLotList(line, 'close');
      this.onfocus(line, 'detail');
    }
    if (masters.veg_flg === 'Y' && isSet(line)) void this.opndiv(line);
  }

  /** Asks for the parts of a set, which are stored as the line's remark. Cancel removes the line. */
  private async opndiv(line: BillLine): Promise<void> {
    const alert = await this.user.alertCtrl.create({
      header: line.NAME ?? '',
      message: 'Select Veggies, Base, Sauce',
      backdropDismiss: false,
      inputs: [{ name: 'remark', type: 'textarea', value: line.regrem }],
      buttons: [{ text: 'Cancel', role: 'cancel' }, { text: 'Ok' }],
    });
    await alert.present();
    const { data, role } = await alert.onDidDismiss<{ values?: { remark?: string } }>();
    if (role === 'cancel') return this.remove(line);
    line.regrem = data?.values?.remark ?? '';
    line.VEGCNT = 'Y';
  }

  /** Whether the line is complete, so that another one can begin. A message says what is missing. */
  private isComplete({ NAME, RATE }: Pick<BillLine, 'NAME' | 'RATE'>): boolean {
    if (this.bill.isCredit && !this.bill.srchTerm) this.user.showtoast(this.bill.slt_party);
    const missing = [
      !this.masters.selectedcode && 'Select Department',
      !NAME && 'Enter Name',
      isEmpty(RATE) && 'Enter Rate',
    ].find(Boolean);
    if (missing) this.user.showtoast(missing);
    return !missing;
  }

  addrow(line: BillLine, mayAdd: boolean): void {
    if (this.isComplete(line) && mayAdd && !this.disabled_kot) this.pushrow();
  }

  pushrow(): void {
    this.bill.lists.unshift(blankLine());
  }

  // Quantities and rates

  addqnty(line: BillLine): void {
    if (!line.NAME) return this.user.showtoast('Please enter name');
    line.QNTY = sum([line.QNTY, 1]);
    if (this.bill.packing) line.AFTERMOD = 'N';
    this.amt(line);
  }

  /** Reduces the quantity by one, or removes the line if that was the last piece. */
  del(line: BillLine): void {
    this.bill.close_pop = undefined;
    if (numeric(line.QNTY) <= 1) return this.remove(line);
    line.QNTY = sum([line.QNTY, -1]);
    this.amt(line);
  }

  private remove(line: BillLine): void {
    const { bill } = this;
    this.stock.forget(line);
    bill.lists = bill.lists.filter(other => other !== line);
    if (bill.close_pop === line) bill.close_pop = undefined;
    if (!bill.lists.length) this.pushrow();
    // The next product is for another customer. A new key keeps the next bill from replacing this one, which the server
    // may have although its response got lost. The discount doesn't apply to the next customer, either.
    if (!bill.noofitems) {
      bill.write({ SNO_LOCAL: undefined, SAVE_KEY: newKey(), tax: '', disc_pass: '' });
      this.payment.forget();
    }
    this.payment.g_tot();
  }

  /** Whether the counter accepts returns, which have negative quantities. */
  get takesReturns(): boolean {
    return this.bill.retail || (!this.bill.restaurant && this.user.dis_invpay === 'N');
  }

  /** Called when the quantity of the line has changed. */
  amt(line: BillLine): void {
    if (numeric(line.QNTY) < 0 && !this.takesReturns) {
      if (this.bill.restaurant) {
        this.user.showtoast('Please Select Floor no.');
        line.QNTY = Math.abs(numeric(line.QNTY));
        return;
      }
      void this.user.showAlert('', 'Quantity cannot be less than 1');
      line.QNTY = '1';
    }
    this.price(line);
    this.stock.check(line);
  }

  get_rate(line: BillLine, rate: string): void {
    if (isInclusive(line)) line.DX_RATE = rate;
    else line.RATE = rate;
    line.typedRate = true;
    this.price(line);
  }

  get_remark(line: BillLine, remark: string): void {
    line.regrem = remark;
    line.typedRemark = true;
    // If the app was closed while it asked for the parts of a set, the cashier enters them here.
    if (remark) line.VEGCNT = 'Y';
  }

  private price(line: BillLine): void {
    recompute(line, this.rules);
    // The percent for all items applies again to all lines that allow a discount, also to those that had their own.
    if (!isInclusive(line) && forAll(this.bill.tax)) this.discounted.forEach(other => recompute(other, this.rules));
    this.payment.g_tot();
  }

  // Discounts

  private get discounted(): BillLine[] {
    return this.bill.lists.filter(({ WOUTREQ }) => WOUTREQ === 'Y');
  }

  get_discall(percent: string): void {
    this.bill.tax = percentWithin(percent, this.masters.disc_limit);
    for (const line of this.discounted) discountBy(line, this.bill.tax, this.rules);
    this.payment.g_tot();
  }

  get_discount(line: BillLine, percent: string): void {
    discountBy(line, percent, this.rules);
    this.payment.g_tot();
  }

  get_discamt(line: BillLine, amount: string): void {
    discountAmount(line, amount, this.rules);
    this.payment.g_tot();
  }

  // The line's detail sheet

  onfocus(line: BillLine, tab = this.batches.segment_detail): void {
    this.batches.segment_detail = tab;
    this.bill.close_pop = line;
  }

  outfocus(): void {
    this.bill.close_pop = undefined;
  }
}
