import { inject, Injectable } from '@angular/core';
import { firstValueFrom, timeout } from 'rxjs';
import { businessDate } from '../platform/dates';
import { pairs } from '../platform/form';
import { folded } from '../platform/text';
import { ItemMaster } from '../session/item-master';
import { newLocalNumber } from '../session/local-number';
import { PosBill, PosQueueEntry } from '../session/offline/entries';
import { OfflineService } from '../session/offline/offline.service';
import { ItemRow } from '../session/rows';
import { UserService } from '../session/user/user.service';
import { tellChat } from '../shared/task/notices';
import { refuse } from '../shared/form/refuse';
import { Bill } from './bill';
import { BillLine } from './bill-line';
import { billRecord, queueEntry } from './bill-record';
import { noteSaved } from './kept-bill';
import { Masters } from './masters';
import { Payment } from './payment';
import { Picking } from './picking';
import { Printing } from './printing';
import { checkLines, checkPayment, Refusal } from './save-checks';
import { StockCheck } from './stock';

/** Saves the bill on the server or in the queue, and tells the page when the next one may begin. */
@Injectable()
export class SaveBill {
  private readonly user = inject(UserService);
  private readonly bill = inject(Bill);
  private readonly masters = inject(Masters);
  private readonly stock = inject(StockCheck);
  private readonly payment = inject(Payment);
  private readonly picking = inject(Picking);
  private readonly printing = inject(Printing);
  private readonly items = inject(ItemMaster);
  private readonly offline = inject(OfflineService);

  /** `next` begins the next bill. It is called once for each saved bill. */
  async save(next: () => void): Promise<void> {
    const { bill, masters, user } = this;
    bill.show_save_load = true;
    try {
      const dt = masters.chk3 === 'Y' ? businessDate() : bill.todt;
      const short: string[] = [];
      const unfit = checkLines(bill, masters, this.stock.ownStock, text => short.push(text));
      // One message for all shortages: several would delay the message that the bill is saved.
      if (short.length) user.showtoast(short.join(', '));
      const refusal = unfit ?? this.unpaid(dt);
      if (refusal) return this.refuse(refusal);
      bill.SNO_LOCAL ??= await newLocalNumber(user.storage);
      const entry = queueEntry(billRecord(bill, user, masters.selectedcode, dt), bill, masters);
      if (user.live_offline === 'LIVE') await this.send(entry, next);
      else await this.keep(entry, next);
    } finally {
      // After a successful save, the bill stays locked until the next one begins.
      if (!bill.saved) bill.show_save_load = false;
    }
  }

  private unpaid(dt: string): Refusal | undefined {
    this.payment.settle();
    return checkPayment(this.bill, this.masters, this.user, dt);
  }

  private refuse({ text, header, field, payment }: Refusal): void {
    // A counter without a payment step has no other way to open the payment panel.
    if (payment) this.bill.cashcard_detail = true;
    // The payment panel would cover the line.
    else if (field) this.bill.cashcard_detail = false;
    if (header !== undefined) void this.user.showAlert(header, text);
    else if (field) setTimeout(() => refuse(this.user, [field, text]), 50);
    else if (text) this.user.showtoast(text);
  }

  // Online

  private async send({ pymt, type, data, chk, listlen, sno }: PosQueueEntry, next: () => void): Promise<void> {
    const { user, bill } = this;
    const body = encodeURIComponent(JSON.stringify(data));
    const sent = user.k_pos(pymt ?? '', type ?? '', body, chk ?? '', listlen ?? 0, String(sno));
    // After 30 seconds the cashier can try again: the server recognises a bill that it already has.
    const [answer] = (await firstValueFrom(sent.pipe(timeout(30_000))).catch(() => undefined)) ?? [];
    if (!answer) return user.showtoast('Some error occurred in service');
    const status = answer.STATUS?.toLowerCase() ?? '';
    if (['error', 'notice'].includes(status)) {
      return void user.showAlert('', answer.MESSAGE ?? answer.ERRORMSG ?? '');
    }
    const updated = status === 'updated successfully!!!';
    if (!updated && status !== 'saved successfully!!!') return;
    bill.saved = true;
    noteSaved(bill);
    user.showtoast(updated ? 'Updated Successfully' : 'Saved Successfully');
    const number = answer.INDBL ?? '';
    if (!updated) {
      this.send_telegram(number, data[0]);
      if (user.mod_rate === 'Y') void this.updateRates(data[0], bill.lists);
    }
    void this.finish(number, updated, next);
  }

