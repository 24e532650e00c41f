import { inject, Injectable, OnDestroy } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { getFormatDt, readDate, time12, two } from '../../platform/dates';
import { AttendanceState } from '../../session/rows/attendance';
import { UserService } from '../../session/user/user.service';
import { OpenVisits } from '../../shared/open-visits.service';

/** So long nobody can mark the next thing: a second tap must not end a day that has just begun. */
const pause = 10_000;

/** How far the user's working day is, as the Attendance tile shows it. */
@Injectable()
export class DayState implements OnDestroy {
  private readonly user = inject(UserService);
  private readonly visits = inject(OpenVisits);

  /** "MARK" while no day is open, else the time of its start. */
  attendancetime = 'Wait..';
  out_attendancetime = '';
  att_error_msg = '';
  /** The end of the pause after a mark; empty when none runs. */
  resume_time = '';
  startday_detail = false;
  private checks = 0;
  private timer?: ReturnType<typeof setTimeout>;

  get begun(): boolean {
    return !['Wait..', 'MARK', 'ERROR'].includes(this.attendancetime);
  }

  /** Reads the state again. The newest check counts, since only it knows of the last mark. */
  async checkattd(): Promise<void> {
    const check = ++this.checks;
    const live = this.user.live_offline === 'LIVE';
    this.startday_detail = true;
    const state = await (live ? firstValueFrom(this.user.checkattend()) : this.visits.day()).catch(() => undefined);
    if (check !== this.checks) return;
    this.startday_detail = false;
    if (state) return this.apply(state);
    if (!live) return;
    this.user.showtoast('Please check your internet Connection');
    this.attendancetime = 'ERROR';
    this.att_error_msg = '';
  }

  apply(state: AttendanceState): void {
    const { status, message = '', time = '' } = state;
    if (this.user.transport_attendance_checkin === 'Y' && state.DETAIL) {
      this.user.transport_login_detail = [state.DETAIL];
    }
    if (!status) return;
    const ended = status !== 'Error' && message === 'Mark New Attendance';
    this.out_attendancetime = ended ? time : '';
    if (status === 'Error2') {
      this.attendancetime = 'ERROR';
      this.att_error_msg = message;
      this.user.showtoast(message);
    } else {
      this.attendancetime = status === 'Error' ? time || 'Marked' : 'MARK';
      if (status === 'Error' || ended) this.update_time(time);
    }
  }

  private update_time(time: string): void {
    clearTimeout(this.timer);
    // The service's clock may be ahead of the device's.
    const marked = Math.min(readDate(`${getFormatDt(Date.now())} ${time}`).getTime(), Date.now());
    const end = new Date(marked + pause);
    const left = end.getTime() - Date.now();
    this.resume_time = left > 0 ? time12(end).replace(' ', `:${two(end.getSeconds())} `) : '';
    if (left > 0) this.timer = setTimeout(() => (this.resume_time = ''), left);
  }

  ngOnDestroy(): void {
    this.checks++;
    clearTimeout(this.timer);
  }
}
