import { Injectable, OnDestroy } from '@angular/core';
import { getFormatDt, readDate, time12, two } from '../../platform/dates';
import { AttendanceState } from '../../session/rows/attendance';
import { WorkingDay } from '../../shared/attendance/working-day';

/** So long nobody can mark the next thing: a second tap must not end a day that has just begun. */
const pause = 10_000;
const hour = 3_600_000;

/** The working day with the pause of its tile, and with the reason where it may not be marked. */
@Injectable()
export class DayState extends WorkingDay implements OnDestroy {
  protected override readonly unsynced = 'Wait..';
  /** From the first moment on: a tap before the first answer isn't told to synchronise. */
  override startday_detail = true;
  att_error_msg = '';
  /** The end of the pause after a mark; empty when none runs. */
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
    // The service's clock may be ahead of the device's. Whoever works at night began last evening.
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
