import { inject, Injectable } from '@angular/core';
import { dayForm, generateHours, getday, inputDate, longForm, wireDay } from '../../platform/dates';
import { VisitRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { HourTaskCell } from '../../shared/task/task-list';
import { belongsTo, tasksByHour } from '../hour-task';
import { TaskView } from './task-view';

/** One day's tasks in its 24 hours. */
@Injectable()
export class DayTasks {
  private readonly user = inject(UserService);
  private readonly view = inject(TaskView);

  readonly hours = generateHours();
  /** The shown day, whatever the time. */
  today = new Date();
  /** What was today when the shown day was asked for. */
  private calendarDay = inputDate(this.today);
  tasks: Record<string, HourTaskCell[]> = {};
  tasks_grid: VisitRow[] = [];
  /** Only the hours that hold tasks are listed. */
  showSavedOnly = false;
  private load_first = true;

  get datemon(): string {
    return longForm(this.today);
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
    if (!navigator.onLine) return false;
    const now = new Date();
    const isNewDay = inputDate(this.today) === this.calendarDay && inputDate(now) !== this.calendarDay;
    if (isNewDay) this.today = now;
    this.calendarDay = inputDate(now);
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
    this.calendarDay = inputDate(new Date());
    this.php_service();
  }

  toggleSavedRows(): void {
    this.showSavedOnly = !this.showSavedOnly;
    if (this.showSavedOnly && !this.filteredRows.length) this.user.showtoast('No Tasks found.');
  }

  /** Shows a task of this day that was just saved, without waiting for the next load. */
  place(hour: string, cell: HourTaskCell): void {
    if (belongsTo(this.view.mode, cell, this.user.varUsr)) (this.tasks[hour] ??= []).push(cell);
  }
}
