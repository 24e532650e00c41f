import { Component, DestroyRef, inject, signal } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonPopover } from '@ionic/angular/ion-popover';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { defer, Observable, Subscription, switchMap } from 'rxjs';
import { pairs } from '../../platform/form';
import { onNewDay } from '../../platform/today';
import { isShown } from '../../platform/windows';
import { ErrocrRow, StatusReply, VisitRow } from '../../session/rows';
import { FollowupCounts } from '../../session/rows/parties';
import { UserService } from '../../session/user/user.service';
import { AfterLogin } from '../../shared/login/after-login';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { DateRangeComponent } from '../../shared/report/date-range.component';
import { LoadingComponent } from '../../shared/loading/loading.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { NewestRequest } from '../../shared/request/newest-request';
import { tellChats } from '../../shared/task/notices';
import { Overlays } from '../../shared/picker/overlays.service';
import { Pickers } from '../../shared/picker/pickers.service';
import type { DaysFilterResult } from '../../shared/popover/filters/days-filter.component';
import { FollowupRowsComponent } from './followup-rows.component';
import { Preset, presets, rangeOf, waitedBetween } from './ranges';

type FollowupReply = (StatusReply & { DATA?: VisitRow[] }) | ErrocrRow[];
/** The server's codes for the lists: due in the date range, due earlier, pending and closed. */
type ListType = '' | 'R' | 'E' | 'C';

/** The follow-ups in a date range. */
@Component({
  selector: 'app-followup',
  templateUrl: './followup.page.html',
  styleUrl: './followup.page.scss',
  imports: [
    DateRangeComponent,
    FollowupRowsComponent,
    IconButtonComponent,
    IonButtons,
    IonContent,
    IonHeader,
    IonPopover,
    IonToolbar,
    LoadingComponent,
    NetworkBannerComponent,
  ],
  providers: [NewestRequest],
})
export class FollowupPage implements ViewWillEnter, ViewWillLeave {
  protected readonly user = inject(UserService);
  protected readonly request = inject(NewestRequest);
  private readonly afterLogin = inject(AfterLogin);
  private readonly overlays = inject(Overlays);
  private readonly pickers = inject(Pickers);

  protected readonly presets = presets;
  /**
   * The preset behind the date range, which moves on with the days. Undefined for dates that the user has picked, which
   * stay.
   */
  private preset?: Preset = 'TODAY';
  protected range = rangeOf('TODAY');
  /** The type of the list that is shown. */
  protected listType: ListType = '';
  /** The range of the list that was requested last. */
  private dates = '';
  /** The label of the preset that was chosen last. */
  protected filter_val = '';
  /** All rows of the last response. `followup_list` has those that are shown. */
  protected followup_list1: VisitRow[] = [];
  protected readonly followup_list = signal<VisitRow[]>([]);
  protected readonly expanded = signal<ReadonlySet<VisitRow>>(new Set());
  protected sortbool = false;
  /** Whether the user has sorted the rows. Rows that are still loading are then sorted in the same way. */
  private isSorted = false;
  /** The active filter; `usernm` is the name that it filters by. */
  protected filteredBy: '' | 'USR' | 'ALLOCATE_TO' | 'CDAYS' = '';
  protected usernm = '';
  /** Applies the active filter. It is kept, since it must also filter rows that are still loading. */
  private filter?: (rows: VisitRow[]) => VisitRow[];
  protected hasAnswer = false;
  /**
   * Whether the same list is being reloaded. It then stays on screen, so that the user doesn't lose the place in it.
   */
  protected isRefreshed = false;

