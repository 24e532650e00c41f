import { HttpErrorResponse } from '@angular/common/http';
import { DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { firstValueFrom, Subject, take } from 'rxjs';
import { getFormatDt } from '../../platform/dates';
import { onNewDay } from '../../platform/today';
import { AttendanceState } from '../../session/rows/attendance';
import { Session } from '../../session/session.service';
import { UserService } from '../../session/user/user.service';
import { OpenVisits } from '../visit/open-visits.service';

function isYesterday(moment: string): boolean {
  const now = new Date();
  return getFormatDt(moment) === getFormatDt(new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1));
}

/** A day was marked from a page that its user had left by then. */
const markedElsewhere = new Subject<void>();

/** How far the user's working day is, as the pages show it that mark it. */
@Injectable()
export class WorkingDay {
  private readonly user = inject(UserService);
  private readonly visits = inject(OpenVisits);
  private readonly session = inject(Session);
  private readonly destroyed = inject(DestroyRef);

  /**
   * "Wait.." until it is known, "MARK" while no day is open, "ERROR" when none may be, else the time of its start: "8:00 PM
   * yesterday" where that was before midnight.
   */
  attendancetime = 'Wait..';
  attendancedatetime = '';
  /** When today's last day ended. */
  out_attendancetime = '';
  startday_detail = false;
  /** The service couldn't be asked. */
  unknown = false;
  /** What a device shows that was never synchronised. */
  protected readonly unsynced: string = 'MARK';
  private checks = 0;
  private knownOn = '';

  constructor() {
    onNewDay(() => void this.checkattd());
    markedElsewhere.pipe(takeUntilDestroyed()).subscribe(() => void this.checkattd());
  }

  get begun(): boolean {
    return !['Wait..', 'MARK', 'ERROR'].includes(this.attendancetime);
  }

  /** Whether nothing but a day's start or a leave can be saved. */
  get closed(): boolean {
    return ['MARK', 'ERROR'].includes(this.attendancetime);
  }

  /** What is known is yesterday's: phones keep a page open overnight. */
  get isOutdated(): boolean {
    return !!this.knownOn && this.knownOn !== getFormatDt(Date.now());
  }

  /** Reads the state again. The newest check counts, since only it knows of the last mark. */
  async checkattd(): Promise<void> {
    if (this.destroyed.destroyed) return markedElsewhere.next();
    const check = ++this.checks;
    const live = this.user.live_offline === 'LIVE';
    this.startday_detail = true;
    let isExpired = false;
    const state = await (live ? firstValueFrom(this.user.checkattend()) : this.visits.day()).catch(
      (failure: unknown) => {
        isExpired = failure instanceof HttpErrorResponse && failure.status === 401;
      },
    );
    if (check !== this.checks) return;
    this.startday_detail = false;
    if (state) this.set_checkattend(state);
    else if (!live) this.attendancetime = this.unsynced;
    else {
      if (isExpired) this.askAfterLogin();
      else this.user.showtoast('Please check your internet Connection');
      this.attendancetime = 'ERROR';
      this.unknown = true;
    }
  }

  /** The app logs in again by itself. */
  private askAfterLogin(): void {
    const reloaded = this.session.reloaded.pipe(take(1), takeUntilDestroyed(this.destroyed));
    reloaded.subscribe(() => void this.checkattd());
  }

  set_checkattend(state: AttendanceState): void {
    const { status, message = '', time = '', datetime = '', DETAIL } = state;
    if (this.user.transport_attendance_checkin === 'Y' && DETAIL) this.user.transport_login_detail = [DETAIL];
    if (!status) return;
    this.unknown = false;
    this.knownOn = getFormatDt(Date.now());
    this.attendancedatetime = status === 'Error' ? datetime : '';
    this.out_attendancetime = status !== 'Error' && message === 'Mark New Attendance' ? time : '';
    if (status === 'Error2') this.user.showtoast(message);
    // Whoever forgot to end the last day has to end it now, and learns by this which one is meant.
    const day = isYesterday(datetime) ? ' yesterday' : '';
    this.attendancetime = { Error: time ? time + day : 'Marked', Error2: 'ERROR' }[status] ?? 'MARK';
  }
}
