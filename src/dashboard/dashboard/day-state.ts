import { Injectable, OnDestroy } from '@angular/core';
import { getFormatDt, readDate, time12, two } from '../../platform/dates';
import { AttendanceState } from '../../session/rows/attendance';
import { WorkingDay } from '../../shared/attendance/working-day';

/** The milliseconds for which a mark disables the tile, so that a second tap doesn't end a day that has just begun. */
const pause = 10_000;
const hour = 3_600_000;

/** The working day, with the pause after each mark and the reason why no day may be started. */
@Injectable()
export class DayState extends WorkingDay implements OnDestroy {
  protected override readonly unsynced = 'Wait..';
  /** True from the start: until the first check is done, a tap must not ask the user to synchronise. */
  override startday_detail = true;
  att_error_msg = '';
  /** The time at which the pause after a mark ends; empty if there is none. */
  resume_time = '';
  private timer?: ReturnType<typeof setTimeout>;

  override async checkattd(): Promise<void> {
    this.att_error_msg = '';
    await super.checkattd();
  }

  override set_checkattend(state: AttendanceState): void {
    super.set_checkattend(state);
    if (state.status === 'Error2') this.att_error_msg = state.message ?? '';
    if (this.begun || this.out_attendancetime) this.update_time(state.time ?? '');
  }

  private update_time(time: string): void {
    clearTimeout(this.timer);
    const told = readDate(`${getFormatDt(Date.now())} ${time}`).getTime();
    // The server's clock may be a little ahead. A time far ahead is from yesterday evening, when somebody who works at
    // night began the day: then there is no pause.
    const marked = told - Date.now() > hour ? 0 : Math.min(told, Date.now());
    const end = new Date(marked + pause);
    const left = end.getTime() - Date.now();
    this.resume_time = left > 0 ? time12(end).replace(' ', `:${two(end.getSeconds())} `) : '';
    if (left > 0) this.timer = setTimeout(() => (this.resume_time = ''), left);
  }

  ngOnDestroy(): void {
    clearTimeout(this.timer);
  }
}
