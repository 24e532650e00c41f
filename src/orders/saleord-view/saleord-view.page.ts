import { Component, computed, inject, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { monthNames, onlyMonth, onlyYear, two } from '../../platform/dates';
import { filled } from '../../platform/form';
import { money, numeric } from '../../platform/money';
import { sort_data } from '../../platform/rows';
import { onNewDay, today } from '../../platform/today';
import type { MonthOrderRow } from '../../session/rows/orders';
import { UserService } from '../../session/user/user.service';
import { BarComponent } from '../../shared/bar/bar.component';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { FieldComponent } from '../../shared/controls/field.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { openParties } from '../../shared/party/current-party';
import { MoreRowsComponent, pagesOf } from '../../shared/table/more-rows.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { NewestRequest } from '../../shared/request/newest-request';
import { Pickers } from '../../shared/picker/pickers.service';
import { monthPeriod } from '../../shared/report/periods';
import { hasTableRoom } from '../../shared/table/table-room';
import { TotalComponent } from '../../shared/table/total.component';
import { RowsExport } from '../rows-export';

const thisMonth = (): { selectedMonth: number; selectedYear: number | null } => ({
  selectedMonth: monthNames.indexOf(onlyMonth(today())) + 1,
  selectedYear: onlyYear(today()),
});

/** Shows what one party ordered in one month, line by line. */
@Component({
  selector: 'app-saleord-view',
  templateUrl: './saleord-view.page.html',
  styleUrl: './saleord-view.page.scss',
  imports: [
    BarComponent,
    BottomBarComponent,
    FieldComponent,
    FormsModule,
    IconButtonComponent,
    IconComponent,
    IonContent,
    MoreRowsComponent,
    NetworkBannerComponent,
    TotalComponent,
  ],
  providers: [NewestRequest, RowsExport, UnsavedForm],
})
export class SaleordViewPage {
  protected readonly user = inject(UserService);
  protected readonly request = inject(NewestRequest);
  protected readonly sheet = inject(RowsExport);
  private readonly pickers = inject(Pickers);
  private readonly picked = inject(UnsavedForm);
  protected readonly hasTableRoom = hasTableRoom;

  protected readonly money = money;
  protected readonly months = monthNames.map((MONTH, i) => ({ NUM: i + 1, MONTH }));
  protected party = '';
  protected readonly month = thisMonth();
  protected show_selection_box = true;
  /** The party and month of the shown list. The fields may have other values by now. */
  protected shown?: { party: string; month: string };
  protected readonly view_order = signal<MonthOrderRow[]>([]);
  protected readonly rows = pagesOf(this.view_order);
  protected readonly GrandTotal = computed(() => numeric(this.totalRow()?.AMT));
  private readonly totalRow = signal<MonthOrderRow | undefined>(undefined);
  protected sortbool = true;

  constructor() {
    const [party, another] = openParties(this.user);
    if (party && !another) this.party = party.PARTY ?? '';
    this.picked.begin(this.month);
    onNewDay(() => this.picked.renew(this.month, thisMonth()));
  }

  protected get current_year(): number {
    return onlyYear(today());
  }

  /** For a month that hasn't begun yet, sets last year, unless the user has chosen the year. */
  protected pickMonth(): void {
    const { to } = monthPeriod(monthNames[this.month.selectedMonth - 1]);
    this.picked.renew(this.month, { selectedYear: onlyYear(to) });
  }

  protected get isYearValid(): boolean {
    const year = this.month.selectedYear ?? 0;
    return year >= 2018 && year <= this.current_year;
  }

  protected async pickParty(): Promise<void> {
    const picked = await this.pickers.party();
    if (picked) this.party = picked.party ?? '';
  }

  protected load(): void {
    const { user, party } = this;
    const { selectedMonth, selectedYear } = this.month;
    const mmyr = two(selectedMonth) + String(selectedYear ?? '').padStart(4, '0');
    this.show_selection_box = false;
    this.shown = { party, month: `${monthNames[selectedMonth - 1]} ${selectedYear ?? ''}` };
    this.take([]);
    const who = { type: user.agent_dealer, user: user.varUsr, loggedinusr: user.varUsr, party, mmyr };
    const fixed = { myformnm: 'SALE ORDER', substore_admin: 'N', is_filter: 'N' };
    this.request.ask(
      user.p_service<MonthOrderRow[] | null>('vieworders.php', filled({ ...who, ...fixed })),
      answer => this.take(Array.isArray(answer) ? answer : []),
      () => user.showtoast('Unable to get orders list.'),
    );
  }

  /** The last row of the response is the month's total. */
  private take(answer: MonthOrderRow[]): void {
    this.view_order.set(answer.slice(0, -1));
    this.totalRow.set(answer.at(-1));
  }

  protected sort(): void {
    this.sortbool = !this.sortbool;
    this.view_order.update(rows => sort_data([...rows], 'AMT', 'number', this.sortbool));
  }

  protected async download(): Promise<void> {
    const { shown } = this;
    if (!shown) return this.user.showtoast('Choose party and month, then View Detail.');
    const total = this.totalRow();
    const rows = total ? [...this.view_order(), total] : this.view_order();
    const fields = { fdt: '', tdt: '', mode: 'D', party: shown.party };
    return this.sheet.download('P_viewsaleord_xls_orcl.php', rows, fields);
  }
}
