import { ChangeDetectorRef, Component, computed, ElementRef, inject, OnDestroy, OnInit, signal } from '@angular/core';
import type { ViewDidEnter } from '@ionic/angular';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { grouped } from '../../platform/money';
import { Scanner } from '../../platform/scanner';
import { writesLetter } from '../../platform/text';
import { AnyRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { IconComponent } from '../controls/icon.component';
import { IconButtonComponent } from '../controls/icon-button.component';
import { PictureDirective } from '../photo/picture';
import { leaveModal } from '../picker/leave-modal';
import { Column } from '../table/column';
import { MarkDirective } from '../table/mark.directive';
import { matchRows, searchedColumns } from '../table/match-rows';
import { MoreRowsComponent, pagesOf } from '../table/more-rows.component';
import { PickTableComponent } from '../table/pick-table.component';
import { ListFrameComponent } from '../partylist/frame/list-frame.component';
import { shownColumns } from './labels';

/** In milliseconds: the search waits for a pause in typing, and a bit longer since it may pick a row by its code. */
const pause = 500;
const beforeCodes = 700;

/**
 * Lets the user choose from a list that the opener provides, and closes with the chosen rows. Menu items can be chosen
 * several times, once for each piece on the order.
 */
@Component({
  selector: 'app-lists',
  imports: [
    IconButtonComponent,
    IconComponent,
    IonSpinner,
    ListFrameComponent,
    MarkDirective,
    MoreRowsComponent,
    PickTableComponent,
    PictureDirective,
  ],
  templateUrl: './lists.page.html',
  styleUrl: './lists.page.scss',
  host: { '(document:keydown.f1)': '$event.preventDefault(); close()' },
})
export class ListsPage implements OnInit, ViewDidEnter, OnDestroy {
  protected readonly user = inject(UserService);
  protected readonly grouped = grouped;
  private readonly leave = leaveModal();
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly changes = inject(ChangeDetectorRef);

  // Set by the opener
  list?: (AnyRow | string)[] | null;
  pageLabel = '';
  colValue = '';
  cols?: string[];
  /** The lines that are already on the order. */
  sellist?: AnyRow[] | null;
  /** "Y" if the list holds plain texts instead of rows. */
  annexure = 'N';

  protected readonly term = signal('');
  protected readonly items = signal<AnyRow[]>([]);
  protected readonly pages = pagesOf(this.items);
  protected readonly heading = computed(() => `${this.pageLabel} (${this.items().length})`);
  protected readonly codes = [
    { label: 'Altcode', column: 'ALTCODE' },
    { label: 'Code', column: 'CODE' },
    { label: 'Barcode', column: 'SAVICTG' },
  ];
  protected searching = false;
  protected menu = false;
  protected columns: Column[] = [];

  private rows: AnyRow[] = [];
  private itemArray: AnyRow[] = [];
  private disable_quantity = 'N';
  private delayed?: ReturnType<typeof setTimeout>;
  private readonly scanner = new Scanner();

  constructor() {
    // Captures the keys before `RowKeysDirective` moves the focus from the search field to the rows.
    this.element.addEventListener('keydown', event => this.leaveSearch(event), true);
  }

  ngOnInit(): void {
    if (this.annexure === 'Y') this.cols = ['TEXT'];
    this.rows = (this.list ?? []).map(row => (typeof row === 'string' ? { TEXT: row } : row));
    this.columns = shownColumns(this.pageLabel, this.cols);
    this.menu = this.pageLabel === 'Select Menu Item';
    if (this.menu) {
      this.countOrder();
      document.addEventListener('keydown', this.onScan, true);
    }
    this.disable_quantity = this.user.filter_gentbl('QUANTITY DISABLE SALE ORDER')[0]?.NAME ?? 'N';
    this.term.set(this.colValue);
    this.filter();
  }

  private countOrder(): void {
    const ordered = new Map(this.sellist?.map(({ NAME, QNTY }) => [NAME ?? '', QNTY]));
    for (const row of this.rows) row['MYCOUNT'] = ordered.get(row['NAME'] ?? '');
  }

  ionViewDidEnter(): void {
    this.pickByCode();
    this.searchField?.focus();
  }

  private get searchField(): HTMLInputElement | null {
    return this.element.querySelector('input[type="search"]');
  }

  ngOnDestroy(): void {
    document.removeEventListener('keydown', this.onScan, true);
    clearTimeout(this.delayed);
  }

  search(term: string): void {
    this.term.set(term);
    clearTimeout(this.delayed);
    if (this.annexure === 'Y') return this.filter();
    this.searching = true;
    this.delayed = setTimeout(() => this.searchNow(), pause + beforeCodes);
  }

  /**
   * Enter and Arrow Down lead from the search field to the rows, so a search that is still waiting runs now. If the
   * text was the code of an item, which is then picked, the focus stays for the next code: scanners end each code with
   * Enter.
   */
  private leaveSearch(event: KeyboardEvent): void {
    if (!['Enter', 'ArrowDown'].includes(event.key) || !(event.target as HTMLElement).matches('input')) return;
    // A scanner types faster than Angular updates the page.
    this.changes.detectChanges();
    const wasPicked = this.searching ? this.searchNow() : this.menu && event.key === 'Enter' && !this.term();
    if (wasPicked) {
      event.preventDefault();
      event.stopPropagation();
    }
    // Selects a text without matches, so that the next code replaces it.
    else if (!this.items().length) (event.target as HTMLInputElement).select();
    this.changes.detectChanges();
  }

  /**
   * A scanner types into the element that was tapped last, such as an item: its Enter would add that item again.
   * Letters and digits go to the search field, which also finds the code of a scanner that is too slow to be
   * recognised.
   */
  private readonly onScan = (event: KeyboardEvent): void => {
    const search = this.searchField;
    // A wireless scanner may pause within a code. Then `code` has only the last part, but the search field has all of
    // it.
    const typed = event.target === search ? (search?.value ?? '') : '';
    const code = this.scanner.read(event);
    if (code) {
      event.preventDefault();
      event.stopPropagation();
      // The scanner types faster than Angular updates the page.
      this.changes.detectChanges();
      const isPicked = this.picks(typed) || this.picks(code);
      this.changes.detectChanges();
      if (isPicked) return;
      this.user.showtoast(`${code} is not on the bill.`);
      search?.focus();
      search?.select();
    } else if (writesLetter(event) && !(event.target as Element).closest('input')) {
      search?.focus();
      search?.select();
    }
  };

  private picks(code: string): boolean {
    this.term.set(code);
    return this.searchNow();
  }

  private searchNow(): boolean {
    clearTimeout(this.delayed);
    this.searching = false;
    this.filter();
    return this.pickByCode();
  }

  private filter(): void {
    const term = this.term().trim() && this.term();
    this.items.set(matchRows(this.rows, searchedColumns(this.columns, this.cols), term));
  }

  /** Picks the item whose barcode or code was entered, or the only customer found. Returns whether there was one. */
  private pickByCode(): boolean {
    const code = this.term().trim();
    if (!code) return false;
    const [first, second] = this.items();
    const only = second ? undefined : first;
    const scanned = only?.['SAVICTG'] && String(only['SAVICTG']).toLowerCase() === code.toLowerCase();
    if (only && (scanned || this.pageLabel === 'Select Customer')) {
      this.pick(only);
      return true;
    }
    const item = this.menu && this.items().find(({ ALTCODE }) => ALTCODE != null && String(ALTCODE) === code);
    if (!item) return false;
    this.add(item);
    this.term.set('');
    this.filter();
    return true;
  }

  pick(row: AnyRow): void {
    if (this.menu) this.add(row);
    else this.itemArray.push(row);
    this.done();
  }

  /** Puts one more of a menu item on the order. */
  add(item: AnyRow): void {
    const once = this.disable_quantity === 'Y';
    const same = (picked: AnyRow): boolean =>
      picked === item || (item['CCODE'] != null && picked['CCODE'] === item['CCODE']);
    if (!once || !this.itemArray.some(same)) this.itemArray.push(item);
    item['MYCOUNT'] = once ? 1 : Number(item['MYCOUNT'] ?? 0) + 1;
  }

  tap(item: AnyRow): void {
    this.add(item);
    if (this.term()) this.search('');
  }

  /**
   * Adds an item by Enter. Unlike a tap this keeps the search, so that the focused row stays. Repeats are ignored,
   * since the Enter that led here from the search field may still be held down.
   */
  enter(item: AnyRow, event: Event): void {
    event.preventDefault();
    if (!(event as KeyboardEvent).repeat) this.add(item);
  }

  done(): void {
    this.close(this.annexure === 'Y' ? this.itemArray.map(({ TEXT }) => TEXT) : this.itemArray);
  }

  close(result?: unknown): void {
    clearTimeout(this.delayed);
    this.leave(result);
  }
}
