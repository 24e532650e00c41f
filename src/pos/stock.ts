import { DestroyRef, inject, Injectable } from '@angular/core';
import { Subscription, timeout } from 'rxjs';
import { numeric, sum } from '../platform/money';
import { soldOf } from '../session/offline/newer-here';
import { ItemRow } from '../session/rows';
import { UserService } from '../session/user/user.service';
import { Bill } from './bill';
import { BillLine, isInclusive, ownName, stockQuantity } from './bill-line';
import { Masters } from './masters';

type Stock = Pick<ItemRow, 'CURSTK' | 'CURSL'>;

/** What is left of an item. If its stock is counted, the sales of the bills in the queue are deducted. */
function available(
  { CURSTK, CURSL, CALSTOCK, CODE }: Pick<BillLine, 'CURSTK' | 'CURSL' | 'CALSTOCK' | 'CODE'>,
  { waiting }: Masters,
): number {
  return sum([CURSTK, -numeric(CURSL), CALSTOCK === 'Y' ? -soldOf(waiting, CODE) : 0]);
}

/** Whether a line asks for more than can be sold. The last piece always stays in stock. Returns are never short. */
export const isShort = (line: BillLine, masters: Masters): boolean =>
  numeric(line.QNTY) > 0 && available(line, masters) <= numeric(line.QNTY);

export function shortage(line: BillLine, masters: Masters): string {
  const left = available(line, masters);
  return left > 0 ? `Only ${left} is available of ${line.NAME}` : `${line.NAME} is not available.`;
}

/** Requests the stock of the items on the bill. The amounts don't wait for it, but Save does. */
@Injectable()
export class StockCheck {
  private readonly user = inject(UserService);
  private readonly bill = inject(Bill);
  private readonly masters = inject(Masters);
  /** The running request of each line. A new quantity cancels the older request. */
  private readonly open = new Map<BillLine, Subscription>();

  constructor() {
    inject(DestroyRef).onDestroy(() => this.forgetAll());
  }

  get isWaiting(): boolean {
    return this.open.size > 0;
  }

  /** Whether each item is checked against its own stock. Otherwise its twin is billed while the tagged stock lasts. */
  get ownStock(): boolean {
    return this.bill.retail && this.user.newstock === 'Y';
  }

  check(line: BillLine): void {
    this.forget(line);
    const { retail, restaurant } = this.bill;
    const counted = retail || (restaurant && !isInclusive(line));
    if (line.CALSTOCK !== 'Y' || !counted || numeric(line.QNTY) <= 0) return;
    const twin = this.ownStock ? undefined : this.chk_neg(line);
    if (this.ownStock) this.ask(line, line.CODE, stock => this.compare(line, stock));
    else if (twin?.FDESC != null) this.ask(line, twin.FDESC, stock => this.billAs(line, twin, stock));
  }

  /** Finds the item's twin, which has the same code, but negative. It is billed while its tagged stock lasts. */
  private chk_neg({ CODE }: BillLine): ItemRow | undefined {
    const code = -Math.abs(numeric(CODE));
    return code ? this.user.allItemsList.find(item => Number(item.CODE) === code) : undefined;
  }

  private ask(line: BillLine, code: string | null | undefined, take: (stock: Stock) => void): void {
    // In offline mode there may still be a weak network, for which the cashier must not wait long.
    const live = this.user.live_offline === 'LIVE';
    const patience = live ? 10_000 : 2000;
    const answer = this.user.k_stk_upd(code ?? '').pipe(timeout(patience));
    const request = new Subscription();
    this.open.set(line, request);
    request.add(
      answer.subscribe({
        next: ({ PHYSICAL_STOCK }) => {
          this.open.delete(line);
          if (PHYSICAL_STOCK?.length) take(PHYSICAL_STOCK[0]);
        },
        // If the request fails, the line stays unchecked: that is better than keeping customers waiting.
        error: () => {
          this.open.delete(line);
          // Offline, the line still has the stock from the device's own product list.
          if (!live && this.ownStock) this.warn(line);
        },
      }),
    );
  }

  private compare(line: BillLine, { CURSTK, CURSL }: Stock): void {
    billAsItself(line);
    line.CURSTK = numeric(CURSTK);
    line.CURSL = numeric(CURSL);
    this.warn(line);
  }

  private warn(line: BillLine): void {
    const { masters, user } = this;
    if (isShort(line, masters) && masters.stockval !== 'N') user.showtoast(shortage(line, masters));
  }

  private billAs(line: BillLine, { NAME, CODE, FDESC }: ItemRow, stock: Stock): void {
    if (available({ ...stock, CALSTOCK: 'Y', CODE: FDESC }, this.masters) >= stockQuantity(line)) {
      line.NAME = NAME;
      line.CODE = CODE;
      line.FDESC = FDESC;
    } else billAsItself(line);
  }

  /** Updates the stock on the open bill after an upload, which adds this device's sales to its product list. */
  renew(): void {
    for (const line of this.bill.lists) {
      const item = this.user.allItemsList.find(({ CODE }) => CODE === line.CODE);
      if (!item) continue;
      line.CURSTK = item.CURSTK ?? 0;
      line.CURSL = item.CURSL ?? 0;
      this.check(line);
    }
  }

  forget(line: BillLine): void {
    this.open.get(line)?.unsubscribe();
    this.open.delete(line);
  }

  forgetAll(): void {
    for (const line of [...this.open.keys()]) this.forget(line);
  }
}

function billAsItself(line: BillLine): void {
  line.NAME = ownName(line);
  line.CODE = line.CODE?.replace('-', '');
  line.FDESC = (line.FDESC ?? '').replace('-', '');
}