  /** Prints the bill and begins the next one: after printing, or after a moment in which this one is still shown. */
  private async finish(number: string, updated: boolean, next: () => void): Promise<void> {
    const { user, bill } = this;
    const { SNO_LOCAL } = bill;
    const begin = (): void => {
      if (bill.SNO_LOCAL === SNO_LOCAL) next();
    };
    const prints = user.print_allowed === 'Y';
    const timed = updated || bill.packing || user.print_with_oci === 'Y' || !prints;
    if (timed) setTimeout(begin, 1500);
    if (!prints) return;
    await this.printing.printreport(number, bill.home_del, bill.packing);
    if (user.print_with_oci !== 'Y') begin();
  }

  private send_telegram(number: string, { party, loginuser, i_data = [], b_data }: PosBill): void {
    const { user } = this;
    const head = user.tele_compname == null ? '' : `[${user.tele_compname}]`;
    const order =
      `${head} \nOrder No : ${number}\nParty : ${party}\nAmount : ${b_data?.[0].grand}` +
      `\nUser : ${loginuser}\nhas been Saved Successfully.`;
    const rows = i_data.map(
      ({ icode, name, rate, qnty, amta }, i) => `${i + 1}.  ${icode}  ${name}  ${rate}  ${qnty}  ${amta}`,
    );
    const products =
      `${head}\nProduct Detail (${number}): \nSno  Code  Name  Rate  Qnty  Amt\n${'-'.repeat(54)}` +
      `\n${rows.join('\n\n')}`;
    for (const { PRODISC } of this.masters.telegram_list) {
      tellChat(user, PRODISC, order);
      setTimeout(() => tellChat(user, PRODISC, products), 1000);
    }
  }

  /** Writes typed rates and remarks back to the products, each rate into the price list that it came from. */
  private async updateRates({ i_data = [] }: PosBill, lines: BillLine[]): Promise<void> {
    const sold = lines.filter(({ NAME }) => NAME);
    const items = i_data.flatMap((row, place) => {
      const { typedRate, typedRemark } = sold[place];
      const held = {
        ...(!typedRate && { rate: undefined, szqty2: undefined }),
        ...(!typedRemark && { regrem: undefined }),
      };
      return typedRate || typedRemark ? [{ ...row, ...held }] : [];
    });
    if (!items.length) return;
    const request = this.user.p_update_raterem(pairs({ items: JSON.stringify(items) }));
    const answer = await firstValueFrom(request).catch(() => undefined);
    if (answer?.STATUS !== 'SUCCESS') return;
    const changes = new Map<string, ItemRow>();
    for (const { NAME, column = 'RATE', org_rate, RATE, regrem, typedRate, typedRemark } of sold) {
      changes.set(folded(NAME), {
        ...(typedRate && { [column]: String(org_rate ?? RATE) }),
        ...(typedRemark && { REMARK: regrem ?? '' }),
      });
    }
    await this.items.changeEach(({ NAME }) => changes.get(folded(NAME)));
    this.picking.filter_productlist();
  }

  // Without a network

  private async keep(entry: PosQueueEntry, next: () => void): Promise<void> {
    const { SAVE_KEY } = this.bill;
    const isSame = ({ data }: PosQueueEntry): boolean => data[0]?.SAVE_KEY === SAVE_KEY;
    await this.offline.updateList('vts_kotretail', queue => [...queue.filter(other => !isSame(other)), entry]);
    noteSaved(this.bill);
    // The bill is stored already, so an error in marking the beat must not stop the cashier.
    await this.markBeat(entry.data[0]).catch(() => undefined);
    this.user.showtoast('Saved Successfully.');
    next();
  }

  /** Marks the order in the stored beat visit, where the beat page reads it without asking the server. */
  private async markBeat({ calledfrom, beat_sno, dttm }: PosBill): Promise<void> {
    const { partynm } = this.user;
    if (calledfrom !== 'BEATVISIT' || !(await this.user.storage.has('BEATVISIT'))) return;
    await this.offline.updateList('BEATVISIT', rows =>
      rows.map(row => ({
        ...row,
        ...(row.SNO === beat_sno && { ORDER_DT: dttm }),
        ...(row.PARTYNM === partynm && { LAST_ORDER_DT: dttm, PM_CNT: 1 }),
      })),
    );
  }
}
