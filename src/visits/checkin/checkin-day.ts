import { DestroyRef, Directive, inject } from '@angular/core';
import { today } from '../../platform/today';
import { staysHere } from '../../platform/windows';
import { DayAction, isOfDay } from '../../shared/attendance/base-party';
import { DayEnd } from '../../shared/attendance/day-end';
import { askDay } from '../../shared/attendance/day-question';
import { MarkDay } from '../../shared/attendance/mark-day';
import { startRefusal } from '../../shared/attendance/meter-readings';
import type { LeaveDatesResult } from '../../shared/popover/dates/leave-dates.component';
import { OpenVisits } from '../../shared/visit/open-visits.service';
import { emptyEntry } from './checkin-entry';
import { CheckinFields, HeldVisit } from './checkin-fields';
import { CheckinSaving } from './checkin-saving';

/** Marks the working day on the check-in form. A visit that was begun there is set aside and shown again afterwards. */
@Directive()
export abstract class CheckinDay extends CheckinFields {
  protected readonly dayEnd = inject(DayEnd);
  protected readonly saving = inject(CheckinSaving);
  protected readonly marks = inject(MarkDay);
  private readonly visits = inject(OpenVisits);
  protected readonly destroyed = inject(DestroyRef);

  /** The visit that is set aside while the user marks the day. */
  protected visit?: HeldVisit;

  protected abstract readonly saveVisit: () => Promise<void>;
  /** Empties the form after a save. Then leads back to the visit's beat, if any, else to the dashboard if `toDay`. */
  protected abstract leave(toDay: boolean): Promise<void>;

  protected async attendance(): Promise<void> {
    const isHere = staysHere();
    if (this.day.isOutdated || this.day.unknown) await this.day.checkattd();
    // Don't ask if the user has left this page, or opened it anew, while the state was loading.
    if (this.destroyed.destroyed || !isHere()) return;
    const { attendancetime, begun, out_attendancetime } = this.day;
    if (attendancetime === 'Wait..') return this.user.showtoast('Please wait for a moment...');
    if (attendancetime === 'ERROR') {
      this.user.showtoast('Please do Reload Settings');
      return this.day.checkattd();
    }
    const choice = await askDay(this.user, { begun: begun ? attendancetime : '', ended: out_attendancetime });
    if (choice === 'START') await this.startDay();
    if (choice === 'LEAVE') await this.selectleavedate(true);
    if (choice !== 'END') return;
    // With the old keys, the next day's records could overwrite records of this day whose response was lost.
    this.marks.key.renew();
    this.saving.key.renew();
    await this.dayEnd.end();
  }

  /** Starts the day. It is saved at once, unless the company wants a meter reading. */
  private async startDay(): Promise<void> {
    const { shwmeter, attendance_checkin_form, live_offline } = this.user;
    const hasForm = live_offline === 'LIVE' && [shwmeter, attendance_checkin_form].includes('Y');
    if (hasForm) this.ATTENDANCE_DASH = this.user.ATTENDANCE_DASH = 'Y';
    await this.setparty('ATTENDANCE', shwmeter === 'N');
  }

  protected async selectleavedate(atOnce = false): Promise<void> {
    const [period] = (await this.overlays.panel<LeaveDatesResult>('LEAVE_DATE')) ?? [];
    if (!period) return;
    await this.setparty('ON LEAVE', atOnce && this.user.shwmeter === 'N', period);
  }

  /** Turns the form into a mark of the working day, at the user's base party. It can't be changed on the form. */
  protected async setparty(action: DayAction, atOnce = false, leave = { from: '', to: '' }): Promise<void> {
    const { entry } = this;
    const isVisit = !isOfDay(entry.action) && (entry.party || this.unsaved.isEntered(entry));
    if (isVisit) this.visit = { entry, filled: this.unsaved.filled };
    this.begin(emptyEntry());
    this.fill({ action, calltype: entry.calltype, leave_from: leave.from, leave_to: leave.to });
    const day = this.entry;
    const party = await this.party.base(action);
    // While the party was loading, the user may have gone back to a visit, or marked the day again.
    if (day !== this.entry) return;
    if (!party) return this.visit && this.showVisit();
    const { made, ...found } = party;
    this.fill({ ...found, followdt: today(), remark: this.marks.remark(action), alldisable: true });
    if (atOnce && !made) await this.saveVisit();
  }

  /** Replaces the mark of the day by the visit that was set aside, or by an empty one. */
  protected async showVisit(): Promise<void> {
    const { visit } = this;
    this.clear();
    if (!visit) return this.getcurrent_party();
    await this.show(visit);
    this.takeTransport();
  }

  protected async markDay(): Promise<void> {
    const { user, entry } = this;
    const live = user.live_offline === 'LIVE';
    const isStart = entry.action === 'ATTENDANCE';
    // The proposed remark contains the time, and the form may have been open for long.
    this.unsaved.renew(entry, { remark: this.marks.remark(entry.action as DayAction) });
    const wrong = !live && isStart && (await this.meterRefusal());
    if (wrong) return this.refuse(['meter', wrong]);
    const saved = await this.saving.mark(entry, this.saveVisit);
    // The day may have begun already, on another device or by an earlier save whose response was lost.
    if (!saved) return isStart && this.day.begun ? this.showVisit() : undefined;
    if (!live) void this.lists.tellMissingChats();
    if (this.visit) return this.showVisit();
    const staysOpen = live ? saved !== 'UPLOADED' && user.current_party === 'Y' : isStart;
    await this.leave(!staysOpen);
  }

  /** Checks the first meter reading against the days that the device knows, since the server can't be asked offline. */
  private async meterRefusal(): Promise<string> {
    const { mode_transport: vehicle, meter } = this.entry;
    const day = { begun: today(), ended: '', vehicle, first: Number(meter), last: 0 };
    return startRefusal(day, await this.visits.meteredDays());
  }

  protected override clear(): void {
    this.visit = undefined;
    super.clear();
  }
}