  protected counts: FollowupCounts = {};
  private counting?: Subscription;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.counting?.unsubscribe());
    onNewDay(() => this.newDay());
    this.user.showmenu = false;
    this.user.windowheight = 246;
  }

  /** Also runs when the user returns from a chat, which may have changed the row. */
  ionViewWillEnter(): void {
    this.refresh();
  }

  ionViewWillLeave(): void {
    this.user.calledfrom = '';
  }

  /** Moves a preset on to the new day. If another page covers this one, the list is reloaded when the user returns. */
  private newDay(): void {
    if (!this.preset) return;
    this.choose(this.preset);
    if (isShown('followup')) this.refresh(this.listType);
  }

  // Loading

  protected get hasTabs(): boolean {
    return !['DORVIK', 'MARKETING', 'TASK'].includes(this.user.app_type);
  }

  /** The tabs with their counts. A dash stands for a count that isn't loaded yet. */
  protected get tabs(): { label: string; type: ListType; count: number | string }[] {
    const { EARLIER = '–', TODAY = '–', PENDING = '–', TODAY_CLOSE = '–' } = this.counts;
    return [
      { label: 'Earlier', type: 'R', count: EARLIER },
      { label: 'Today', type: '', count: TODAY },
      { label: 'Pending', type: 'E', count: PENDING },
      { label: 'Close', type: 'C', count: TODAY_CLOSE },
    ];
  }

  protected get loadSummary(): boolean {
    return this.counting?.closed === false;
  }

  /** Whether the tab is selected. "Today" is selected only if the date range is today, too. */
  protected isChosen(type: ListType): boolean {
    const today = rangeOf('TODAY').fdt;
    return type === this.listType && (!!type || (this.range.fdt === today && this.range.tdt === today));
  }

  private refresh(type: ListType = ''): void {
    this.load(type, !!this.followup_list().length);
  }

  protected load(type: ListType = '', isRefreshed = false): void {
    const dates = `${this.range.fdt} ${this.range.tdt}`;
    const isOtherRange = dates !== this.dates;
    const isOther = isOtherRange || type !== this.listType;
    this.isRefreshed = isRefreshed && !isOther;
    // A different list starts without the filter and the sorting of the previous one. Refresh ends them, too.
    if (!this.isRefreshed) {
      this.filter = undefined;
      this.isSorted = false;
    }
    // The heading of a list that the user has chosen is shown at once. If the request fails, the previous rows must not
    // stay below it. After a chat or a save, the tab changes only with the response, so that a failure takes no rows away.
    if (isOtherRange || (isOther && !isRefreshed)) {
      this.listType = type;
      this.hasAnswer = false;
      this.followup_list1 = [];
      this.usernm = this.filteredBy = '';
      this.show();
    }
    this.dates = dates;
    // Leaders see the follow-ups of their whole team, so the team has to be loaded first.
    const team = defer(() => this.afterLogin.knowsTeam(this.again));
    this.request.ask(team.pipe(switchMap(() => this.followups(type))), reply => this.take(reply, type));
  }

  private followups(type: ListType): Observable<FollowupReply> {
    if (!['DORVIK', 'MARKETING'].includes(this.user.app_type)) this.complaint_summary();
    return this.user.followup(this.range.fdt, this.range.tdt, type);
  }

  /** The Retry. It also reloads the counts, which have no Retry of their own. */
  private readonly again = (): void => this.load(this.listType, this.isRefreshed);

  private take(answer: FollowupReply, type: ListType): void {
    if (Array.isArray(answer)) return this.user.showtoast(answer[0]?.message ?? '');
    if (answer.STATUS !== 'success') return this.user.showtoast(answer.MESSAGE ?? '');
    this.hasAnswer = true;
    this.listType = type;
    this.followup_list1 = answer.DATA ?? [];
    // Removes a filter that matches no rows any more, e.g. because all of them were closed.
    if (!this.filter?.(this.followup_list1).length) {
      this.filter = undefined;
      this.usernm = this.filteredBy = '';
    }
    const { isSorted, sortbool } = this;
    this.show();
    if (isSorted) this.sort(sortbool);
    const unfolded = new Set(this.isRefreshed ? [...this.expanded()].map(({ SNO }) => SNO) : []);
    this.expanded.set(new Set(this.followup_list1.filter(({ SNO }) => unfolded.has(SNO))));
  }

  private show(): void {
    this.sortbool = this.isSorted = false;
    this.followup_list.set(this.filter?.(this.followup_list1) ?? this.followup_list1);
  }

  private complaint_summary(): void {
    const { SUBADMINYN: subadmin, SUBUSERS: subusers } = this.user;
    const text = pairs({ subadmin, subusers, ...this.range });
    this.counting?.unsubscribe();
    this.counting = this.user.p_service<FollowupCounts | null>('complaint_summary_followup.php', text).subscribe({
      next: counts => (this.counts = { ...this.counts, ...counts }),
      // The request for the list shows the error.
      error: () => undefined,
    });
  }

  // Choosing what is listed

  protected chooseTab(type: ListType): void {
    if (!type) {
      this.choose('TODAY');
      this.filter_val = '';
    }
    this.load(type);
  }

  protected callFunc([preset, label]: [Preset, string]): void {
    this.filter_val = label;
    this.choose(preset);
    this.load();
  }

  private choose(preset: Preset): void {
    this.preset = preset;
    this.range = rangeOf(preset);
  }

  protected openCalendar(end: 'fdt' | 'tdt', day: string): void {
    this.pick({ ...this.range, [end]: day });
  }

  protected async presentPopover(event: Event): Promise<void> {
    const range = await this.pickers.days(event, this.range.fdt, this.range.tdt);
    if (range) this.pick({ fdt: range.from, tdt: range.to });
  }

  private pick(range: typeof this.range): void {
    this.preset = undefined;
    this.filter_val = '';
    this.range = range;
    this.load();
  }

  protected refresh_followup(): void {
    this.filter_val = '';
    this.load();
  }

  protected sort(ascending = !this.sortbool): void {
    this.sortbool = ascending;
    this.isSorted = true;
    this.followup_list.update(rows => this.user.sort_data([...rows], 'FOLLOWDT', 'date', ascending));
  }

  /** Filters the rows by a user. Each filter starts from all rows of the response. */
  protected async filterBy(column: 'USR' | 'ALLOCATE_TO'): Promise<void> {
    const names = this.followup_list1.map(row => ({ NAME: row[column] ?? '' }));
    if (column === 'ALLOCATE_TO') this.user.sort_data(names, 'NAME', 'string', true);
    const picked = await this.pickers.userName(names.map(({ NAME }) => NAME));
    if (picked === undefined) return;
    this.usernm = picked;
    this.filteredBy = column;
    this.filter = rows => rows.filter(row => (row[column] ?? '').toLowerCase() === picked.toLowerCase());
    this.show();
  }

  protected async filterfollowup(): Promise<void> {
    const shared = { followlistfilter: this.followup_list1 };
    const days = await this.overlays.panel<DaysFilterResult>('Filter Followup', undefined, {}, '', shared);
    if (!days) return;
    this.filteredBy = 'CDAYS';
    this.filter = rows => waitedBetween(rows, days);
    this.show();
  }

  /** Expands the collapsed rows, and collapses the expanded ones. */
  protected expand(rows = this.followup_list()): void {
    const expanded = new Set(this.expanded());
    for (const row of rows) if (!expanded.delete(row)) expanded.add(row);
    this.expanded.set(expanded);
  }

  // What a row offers

  protected async modifyTask(task_list: VisitRow): Promise<void> {
    if (await this.pickers.task({ task_list, called_from: 'FOLLOWUP' })) this.refresh();
    else this.loadFailed();
  }

  /** Reloads the list if that failed while a form covered the page: the error was shown in the form, not here. */
  private loadFailed(): void {
    if (this.request.failed) this.again();
  }

  protected async openFollowup(page: 'newfollow-check' | 'editfollowup', list: VisitRow): Promise<void> {
    const result = await this.overlays.modal<unknown>(page, { list });
    if (result && result !== 'CLOSE') return this.refresh();
    // The form may have updated this row with its stored state, so the rows are rendered again.
    this.expanded.update(rows => new Set(rows));
    this.loadFailed();
  }

  /**
   * Reopens a closed follow-up, and notifies others with the remark that the user has entered. What leaders enter is an
   * instruction, so their notification contains the follow-up's earlier remark instead.
   */
  protected async reopen(row: VisitRow): Promise<void> {
    const { user } = this;
    const opened = await this.overlays.panel<Record<'action' | 'followdt' | 'remarks', string>>(
      'OPEN CHECKIN',
      undefined,
      {},
      '',
      { dx_list: { ...row } },
    );
    if (!opened) return;
    this.refresh();
    const leads = user.SUBADMINYN === 'Y' || user.agent_dealer === 'ADMIN';
    const remark = leads ? row.REMARKS : opened.remarks;
    const text = `\n${row.PARTY ?? ''} Lead has been opened by ${user.varUsr}\n${remark ?? ''}`;
    user.gettelegram('TELEGRAM CHATID').subscribe({
      next: answer => tellChats(user, answer['TELEGRAM_USR'] ?? [], text),
      // A notification that fails is ignored.
      error: () => undefined,
    });
  }

  protected openchatbox(row: VisitRow): void {
    this.user.chat_comp_id = row;
    void this.user.navCtrl.navigateForward('/chat');
  }

  protected complaint_pdf(row: VisitRow): void {
    this.user.p_complaintPdf(JSON.stringify(row));
  }
}
