import { computed, signal } from '@angular/core';
import { sort_data } from '../../platform/rows';
import type { SaleOrderViewLine, SaleOrderViewRow } from '../../session/rows/orders';
import { numeric, sum } from '../../platform/money';

/** How the orders are grouped: not at all, by party, by item or by category. */
export type ViewMode = 'D' | 'P' | 'I' | 'C';

export const viewModes: { mode: ViewMode; label: string; heads: string[] }[] = [
  { mode: 'D', label: 'Date-wise', heads: ['Date', 'Bill No'] },
  { mode: 'P', label: 'Party-wise', heads: ['Party'] },
  { mode: 'I', label: 'Item-wise', heads: ['Item Name'] },
  { mode: 'C', label: 'Category-wise', heads: ['Category'] },
];

/** The loaded orders, and which of them are shown: those with a category, a category's parties, or a row's lines. */
export class OrderList {
  readonly viewfilter = signal<ViewMode>('D');
  private readonly loaded = signal<SaleOrderViewRow[]>([]);
  /** The category by which the orders are filtered; "" for none. */
  readonly ctg = signal('');
  /** The category whose parties are shown. */
  readonly category = signal<SaleOrderViewRow | undefined>(undefined);
  /** The row whose lines are shown. */
  readonly opened = signal<SaleOrderViewRow | undefined>(undefined);
  readonly sortbool = signal(true);

  private readonly top = computed(() => this.filtered());
  readonly view_order = computed(() => {
    const category = this.category();
    return category ? ((category.DETAIL ?? []) as SaleOrderViewRow[]) : this.top();
  });
  /** The total of all orders that match the filter. It stays the same while the parties within a category are shown. */
  readonly GrandTotal = computed(() => sum(this.top().map(({ GRAND }) => GRAND)));
  readonly detail_list = computed(() => (this.opened()?.DETAIL ?? []) as SaleOrderViewLine[]);
  readonly detail_total = computed(() => numeric(this.opened()?.GRAND));

  readonly heads = computed(() =>
    this.category() ? ['Party'] : viewModes.find(({ mode }) => mode === this.viewfilter())?.heads,
  );

  /** Takes newly loaded orders. This ends the filter and closes all groups. */
  take(rows: SaleOrderViewRow[]): void {
    this.loaded.set(rows);
    this.ctg.set('');
    this.close_cat_detail();
  }

  filter_product(category: string): void {
    this.ctg.set(category);
    this.close_cat_detail();
  }

  /** The orders that contain the chosen category. They show only its lines, but keep their whole amount. */
  private filtered(): SaleOrderViewRow[] {
    const wanted = this.ctg();
    if (!wanted) return this.loaded();
    if (this.viewfilter() === 'C') return this.loaded().filter(({ PARTY }) => PARTY === wanted);
    return this.loaded()
      .map(row => ({ ...row, DETAIL: (row.DETAIL as SaleOrderViewLine[])?.filter(({ CTG }) => CTG === wanted) }))
      .filter(({ DETAIL }) => DETAIL?.length);
  }

  detail(row: SaleOrderViewRow): void {
    if (this.viewfilter() === 'C' && !this.category()) this.category.set(row);
    else this.opened.set(row);
  }

  close_detail(): void {
    this.opened.set(undefined);
  }

  close_cat_detail(): void {
    this.category.set(undefined);
    this.close_detail();
  }

  /** Sorts by amount, at first with the largest on top. Each call reverses the order. */
  sort_data(): void {
    this.sortbool.update(ascending => !ascending);
    const sorted = <T extends object>(rows: T[]): T[] => sort_data([...rows], 'GRAND', 'number', this.sortbool());
    const category = this.category();
    if (category) this.category.set({ ...category, DETAIL: sorted((category.DETAIL ?? []) as SaleOrderViewRow[]) });
    else this.loaded.update(sorted);
  }
}

/** The fields that this page reads of a bill that waits on the device. */
export interface QueuedBill {
  data: {
    dt: string;
    party: string;
    i_data: (Record<'icode' | 'name' | 'ctg', string> & Record<'rate' | 'qnty' | 'amta', string | number>)[];
    b_data: { grand: string | number }[];
  }[];
}

/** Converts bills that wait for upload. They have no numbers yet, so they get their places in the queue. */
export const queuedRows = (queue: QueuedBill[], ENTUSR: string): SaleOrderViewRow[] =>
  queue.map(({ data: [bill] }, place) => {
    const INDBL = String(place + 1);
    return {
      ENTDT: bill.dt,
      ENTUSR,
      GRAND: bill.b_data[0]?.grand,
      INDBL,
      PARTY: bill.party,
      DETAIL: bill.i_data.map(({ icode, name, ctg, rate, qnty, amta }) => ({
        AMT: amta,
        CTG: ctg,
        ICODE: icode,
        INDBL,
        NAME: name,
        QNTY: qnty,
        RATE: rate,
      })),
    };
  });
