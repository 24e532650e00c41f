import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { BatchAnswer, BatchRow } from '../session/rows/pos';
import { pairs } from '../platform/form';
import { numeric } from '../platform/money';
import { SaveKey } from '../session/save-key';
import { UserService } from '../session/user/user.service';
import { Overlays } from '../shared/picker/overlays.service';
import { Bill } from './bill';
import { BillLine } from './bill-line';

const take = (line: BillLine, { REM, LOTNO, EXPIRYDT }: BatchRow): void =>
  void Object.assign(line, { regrem: REM, typedRemark: false, batchno: LOTNO, lotexpirydt: EXPIRYDT });

const enteredIn = ({ regrem, batchno, lotexpirydt }: BillLine): string =>
  JSON.stringify([regrem, batchno, lotexpirydt]);

/** Loads, chooses and saves the batches of items that are sold by batch. */
@Injectable()
export class Batches {
  private readonly user = inject(UserService);
  private readonly overlays = inject(Overlays);
  private readonly bill = inject(Bill);
  private readonly key = new SaveKey();

  viewLotList: BatchRow[] = [];
  /** The highest serial number of all batches, as the server reported it. A new batch is saved with it. */
  lotsno?: string | number;
  /** The tab with which the detail sheet of a line opens. */
  segment_detail: 'product' | 'detail' = 'product';

  async callLotLis_once(): Promise<void> {
    const { user } = this;
    const live = user.live_offline === 'LIVE';
    const asked = live ? firstValueFrom(user.lotView<BatchAnswer>()) : user.storage.get<BatchAnswer>('VIEWLOTLIST');
    const answer = await asked.catch(() => null);
    if (answer?.DATA && (answer.DATA.length || !live)) this.hold(answer);
  }

  private hold({ DATA, MAXSNO }: BatchAnswer): void {
    if (DATA?.length) this.viewLotList = DATA;
    this.lotsno = MAXSNO?.[0]?.MAXSNO ?? this.lotsno;
  }

  /** Fills in the latest batch of the line's item. In mode "open" the user can then choose another one. */
  async callLotList(line: BillLine, mode: 'open' | 'close'): Promise<void> {
    if (line.LOT_BASED !== 'Y') return;
    const before = enteredIn(line);
    const answer = await this.batchesOf(line);
    if (!answer || !this.bill.lists.includes(line)) return;
    if (answer.STATUS?.toLowerCase() === 'error') this.user.showtoast(answer.MESSAGE ?? '');
    if (answer.STATUS || !answer.DATA) return;
    this.hold(answer);
    if (!answer.DATA.length) return this.user.showtoast('No Batch defined.');
    const typed = line.batchno ?? '';
    const latest = answer.DATA.reduce((last, batch) => (numeric(batch.SNO) >= numeric(last.SNO) ? batch : last));
    // In mode "close", a batch that the cashier typed while the request was running stays.
    if (mode === 'open' || enteredIn(line) === before) take(line, latest);
    if (mode === 'open') await this.searchList(line, typed);
  }

  private async batchesOf({ CODE }: BillLine): Promise<BatchAnswer | undefined> {
    if (this.user.live_offline === 'LIVE') {
      return firstValueFrom(this.user.lotViewparam(pairs({ code: CODE }))).catch(() => undefined);
    }
    const stored = await this.user.storage.get<BatchAnswer>('VIEWLOTLIST');
    return stored?.DATA && { ...stored, DATA: stored.DATA.filter(({ ICODE }) => ICODE === CODE) };
  }

  private async searchList(line: BillLine, colValue: string): Promise<void> {
    const cols = ['LOTNO', 'ICODE', 'NAME'];
    const inputs = { list: this.viewLotList, pageLabel: 'Select Lot/Batch', colnm: '', colValue, cols };
    const batch = (await this.overlays.modal<BatchRow[]>('lists', inputs))?.[0];
    if (batch) take(line, batch);
  }

  async savebatch(line: BillLine): Promise<void> {
    const { batchno: lotno, regrem: remark, NAME: iname, CODE: icode, lotexpirydt: expdt } = line;
    const batch = { sno: this.lotsno, lotno, remark, iname, icode, closelb: 'N', expdt, status: '' };
    const key = this.key.pairFor(icode, lotno);
    const answer = await firstValueFrom(this.user.saveLot(batch, 'INSERT', key)).catch(() => undefined);
    if (!answer) return this.user.showtoast('Some error occurred in service');
    const saved = answer.STATUS?.toLowerCase() === 'success';
    this.user.showtoast(saved ? 'Save Successfully' : (answer.MESSAGE ?? ''));
    if (!saved) return;
    this.key.renew();
    setTimeout(() => void this.callLotList(line, 'close'), 2000);
  }
}
