import { Directive, inject, OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import type { ViewDidEnter, ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { NavController } from '@ionic/angular/nav-controller';
import { getday, getdtonly, gettmonlyAMPM, time12 } from '../../platform/dates';
import { chatLink } from '../../platform/phone';
import { onNewDay, today } from '../../platform/today';
import { isShown, openAddress } from '../../platform/windows';
import { SaveKey } from '../../session/save-key';
import { confirmed } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';
import { DayAction, isOfDay, isSameParty } from '../../shared/attendance/base-party';
import { MayBeLeft } from '../../shared/form/leaving';
import { openParties } from '../../shared/party/current-party';
import { LeftForms } from '../../shared/form/left-forms.service';
import { answerToSave } from '../../shared/request/answer';
import { knowsCompany } from '../knows-company';
import { isTooFar, refusals, sentFollowdt } from './checkin-checks';
import { CheckinDay } from './checkin-day';
import { CheckinEntry, dayAhead } from './checkin-entry';
import { HeldVisit } from './checkin-fields';
import { LeadBell } from './lead-bell';

/** The state that is stored while the user is at the camera: the entry, and what other pages handed over for it. */
interface LeftForm extends HeldVisit {
  ATTENDANCE_DASH: string;
  handed: Pick<UserService, 'beat_sno' | 'beat_vday' | 'calledfrom' | 'varParty'>;
  visit?: HeldVisit;
  /** Whether the user has entered nothing: all values come from the beat or from the form's proposals. */
  isUntouched: boolean;
  /** The keys are stored as well, so that a repeated save after a lost response doesn't add a second record. */
  key: SaveKey;
  dayKey: SaveKey;
}

/** The check-in form, which records a visit or marks the working day. */
@Directive()
export abstract class CheckinForm extends CheckinDay implements OnInit, ViewWillEnter, ViewDidEnter, ViewWillLeave {
  protected readonly bell = inject(LeadBell);
  private readonly leftForms = inject(LeftForms);
  private readonly nav = inject(NavController);
  /** Whether the app has just started on this page, for example because the phone had closed it in the background. */
  private readonly isRestarted = !inject(Router).navigated;

  /** The route of the page itself, and the route of the matching check-out. */
  protected abstract readonly page: string;
  protected abstract readonly checkout: string;
  /** Whether this page has the bell that opens the call log. */
  protected readonly showsCalls: boolean = true;

  protected curdt = '';
  private dayntime = '';
  protected disable_save = false;
  protected hide_fetchLoc = false;
  /** Whether the payment card is open. While this is undefined, a missing amount opens it. */
  protected paying?: boolean;
  private entered = false;
  private isOpen = false;
  /** The beat to which the visit belongs. Pages that open on top overwrite these fields of `UserService`. */
  private beat?: Pick<UserService, 'beat_sno' | 'beat_vday' | 'calledfrom'>;

  constructor() {
    super();
    this.leftForms.keepHidden(() =>
      this.beat || this.mayBeLeft() !== true ? { page: this.page, form: this.left() } : undefined,
    );
    onNewDay(() => {
      this.tellTime();
      // The server may have stored a visit whose response was lost, so its date stays. Attendance is always for today.
      if (isOfDay(this.entry.action) || !this.saving.key.isPending) this.renewDay();
    });
  }

  // Starting

  ngOnInit(): void {
    void this.place.getLocation();
    void this.myconstfunc();
    // Right after a login the company's settings may not have arrived yet.
    this.user
      .getgentbl_info()
      .pipe(takeUntilDestroyed(this.destroyed))
      .subscribe(() => {
        this.lists.load();
        this.preset();
        void this.getcurrent_party();
      });
  }

  ionViewWillEnter(): void {
    if (this.entered) void this.comeBack();
    this.entered = this.isOpen = true;
    this.bell.start();
  }

  /** Restores the beat's fields only now, because the page that was on top clears them after `ionViewWillEnter`. */
  ionViewDidEnter(): void {
    Object.assign(this.user, this.beat);
  }

  ionViewWillLeave(): void {
    this.isOpen = false;
    this.bell.stop();
    this.user.captureimage = this.user.varParty = this.user.beat_sno = '';
    // Otherwise the next form would open for attendance, too.
    this.user.ATTENDANCE_DASH = 'N';
    // The party page reads `calledfrom` when it opens, to lead back here.
    if (this.user.calledfrom !== 'CHECKIN') this.user.calledfrom = '';
  }

  private async myconstfunc(): Promise<void> {
    const { user } = this;
    if (user.calledfrom === 'CHECKIN') user.calledfrom = '';
    this.tellTime();
    this.ATTENDANCE_DASH = user.ATTENDANCE_DASH;
    const handed = this.handed();
    this.keepBeat(handed);
    this.lists.load();
    void this.party.load();
    const asked = this.day.checkattd().then(() => this.takeTransport());
    const left = await this.leftForms.back<LeftForm>(this.page, form => this.isOther(form, handed));
    if (left) return this.restore(left.form, left.picture);

    this.preset();
    if (this.ATTENDANCE_DASH === 'Y') return this.setparty('ATTENDANCE');
    if (handed.varParty) await this.takeHanded(handed);
    else void this.takeOwn();
    await this.getcurrent_party();
    const popup = user.filter_gentbl('AUTO OPEN PARTY')[0]?.NAME === 'Y';
    await asked;
    // Don't open the party list over another page, or over this one if it was opened anew: the choice would be lost.
    const isHere = isShown(this.page) && !this.destroyed.destroyed;
    if (popup && isHere && !this.entry.party) await this.overlays.inTurn(() => this.partyList());
  }

  private tellTime(): void {
    const now = new Date();
    this.curdt = `${getdtonly(now)} ${gettmonlyAMPM(now)}`;
    this.dayntime = `At ${time12(now).slice(0, 5)} (${getday(now)})`;
  }

  /** For a working day the time when the page was opened, else the time when the open visit to the party began. */
  protected get partyTime(): string {
    if (this.ATTENDANCE_DASH === 'Y') return this.dayntime;
    const { sale_order, current_party } = this.user;
    return sale_order === 'N' && current_party === 'Y' ? this.buttons.current_visit_dt(this.entry.party) : '';
  }

  private handed = (): LeftForm['handed'] => {
    const { beat_sno, beat_vday, calledfrom, varParty } = this.user;
    return { beat_sno, beat_vday, calledfrom, varParty };
  };

  private keepBeat({ beat_sno, beat_vday, calledfrom }: LeftForm['handed']): void {
    this.beat = calledfrom === 'BEATVISIT' ? { beat_sno, beat_vday, calledfrom } : undefined;
  }

  /** Whether a stored form is about something other than what the page was opened for. Then it stays stored. */
  private isOther({ ATTENDANCE_DASH, entry, handed, isUntouched }: LeftForm, now: LeftForm['handed']): boolean {
    // A form without input is worth restoring only if the app was restarted on it.
    if (isUntouched && !this.isRestarted) return true;
    if (this.ATTENDANCE_DASH === 'Y') return ATTENDANCE_DASH !== 'Y';
    if (now.calledfrom === 'BEATVISIT' && now.beat_sno !== handed.beat_sno) return true;
    return !!now.varParty && !isSameParty(now.varParty, entry.party);
  }

  private async restore(form: LeftForm, picture: string): Promise<void> {
    Object.assign(this.user, form.handed);
    this.keepBeat(form.handed);
    this.saving.key.resume(form.key);
    this.marks.key.resume(form.dayKey);
    this.ATTENDANCE_DASH = this.user.ATTENDANCE_DASH = form.ATTENDANCE_DASH;
    this.visit = form.visit;
    await this.show({ ...form, entry: { ...form.entry, webcamImage: picture || form.entry.webcamImage } });
    await this.getcurrent_party();
  }

  private async takeHanded({ varParty, calledfrom, beat_vday }: LeftForm['handed']): Promise<void> {
    const ofBeat = { calltype: 'BEATVISIT', followdt: dayAhead(beat_vday) };
    this.fill({ party: varParty, ...(calledfrom === 'BEATVISIT' && ofBeat) });
    this.fill(await this.party.named(varParty));
  }

  /** Fills in the party of a user who may use only one, unless the user has picked it before the list arrives. */
  private readonly takeOwn = async (): Promise<void> => {
    const own = await this.party.only(this.takeOwn);
    if (own && !this.entry.party) this.fill(this.party.take(own));
  };

  /** The user returns from a page that was opened on top: a new party, a check-out or a sale. */
  private async comeBack(): Promise<void> {
    const { backfrom, varParty } = this.user;
    this.user.calledfrom = '';
    this.buttons.comeBack();
    void this.day.checkattd();
    if (backfrom === 'ADDPARTY') {
      this.user.backfrom = this.user.varParty = '';
      this.takeCall({ party: varParty, ...(await this.party.named(varParty)) });
    }
    await this.getcurrent_party();
  }

  /** The party of the open visit that must be checked out before another visit can begin. */
  protected get toCheckOut(): string {
    const open = openParties(this.user);
    const blocks = this.user.checkout_manadatory === 'Y' && open.length === 1 && this.entry.action !== 'ATTENDANCE';
    return (blocks && open[0].PARTY) || '';
  }

  // Opening other pages

  protected back_form(): void {
    this.nav.back();
  }

  /** A visit that is set aside counts as unsaved input, too. */
  mayBeLeft(): MayBeLeft {
    const { entry, visit, disable_save } = this;
    return this.unsaved.mayBeLeft({ ...entry, visit }, disable_save);
  }

  // Filling in the form

  protected async partyList(): Promise<void> {
    const { alldisable, fixed, action, leave_from: from, leave_to: to } = this.entry;
    if (alldisable || fixed) return;
    // A working day has a fixed party. The user gets here only if it wasn't found, so look for it again.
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
    // The open visit may have become known meanwhile, together with the party list.
    if (picked && this.toCheckOut) return this.partyList();
    if (picked) Object.assign(this.entry, this.party.pick(picked));
  }

  protected async callFlwAct(): Promise<void> {
    const picked = await this.pickers.value('FOLLOWLIST', this.lists.followList);
    const action = picked?.NAME;
    if (!action) return;
    if (action === 'ON LEAVE') return this.selectleavedate();
    if (action === 'ATTENDANCE') return this.setparty('ATTENDANCE');
    // The values of an attendance or a leave don't apply to a visit.
    if (isOfDay(this.entry.action)) await this.showVisit();
    this.entry.action = action;
    this.fill({ followdt: action === 'CLOSE' && this.user.default_folldt === 'Y' ? today() : '' });
    // Some actions have a fixed party: the user's base location, or the party that the action itself names.
    const base = picked.PRODISC && (await this.party.named(this.user.base_location || picked.PRODISC));
    this.entry.fixed = !!base && !!base.party;
    if (base) this.fill(base);
  }

  private left(): LeftForm {
    const { entry, visit, ATTENDANCE_DASH } = this;
    const { filled } = this.unsaved;
    const keys = { key: this.saving.key, dayKey: this.marks.key };
    return {
      entry,
      filled,
      visit,
      ATTENDANCE_DASH,
      isUntouched: this.mayBeLeft() === true && !this.saving.key.isPending,
      handed: { ...this.handed(), calledfrom: '', ...this.beat },
      ...keys,
    };
  }

  protected openclosecamera(): void {
    void this.leftForms.toCamera(this.page, this.left(), this.entry.action);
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
    if (found) return this.takeCall(found);
    this.user.calledfrom = 'CHECKIN';
    await this.nav.navigateForward('/newparty');
  }

  private takeCall(party: Partial<CheckinEntry>): void {
    Object.assign(this.entry, party, { calltype: 'INCOMING CALLS', dx_phno: this.user.new_number });
  }

  protected gotolocation(): void {
    this.place.getdirection();
    if (this.place.glink) openAddress(this.place.glink);
    else this.user.showtoast('Unable to start Navigation.');
  }

  protected sendwhatsapp(): void {
    openAddress(chatLink(this.user.whatspp_no));
  }

  // Saving

  protected readonly saveVisit = async (): Promise<void> => {
    if (this.disable_save) return;
    this.disable_save = true;
    this.saving.save_message = 'Please wait...';
    try {
      if (!knowsCompany(this.user) || !(await this.knowsDay())) return;
      if (Number(this.entry.amt) && !(await this.lists.knowsReceipts(this.saveVisit))) return;
      await this.place.bringUpToDate(() => isTooFar(this.entry, this.rules));
      const [refused] = refusals(this.entry, this.rules);
      if (['amt', 'rect_type'].includes(refused?.[0])) this.paying = true;
      if (refused) this.refuse(refused);
      else if (isOfDay(this.entry.action)) await this.markDay();
      else await this.save();
    } finally {
      this.disable_save = false;
    }
  };

  /** Asks the server for the state of the working day if it is unknown or from yesterday. */
  private async knowsDay(): Promise<boolean> {
    if (this.day.isOutdated) await this.day.checkattd();
    if (!this.day.unknown) return true;
    const state = await answerToSave(this.user, this.user.checkattend(), this.saveVisit);
    if (state) this.day.set_checkattend(state);
    return !!state;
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

  protected async leave(toDay: boolean): Promise<void> {
    const fromBeat = this.user.calledfrom === 'BEATVISIT';
    const isVisit = !isOfDay(this.entry.action);
    this.beat = undefined;
    this.clear();
    // Don't navigate if the user has opened another page meanwhile.
    if (!this.isOpen) return;
    // This also updates `selected_party`, which tells the next page whether a visit is open.
    const known = this.getcurrent_party();
    if (fromBeat) await this.nav.navigateRoot('/beatvisit');
    else if (toDay) await this.nav.navigateRoot('/dashboard');
    // The next visit needs the open visit and the next receipt number, so wait for both. Attendance needs neither.
    else if (isVisit) await Promise.all([known, this.lists.getReceipts()]);
  }
}
