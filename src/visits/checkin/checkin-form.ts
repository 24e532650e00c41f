import { DestroyRef, Directive, inject, OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { NavController } from '@ionic/angular/nav-controller';
import { getdtonly, getFormatDt, gettmonlyAMPM } from '../../platform/dates';
import { chatLink } from '../../platform/phone';
import { openAddress } from '../../platform/windows';
import { SaveKey } from '../../session/save-key';
import { confirmed } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';
import { MayBeLeft } from '../../shared/form/leaving';
import { answerOf } from '../../shared/request/answer';
import { DayAction, isOfDay, isSameParty } from '../../shared/attendance/base-party';
import { DayEnd } from '../../shared/attendance/day-end';
import { askDay } from '../../shared/attendance/day-question';
import { MarkDay } from '../../shared/attendance/mark-day';
import { CurrentParty, openParties } from '../../shared/party/current-party';
import { PhotoTrip } from '../../shared/photo/photo-trip.service';
import type { LeaveDatesResult } from '../../shared/popover/dates/leave-dates.component';
import { refuse } from '../../shared/form/refuse';
import { refusals, sentFollowdt } from './checkin-checks';
import { CheckinEntry, dayAhead, emptyEntry } from './checkin-entry';
import { CheckinFields } from './checkin-fields';
import { CheckinSaving } from './checkin-saving';
import { LeadBell } from './lead-bell';
import { VisitButtons } from './visit-buttons';

/** A visit over which the day is marked. `filled` is what the form itself put into it. */
interface HeldVisit {
  entry: CheckinEntry;
  filled: object;
}

/** What waits while the user is at the camera: the entry, and what other pages handed over for it. */
interface LeftForm extends HeldVisit {
  ATTENDANCE_DASH: string;
  handed: Pick<UserService, 'ATTENDANCE_DASH' | 'beat_sno' | 'beat_vday' | 'calledfrom' | 'varParty'>;
  visit?: HeldVisit;
  /** Attempts whose answers were lost may have gone before. */
  key: SaveKey;
  dayKey: SaveKey;
}

/** Records a visit where the user is, or marks the working day. */
@Directive()
export abstract class CheckinForm extends CheckinFields implements OnInit, ViewWillEnter, ViewWillLeave {
  protected readonly dayEnd = inject(DayEnd);
  protected readonly saving = inject(CheckinSaving);
  protected readonly buttons = inject(VisitButtons);
  protected readonly bell = inject(LeadBell);
  private readonly current = inject(CurrentParty);
  private readonly marks = inject(MarkDay);
  private readonly trip = inject(PhotoTrip);
  private readonly nav = inject(NavController);
  private readonly destroyed = inject(DestroyRef);

  /** The page's own address, and where its open visits are checked out. */
  protected abstract readonly page: string;
  protected abstract readonly checkout: string;
  /** Whether the user can look into the call log here. */
  protected readonly showsCalls: boolean = true;

  protected curdt = '';
  protected disable_save = false;
  protected hide_fetchLoc = false;
  protected paying = false;
  /** Comes back once the day is marked. */
  private visit?: HeldVisit;
  private entered = false;
  private isOpen = false;

  // Starting

  ngOnInit(): void {
    void this.place.getLocation();
    void this.myconstfunc();
    // Right after a login the settings are still on their way.
    this.user
      .getgentbl_info()
      .pipe(takeUntilDestroyed(this.destroyed))
      .subscribe(() => {
        this.lists.load();
        this.preset();
      });
  }

  ionViewWillEnter(): void {
    if (this.entered) void this.comeBack();
    this.entered = this.isOpen = true;
    this.bell.start();
  }

  ionViewWillLeave(): void {
    this.isOpen = false;
    this.bell.stop();
    this.user.captureimage = this.user.varParty = this.user.beat_sno = '';
    // The party page still has to know who sent the user.
    if (this.user.calledfrom !== 'CHECKIN') this.user.calledfrom = '';
  }

  private async myconstfunc(): Promise<void> {
    const { user } = this;
    if (user.calledfrom === 'CHECKIN') user.calledfrom = '';
    this.curdt = `${getdtonly(Date.now())} ${gettmonlyAMPM(new Date())}`;
    this.ATTENDANCE_DASH = user.ATTENDANCE_DASH;
    const handed = this.handed();
    this.lists.load();
    void this.party.load();
    const asked = this.day.checkattd().then(() => this.takeTransport());
    const left = await this.trip.back<LeftForm>(this.page, !!handed.varParty || this.ATTENDANCE_DASH === 'Y');
    if (left) return this.restore(left.form, left.picture);

    this.preset();
    if (this.ATTENDANCE_DASH === 'Y') return this.setparty('ATTENDANCE');
    if (handed.varParty) await this.takeHanded(handed);
    await this.getcurrent_party();
    const popup = user.filter_gentbl('AUTO OPEN PARTY')[0]?.NAME === 'Y';
    if (popup && !this.entry.party) await asked.then(() => this.partyList());
  }

  private handed = (): LeftForm['handed'] => {
    const { ATTENDANCE_DASH, beat_sno, beat_vday, calledfrom, varParty } = this.user;
    return { ATTENDANCE_DASH, beat_sno, beat_vday, calledfrom, varParty };
  };

  private async restore(form: LeftForm, picture: string): Promise<void> {
    Object.assign(this.user, form.handed);
    this.saving.key.resume(form.key);
    this.marks.key.resume(form.dayKey);
    this.ATTENDANCE_DASH = form.ATTENDANCE_DASH;
    this.visit = form.visit;
    await this.show({ ...form, entry: { ...form.entry, webcamImage: picture || form.entry.webcamImage } });
    this.buttons.show(await this.current.getcurrent_party());
  }

  private async show({ entry, filled }: HeldVisit): Promise<void> {
    this.entry = entry;
    this.unsaved.filled = filled;
    if (entry.party) await this.party.named(entry.party);
  }

  private async takeHanded({ varParty, calledfrom, beat_vday }: LeftForm['handed']): Promise<void> {
    const ofBeat = { calltype: 'BEATVISIT', followdt: dayAhead(beat_vday) };
    this.fill({ party: varParty, ...(calledfrom === 'BEATVISIT' && ofBeat) });
    this.fill(await this.party.named(varParty));
  }

  /** The open visit, whose party the form takes where the company wants visits to go on there. */
  private async getcurrent_party(): Promise<void> {
    this.user.COL_SALE_CALLED = '';
    this.buttons.show(await this.current.getcurrent_party());
    const open = this.user.current_party === 'Y' && openParties(this.user).at(-1)?.PARTY;
    if (!open || this.entry.party || this.entry.action === 'ATTENDANCE') return;
    this.fill({ party: open });
    this.fill(await this.party.named(open));
  }

  /** From a page that lay over this one: a new party, a check-out, a sale. */
  private async comeBack(): Promise<void> {
    const { backfrom, new_number } = this.user;
    this.user.calledfrom = '';
    void this.day.checkattd();
    if (backfrom === 'ADDPARTY') {
      this.user.backfrom = '';
      return this.filter_party(new_number);
    }
    if (!this.entry.alldisable) await this.getcurrent_party();
  }

  /** The open visit that has to be checked out before another one begins. */
  protected get toCheckOut(): string {
    const open = openParties(this.user);
    const blocks = this.user.checkout_manadatory === 'Y' && open.length === 1 && this.entry.action !== 'ATTENDANCE';
    return (blocks && open[0].PARTY) || '';
  }

  // Leading elsewhere

  protected back_form(): void {
    this.nav.back();
  }

  /** A new party and a sale lead back to the form. */
  mayBeLeft(): MayBeLeft {
    const { entry, visit, disable_save } = this;
    return this.unsaved.mayBeLeft({ ...entry, visit }, disable_save);
  }

  // Filling in the form

  protected async partyList(): Promise<void> {
    const { alldisable, fixed, action, leave_from: from, leave_to: to } = this.entry;
    if (alldisable || fixed) return;
    // A day belongs to its own party; where that couldn't be found, it is looked for again.
    if (isOfDay(action)) return this.setparty(action as DayAction, false, { from, to });
    const open = this.toCheckOut;
    if (open) {
      const message = `Please mark Checkout of ${open} to check-in next party.`;
      if (await confirmed(this.user, { message })) await this.nav.navigateForward(this.checkout);
      return;
    }
    const popparty = this.user.filter_gentbl('AUTO OPEN PARTY')[0]?.NAME === 'Y' ? 'Y' : 'N';
    const located = this.user.live_offline === 'LIVE' && { dis_Party: 'CHECKIN' };
    const picked = await this.pickers.party({ popparty, ...located });
    if (picked) Object.assign(this.entry, this.party.pick(picked));
  }

  protected async callFlwAct(): Promise<void> {
    const picked = await this.pickers.value('FOLLOWLIST', this.lists.followList);
    const action = picked?.NAME;
    if (!action) return;
    if (action === 'ON LEAVE') return this.selectleavedate();
    if (action === 'ATTENDANCE') return this.setparty('ATTENDANCE');
    // What was filled in for a leave is nothing for a visit.
    if (isOfDay(this.entry.action)) await this.showVisit();
    this.entry.action = action;
    this.entry.followdt = action === 'CLOSE' && this.user.default_folldt === 'Y' ? getFormatDt(Date.now()) : '';
    // Some actions take place at the party where the user's days begin, or at one of their own.
    const base = picked.PRODISC && (await this.party.named(this.user.base_location || picked.PRODISC));
    this.entry.fixed = !!base && !!base.party;
    if (base) this.fill(base);
  }

  protected openclosecamera(): void {
    const { entry, visit, ATTENDANCE_DASH } = this;
    const { filled } = this.unsaved;
    const keys = { key: this.saving.key, dayKey: this.marks.key };
    const form: LeftForm = { entry, filled, visit, ATTENDANCE_DASH, handed: this.handed(), ...keys };
    void this.trip.leave(this.page, form, entry.action);
  }

  // Calls, directions

  protected async viewLead(list: object[]): Promise<void> {
    const call = await this.overlays.modal<{ TRANSID?: string; CALL_TO?: string }>('leadstatus', { list });
    if (!call) return;
    this.entry.transid = call.TRANSID ?? '';
    await this.filter_party(call.CALL_TO ?? '');
  }

  private async filter_party(phone: string): Promise<void> {
    this.user.new_number = phone;
    const found = await this.party.withPhone(phone);
    if (found) {
      Object.assign(this.entry, found, { calltype: 'INCOMING CALLS', dx_phno: phone });
      return;
    }
    this.user.calledfrom = 'CHECKIN';
    await this.nav.navigateForward('/newparty');
  }

  protected gotolocation(): void {
    this.place.getdirection();
    if (this.place.glink) openAddress(this.place.glink);
    else this.user.showtoast('Unable to start Navigation.');
  }

  protected sendwhatsapp(): void {
    openAddress(chatLink(this.user.whatspp_no));
  }

  // The working day

  protected async attendance(): Promise<void> {
    if (this.day.isOutdated) await this.day.checkattd();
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

  private async selectleavedate(atOnce = false): Promise<void> {
    const [period] = (await this.overlays.panel<LeaveDatesResult>('LEAVE_DATE')) ?? [];
    if (!period) return;
    await this.setparty('ON LEAVE', atOnce && this.user.shwmeter === 'N', period);
  }

  /** Fills in the day's own party, which nobody can change. A visit that stands there comes back afterwards. */
  private async setparty(action: DayAction, atOnce = false, leave = { from: '', to: '' }): Promise<void> {
    const { entry } = this;
    const isVisit = !isOfDay(entry.action) && (entry.party || this.unsaved.isEntered(entry));
    if (isVisit) this.visit = { entry, filled: this.unsaved.filled };
    this.entry = emptyEntry();
    this.fill({ action, calltype: entry.calltype, leave_from: leave.from, leave_to: leave.to });
    const party = await this.party.base(action);
    if (!party) return this.visit && this.showVisit();
    const { made, ...found } = party;
    this.fill({ ...found, followdt: getFormatDt(Date.now()), remark: this.marks.remark(action), alldisable: true });
    if (atOnce && !made) await this.saveVisit();
  }

  /** From the day's mark back to the visit that waits, or to an empty one. */
  private async showVisit(): Promise<void> {
    const { visit } = this;
    this.clear();
    if (!visit) return this.getcurrent_party();
    await this.show(visit);
    this.takeTransport();
  }

  // Saving

  protected saveVisit = async (): Promise<void> => {
    if (this.disable_save) return;
    this.disable_save = true;
    this.saving.save_message = 'Please wait...';
    try {
      if (!(await this.knowsDay())) return;
      const [refused] = refusals(this.entry, this.rules);
      if (refused) refuse(this.user, refused);
      else if (isOfDay(this.entry.action)) await this.markDay();
      else await this.save();
    } finally {
      this.disable_save = false;
    }
  };

  /** Where the state of the day couldn't be asked, or not since yesterday, a save asks first. */
  private async knowsDay(): Promise<boolean> {
    if (this.day.isOutdated) await this.day.checkattd();
    if (!this.day.unknown) return true;
    const state = await answerOf(this.user, this.user.checkattend(), this.saveVisit);
    if (state) this.day.set_checkattend(state);
    return !!state;
  }

  private async markDay(): Promise<void> {
    const { user, entry } = this;
    const saved = await this.saving.mark(entry, this.saveVisit);
    const isStart = entry.action === 'ATTENDANCE';
    // Another device may have begun the day, or an attempt whose answer was lost.
    if (!saved) return isStart && this.day.begun ? this.showVisit() : undefined;
    if (user.live_offline !== 'LIVE') void this.lists.tellMissingChats();
    if (this.visit) return this.showVisit();
    const staysOpen = user.live_offline === 'LIVE' ? saved !== 'UPLOADED' && user.current_party === 'Y' : isStart;
    await this.leave(!staysOpen);
  }

  private async save(): Promise<void> {
    const { user, entry } = this;
    const [open] = openParties(user);
    const repeated = user.current_party === 'Y' && isSameParty(open?.PARTY, entry.party);
    if (repeated && !(await confirmed(user, { message: 'Do you want to Mark Visit again?' }))) return;

    const followdt = sentFollowdt(entry.followdt, this.rules);
    if (user.live_offline === 'LIVE' || repeated) {
      const saved = await this.saving.post(entry, followdt, this.saveVisit);
      if (saved) await this.leave(saved === 'UPLOADED' || user.current_party !== 'Y');
    } else {
      await this.saving.queue(entry, followdt);
      void this.lists.tellMissingChats();
      await this.leave(true);
    }
  }

  private async leave(toDay: boolean): Promise<void> {
    const fromBeat = this.user.calledfrom === 'BEATVISIT';
    this.clear();
    // Whoever has gone on to another page meanwhile stays there.
    if (!this.isOpen) return;
    if (fromBeat) await this.nav.navigateRoot('/beatvisit');
    else if (toDay) await this.nav.navigateRoot('/dashboard');
    else await this.getcurrent_party();
  }

  private clear(): void {
    const { calltype, visit_phone } = this.entry;
    this.ATTENDANCE_DASH = this.user.ATTENDANCE_DASH = 'N';
    this.visit = undefined;
    this.entry = emptyEntry();
    this.fill({ calltype, visit_phone, paymt: 'CASH', ...this.lists.presets() });
    this.party.forget();
    this.takeTransport();
  }
}
