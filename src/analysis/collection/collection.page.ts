import { Component, inject, OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { getFormatDt } from '../../platform/dates';
import { filled, stamp } from '../../platform/form';
import { money, sum } from '../../platform/money';
import { sort_data, SortKind } from '../../platform/rows';
import type { CollectionReply, CollectionRow } from '../../session/rows/analysis';
import { UserService } from '../../session/user/user.service';
import { BarComponent } from '../../shared/bar/bar.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { NewestRequest } from '../../shared/request/newest-request';
import { thisMonth } from '../../shared/report/open-analysis';

const columns: { name: string; column: keyof CollectionRow; kind?: SortKind }[] = [
  { name: 'Date', column: 'DT', kind: 'date' },
  { name: 'Party', column: 'PARTY', kind: 'string' },
  { name: 'Payment', column: 'PAYMENT' },
  { name: 'Receipt No.', column: 'RECEIPT_NO' },
  { name: 'Receipt Type', column: 'RECEIPT_TYPE' },
  { name: 'Amount', column: 'AMT', kind: 'number' },
];

/** The payments that a user collected in the analysed period. */
@Component({
  selector: 'app-collection',
  templateUrl: './collection.page.html',
  styleUrl: './collection.page.scss',
  imports: [BarComponent, IconComponent, IonContent, NetworkBannerComponent],
  providers: [NewestRequest],
})
export class CollectionPage implements OnInit {
  protected readonly user = inject(UserService);
  protected readonly request = inject(NewestRequest);
  protected readonly columns = columns;
  protected readonly money = money;
  protected readonly usr = this.user.partyusr || this.user.varUsr;
  protected fdt = getFormatDt(this.user.vofdt || thisMonth().from);
  protected tdt = getFormatDt(this.user.votdt || thisMonth().to);
  protected collectData: CollectionRow[] = [];
  protected totamt = money(0);
  protected sortcol = '';
  protected sortbool = false;

  ngOnInit(): void {
    const { varUsr: LLUSR, varComp: COMPNM } = this.user;
    const body =
      filled({ LLUSR, COMPNM, visituser: this.usr, fdt: this.fdt, tdt: this.tdt }) +
      stamp() +
      filled({ calltypefltr: '', followupfltr: '' });
    this.request.ask(this.user.p_service<CollectionReply>('collection.php', body), answer => {
      if (!answer?.VISITS?.length) return;
      this.collectData = answer.VISITS;
      this.totamt = money(sum(answer.VISITS.map(({ AMT }) => AMT)));
    });
  }

  /** Sorts by the tapped column. Each tap reverses the order, even if the last one was on another column. */
  protected sort(column: string, kind: SortKind): void {
    this.sortbool = !this.sortbool;
    this.sortcol = column;
    this.collectData = [...sort_data(this.collectData, column, kind, this.sortbool)];
  }
}
