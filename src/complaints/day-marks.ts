import { inject, Injectable } from '@angular/core';
import { firstValueFrom, Observable } from 'rxjs';
import { getFormatDt } from '../platform/dates';
import { filled } from '../platform/form';
import { SaveReply } from '../session/rows';
import { SaveKey } from '../session/save-key';
import { UserService } from '../session/user/user.service';
import { askDay } from '../shared/attendance/day-question';
import { Overlays } from '../shared/overlays.service';
import type { LeaveDatesResult } from '../shared/popover/dates/leave-dates.component';

interface Place {
  lat?: number;
  long?: number;
}

/** Start, end and leave of the working day, marked without a visit. */
@Injectable()
export class DayMarks {
  private readonly user = inject(UserService);
  private readonly overlays = inject(Overlays);
  private readonly key = new SaveKey();

  /** `attendancetime` is "MARK" as long as the day hasn't begun. */
  async attendance(attendancetime: string, place: Place): Promise<void> {
    const choice = await askDay(this.user, { begun: attendancetime === 'MARK' ? '' : attendancetime, ended: '' });
    if (choice === 'START') await this.markattendance(place);
    if (choice === 'LEAVE') await this.selectleavedate(place);
    if (choice !== 'END') return;
    // The next start is another one, also on the same day.
    this.key.renew();
    await this.user.navCtrl.navigateForward('/checkout', { state: { PARTY: ' Start of Day' } });
  }

  private markattendance({ lat, long }: Place): Promise<void> {
    const here = filled({ curr_latitude: lat, curr_longitude: long });
    const key = this.key.pairFor('ATTENDANCE', getFormatDt(Date.now()));
    return this.mark('Marking Attendance..', this.user.markAttendParty(here + key));
  }

  private async selectleavedate({ lat, long }: Place): Promise<void> {
    const [leave] = (await this.overlays.panel<LeaveDatesResult>('LEAVE_DATE')) ?? [];
    if (!leave) return;
    const dates = { leave_from: leave.from, leave_to: leave.to };
    const asked = filled({ curr_latitude: lat, curr_longitude: long, ...dates });
    const key = this.key.pairFor('ON LEAVE', leave.from, leave.to);
    await this.mark('Marking Leave..', this.user.markLeaveParty(asked + key));
  }

  private async mark(message: string, request: Observable<SaveReply[]>): Promise<void> {
    const { pathname } = location;
    await this.user.showLoading_msg(message);
    const answers = await firstValueFrom(request).catch(() => undefined);
    await this.user.dismiss();
    if (!answers) return this.user.internetchecker();
    const [answer] = answers;
    this.user.showtoast(answer?.message ?? '');
    if (answer?.status !== 'Success') return;
    this.key.renew();
    // The user may have opened another page meanwhile.
    if (pathname === location.pathname) await this.user.navCtrl.navigateForward('/dashboard');
  }
}
