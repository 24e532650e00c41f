import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { staysHere } from '../../platform/windows';
import { PartyRow } from '../../session/rows';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { baseName, DayAction } from '../../shared/attendance/base-party';
import { DayEnd } from '../../shared/attendance/day-end';
import { askDay } from '../../shared/attendance/day-question';
import { MarkDay } from '../../shared/attendance/mark-day';
import { Period } from '../../shared/report/periods';
import { Overlays } from '../../shared/picker/overlays.service';
import { noLocation, outOfRange, PartyPosition } from '../../shared/party/party-position';
import { LeaveDatesResult } from '../../shared/popover/dates/leave-dates.component';
import { DayState } from './day-state';
import { DashboardStart } from './start-up';

/** Marks the start or the end of the working day, or a leave, from the dashboard. */
@Injectable()
export class DayMarks {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly place = inject(PartyPosition);
  private readonly overlays = inject(Overlays);
  private readonly nav = inject(NavController);
  private readonly day = inject(DayState);
  private readonly dayEnd = inject(DayEnd);
  private readonly marks = inject(MarkDay);
  private readonly start = inject(DashboardStart);
  private saving = false;

  constructor() {
    this.dayEnd.leavesFormsToPages = true;
  }

  /** True while a mark is being saved. */
  get disable_save(): boolean {
    return this.saving || this.dayEnd.saving;
  }

  private get live(): boolean {
    return this.user.live_offline === 'LIVE';
  }

  /** Handles a tap on the Attendance tile. */
  async attendance(): Promise<void> {
    const isHere = staysHere();
    // The state may be from yesterday if a computer slept overnight, or unknown if the last check failed.
    const isOld = this.day.isOutdated || this.day.unknown;
    // A tap during a check is ignored. For offline users, a check is too short to notice, so their tap waits instead.
    if (this.day.startday_detail ? !this.live : isOld) await this.day.checkattd();
    // The user has opened another page meanwhile, which the question would cover.
    if (!isHere()) return;
    const { attendancetime, att_error_msg, out_attendancetime, resume_time, startday_detail, begun } = this.day;
    if (resume_time || startday_detail || this.disable_save) return;
    if (attendancetime === 'Wait..') {
      return this.live ? this.user.showtoast('Please wait for a moment...') : this.leadToSync('Please Sync Data...');
    }
    // The user has already been told that the server couldn't be reached.
    if (this.day.unknown) return;
    if (attendancetime === 'ERROR') return this.user.showtoast(att_error_msg || 'Please do Reload Settings');
    const choice = await askDay(this.user, { begun: begun ? attendancetime : '', ended: out_attendancetime });
    if (choice === 'START') await this.mark('ATTENDANCE');
    if (choice === 'LEAVE') await this.selectleavedate();
    if (choice === 'END') {
      // The next start of a day is a new record, even on the same date.
      this.marks.key.renew();
      await this.dayEnd.end();
    }
  }

  /** Opens the Sync Data page together with the message, since new users don't know where to synchronise. */
  async leadToSync(wish: string): Promise<void> {
    this.user.showtoast(wish);
    await this.nav.navigateForward('/syncdata');
  }

  private async selectleavedate(): Promise<void> {
    const [period] = (await this.overlays.panel<LeaveDatesResult>('LEAVE_DATE')) ?? [];
    if (period) await this.mark('ON LEAVE', period);
  }

  private async mark(action: DayAction, leave?: Period): Promise<void> {
    if (this.disable_save) return;
    this.saving = true;
    try {
      const isHere = staysHere();
      const party = await this.takeBase(action);
      if (!party) return;
      const form = this.formFor(action);
      if (form) {
        // Don't navigate if the user has opened another page meanwhile.
        if (!isHere()) return this.user.showtoast('Your day has not begun yet. Please mark its start again.');
        this.user.ATTENDANCE_DASH = 'Y';
        return void (await this.nav.navigateForward(form));
      }
      // A leave may be marked from home, for example by someone who is ill.
      const tooFar = () => (action === 'ATTENDANCE' ? this.tooFar(party) : '');
      await this.place.bringUpToDate(() => !!tooFar());
      const refusal = tooFar() || this.nowhere();
      if (refusal) return this.place.tellRefusal(refusal);
      await this.marks.save({ action, party, leave, writer: 'DASHBOARD', again: () => this.mark(action, leave) });
    } finally {
      this.saving = false;
    }
  }

  private async takeBase(action: DayAction): Promise<PartyRow | undefined> {
    if (await this.storage.has('PARTYLIST')) {
      return this.marks.base(action, async () => {
        const name = baseName(this.user, action);
        if (!name) return this.marks.standIn();
        // The base party is set but missing in the list, and no other party may replace it, since distances are
        // measured from it. Except for offline users, the list was just reloaded, so only an administrator can help.
        const advice = this.live ? 'ask your administrator to add it' : 'Reload Settings';
        return void this.user.showtoast(`The party ${name} is missing. Please ${advice}.`);
      });
    }
    this.user.showtoast('Please wait for a moment.');
    if (this.live) void this.start.loadParties();
    return undefined;
  }

  /**
   * Returns the page on which the start of the day has to be marked, if it needs a meter reading or, except for offline
   * users, a photo or the transport. Leaves aren't marked there, since these pages would save them as a day's start.
   */
  private formFor(action: DayAction): string {
    const { attendance_checkin_form, shwmeter, nomachine } = this.user;
    if (action !== 'ATTENDANCE') return '';
    if (!this.live) return shwmeter === 'Y' ? '/checkin-offline' : '';
    return [attendance_checkin_form, shwmeter, nomachine].includes('Y') ? '/checkin' : '';
  }

  private tooFar({ ALLOWED_MTR }: PartyRow): string {
    const limited = this.user.filter_gentbl('ALLOWED METER CHECK')[0]?.PRODISC === 'Y';
    const { distancem = 0, location_msg } = this.place;
    const far = limited && !location_msg && Number(ALLOWED_MTR) > 0 && distancem > Number(ALLOWED_MTR);
    return far ? outOfRange : '';
  }

  private nowhere(): string {
    const { allowed_gpssave, allowed_withoutgps } = this.user;
    // Users who may work without GPS need no position.
    const needed = allowed_gpssave === 'Y' && allowed_withoutgps !== 'Y';
    return needed && this.place.got_location !== 'YES' ? noLocation : '';
  }
}
