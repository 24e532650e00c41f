import { inject, Injectable } from '@angular/core';
import { dayForm, generateHours, getday, getFormatDt, longForm, readDate, wireDay } from '../../platform/dates';
import { today } from '../../platform/today';
import { VisitRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { HourTaskCell } from '../../shared/task/task-list';
import { tasksByHour } from '../hour-task';
import { TaskView } from './task-view';

/** One day's tasks in its 24 hours. */
@Injectable()
export class DayTasks {
  private readonly user = inject(UserService);
  private readonly view = inject(TaskView);

  readonly hours = generateHours();
  /** The shown day, whatever the time. */
  today = new Date();
  /** The user has chosen another day than the present one: it stays. */
  private isChosen = false;
  tasks: Record<string, HourTaskCell[]> = {};
  tasks_grid: VisitRow[] = [];
  /** Only the hours that hold tasks are listed. */
  showSavedOnly = false;
  private load_first = true;

  /** The day of a new task, where the user has chosen one. */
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

  /** Who kept the page open overnight on today's tasks sees those of the new day. */
  private followCalendar(): boolean {
    // Yesterday's tasks are better than none.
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
