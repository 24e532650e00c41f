import { computed, signal } from '@angular/core';
import { sort_data } from '../../platform/rows';
import type { SaleOrderViewLine, SaleOrderViewRow } from '../../session/rows/orders';
import { numeric, sum } from '../../platform/money';

/** By what the orders are grouped: not at all, by party, item or category. */
export type ViewMode = 'D' | 'P' | 'I' | 'C';

export const viewModes: { mode: ViewMode; label: string; heads: string[] }[] = [
  { mode: 'D', label: 'Date-wise', heads: ['Date', 'Bill No'] },
  { mode: 'P', label: 'Party-wise', heads: ['Party'] },
  { mode: 'I', label: 'Item-wise', heads: ['Item Name'] },
  { mode: 'C', label: 'Category-wise', heads: ['Category'] },
];

/**
 * The loaded orders and what is shown of them: filtered by a category, inside one category's parties, sorted, and the
 * lines of one row.
 */
export class OrderList {
  readonly viewfilter = signal<ViewMode>('D');
  private readonly loaded = signal<SaleOrderViewRow[]>([]);
  /** The category of the filter, "" for none. */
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
  /** Going into a group leaves it as it is. */
  readonly GrandTotal = computed(() => sum(this.top().map(({ GRAND }) => GRAND)));
  readonly detail_list = computed(() => (this.opened()?.DETAIL ?? []) as SaleOrderViewLine[]);
  readonly detail_total = computed(() => numeric(this.opened()?.GRAND));

  readonly heads = computed(() =>
    this.category() ? ['Party'] : viewModes.find(({ mode }) => mode === this.viewfilter())?.heads,
  );

  /** A load ends the filter and leads back to the top. */
  take(rows: SaleOrderViewRow[]): void {
    this.loaded.set(rows);
    this.ctg.set('');
    this.close_cat_detail();
  }

  filter_product(category: string): void {
    this.ctg.set(category);
    this.close_cat_detail();
  }

  /** Whole orders with a line of the category, of which they show those lines alone; they keep their whole amount. */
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

  /** Each time the other way, the largest first. */
  sort_data(): void {
    this.sortbool.update(ascending => !ascending);
    const sorted = <T extends object>(rows: T[]): T[] => sort_data([...rows], 'GRAND', 'number', this.sortbool());
    const category = this.category();
    if (category) this.category.set({ ...category, DETAIL: sorted((category.DETAIL ?? []) as SaleOrderViewRow[]) });
    else this.loaded.update(sorted);
  }
}

/** What this page reads of a bill that waits on the device. */
export interface QueuedBill {
  data: {
    dt: string;
    party: string;
    i_data: (Record<'icode' | 'name' | 'ctg', string> & Record<'rate' | 'qnty' | 'amta', string | number>)[];
    b_data: { grand: string | number }[];
  }[];
}

/** Bills that were not uploaded yet, numbered by their place in the queue. */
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
