import { inject, Injectable } from '@angular/core';
import { AlertController } from '@ionic/angular';
import { firstValueFrom, Observable } from 'rxjs';
import { filled } from '../platform/form';
import { SaveReply } from '../session/rows';
import { UserService } from '../session/user/user.service';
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
  private readonly alerts = inject(AlertController);
  private readonly overlays = inject(Overlays);

  /** `attendancetime` is "MARK" as long as the day hasn't begun. */
  async attendance(attendancetime: string, place: Place): Promise<void> {
    const begun = attendancetime !== 'MARK';
    const alert = await this.alerts.create({
      header: 'What do you want to mark?',
      message: begun ? `Attendance marked at ${attendancetime}` : undefined,
      buttons: [
        begun ? { text: 'End Day', role: 'end' } : { text: 'Start Day', role: 'start' },
        { text: 'Leave', role: 'leave' },
        { text: 'Cancel', role: 'cancel' },
      ],
    });
    await alert.present();
    const { role } = await alert.onDidDismiss();
    if (role === 'start') await this.markattendance(place);
    if (role === 'leave') await this.selectleavedate(place);
    if (role === 'end') await this.user.navCtrl.navigateForward('/checkout', { state: { PARTY: ' Start of Day' } });
  }

  private markattendance({ lat, long }: Place): Promise<void> {
    const here = filled({ curr_latitude: lat, curr_longitude: long });
    return this.mark('Marking Attendance..', this.user.markAttendParty(here));
  }

  private async selectleavedate({ lat, long }: Place): Promise<void> {
    const [leave] = (await this.overlays.panel<LeaveDatesResult>('LEAVE_DATE')) ?? [];
    if (!leave) return;
    const dates = { leave_from: leave.from, leave_to: leave.to };
    const asked = filled({ curr_latitude: lat, curr_longitude: long, ...dates });
    await this.mark('Marking Leave..', this.user.markLeaveParty(asked));
  }

  private async mark(message: string, request: Observable<SaveReply[]>): Promise<void> {
    await this.user.showLoading_msg(message);
    const answers = await firstValueFrom(request).catch(() => undefined);
    await this.user.dismiss();
    if (!answers) return this.user.internetchecker();
    const [answer] = answers;
    this.user.showtoast(answer?.message ?? '');
    if (answer?.status === 'Success') await this.user.navCtrl.navigateForward('/dashboard');
  }
}
