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

/** The working day on the form of the visits. Its marks take the form's place, and a visit that stood there comes back. */
@Directive()
export abstract class CheckinDay extends CheckinFields {
  protected readonly dayEnd = inject(DayEnd);
  protected readonly saving = inject(CheckinSaving);
  protected readonly marks = inject(MarkDay);
  private readonly visits = inject(OpenVisits);
  protected readonly destroyed = inject(DestroyRef);

  /** Waits until the day is marked. */
  protected visit?: HeldVisit;

  protected abstract readonly saveVisit: () => Promise<void>;
  /** The record is saved. */
  protected abstract leave(toDay: boolean): Promise<void>;

  protected async attendance(): Promise<void> {
    const isHere = staysHere();
    if (this.day.isOutdated || this.day.unknown) await this.day.checkattd();
    // The question would lie over another page, or over this one that was opened anew.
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
    // What is recorded next belongs to another day.
    this.marks.key.renew();
    this.saving.key.renew();
    await this.dayEnd.end();
  }

  /** Where nothing else is asked for, the choice is all that it takes. */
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

  /** Fills in the day's own party, which nobody can change. */
  protected async setparty(action: DayAction, atOnce = false, leave = { from: '', to: '' }): Promise<void> {
    const { entry } = this;
    const isVisit = !isOfDay(entry.action) && (entry.party || this.unsaved.isEntered(entry));
    if (isVisit) this.visit = { entry, filled: this.unsaved.filled };
    this.begin(emptyEntry());
    this.fill({ action, calltype: entry.calltype, leave_from: leave.from, leave_to: leave.to });
    const day = this.entry;
    const party = await this.party.base(action);
    // On a slow line its user may have gone on to a visit, or marked the day once more.
    if (day !== this.entry) return;
    if (!party) return this.visit && this.showVisit();
    const { made, ...found } = party;
    this.fill({ ...found, followdt: today(), remark: this.marks.remark(action), alldisable: true });
    if (atOnce && !made) await this.saveVisit();
  }

  /** From the day's mark back to the visit that waits, or to an empty one. */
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
    // It names the moment, and the form may stand open for long.
    this.unsaved.renew(entry, { remark: this.marks.remark(entry.action as DayAction) });
    const wrong = !live && isStart && (await this.meterRefusal());
    if (wrong) return this.refuse(['meter', wrong]);
    const saved = await this.saving.mark(entry, this.saveVisit);
    // Another device may have begun the day, or an attempt whose answer was lost.
    if (!saved) return isStart && this.day.begun ? this.showVisit() : undefined;
    if (!live) void this.lists.tellMissingChats();
    if (this.visit) return this.showVisit();
    const staysOpen = live ? saved !== 'UPLOADED' && user.current_party === 'Y' : isStart;
    await this.leave(!staysOpen);
  }

  /** Without a network only the device can tell. */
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
