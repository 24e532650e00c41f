import { DestroyRef, Directive, inject, OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { NavController } from '@ionic/angular/nav-controller';
import { getdtonly, getFormatDt, getDtTmNew, gettmonlyAMPM } from '../../platform/dates';
import { openAddress } from '../../platform/windows';
import { SaveKey } from '../../session/save-key';
import { confirmed } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';
import { answerOf } from '../../shared/answer';
import { DayAction, isOfDay, isSameParty } from '../../shared/attendance/base-party';
import { DayEnd } from '../../shared/attendance/day-end';
import { askDay } from '../../shared/attendance/day-question';
import { WorkingDay } from '../../shared/attendance/working-day';
import { CurrentParty, openParties } from '../../shared/current-party';
import { distanceText } from '../../shared/distance';
import { OpenVisits } from '../../shared/open-visits.service';
import { Overlays } from '../../shared/overlays.service';
import { PartyPosition } from '../../shared/party-position';
import { PhotoTrip } from '../../shared/photo-trip.service';
import { Pickers } from '../../shared/pickers.service';
import type { LeaveDatesResult } from '../../shared/popover/dates/leave-dates.component';
import { refuse } from '../../shared/refuse';
import { CheckinRules, hasFollowup, refusals, sentFollowdt } from './checkin-checks';
import { CheckinEntry, dayAhead, emptyEntry } from './checkin-entry';
import { CheckinLists } from './checkin-lists';
import { CheckinParty } from './checkin-party';
import { CheckinSaving } from './checkin-saving';
import { LeadBell } from './lead-bell';
import { VisitButtons } from './visit-buttons';

/** What waits while the user is at the camera: the entry, and what other pages handed over for it. */
interface LeftForm {
  entry: CheckinEntry;
  ATTENDANCE_DASH: string;
  handed: Pick<UserService, 'ATTENDANCE_DASH' | 'beat_sno' | 'beat_vday' | 'calledfrom' | 'varParty'>;
  /** An attempt whose answer was lost may have gone before. */
  key: SaveKey;
}

/** Records a visit where the user is, or marks the working day. */
@Directive()
export abstract class CheckinForm implements OnInit, ViewWillEnter, ViewWillLeave {
  protected readonly user = inject(UserService);
  protected readonly lists = inject(CheckinLists);
  protected readonly place = inject(PartyPosition);
  protected readonly day = inject(WorkingDay);
  protected readonly dayEnd = inject(DayEnd);
  protected readonly saving = inject(CheckinSaving);
  protected readonly buttons = inject(VisitButtons);
  protected readonly bell = inject(LeadBell);
  private readonly party = inject(CheckinParty);
  private readonly current = inject(CurrentParty);
  private readonly visits = inject(OpenVisits);
  private readonly overlays = inject(Overlays);
  private readonly pickers = inject(Pickers);
  private readonly trip = inject(PhotoTrip);
  private readonly nav = inject(NavController);
  private readonly destroyed = inject(DestroyRef);

  /** The page's own address, and where its open visits are checked out. */
  protected abstract readonly page: string;
  protected abstract readonly checkout: string;
  /** Whether the company's wish for a photo and a remark counts here. */
  protected readonly mandatory: boolean = true;
  /** Whether the user can look into the call log here. */
  protected readonly showsCalls: boolean = true;

  protected entry = emptyEntry();
  /** "Y" while the form marks the day and not a visit. */
  protected ATTENDANCE_DASH = 'N';
  protected curdt = '';
  protected disable_save = false;
  protected hide_fetchLoc = false;
  protected paying = false;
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

  /** What the user has chosen already stays. */
  private preset(): void {
    const chosen = Object.fromEntries(Object.entries(this.entry).filter(([, value]) => value));
    Object.assign(this.entry, this.lists.presets(), chosen);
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
    void this.party.count();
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

  private async restore({ entry, ATTENDANCE_DASH, handed, key }: LeftForm, picture: string): Promise<void> {
    const webcamImage = picture || entry.webcamImage;
    Object.assign(this.user, handed);
    this.saving.key.resume(key);
    Object.assign(this, { ATTENDANCE_DASH, entry: { ...entry, webcamImage } });
    if (entry.party) await this.party.named(entry.party);
    const detail = await this.current.getcurrent_party();
    this.buttons.show(detail);
  }

  private async takeHanded({ varParty, calledfrom, beat_vday }: LeftForm['handed']): Promise<void> {
    this.entry.party = varParty;
    if (calledfrom === 'BEATVISIT') {
      Object.assign(this.entry, { calltype: 'BEATVISIT', followdt: dayAhead(beat_vday) });
    }
    Object.assign(this.entry, await this.party.named(varParty));
  }

  /** The open visit's party, where the company wants visits to go on there, or to end first. */
  private async getcurrent_party(): Promise<void> {
    this.user.COL_SALE_CALLED = '';
    this.buttons.show(await this.current.getcurrent_party());
    const open = openParties(this.user).at(-1)?.PARTY;
    if (!open || this.entry.party || this.entry.action === 'ATTENDANCE') return;
    this.entry.party = open;
    Object.assign(this.entry, await this.party.named(open));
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

  /** Whoever named the day's transport in the morning has it in each visit. */
  private takeTransport(): void {
    const { shwmeter, shwtransport, transport_attendance_checkin, transport_login_detail } = this.user;
    const ofDay = [shwmeter, shwtransport, transport_attendance_checkin].every(flag => flag === 'Y');
    const [held] = transport_login_detail;
    if (!ofDay || !held || isOfDay(this.entry.action) || this.entry.mode_transport) return;
    this.entry.mode_transport = String(held['TRANSPORT_MODE'] ?? '');
    this.entry.mode_transport_rs = Number(held['TRANSPORT_MODE_RS']) || 0;
  }

  // What follows from the entry

  private get rules(): CheckinRules {
    const { user, lists, place, party } = this;
    const proof = (wanted: string): string => (this.mandatory ? wanted : 'N');
    return {
      ...lists.visible,
      user,
      dayClosed: this.day.closed,
      ALLOW_FOLLWUP: lists.hasFollowups(this.entry.party_territory) ? 'Y' : 'N',
      visit_image_mandatory: proof(lists.visit_image_mandatory),
      visit_remark_mandatory: proof(lists.visit_remark_mandatory),
      distancem: place.distancem,
      location_msg: place.location_msg,
      allowed_mtr: party.allowed_mtr,
      required_meter_range: lists.required_meter_range,
      required_meter_range_attendance: lists.required_meter_range_attendance,
      located: place.lat !== undefined && place.long !== undefined,
      todaystation_list: lists.todaystation_list,
    };
  }

  protected get followup(): boolean {
    return this.ATTENDANCE_DASH === 'N' && hasFollowup(this.rules);
  }

  protected get showsTransport(): boolean {
    const { shwtransport, transport_attendance_checkin_visible: onlyDay } = this.user;
    return shwtransport === 'Y' && (onlyDay === 'N' || (onlyDay === 'Y' && this.entry.action === 'ATTENDANCE'));
  }

  protected get distance(): string {
    return this.user.allowed_withoutgps === 'Y' ? '' : distanceText(this.place, this.party.allowed_mtr);
  }

  /** What Save would refuse, by the names of the fields. */
  protected get wanted(): Set<string> {
    return new Set(refusals(this.entry, this.rules).map(([field]) => field));
  }

  /** The open visit that has to be checked out before another one begins. */
  protected get toCheckOut(): string {
    const open = openParties(this.user);
    const blocks = this.user.checkout_manadatory === 'Y' && open.length === 1 && this.entry.action !== 'ATTENDANCE';
    return (blocks && open[0].PARTY) || '';
  }

  protected back_form(): void {
    this.nav.back();
  }

  // Filling in the form

  protected async partyList(): Promise<void> {
    const { alldisable, action, leave_from: from, leave_to: to } = this.entry;
    if (alldisable) return;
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

  protected async callProduct(): Promise<void> {
    if (this.entry.prodpitch || !this.lists.productList.length) return;
    const picked = await this.pickers.value('PRODUCTLIST', this.lists.productList);
    if (picked) this.entry.prodpitch = picked.NAME ?? '';
  }

  protected async callctype(): Promise<void> {
    const picked = await this.pickers.value('CURRENTCALLLIST', this.lists.currentcalltype);
    if (!picked) return;
    this.entry.calltype = picked.NAME ?? '';
    // This edition's visits are all of the company's own type.
    if (this.user.app_type === 'MARKETING') Object.assign(this.entry, this.lists.presets());
  }

  protected addtype(event: Event): Promise<void> {
    return this.pickers.newValue('CURRENT CALL TYPE', event, row => this.lists.currentcalltype.push(row));
  }

  protected async callTransport(): Promise<void> {
    const picked = await this.pickers.value('transport', this.lists.travel_rate_list);
    if (!picked) return;
    Object.assign(this.entry, { mode_transport: picked.NAME ?? '', mode_transport_rs: Number(picked.PRODISC) || 0 });
  }

  protected async callFlwAct(): Promise<void> {
    const picked = await this.pickers.value('FOLLOWLIST', this.lists.followList);
    const action = picked?.NAME;
    if (!action) return;
    if (action === 'ON LEAVE') return this.selectleavedate();
    if (action === 'ATTENDANCE') return this.setparty('ATTENDANCE');
    // What was filled in for a leave is nothing for a visit.
    if (isOfDay(this.entry.action)) {
      this.clear();
      await this.getcurrent_party();
    }
    Object.assign(this.entry, { action, followdt: '' });
    if (action === 'CLOSE' && this.user.default_folldt === 'Y') this.entry.followdt = getFormatDt(Date.now());
    if (picked.PRODISC) Object.assign(this.entry, await this.party.named(picked.PRODISC));
  }

  protected async openCalendar(): Promise<void> {
    const option = { from: Date.now(), to: this.user.enddate, value: this.entry.followdt || undefined };
    this.entry.followdt = (await this.overlays.modal<string>('calendar', { option })) ?? this.entry.followdt;
  }

  protected openclosecamera(): void {
    const { entry, ATTENDANCE_DASH } = this;
    const form: LeftForm = { entry, ATTENDANCE_DASH, handed: this.handed(), key: this.saving.key };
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
    openAddress(`https://wa.me/${this.user.whatspp_no}`);
  }

  // The working day

  protected async attendance(): Promise<void> {
    const { attendancetime, begun, out_attendancetime } = this.day;
    if (attendancetime === 'Wait..') return this.user.showtoast('Please wait for a moment...');
    if (attendancetime === 'ERROR') {
      this.user.showtoast('Please do Reload Settings');
      return this.day.checkattd();
    }
    const choice = await askDay(this.user, { begun: begun ? attendancetime : '', ended: out_attendancetime });
    if (choice === 'START') await this.startDay();
    if (choice === 'LEAVE') await this.selectleavedate(true);
    if (choice === 'END') await this.dayEnd.end();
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

  /** Fills in the day's own party, which nobody can change. */
  private async setparty(action: DayAction, atOnce = false, leave = { from: '', to: '' }): Promise<void> {
    const { varUsr } = this.user;
    const now = getDtTmNew(Date.now());
    this.entry = { ...emptyEntry(), action, leave_from: leave.from, leave_to: leave.to };
    const party = await this.party.base(action);
    if (!party) return;
    const { made, ...found } = party;
    const remark =
      action === 'ATTENDANCE' ? `Attendance marked by ${varUsr} at ${now}` : `${varUsr} is on Leave, Marked at ${now}`;
    Object.assign(this.entry, found, { followdt: getFormatDt(Date.now()), remark, alldisable: true });
    if (atOnce && !made) await this.saveVisit();
  }

  // Saving

  protected saveVisit = async (): Promise<void> => {
    if (this.disable_save) return;
    const [refused] = refusals(this.entry, this.rules);
    if (refused) return refuse(this.user, refused);
    this.disable_save = true;
    this.saving.save_message = 'Please wait...';
    try {
      await this.save();
    } finally {
      this.disable_save = false;
    }
  };

  private async save(): Promise<void> {
    const { user, entry } = this;
    const live = user.live_offline === 'LIVE';
    if (entry.action === 'ATTENDANCE' && !(await this.mayStart(live))) return;
    const [open] = openParties(user);
    const repeated = user.current_party === 'Y' && !isOfDay(entry.action) && isSameParty(open?.PARTY, entry.party);
    if (repeated && !(await confirmed(user, { message: 'Do you want to Mark Visit again?' }))) return;

    const followdt = sentFollowdt(entry.followdt, this.rules);
    if (live || repeated) {
      const saved = await this.saving.post(entry, followdt, this.saveVisit);
      if (saved) await this.leave(saved === 'UPLOADED' || user.current_party !== 'Y');
    } else {
      await this.saving.queue(entry, followdt);
      await this.leave(entry.action !== 'ATTENDANCE');
    }
  }

  /** Another device may have begun the day, or an answer may have been lost. */
  private async mayStart(live: boolean): Promise<boolean> {
    const state = live
      ? await answerOf(this.user, this.user.checkattend(), this.saveVisit)
      : ((await this.visits.day()) ?? { status: 'Success' });
    if (state && state.status !== 'Success') {
      this.day.set_checkattend(state);
      if (state.status !== 'Error2') this.user.showtoast(state.message ?? '');
      if (state.status === 'Error') this.clear();
    }
    return state?.status === 'Success';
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
    this.entry = { ...emptyEntry(), calltype, visit_phone, paymt: 'CASH', ...this.lists.presets() };
    this.party.forget();
    this.takeTransport();
  }
}
