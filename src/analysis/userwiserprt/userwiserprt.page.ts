import { Component, computed, inject, OnInit, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { getFormatDt } from '../../platform/dates';
import { filled, stamp } from '../../platform/form';
import { money } from '../../platform/money';
import type { ReportDayBlock, ReportReply, ReportUserBlock } from '../../session/rows/analysis';
import { UserService } from '../../session/user/user.service';
import { BarComponent } from '../../shared/bar/bar.component';
import { LongTextComponent } from '../../shared/table/long-text.component';
import { MoreRowsComponent, pagesOf } from '../../shared/table/more-rows.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { NewestRequest } from '../../shared/request/newest-request';
import { thisDay } from '../../shared/report/periods';

/** Shows the visits of a period, day by day. Administrators see those of all users, one user after another. */
@Component({
  selector: 'app-userwiserprt',
  templateUrl: './userwiserprt.page.html',
  styleUrl: '../_day-report.scss',
  imports: [BarComponent, IonContent, LongTextComponent, MoreRowsComponent, NetworkBannerComponent],
  providers: [NewestRequest],
})
export class UserwiserprtPage implements OnInit {
  protected readonly user = inject(UserService);
  protected readonly request = inject(NewestRequest);
  protected readonly money = money;
  protected readonly fdt = getFormatDt(this.user.anlyfdt || thisDay().from);
  protected readonly tdt = getFormatDt(this.user.anlytdt || thisDay().to);
  private readonly grdData = signal<(ReportUserBlock | ReportDayBlock)[]>([]);
  /** An entry for each day. Only the first one of a user has the name, which is the heading for all of them. */
  private readonly days = computed(() =>
    this.grdData().flatMap(block =>
      'USRDET' in block
        ? (block.USRDET ?? []).map((day, i) => ({ ...day, USR: i ? '' : block.USR }))
        : { ...block, USR: '' },
    ),
  );
  protected readonly pages = pagesOf(this.days, this.days, 20, ({ DETAILS }) => DETAILS.length);

  /** The time of a visit. Its date is shown only if it isn't the heading's, as when a device's clock is wrong. */
  protected timeOn = (day: string, moment?: string | null): string => (moment ?? '').replace(day, '').trim();

  ngOnInit(): void {
    const { user } = this;
    // The visit console passes its filters on. Without them, those that were last chosen on any page apply.
    const given = (history.state ?? {}) as { calltypefltr?: string; followupfltr?: string };
    const { calltypefltr = user.currentcalltype, followupfltr = user.followupfilter } = given;
    const visituser = user.agent_dealer === 'ADMIN' ? 'ALL' : user.varUsr;
    const body =
      filled({ LLUSR: user.varUsr, COMPNM: user.varComp, visituser, fdt: this.fdt, tdt: this.tdt }) +
      stamp() +
      filled({ calltypefltr, followupfltr });
    const report = user.p_service<ReportReply<ReportUserBlock | ReportDayBlock>>('dorvik_dtwiseRprt.php', body);
    this.request.ask(report, answer => this.grdData.set(answer?.DATA ?? []));
  }
}
