import { Component, computed, inject, OnInit, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { filled } from '../../platform/form';
import { onNewDay, today } from '../../platform/today';
import { VisitRow } from '../../session/rows';
import { ProjectCountRow } from '../../session/rows/complaints';
import { UserService } from '../../session/user/user.service';
import { BarComponent } from '../../shared/bar/bar.component';
import { ChartComponent, ChartData } from '../../shared/chart/chart.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { DateRangeComponent } from '../../shared/report/date-range.component';
import { lastDay } from '../../shared/report/periods';
import { LongTextComponent } from '../../shared/table/long-text.component';
import { MoreRowsComponent, pagesOf } from '../../shared/table/more-rows.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { NewestRequest } from '../../shared/request/newest-request';
import { Pickers } from '../../shared/picker/pickers.service';
import { hasTableRoom } from '../../shared/table/table-room';

type ProjectTask = VisitRow & { TASKNO?: string | null; TASKDET?: string | null };
interface ProjectsReply {
  PARTY_LIST?: ProjectCountRow[];
  PARTY_DETAILS?: ProjectTask[];
}

const colours = { Pending: '#0E46A3', Closed: '#9AC8CD' };

/** How many tasks of each project are pending and closed, for one user and a range of dates. */
@Component({
  selector: 'app-productdash',
  templateUrl: './productdash.page.html',
  styleUrl: './productdash.page.scss',
  imports: [
    BarComponent,
    ChartComponent,
    DateRangeComponent,
    IconButtonComponent,
    IonContent,
    LongTextComponent,
    MoreRowsComponent,
    NetworkBannerComponent,
  ],
  providers: [NewestRequest],
})
export class ProductdashPage implements OnInit {
  private readonly user = inject(UserService);
  private readonly pickers = inject(Pickers);
  protected readonly request = inject(NewestRequest);

  protected readonly hasTableRoom = hasTableRoom;
  protected readonly legend = Object.entries(colours).reverse();
  /** The user whose status list led here. If the page was opened by its URL, this is the logged-in user. */
  protected readonly usr = this.user.taskStUser || this.user.varUsr;
  protected fdt = today();
  protected tdt = this.fdt;
  /** The range that holds all of the user's tasks. */
  private whole = { fdt: this.fdt, tdt: this.tdt };
  /** Whether the server has answered the request for that range, maybe without dates. */
  private isRanged = false;

  private readonly gridData1 = signal<ProjectCountRow[]>([]);
  private readonly gridData2 = signal<ProjectTask[]>([]);
  protected readonly pages = pagesOf(this.gridData2);
  protected loaded = false;

  /** Long names are shortened, because the axis would cut off their beginning. The tasks below show them in full. */
  protected readonly chart = computed((): ChartData => {
    const rows = this.gridData1();
    return {
      kind: 'bars',
      stacked: true,
      legend: false,
      labels: rows.map(({ PARTY }) => (PARTY && PARTY.length > 24 ? `${PARTY.slice(0, 23)}…` : (PARTY ?? ''))),
      series: [
        { label: 'Pending', data: rows.map(({ P_CNT }) => Number(P_CNT)), colour: colours.Pending },
        { label: 'Closed', data: rows.map(({ C_CNT }) => Number(C_CNT)), colour: colours.Closed },
      ],
    };
  });
  /** The chart grows with the number of bars, so that each keeps its height. */
  protected readonly height = computed(() => Math.max(300, 40 * this.gridData1().length + 40));

  constructor() {
    onNewDay(() => {
      if (this.isWhole) this.askRange();
    });
  }

  ngOnInit(): void {
    this.askRange();
  }

  /** Whether the dates are still those that the page has set. */
  private get isWhole(): boolean {
    return this.fdt === this.whole.fdt && this.tdt === this.whole.tdt;
  }

  private askRange(): void {
    const asked = filled({ ...this.asker(), usr: this.usr });
    const range = this.user.p_service<{ DATA?: { MINDT: string; MAXDT: string }[] }>('taskUsrMinDt.php', asked);
    this.request.ask(range, ({ DATA }) => {
      this.isRanged = true;
      if (DATA === undefined) return;
      // Without tasks there is no first day. And the user may have chosen other dates meanwhile, which stay.
      const whole = { fdt: DATA?.[0]?.MINDT || today(), tdt: lastDay(DATA?.[0]?.MAXDT) };
      if (this.isWhole) Object.assign(this, whole, { whole });
      this.load();
    });
  }

  private asker = () => ({ LLUSR: this.user.varUsr, COMPNM: this.user.varComp });

  protected getData(): void {
    if (this.isRanged || !this.isWhole) this.load();
    else this.askRange();
  }

  private load(): void {
    const asked = filled({ ...this.asker(), fdt: this.fdt, tdt: this.tdt, usr: this.usr });
    this.request.ask(this.user.p_service<ProjectsReply>('projectDash.php', asked), ({ PARTY_LIST, PARTY_DETAILS }) => {
      if (PARTY_LIST !== undefined) this.gridData1.set(PARTY_LIST ?? []);
      if (PARTY_DETAILS !== undefined) this.gridData2.set(PARTY_DETAILS ?? []);
      this.loaded = true;
    });
  }

  protected async modifyTask(task_list: ProjectTask): Promise<void> {
    if (await this.pickers.task({ task_list, called_from: 'PRODUCT_DASH' })) this.getData();
  }
}
