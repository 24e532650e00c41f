import { Component, inject, OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { filled } from '../../platform/form';
import type { PerformanceReply, PerformanceTaskRow } from '../../session/rows/analysis';
import { UserService } from '../../session/user/user.service';
import { BarComponent } from '../../shared/bar/bar.component';
import { ChartComponent, ChartData } from '../../shared/chart/chart.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { NewestRequest } from '../../shared/request/newest-request';
import { Pickers } from '../../shared/picker/pickers.service';
import { LongTextComponent } from '../../shared/table/long-text.component';
import { barColours, partColours } from '../colours';
import { PeriodChoice } from '../period-choice';

type TaskType = 'CLOSED' | 'PENDING';

/** Shows how many of a user's tasks were done in time, and how each was rated. */
@Component({
  selector: 'app-performance',
  templateUrl: './performance.page.html',
  styleUrl: './performance.page.scss',
  imports: [
    BarComponent,
    ChartComponent,
    IconButtonComponent,
    IconComponent,
    IonContent,
    LongTextComponent,
    NetworkBannerComponent,
  ],
  providers: [NewestRequest],
})
export class PerformancePage implements OnInit {
  protected readonly user = inject(UserService);
  protected readonly request = inject(NewestRequest);
  private readonly choices = inject(PeriodChoice);
  private readonly pickers = inject(Pickers);

  /** The type that the user has chosen last. */
  private mode: TaskType = 'CLOSED';
  /** The type of the tasks that are shown. */
  protected ttype = this.mode;
  protected ontime: number | string = 0;
  protected delayed: number | string = 0;
  protected GRAPH_DATA: PerformanceTaskRow[] = [];
  protected ratings?: ChartData;
  protected slices?: ChartData;
  protected showDet = false;

  ngOnInit(): void {
    this.getData();
  }

  protected async callFunc(): Promise<void> {
    const types = [
      { value: 'PENDING', label: 'Pending' },
      { value: 'CLOSED', label: 'Closed' },
    ] as const;
    const picked = await this.choices.pick<TaskType>('Task Type', [...types], this.ttype);
    if (!picked) return;
    this.mode = picked;
    this.getData();
  }

  /** Loads the tasks of the chosen type. The page names the new type only when they have arrived. */
  private getData(): void {
    const { mode } = this;
    const { varUsr: LLUSR, varComp: COMPNM, taskStUser: usr } = this.user;
    const asked = filled({ LLUSR, COMPNM, usr: usr || LLUSR, mode });
    this.request.ask(this.user.p_service<PerformanceReply>('performance.php', asked), answer => {
      this.ttype = mode;
      this.take(answer);
    });
  }

  /** Keeps the values that the response leaves out. `null` stands for an empty list. */
  private take({ NOT_ON_TIME, ON_TIME, GRAPH_DATA, PIE_GRAPH_DATA }: PerformanceReply): void {
    if (NOT_ON_TIME !== undefined) this.delayed = NOT_ON_TIME?.[0]?.CNT ?? 0;
    if (ON_TIME !== undefined) this.ontime = ON_TIME?.[0]?.CNT ?? 0;
    if (GRAPH_DATA !== undefined) {
      const rows = (this.GRAPH_DATA = GRAPH_DATA ?? []);
      const label = this.user.app_type === 'TASK' ? 'No. of Tasks' : 'No. of Visits';
      const data = rows.map(({ RATING }) => Number(RATING) || 0);
      const series = [{ label, data, ...barColours(data.length) }];
      this.ratings = data.length ? { kind: 'bar', labels: rows.map(({ NAR }) => NAR ?? ''), series } : undefined;
    }
    if (PIE_GRAPH_DATA !== undefined) {
      const parts = PIE_GRAPH_DATA ?? [];
      const data = parts.map(({ CNT }) => Number(CNT));
      const series = [{ label: 'Tasks', data, colour: partColours }];
      this.slices = data.length ? { kind: 'doughnut', labels: parts.map(({ RS }) => RS), series } : undefined;
    }
  }

  protected async modifyTask(task_list: PerformanceTaskRow): Promise<void> {
    if (await this.pickers.task({ task_list, called_from: 'PRODUCT_DASH' })) this.getData();
  }
}
