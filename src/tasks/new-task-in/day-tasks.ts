import { inject, Injectable } from '@angular/core';
import { dayForm, generateHours, getday, getFormatDt, longForm, readDate, wireDay } from '../../platform/dates';
import { today } from '../../platform/today';
import { VisitRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { HourTaskCell } from '../../shared/task/task-list';
import { tasksByHour } from '../hour-task';
import { TaskView } from './task-view';

/** The tasks of one day, grouped by hour. */
@Injectable()
export class DayTasks {
  private readonly user = inject(UserService);
  private readonly view = inject(TaskView);

  readonly hours = generateHours();
  /** The day that is shown. Its time of day has no meaning. */
  today = new Date();
  /** Whether the user has chosen a day other than today. Then the view stays on it after midnight. */
  private isChosen = false;
  tasks: Record<string, HourTaskCell[]> = {};
  tasks_grid: VisitRow[] = [];
  /** Whether only hours with tasks are listed. */
  showSavedOnly = false;
  private load_first = true;

  /** The date for a new task, if the user has chosen a day other than today. */
  get datemon(): string | undefined {
    return this.isChosen ? longForm(this.today) : undefined;
  }
  get dayOfWeek(): string {
    return getday(this.today);
  }
  get dayOfMonth(): string {
    return dayForm(this.today).slice(0, 2);
  }
  get monthAndYear(): string {
    return dayForm(this.today).slice(3);
  }
  get filteredRows(): string[] {
    return this.hours.filter(hour => this.tasks[hour]?.length);
  }

  php_service(mode = this.view.mode, byItself = false): void {
    this.view.mode = mode;
    const isNewDay = this.followCalendar();
    const asked = { dt: wireDay(this.today), mode };
    this.view.load<{ TASKS: VisitRow[] }>(
      'new_task_detail.php',
      asked,
      ({ TASKS }) => this.show(TASKS ?? []),
      byItself && !isNewDay,
    );
  }

  /** Moves on to the new day if the page was left open overnight on today's tasks. Returns whether it did. */
  private followCalendar(): boolean {
    // Offline the new day's tasks can't be loaded, so yesterday's tasks stay.
    const isNewDay = !this.isChosen && navigator.onLine && getFormatDt(this.today) !== today();
    if (isNewDay) this.today = readDate(today());
    return isNewDay;
  }

  private show(rows: VisitRow[]): void {
    this.tasks = tasksByHour(rows);
    if (!rows.length) return;
    this.tasks_grid = rows;
    if (this.load_first) this.showSavedOnly = true;
    this.load_first = false;
  }

  onSelected(day: Date): void {
    this.today = day;
    this.isChosen = getFormatDt(day) !== today();
    this.php_service();
  }

  toggleSavedRows(): void {
    this.showSavedOnly = !this.showSavedOnly;
    if (this.showSavedOnly && !this.filteredRows.length) this.user.showtoast('No Tasks found.');
  }
}
