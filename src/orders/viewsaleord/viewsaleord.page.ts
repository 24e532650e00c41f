import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonPopover } from '@ionic/angular/ion-popover';
import { from, map, Subscription } from 'rxjs';
import { filled } from '../../platform/form';
import { money } from '../../platform/money';
import { onNewDay, today } from '../../platform/today';
import type { AnyRow, StatusReply } from '../../session/rows';
import type { PosCategoryRow, SaleOrderViewRow } from '../../session/rows/orders';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { BarComponent } from '../../shared/bar/bar.component';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { DateRangeComponent } from '../../shared/report/date-range.component';
import { MoreRowsComponent, pagesOf } from '../../shared/table/more-rows.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { answerOf } from '../../shared/request/answer';
import { NewestRequest } from '../../shared/request/newest-request';
import { hasTableRoom } from '../../shared/table/table-room';
import { TotalComponent } from '../../shared/table/total.component';
import { RowsExport } from '../rows-export';
import { CategoryPanelComponent } from './category-panel.component';
import { OrderList, QueuedBill, queuedRows, ViewMode, viewModes } from './order-list';

/** Lists the sale orders of a period, by date, party, item or category, down to their lines. */
@Component({
  selector: 'app-viewsaleord',
  templateUrl: './viewsaleord.page.html',
  styleUrl: './viewsaleord.page.scss',
  imports: [
    BarComponent,
    BottomBarComponent,
    CategoryPanelComponent,
    DateRangeComponent,
    IconButtonComponent,
    IconComponent,
    IonContent,
    IonPopover,
    MoreRowsComponent,
    NetworkBannerComponent,
    TotalComponent,
  ],
  providers: [NewestRequest, RowsExport],
})
export class ViewsaleordPage {
  protected readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  protected readonly request = inject(NewestRequest);
  protected readonly sheet = inject(RowsExport);
  protected readonly hasTableRoom = hasTableRoom;
  protected readonly viewModes = viewModes;
  protected readonly sources = ['Online', 'Offline'] as const;

  protected readonly money = money;
  protected Today = today();
  protected fdt = this.Today;
  protected tdt = this.Today;
  /** The period of the shown rows. The fields may have another one by now. */
  private loaded = { fdt: this.fdt, tdt: this.tdt };
  protected viewval: 'Online' | 'Offline' = 'Online';
  protected readonly list = new OrderList();
  protected readonly rows = pagesOf(this.list.view_order);
  protected readonly lines = pagesOf(this.list.detail_list);
  protected ctg_div = false;
  /** Undefined until the categories are loaded. */
  protected master?: PosCategoryRow[];
  /** How much of each item was sold, for the report. */
  protected excel_products: AnyRow[] = [];
  private excel_products_label = '';
  private summary?: Subscription;

  constructor() {
    this.populate_data('D');
    void this.loadCategories();
    onNewDay(ended => this.moveOn(ended));
  }

  /** Moves the end of the period on to the new day, unless the user has chosen an earlier end. */
  private moveOn(ended: string): void {
    this.Today = today();
    if (this.tdt !== ended) return;
    this.tdt = today();
    if (this.fdt === ended) this.fdt = today();
    if (this.viewval === 'Online') this.refresh();
  }

  /** Whether the categories, an order or a group replaces the list. Wide windows show an order beside it. */
  protected get isInside(): boolean {
    return this.ctg_div || !!this.list.category() || (!!this.list.opened() && !hasTableRoom());
  }

  /** The Back button first closes what is shown in place of the list. */
  closesByBack(): boolean {
    const { isInside, list } = this;
    if (this.ctg_div) this.ctg_div = false;
    else if (list.opened() && !hasTableRoom()) list.close_detail();
    else if (isInside) list.close_cat_detail();
    return isInside;
  }

  // Loading

  protected populate_data(mode: ViewMode): void {
    const { user, fdt, tdt } = this;
    const body = filled({ fdt, tdt, type: user.agent_dealer, user: user.varUsr, filter_mode: mode });
    this.loadSummary(body, `${fdt} to ${tdt}`);
    this.loaded = { fdt, tdt };
    this.list.viewfilter.set(mode);
    this.list.take([]);
    this.request.ask(
      user.p_service<(StatusReply & { DATA?: SaleOrderViewRow[] }) | null>('view_saleord.php', body),
      answer => {
        if (answer?.STATUS === 'success') this.list.take(answer.DATA ?? []);
        else if (answer?.STATUS) user.showtoast(answer.MESSAGE ?? '');
      },
      () => user.showtoast('Unable to get orders list.'),
    );
  }

  /** Loads the content of the report. If nothing was sold in this period, the previous report stays. */
  private loadSummary(body: string, label: string): void {
    this.summary?.unsubscribe();
    this.summary = this.user.p_service<AnyRow[] | StatusReply | null>('sale_order_items_summary.php', body).subscribe({
      next: answer => {
        if (!Array.isArray(answer) || !answer.length) return;
        this.excel_products = answer;
        this.excel_products_label = label;
      },
      error: () => undefined,
    });
  }

  private readonly loadCategories = async (): Promise<void> => {
    const request = this.user.k_posmaster<PosCategoryRow[] | StatusReply | null>().pipe(map(rows => rows ?? []));
    const answer = await answerOf(this.user, request, this.loadCategories);
    if (Array.isArray(answer)) this.master = answer;
    else this.user.showtoast(answer ? (answer.MESSAGE ?? '') : 'Unable to get master data');
  };

  protected showCategories(): void {
    this.ctg_div = !this.ctg_div;
    if (!this.master) void this.loadCategories();
  }

  /** Shows the orders from the server, or the counter's bills that wait on this device. */
  protected get_val(source: 'Online' | 'Offline'): void {
    this.viewval = source;
    if (source === 'Online') return this.populate_data('D');
    this.list.viewfilter.set('D');
    this.list.take([]);
    this.request.ask(from(this.storage.get<QueuedBill[]>('vts_kotretail')), queue => {
      const rows = queuedRows(queue ?? [], this.user.varUsr);
      this.list.take(rows);
      this.loaded = { fdt: rows[0]?.ENTDT ?? this.fdt, tdt: rows.at(-1)?.ENTDT ?? this.tdt };
    });
  }

  protected refresh(): void {
    if (this.viewval === 'Online') this.populate_data(this.list.viewfilter());
    else this.get_val(this.viewval);
  }

  // Files

  protected report(): void {
    if (!this.excel_products.length) return;
    const title = `Orders Collection Report ${this.excel_products_label}`;
    this.user.JSONToCSVConvertor(this.excel_products, title, true);
  }

  protected excel_Download(): Promise<void> {
    const { loaded, list } = this;
    return this.sheet.download('P_viewsaleord_xls.php', list.view_order(), { ...loaded, mode: list.viewfilter() });
  }

  protected filter_product(category: string): void {
    this.list.filter_product(category);
    this.ctg_div = false;
  }
}
