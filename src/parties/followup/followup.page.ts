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
/** Due in the range, due earlier, pending or closed: the service's own codes. */
type ListType = '' | 'R' | 'E' | 'C';

/** What has to be followed up in a range of dates. */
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
  /** A range that was chosen by its name goes on with the days; one that was picked stays. */
  private preset?: Preset = 'TODAY';
  protected range = rangeOf('TODAY');
  protected listType: ListType = '';
  /** The preset range that was chosen last. */
  protected filter_val = '';
  /** All rows of the last answer, and those that are shown of them. */
  protected followup_list1: VisitRow[] = [];
  protected readonly followup_list = signal<VisitRow[]>([]);
  protected readonly expanded = signal<ReadonlySet<VisitRow>>(new Set());
  protected sortbool = false;
  /** Like a filter, a sorting that is chosen while the rows are read anew holds for the new ones, too. */
  private isSorted = false;
  /** The filter in force, and the name that it asks for. */
  protected filteredBy: '' | 'USR' | 'ALLOCATE_TO' | 'CDAYS' = '';
  protected usernm = '';
  /** What it keeps of the rows. One that is chosen while they are read anew holds for the new ones, too. */
  private filter?: (rows: VisitRow[]) => VisitRow[];
  protected hasAnswer = false;
  /** The list that is shown is read anew: it stays, so that its user finds his place in it again. */
  protected isRefreshed = false;

  protected counts: FollowupCounts = {};
  private counting?: Subscription;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.counting?.unsubscribe());
    onNewDay(() => this.newDay());
    this.user.showmenu = false;
    this.user.windowheight = 246;
  }

  /** Also on the way back from a chat, which may have changed the row. */
  ionViewWillEnter(): void {
    this.refresh();
  }

  ionViewWillLeave(): void {
    this.user.calledfrom = '';
  }

  /** Under a chat the list waits until it is shown again. */
  private newDay(): void {
    if (!this.preset) return;
    this.choose(this.preset);
    if (isShown('followup')) this.load(this.listType);
  }

  // Loading

  protected get hasTabs(): boolean {
    return !['DORVIK', 'MARKETING', 'TASK'].includes(this.user.app_type);
  }

  /** Until they are counted nobody may take them for none. */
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

  /** "Today" names the range, and not only the kind of list. */
  protected isChosen(type: ListType): boolean {
    const today = rangeOf('TODAY').fdt;
    return type === this.listType && (!!type || (this.range.fdt === today && this.range.tdt === today));
  }

  private refresh(): void {
    this.load('', !this.listType && !!this.followup_list().length);
  }

  protected load(type: ListType = '', isRefreshed = false): void {
    this.isRefreshed = isRefreshed;
    // Among other rows nobody finds his place again.
    if (!isRefreshed) {
      this.filter = undefined;
      this.isSorted = false;
    }
    this.listType = type;
    // A leader's follow-ups are those of the whole team.
    const team = defer(() => this.afterLogin.knowsTeam(this.again));
    this.request.ask(team.pipe(switchMap(() => this.followups())), reply => this.take(reply));
  }

  private followups(): Observable<FollowupReply> {
    if (!['DORVIK', 'MARKETING'].includes(this.user.app_type)) this.complaint_summary();
    return this.user.followup(this.range.fdt, this.range.tdt, this.listType);
  }

  /** With the counts, which had failed as well. */
  private readonly again = (): void => this.load(this.listType, this.isRefreshed);

  private take(answer: FollowupReply): void {
    this.hasAnswer = true;
    if (Array.isArray(answer)) return this.user.showtoast(answer[0]?.message ?? '');
    if (answer.STATUS !== 'success') return this.user.showtoast(answer.MESSAGE ?? '');
    this.followup_list1 = answer.DATA ?? [];
    // What it kept may all be done.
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
      // The list tells of the failure.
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

  /** Each filter begins with all rows of the answer. */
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

  /** Turns each row: what is open closes. */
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

  /** The list of a new day that did not come while a form lay over it: the banner told that form, not this page. */
  private loadFailed(): void {
    if (this.request.failed) this.again();
  }

  protected async openFollowup(page: 'newfollow-check' | 'editfollowup', list: VisitRow): Promise<void> {
    const result = await this.overlays.modal<unknown>(page, { list });
    if (result && result !== 'CLOSE') return this.refresh();
    // The form may have found it changed.
    this.expanded.update(rows => new Set(rows));
    this.loadFailed();
  }

  /** Opens a closed follow-up again. Where a leader does, his remark is an instruction, and the news names the task. */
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
      // A notice holds nobody up.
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
