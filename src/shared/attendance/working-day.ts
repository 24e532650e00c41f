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

/** Emits when a mark was saved for a page that the user has left meanwhile, so that the open page checks again. */
const markedElsewhere = new Subject<void>();

/** The state of the user's working day, for the pages that show and mark it. */
@Injectable()
export class WorkingDay {
  private readonly user = inject(UserService);
  private readonly visits = inject(OpenVisits);
  private readonly session = inject(Session);
  private readonly destroyed = inject(DestroyRef);

  /**
   * "Wait.." until the state is known, "MARK" if no day is running, "ERROR" if none may be started or the state can't
   * be loaded, else the start time of the running day: "8:00 PM", or "8:00 PM yesterday" if that was before midnight.
   */
  attendancetime = 'Wait..';
  attendancedatetime = '';
  /** The time at which the user last ended a day today. */
  out_attendancetime = '';
  startday_detail = false;
  /** True if the server couldn't be reached. */
  unknown = false;
  /** The offline value of `attendancetime` on a device that was never synchronised. */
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

  /**
   * Whether a day has to be started first: until then, only that or a leave can be saved. Also true after a failed
   * check, so look at `unknown`, too.
   */
  get closed(): boolean {
    return ['MARK', 'ERROR'].includes(this.attendancetime);
  }

  /** Whether the known state is from an earlier date, since phones keep a page open overnight. */
  get isOutdated(): boolean {
    return !!this.knownOn && this.knownOn !== getFormatDt(Date.now());
  }

  /** Reads the state again. Of overlapping checks the newest one counts, as the others may not know the last mark. */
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

  /** Checks again once the app has renewed an expired login, which it does by itself. */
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
    // Users who forgot to end yesterday's day have to end it now. This tells them which day is meant.
    const day = isYesterday(datetime) ? ' yesterday' : '';
    this.attendancetime = { Error: time ? time + day : 'Marked', Error2: 'ERROR' }[status] ?? 'MARK';
  }
}
