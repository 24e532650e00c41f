import { AfterViewInit, Component, computed, ElementRef, inject, signal, viewChild } from '@angular/core';
import { money } from '../../../platform/money';
import { foldText, wantedText } from '../../../platform/rows';
import type { PosItem } from '../../../session/rows/pos';
import { UserService } from '../../../session/user/user.service';
import { IconButtonComponent } from '../../../shared/controls/icon-button.component';
import { MoreRowsComponent, pagesOf } from '../../../shared/table/more-rows.component';
import { Bill } from '../../bill';
import { Lines } from '../../lines';
import { Picking } from '../../picking';

/** What names one item, the surest first. */
const codes = ['SAVICTG', 'ALTCODE', 'CCODE', 'CODE'] as const;

export const notBilled = (code: string): string => `${code} is not on the bill.`;

/** Finds products while the cashier types or scans; a tap puts one on the bill. */
@Component({
  selector: 'app-fast-search',
  imports: [IconButtonComponent, MoreRowsComponent],
  templateUrl: './fast-search.component.html',
  styleUrl: './fast-search.component.scss',
})
export class FastSearchComponent implements AfterViewInit {
  protected readonly bill = inject(Bill);
  protected readonly picking = inject(Picking);
  private readonly lines = inject(Lines);
  private readonly user = inject(UserService);
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  protected readonly money = money;
  protected readonly searchitem = signal('');
  /** One or two letters find too much: the last results stay. */
  private readonly wanted = signal('');
  protected readonly paid_list = computed(() => {
    const wanted = this.wanted();
    const texts = this.picking.texts();
    // The products may still be on their way when the cashier begins to type.
    return wanted ? this.picking.posdata1.filter((_, place) => texts[place].includes(wanted)) : [];
  });
  protected readonly pages = pagesOf(this.paid_list, this.paid_list, 40);

  ngAfterViewInit(): void {
    this.field().nativeElement.focus();
  }

  protected search_item(text: string): void {
    this.searchitem.set(text);
    const wanted = wantedText(text);
    if (!wanted || wanted.length > 2) this.wanted.set(wanted);
  }

  protected counted = ({ NAME }: PosItem) => this.bill.lists.findLast(line => line.NAME === NAME)?.QNTY;

  /** The name's cell closes the search once the item has a line of its own; the others leave it open for the next. */
  protected pop_click(item: PosItem, how: 'DONE' | 'NOTDONE'): void {
    const before = this.bill.noofitems;
    this.lines.passdata(item);
    if (how === 'NOTDONE' && this.bill.noofitems > before) return this.picking.close_search();
    this.search_item('');
    // At once: a scanner's next letters come before the screen is drawn again.
    const field = this.field().nativeElement;
    field.value = '';
    field.focus();
  }

  /** What a scanner typed, wherever it was. Who scans one item after another must hear of one that isn't billed. */
  scan(code: string): void {
    this.field().nativeElement.value = code;
    this.search_item(code);
    if (!this.enter(true)) this.user.showtoast(notBilled(code));
  }

  /**
   * A scanner ends with Enter: what it read is on the bill at once. The key itself goes no further, or it would close the
   * batch sheet that the item opens.
   */
  protected enter(isScanned = false): boolean {
    const code = wantedText(this.searchitem());
    // Longer codes and prices contain a short one by chance, and nobody has looked at what was found.
    const counts = this.wanted() === code && (!isScanned || code.length > 7);
    const found = counts ? this.paid_list() : [];
    const [item, other] = this.ofCode(code) ?? found;
    const isOne = !!item && !other;
    if (isOne) this.pop_click(item, 'DONE');
    // What found nothing must not stand before the next barcode.
    else this.field().nativeElement.select();
    return isOne;
  }

  knows = (code: string): boolean => !!this.ofCode(wantedText(code));

  /** The items with just that code: others, and their prices, may contain it. */
  private ofCode(code: string): PosItem[] | undefined {
    if (!code) return undefined;
    const items = this.picking.posdata1;
    return codes.map(column => items.filter(item => foldText(item[column]) === code)).find(({ length }) => length);
  }
}
