import { ApplicationRef, computed, inject, Injectable, signal } from '@angular/core';
import { numeric } from '../platform/money';
import { searchText } from '../platform/rows';
import type { PosItem } from '../session/rows/pos';
import { UserService } from '../session/user/user.service';
import { Overlays } from '../shared/picker/overlays.service';
import { Bill } from './bill';
import { Lines } from './lines';
import { Masters } from './masters';

const searched = ['NAME', 'SAVICTG', 'CCODE', 'MRP', 'ALTCODE'];

/** Products of the counter's price lists. Twins, which have negative codes, can be billed but not picked. */
const isSellable = ({ HSNTRSNO, RATELIST, CODE }: PosItem): boolean =>
  HSNTRSNO != null && /RESTAURANT|RETAIL|DUMREX/i.test(RATELIST ?? '') && numeric(CODE) > 0;

/** The ways to pick a product: from the list of all, from one category, or by the fast search. */
@Injectable()
export class Picking {
  private readonly app = inject(ApplicationRef);
  private readonly user = inject(UserService);
  private readonly overlays = inject(Overlays);
  private readonly bill = inject(Bill);
  private readonly masters = inject(Masters);
  private readonly lines = inject(Lines);

  private readonly sellable = signal<PosItem[]>([]);
  showpopup = false;

  /** The text that the fast search looks at, for each product. Computed once, because slow phones need a moment. */
  readonly texts = computed(() => this.sellable().map(item => searchText(item, searched)));

  /** The products that can be sold here. The rows belong to the product master and must not be changed. */
  get posdata1(): PosItem[] {
    return this.sellable();
  }

  filter_productlist(): void {
    this.sellable.set(this.user.allItemsList.filter(isSellable));
  }

  /** Whether products can be picked. If not, a message says what the bill needs first. */
  private isReady(): boolean {
    const { bill, masters } = this;
    const missing = [
      bill.lacksParty && 'Select Party',
      masters.dx_membertype === 'Y' && bill.srchTerm === 'CASH' && 'Select Customer',
      !bill.srchTerm && bill.slt_party,
      !masters.selectedcode && 'Select Department',
    ].find(Boolean);
    if (missing) this.user.showtoast(missing);
    return !missing;
  }

  async itmlist(): Promise<void> {
    if (this.isReady()) await this.slt_itm();
  }

  /** Opens the item picker, which returns one row for each piece. */
  private async slt_itm(category?: string): Promise<void> {
    const rows = category === undefined ? this.posdata1 : this.posdata1.filter(({ CTG }) => CTG === category);
    const inputs = {
      // The picker counts the pieces in its rows, so it gets copies.
      list: rows.map(item => ({ ...item })),
      pageLabel: 'Select Menu Item',
      colnm: this.masters.dx_membertype,
      colValue: '',
      cols: ['NAME', 'ALTCODE', 'CODE', 'BARCODE', 'SAVICTG', 'CTG'],
      sellist: this.bill.lists,
    };
    const picked = await this.overlays.modal<PosItem[] | 'CTG'>('lists', inputs);
    if (picked === 'CTG') this.show_ctg();
    else for (const item of picked ?? []) this.lines.passdata(item);
  }

  itmlist_s(): void {
    if (!this.bill.lacksParty) this.bill.ctg_div = false;
    if (!this.isReady()) return;
    this.showpopup = true;
    // Draws the search at once, so that its field has the focus before a scanner types the first character.
    this.app.tick();
  }

  close_search(): void {
    this.showpopup = false;
  }

  // Categories

  show_ctg(): void {
    if (this.bill.lacksParty) return this.user.showtoast('Select Party');
    this.showpopup = false;
    this.bill.cashcard_detail = false;
    this.bill.ctg_div = !this.bill.ctg_div;
  }

  async filter_product(category: string): Promise<void> {
    this.bill.ctg_div = false;
    await this.slt_itm(category);
  }
}
