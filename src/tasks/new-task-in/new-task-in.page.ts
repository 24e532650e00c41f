import { afterNextRender, Component, ElementRef, inject, Injector, OnDestroy, OnInit } from '@angular/core';
import type { ViewDidEnter, ViewDidLeave } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { IonPopover } from '@ionic/angular/ion-popover';
import { NavController } from '@ionic/angular/nav-controller';
import { hourLabel, inputDate, readDate } from '../../platform/dates';
import { idle } from '../../platform/idle';
import { toInitialCap } from '../../platform/text';
import { onNewDay } from '../../platform/today';
import { ReminderRow, VisitRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { IconComponent } from '../../shared/controls/icon.component';
import { LoadingComponent } from '../../shared/loading/loading.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { Overlays } from '../../shared/picker/overlays.service';
import { Pickers } from '../../shared/picker/pickers.service';
import { ReminderLists } from '../../shared/reminders/reminder-lists';
import { SearchFieldComponent } from '../../shared/search-field/search-field.component';
import { HourTaskCell } from '../../shared/task/task-list';
import { VersionCheck } from '../../shared/login/version-check';
import { TaskMode, taskRow } from '../hour-task';
import { AllTasks } from './all-tasks';
import { DayGridComponent } from './day-grid/day-grid.component';
import { DayTasks } from './day-tasks';
import { HomeHeaderComponent } from './header/home-header.component';
import { KeptLists } from './kept-lists';
import { StartUp } from './start-up';
import { TaskListComponent } from './task-list/task-list.component';
import { TaskView } from './task-view';

const minute = 60_000;
/** Without `apk_hardcversion`, since installed apps are offered their update only on the dashboard. */
const installed = { showverno: '27.07.24:1' };

/** The landing page: the tasks of one day by the hour, or all tasks in a list. */
@Component({
  selector: 'app-new-task-in',
  templateUrl: './new-task-in.page.html',
  styleUrl: './new-task-in.page.scss',
  imports: [
    DayGridComponent,
    HomeHeaderComponent,
    IconComponent,
    IonContent,
    IonPopover,
    LoadingComponent,
    NetworkBannerComponent,
    SearchFieldComponent,
    TaskListComponent,
  ],
  providers: [TaskView, DayTasks, AllTasks, KeptLists, StartUp],
  host: { '(document:visibilitychange)': 'onShown()' },
})
export class NewTaskInPage implements OnInit, ViewDidEnter, ViewDidLeave, OnDestroy {
  protected readonly user = inject(UserService);
  protected readonly view = inject(TaskView);
  protected readonly day = inject(DayTasks);
  protected readonly all = inject(AllTasks);
  protected readonly reminders = new ReminderLists(this.user);
  private readonly lists = inject(KeptLists);
  private readonly startUp = inject(StartUp);
  private readonly version = inject(VersionCheck);
  private readonly overlays = inject(Overlays);
  private readonly pickers = inject(Pickers);
  private readonly nav = inject(NavController);
  private readonly injector = inject(Injector);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly inputDate = inputDate;
  protected readonly toInitialCap = toInitialCap;
  protected readonly modes: [mode: TaskMode, name: string, code: string][] = [
    ['MY TASK', '* My Task ', 'MT'],
    ['MY ALLOCATIONS', '* My Allocations', 'MA'],
    ['MY CC', '* My CC', 'CC'],
  ];
  private readonly checks = setInterval(() => this.refreshScreen(), minute);

  constructor() {
    onNewDay(() => this.refreshScreen());
  }

  ngOnInit(): void {
    this.reload();
    // The reminders are loaded when the browser is idle, so that they don't delay the tasks.
    void idle().then(() => this.reminders.getAllReminders());
  }

  async ionViewDidEnter(): Promise<void> {
    this.view.stopRefresh = false;
    void this.view.readPictures();
    if (this.user.refresh_newtask === 'Y') {
      this.user.refresh_newtask = '';
      this.refresh_click();
    }
    if ((await this.startUp.enter()) || this.version.waits) await this.version.getversion(installed);
  }

  ionViewDidLeave(): void {
    this.view.stopRefresh = true;
  }

  ngOnDestroy(): void {
    clearInterval(this.checks);
  }

  // Refreshing

  /**
   * Reloads once a minute, unless refreshing is paused, the app is hidden, or the rows were loaded within the same
   * minute.
   */
  private refreshScreen(): void {
    if (document.hidden) return;
    const last = Math.floor((this.view.refreshedAt?.getTime() ?? 0) / minute);
    const isDue = Math.floor(Date.now() / minute) !== last;
    if (!isDue || this.view.stopRefresh || this.all.searchTerm() || this.view.refreshing) return;
    this.reload(true);
    this.lists.load(true);
    if (this.reminders.isMissing) this.reminders.getAllReminders();
  }

  /**
   * Refreshes when the app becomes visible again: phones stop its timers in the background, and colleagues may have set
   * reminders.
   */
  protected onShown(): void {
    if (document.hidden || this.view.stopRefresh) return;
    this.reminders.getAllReminders();
    this.refreshScreen();
  }

  protected reload(byItself = false): void {
    if (this.view.selectedFilter === 'DAY') this.day.php_service(this.view.mode, byItself);
    else this.all.onSelect(this.view.mode, undefined, byItself);
  }

  /** Handles a tap on "Last Refreshed". On a phone it doesn't reload the reminders. */
  protected refreshAll(): void {
    this.lists.outdate();
    if (this.user.varplatform === 'core') return this.refresh_click();
    this.reload();
    this.lists.load();
  }

  /** Reloads the view, the reminders, and the lists that failed to load before. */
  protected refresh_click(): void {
    if (this.view.selectedFilter === 'ALL' && !this.all.isToggleOn) this.all.onSelect1(this.view.mode);
    else this.reload();
    this.reminders.getAllReminders();
    this.lists.load();
    this.view.stopRefresh = false;
  }

  // Choosing what is shown

  protected chooseMode(mode: TaskMode): void {
    if (this.view.selectedFilter === 'DAY') return this.day.php_service(mode);
    this.all.search('');
    this.all.onSelect(mode, 'N');
    this.focusSearch();
  }

  protected filterTasks(filter: string): void {
    this.view.selectedFilter = filter === 'ALL' ? 'ALL' : 'DAY';
    this.all.search('');
    if (filter === 'ALL') this.focusSearch();
    else this.all.isToggleOn = false;
    this.reload();
  }

  /** Waits until the search field is rendered, and until the closing menu has restored the focus to its button. */
  private focusSearch(): void {
    const focus = (): void => this.element.querySelector<HTMLElement>('input[type="search"]')?.focus();
    afterNextRender(() => setTimeout(focus, 100), { injector: this.injector });
  }

  /**
   * Browsers are slow to create a date field, so this text field becomes one only when the user wants to pick a day.
   */
  protected pickDay(field: HTMLInputElement): void {
    field.type = 'date';
    // Safari opens the date picker only for the focused field.
    field.focus();
    field.showPicker();
  }

  protected onSelected(value: string): void {
    if (value) this.day.onSelected(readDate(value));
  }

  /**
   * Switches between all hours and those with tasks. The list of all hours is scrolled to the first task, past the
   * empty hours of the night.
   */
  protected toggleSavedRows(): void {
    this.day.toggleSavedRows();
    const first = this.day.hours.indexOf(this.day.filteredRows[0] ?? '9 AM');
    if (!this.day.showSavedOnly) setTimeout(() => this.element.querySelectorAll('.hour')[first]?.scrollIntoView());
  }

  protected onToggleChange(on: boolean): void {
    this.all.onToggleChange(on);
    if (!on) this.refresh_click();
  }

  // New tasks

  protected create_now(): void {
    void this.selectRow_AmPm(hourLabel(new Date()));
  }

  protected async selectRow_AmPm(currentHour: string): Promise<void> {
    this.view.stopRefresh = true;
    const { datemon } = this.day;
    const saved = await this.pickers.task({ datemon, currentHour, called_from: 'MAIN_TASK' });
    this.view.stopRefresh = false;
    if (!saved?.tasks_grid) return;
    this.reload();
    if (inputDate(saved.tasks_grid.followdt) === inputDate(this.day.today)) await this.openNewChat(saved.tasks_grid);
  }

  /** Waits a second first, because the server doesn't find a new task's chat immediately. */
  private async openNewChat(cell: HourTaskCell): Promise<void> {
    const loading = await this.user.showLoading();
    await new Promise(done => setTimeout(done, 1000));
    await this.openchat(taskRow(cell)).finally(() => void loading.dismiss());
  }

  // Opening other pages

  protected openchatbox(cell: HourTaskCell): void {
    const row = this.day.tasks_grid.find(({ COMPLAINT_NO }) => String(COMPLAINT_NO) === String(cell.tskno));
    void this.openchat(row ?? { COMPLAINT_NO: cell.tskno });
  }

  protected async openchat(task: VisitRow): Promise<void> {
    this.user.ActiveChat = 'YES';
    this.user.chat_comp_id = task;
    await this.nav.navigateForward('/chat');
  }

  protected async openReminder(): Promise<void> {
    this.view.stopRefresh = true;
    const row = await this.overlays.modal<ReminderRow>('reminders', { lists: this.reminders });
    this.view.stopRefresh = false;
    if (row) await this.openchat({ COMPLAINT_NO: row.PERIOD });
  }

  protected async presentPopover(event: Event): Promise<void> {
    if ((await this.overlays.panel('DASHMENU', event)) === 'REMINDERS') await this.openReminder();
  }

  protected openDashboard(): void {
    void this.nav.navigateRoot('/dashboard');
  }

  protected openTaskDash(): void {
    void this.nav.navigateForward('/taskdash');
  }
}
