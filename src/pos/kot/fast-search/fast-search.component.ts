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

/** The columns with codes that identify a product, the most reliable one first. */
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
  /** One or two letters would match too many products, so the last results stay. */
  private readonly wanted = signal('');
  protected readonly paid_list = computed(() => {
    const wanted = this.wanted();
    const texts = this.picking.texts();
    // The products may still be loading when the cashier begins to type.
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

  /** A tap on the name closes the search if the product got a new line. Taps on the other cells keep it open. */
  protected pop_click(item: PosItem, how: 'DONE' | 'NOTDONE'): void {
    const before = this.bill.noofitems;
    this.lines.passdata(item);
    if (how === 'NOTDONE' && this.bill.noofitems > before) return this.picking.close_search();
    this.search_item('');
    // Clears the field directly, because a scanner types its next letters before Angular updates the page.
    const field = this.field().nativeElement;
    field.value = '';
    field.focus();
  }

  /** Bills the product of a scanned code. If it isn't found, a message tells the cashier, who may not be looking. */
  scan(code: string): void {
    this.field().nativeElement.value = code;
    this.search_item(code);
    if (!this.enter(true)) this.user.showtoast(notBilled(code));
  }

  /**
   * Handles Enter, with which scanners end a code: the product is billed at once. The template cancels the key, which
   * would otherwise press the focused button of the batch sheet that the product may open.
   */
  protected enter(isScanned = false): boolean {
    const code = wantedText(this.searchitem());
    // Short codes also appear within longer codes and prices. The cashier sees the matches of a typed text, but not
    // those of a scan, so a short scanned code must be the whole code of a product.
    const counts = this.wanted() === code && (!isScanned || code.length > 7);
    const found = counts ? this.paid_list() : [];
    const [item, other] = this.ofCode(code) ?? found;
    const isOne = !!item && !other;
    if (isOne) this.pop_click(item, 'DONE');
    // Selects the text, so that the next barcode replaces it.
    else this.field().nativeElement.select();
    return isOne;
  }

  knows = (code: string): boolean => !!this.ofCode(wantedText(code));

  /** The products with exactly this code. The codes and prices of others may contain it. */
  private ofCode(code: string): PosItem[] | undefined {
    if (!code) return undefined;
    const items = this.picking.posdata1;
    return codes.map(column => items.filter(item => foldText(item[column]) === code)).find(({ length }) => length);
  }
}
