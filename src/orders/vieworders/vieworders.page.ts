import { Component, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { filled } from '../../platform/form';
import { money } from '../../platform/money';
import { onNewDay, today } from '../../platform/today';
import type { StatusReply } from '../../session/rows';
import type { RequisitionListRow } from '../../session/rows/orders';
import { UserService } from '../../session/user/user.service';
import { BarComponent } from '../../shared/bar/bar.component';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { DateRangeComponent } from '../../shared/report/date-range.component';
import { MoreRowsComponent, pagesOf } from '../../shared/table/more-rows.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { NewestRequest } from '../../shared/request/newest-request';
import { RowsExport } from '../rows-export';

/** Lists the requisitions of a period. A tap on one shows its lines. */
@Component({
  selector: 'app-vieworders',
  templateUrl: './vieworders.page.html',
  styleUrl: './vieworders.page.scss',
  imports: [
    BarComponent,
    BottomBarComponent,
    DateRangeComponent,
    IconButtonComponent,
    IconComponent,
    IonContent,
    MoreRowsComponent,
    NetworkBannerComponent,
  ],
  providers: [NewestRequest, RowsExport],
})
export class ViewordersPage {
  private readonly user = inject(UserService);
  protected readonly request = inject(NewestRequest);
  protected readonly sheet = inject(RowsExport);

  protected readonly money = money;
  protected fdt = today();
  protected tdt = today();
  /** The period of the shown rows. The fields may have another one by now. */
  private loaded = { fdt: this.fdt, tdt: this.tdt };
  protected readonly view_order = signal<RequisitionListRow[]>([]);
  protected readonly rows = pagesOf(this.view_order);
  protected hasAnswer = false;

  constructor() {
    this.populate_data();
    onNewDay(ended => this.moveOn(ended));
  }

  /** Moves the end of the period on to the new day, unless the user has chosen an earlier end. */
  private moveOn(ended: string): void {
    if (this.tdt !== ended) return;
    this.tdt = today();
    if (this.fdt === ended) this.fdt = today();
    this.populate_data();
  }

  protected populate_data(): void {
    const { user, fdt, tdt } = this;
    const body = filled({ fdt, tdt, type: user.agent_dealer, user: user.varUsr });
    this.request.ask(
      user.p_service<(StatusReply & { DATA?: RequisitionListRow[] }) | null>('P_vieworders.php', body),
      answer => {
        if (answer?.STATUS === 'success') {
          this.view_order.set(answer.DATA ?? []);
          this.loaded = { fdt, tdt };
          this.hasAnswer = true;
        } else if (answer?.STATUS) user.showtoast(answer.MESSAGE ?? '');
      },
      () => user.showtoast('Unable to get orders list.'),
    );
  }

  protected excel_Download(): Promise<void> {
    return this.sheet.download('P_vieword_xls.php', this.view_order(), this.loaded);
  }
}
