import { DestroyRef, inject, Injectable } from '@angular/core';
import { Subscription, timeout } from 'rxjs';
import { sum } from '../platform/money';
import { soldOf } from '../session/offline/newer-here';
import { ItemRow } from '../session/rows';
import { UserService } from '../session/user/user.service';
import { Bill } from './bill';
import { BillLine, isInclusive, ownName, stockQuantity } from './bill-line';
import { num } from './bill-math';
import { Masters } from './masters';

type Stock = Pick<ItemRow, 'CURSTK' | 'CURSL'>;

/** What is left of an item. Where stock is counted, that is less by what the bills that wait here sold. */
function available(
  { CURSTK, CURSL, CALSTOCK, CODE }: Pick<BillLine, 'CURSTK' | 'CURSL' | 'CALSTOCK' | 'CODE'>,
  { waiting }: Masters,
): number {
  return sum([CURSTK, -num(CURSL), CALSTOCK === 'Y' ? -soldOf(waiting, CODE) : 0]);
}

/** As much as is asked for counts as short: the last piece is kept. What comes back is never short. */
export const isShort = (line: BillLine, masters: Masters): boolean =>
  num(line.QNTY) > 0 && available(line, masters) <= num(line.QNTY);

export function shortage(line: BillLine, masters: Masters): string {
  const left = available(line, masters);
  return left > 0 ? `Only ${left} is available of ${line.NAME}` : `${line.NAME} is not available.`;
}

/** Asks for the stock behind the lines. Amounts don't wait for it, but the save does. */
@Injectable()
export class StockCheck {
  private readonly user = inject(UserService);
  private readonly bill = inject(Bill);
  private readonly masters = inject(Masters);
  /** One question for each line: a newer quantity takes the place of the older one. */
  private readonly open = new Map<BillLine, Subscription>();

  constructor() {
    inject(DestroyRef).onDestroy(() => this.forgetAll());
  }

  get isWaiting(): boolean {
    return this.open.size > 0;
  }

  /** Whether each item is checked against its own stock. Otherwise a tagged item's stock decides what is billed. */
  get ownStock(): boolean {
    return this.bill.retail && this.user.newstock === 'Y';
  }

  check(line: BillLine): void {
    this.forget(line);
    const { retail, restaurant } = this.bill;
    const counted = retail || (restaurant && !isInclusive(line));
    if (line.CALSTOCK !== 'Y' || !counted || num(line.QNTY) <= 0) return;
    const twin = this.ownStock ? undefined : this.chk_neg(line);
    if (this.ownStock) this.ask(line, line.CODE, stock => this.compare(line, stock));
    else if (twin?.FDESC != null) this.ask(line, twin.FDESC, stock => this.billAs(line, twin, stock));
  }

  /** The item that stands in while its tagged stock lasts: it has the same code, but negative. */
  private chk_neg({ CODE }: BillLine): ItemRow | undefined {
    const code = -Math.abs(num(CODE));
    return code ? this.user.allItemsList.find(item => Number(item.CODE) === code) : undefined;
  }

  private ask(line: BillLine, code: string | null | undefined, take: (stock: Stock) => void): void {
    // Who works without a network mustn't wait long where there is half of one.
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
        // Unchecked is better than a queue that waits.
        error: () => {
          this.open.delete(line);
          // The line has the stock of the device's own list.
          if (!live && this.ownStock) this.warn(line);
        },
      }),
    );
  }

  private compare(line: BillLine, { CURSTK, CURSL }: Stock): void {
    billAsItself(line);
    line.CURSTK = num(CURSTK);
    line.CURSL = num(CURSL);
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

  /** An upload writes what was sold here into the device's list: an open bill's lines know the former one. */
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
