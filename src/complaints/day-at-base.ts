import { inject, Injectable } from '@angular/core';
import { firstValueFrom, Observable } from 'rxjs';
import { filled } from '../platform/form';
import { today } from '../platform/today';
import { SaveReply } from '../session/rows';
import { SaveKey } from '../session/save-key';
import { UserService } from '../session/user/user.service';
import { askDay } from '../shared/attendance/day-question';
import { PartyPosition } from '../shared/party/party-position';
import { Overlays } from '../shared/picker/overlays.service';
import type { LeaveDatesResult } from '../shared/popover/dates/leave-dates.component';

/**
 * Marks the working day on the complaint page. `MarkDay` saves a visit to the base party, but users who work on
 * complaints have complaints in their list instead of parties. So here the server marks the day, at the company's base.
 */
@Injectable()
export class DayAtBase {
  private readonly user = inject(UserService);
  private readonly overlays = inject(Overlays);
  private readonly place = inject(PartyPosition);
  private readonly key = new SaveKey();

  /** Returns whether a start or a leave was marked. `attendancetime` is "MARK" as long as the day hasn't begun. */
  async attendance(attendancetime: string): Promise<boolean> {
    const choice = await askDay(this.user, { begun: attendancetime === 'MARK' ? '' : attendancetime, ended: '' });
    if (choice === 'START') return this.markattendance();
    if (choice === 'LEAVE') return this.selectleavedate();
    if (choice !== 'END') return false;
    // The next start of a day is a new record, even on the same date.
    this.key.renew();
    await this.user.navCtrl.navigateForward('/checkout', { state: { PARTY: ' Start of Day' } });
    return false;
  }

  private markattendance(): Promise<boolean> {
    const key = this.key.pairFor('ATTENDANCE', today());
    return this.mark('Marking Attendance..', here => this.user.markAttendParty(here + key));
  }

  private async selectleavedate(): Promise<boolean> {
    const [leave] = (await this.overlays.panel<LeaveDatesResult>('LEAVE_DATE')) ?? [];
    if (!leave) return false;
    const dates = filled({ leave_from: leave.from, leave_to: leave.to });
    const key = this.key.pairFor('ON LEAVE', leave.from, leave.to);
    return this.mark('Marking Leave..', here => this.user.markLeaveParty(here + dates + key));
  }

  private async mark(message: string, request: (here: string) => Observable<SaveReply[]>): Promise<boolean> {
    const loading = await this.user.showLoading_msg(message);
    await this.place.bringUpToDate();
    const here = filled({ curr_latitude: this.place.lat, curr_longitude: this.place.long });
    const answers = await firstValueFrom(request(here)).catch(() => undefined);
    await this.user.dismiss(loading);
    if (!answers) this.user.internetchecker();
    else this.user.showtoast(answers[0]?.message ?? '');
    if (answers?.[0]?.status !== 'Success') return false;
    this.key.renew();
    return true;
  }
}
