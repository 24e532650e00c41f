import { Component, computed, inject, OnInit, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { pairs } from '../../../../platform/form';
import { VisitRow } from '../../../../session/rows';
import { UserService } from '../../../../session/user/user.service';
import { IconComponent } from '../../../controls/icon.component';
import { IconButtonComponent } from '../../../controls/icon-button.component';
import type { AnalysisState } from '../../../report/open-analysis';
import { Pickers } from '../../../picker/pickers.service';
import { renewTask } from '../../../task/stored-task';
import { ListFrameComponent } from '../../frame/list-frame.component';
import * as reports from './analysis-reports';
import { choicesOf, FilterColumn, labelDetails, oneRowPerTask, RowsView } from './analysis-rows';
import { TaskRowsComponent } from './task-rows.component';
import { VisitRowsComponent } from './visit-rows.component';

interface History {
  party: string;
  list: RowsView;
}

const visitFilters = [
  { column: 'CURRENTCALL_TYPE', label: 'Current Call Type' },
  { column: 'FOLLOWUPACTION', label: 'Follow-up' },
] as const;

/** The rows behind a number of an analysis, for one user or all. In the TASK edition, a task opens its history. */
@Component({
  selector: 'app-analysis-list',
  imports: [IconButtonComponent, IconComponent, ListFrameComponent, TaskRowsComponent, VisitRowsComponent],
  templateUrl: './analysis-list.component.html',
  styleUrl: './analysis-list.component.scss',
})
export class AnalysisListComponent implements OnInit {
  protected readonly user = inject(UserService);
  private readonly pickers = inject(Pickers);
  protected state: AnalysisState = {};
  protected readonly ofTasks = this.user.app_type === 'TASK';

  private handedOver: unknown = [];
  private readonly analysis = signal(new RowsView());
  protected readonly history = signal<History | undefined>(undefined);
  protected readonly list = computed(() => this.history()?.list ?? this.analysis());
  protected readonly waiting = signal(false);

  ngOnInit(): void {
    this.enter();
  }

  /** Keeps the rows and the history when the user comes back. Only another analysis replaces them. */
  enter(): void {
    if (this.user.partydata !== this.handedOver) this.takeRows();
    this.takeFeedback();
  }

  private takeRows(): void {
    this.handedOver = this.user.partydata;
    this.state = (window.history.state ?? {}) as AnalysisState;
    const rows = Array.isArray(this.user.partydata) ? this.user.partydata : [];
    const single = this.ofTasks && this.state.TASK_INSTANCE === 'SINGLE';
    this.analysis.set(new RowsView(single ? oneRowPerTask(rows) : rows));
    this.history.set(undefined);
    if (!this.ofTasks) this.analysis().sort('DT');
    if (this.user.app_type === 'COMPLAINT' && this.user.partyBack === 'DASHBOARD') void this.labelDetails();
  }

  private async labelDetails(): Promise<void> {
    const list = this.analysis();
    const labels = await firstValueFrom(this.user.get_gentfield(pairs({ type: 'COMPLAINREG' }))).catch(() => []);
    if (!labels?.length) return;
    list.rows.update(rows => rows.map(row => labelDetails(row, labels)));
    this.user.vstGrid = list.rows();
  }

  /** Takes over the result of the feedback page, which that page leaves in fields of `user`. */
  private takeFeedback(): void {
    const { rating, rating_complaint, paid_amount } = this.user;
    if (!rating_complaint || !rating || rating === '0') return;
    for (const row of this.list().rows()) {
      if (row.COMPLAINT_BLNO !== rating_complaint) continue;
      row.FEEDBACK = rating;
      if (row.COMP_DETAIL?.[0]) row.COMP_DETAIL[0]['DESCP7'] = paid_amount;
    }
    this.user.rating = '0';
    this.user.rating_complaint = '';
    this.user.paid_amount = 0;
  }

  /** Closes the history if it is open, and returns whether it was. The arrow and the device's Back do this first. */
  closeHistory(): boolean {
    const isOpen = !!this.history();
    this.history.set(undefined);
    this.waiting.set(false);
    return isOpen;
  }

  back(): void {
    if (this.closeHistory()) return;
    this.user.backfromparty = 'PARTYLIST';
    this.user.navCtrl.back();
  }

  /** There is no segment if the user comes from the dashboard's search. */
  protected get heading(): string {
    const { SEGMENT_VAL } = this.state;
    return `Analysis Detail ${SEGMENT_VAL ? `(${SEGMENT_VAL}) ` : ''}: ${this.user.partyusr}`;
  }

  protected async run(request: () => Promise<void>): Promise<void> {
    await request().then(
      () => this.user.forgetFailedSave(),
      () => this.user.internetchecker(() => this.run(request), 'ACTION'),
    );
  }

  // Filters: one at a time, each over all rows

  protected get filters(): { column: FilterColumn; label: string }[] {
    return [
      ...(this.ofTasks ? [] : visitFilters),
      ...(this.user.partyusr === 'ALL' ? [{ column: 'USR', label: 'User' } as const] : []),
    ];
  }

  protected async choose(column: FilterColumn): Promise<void> {
    const list = this.list();
    const choices = choicesOf(list.rows(), column);
    const value =
      column === 'USR'
        ? await this.pickers.userName(choices.map(({ NAME }) => NAME))
        : (await this.pickers.value(column === 'FOLLOWUPACTION' ? 'FOLLOWLIST' : 'CURRENTCALLLIST', choices))?.NAME;
    if (value != null) list.filter.set({ column, value });
  }

  // A task

  protected openHistory({ PARTY, COMPLAINT_NO }: VisitRow): void {
    const party = PARTY ?? '';
    void this.run(async () => {
      const opened = { party, list: new RowsView() };
      this.history.set(opened);
      this.waiting.set(true);
      const request = reports.taskHistory(this.user, party, COMPLAINT_NO ?? '', this.state.SEGMENT_VAL ?? '');
      const answer = await request.catch(() => undefined);
      // The user may have gone back meanwhile, or on to another task.
      if (this.history() !== opened) return;
      this.waiting.set(false);
      if (answer && !Array.isArray(answer) && answer.VISITS?.length) {
        opened.list.rows.set(answer.VISITS);
        return;
      }
      this.history.set(undefined);
      if (!answer) throw new Error('The history did not arrive.');
      this.user.showtoast((Array.isArray(answer) && answer[0]?.message) || 'No data found.');
    });
  }

  protected openChat(row: VisitRow): void {
    this.user.chat_comp_id = row;
    void this.user.navCtrl.navigateForward('/chat');
  }

  protected async edit(row: VisitRow): Promise<void> {
    const result = await this.pickers.task({ task_list: row, called_from: 'ANALYSIS' });
    if (result?.outcome) await this.renew(row, result.outcome === 'SAVED');
  }

  /** Updates the lists after an edit. They hold copies of the row, so Retry has to run all of this again. */
  private async renew(row: VisitRow, isOpen: boolean): Promise<void> {
    const stays = isOpen && (await renewTask(this.user, row, () => this.renew(row, isOpen)));
    for (const held of [this.analysis(), this.list()]) {
      if (stays) held.save(row.SNO, row);
      else held.remove(row.SNO);
    }
    this.user.refreshanalysis = 'YES';
    if (!this.list().rows().length) this.history.set(undefined);
    if (!this.list().rows().length) this.user.navCtrl.back();
  }

  // Reports

  protected monthView(): void {
    void this.user.navCtrl.navigateForward('/vodashdet');
  }
  protected timingSheet = () => this.run(() => reports.timingSheet(this.user, this.user.partyusr));
  protected datewiseReport = () => this.run(() => reports.datewiseReport(this.user, this.user.partyusr));
  protected customerHistory = (party: string) => this.run(() => reports.customerHistory(this.user, party));
  protected taskSheet = () => this.run(() => reports.taskSheet(this.user, this.list().shown(), this.state));
}
