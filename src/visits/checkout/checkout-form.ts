import { DestroyRef, Directive, inject, OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { NavController } from '@ionic/angular/nav-controller';
import { getdtonly, gettmonlyAMPM, readDate } from '../../platform/dates';
import { filled, stamp } from '../../platform/form';
import { foldText, wantedText } from '../../platform/rows';
import { onNewDay, today } from '../../platform/today';
import { isShown } from '../../platform/windows';
import { presetAction } from '../../session/company-settings';
import { GentblRow } from '../../session/rows';
import { SaveKey } from '../../session/save-key';
import { confirmed, leavesUnsaved } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';
import { MayBeLeft } from '../../shared/form/leaving';
import { answerOf } from '../../shared/request/answer';
import { isOfDay, isSameParty } from '../../shared/attendance/base-party';
import { isOfToday, isSameRecord } from '../../shared/attendance/day-state';
import { openParties } from '../../shared/party/current-party';
import { distanceText } from '../../shared/party/distance';
import { Overlays } from '../../shared/picker/overlays.service';
import { PartyPosition } from '../../shared/party/party-position';
import { LeftForms } from '../../shared/form/left-forms.service';
import { Pickers } from '../../shared/picker/pickers.service';
import { PageStack } from '../../shared/form/page-stack';
import { refuse } from '../../shared/form/refuse';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { readVisibility, Visibility } from '../../shared/visit/visibility';
import { knowsCompany } from '../knows-company';
import { CheckoutRules, meterDoubt, refusals, tooManyBooked } from './checkout-checks';
import { CheckoutEntry, chosen, DayToEnd, dayVisit, diff_meter, emptyCheckout, OpenVisit } from './checkout-entry';
import { CheckoutSaving } from './checkout-saving';
import { OpenList } from './open-list';

/** An entry that is set aside and shown again later. `filled` holds the values that the form itself proposed. */
interface HeldVisit {
  entry: CheckoutEntry;
  filled: object;
}

/** The state that is stored while the user is at the camera. */
interface LeftForm extends HeldVisit {
  ATTENDANCE_DASH: string;
  wanted?: DayToEnd;
  calledfrom: string;
  /** Missing in forms that an older release has stored. */
  others?: HeldVisit[];
  /** The key is stored as well, so that a repeated save after a lost response doesn't add a second record. */
  key: SaveKey;
}

const momentText = (moment: Date): string => `${getdtonly(moment.getTime())} ${gettmonlyAMPM(moment)}`;

/** The check-out form, which closes an open visit or ends the working day. */
@Directive()
export abstract class CheckoutForm implements OnInit, ViewWillEnter, ViewWillLeave {
  protected readonly user = inject(UserService);
  protected readonly open = inject(OpenList);
  protected readonly place = inject(PartyPosition);
  protected readonly saving = inject(CheckoutSaving);
  private readonly overlays = inject(Overlays);
  private readonly pickers = inject(Pickers);
  private readonly leftForms = inject(LeftForms);
  private readonly unsaved = inject(UnsavedForm);
  private readonly nav = inject(NavController);
  private readonly stack = inject(PageStack);
  private readonly destroyed = inject(DestroyRef);

  protected abstract readonly page: string;
  /** Whether this page can ask for the order figures at the end of a day. */
  protected readonly hasFigures: boolean = true;

  protected entry = emptyCheckout();
  /** "Y" while the form ends the working day instead of a visit. */
  protected ATTENDANCE_DASH = 'N';
  protected visible: Visibility = { vis_calltype: 'Y', vis_followdt: 'Y', vis_followaction: 'Y', vis_remarks: 'Y' };
  protected followList: GentblRow[] = [];
  protected remark_disable = false;
  protected visited_parties: number | string = '';
  protected curtime = '';
  protected srchTerm = '';
  /** The address of a check-in photo that couldn't be loaded, for example without a network. It isn't shown then. */
  protected missingImage = '';
  protected disable_save = false;
  /** Entries for other open visits, kept so that a wrong tap in the list doesn't lose a remark. */
  private others: HeldVisit[] = [];
  /** True for a second after one of the other entries has replaced a saved one. Save is disabled meanwhile. */
  protected isNext = false;
  /** The day that the user wants to end, if another page opened this one for it. */
  private wanted?: DayToEnd;
  private entered = false;
  private isOpen = false;

  constructor() {
    this.leftForms.keepHidden(() => (this.mayBeLeft() !== true ? { page: this.page, form: this.left() } : undefined));
    this.place.pause = 3000;
    onNewDay(() => {
      this.tellTime();
      this.renew();
      void this.load();
    });
  }

  // Starting

  ngOnInit(): void {
    const { PARTY, SNO } = (history.state ?? {}) as DayToEnd;
    if (PARTY || SNO) this.wanted = { PARTY, SNO };
    void this.place.getLocation();
    void this.start();
    this.user
      .getgentbl_info()
      .pipe(takeUntilDestroyed(this.destroyed))
      .subscribe(() => void this.listCall());
  }

  ionViewWillEnter(): void {
    if (this.entered) void this.comeBack();
    this.entered = this.isOpen = true;
  }

  ionViewWillLeave(): void {
    this.isOpen = false;
    this.user.captureimage = this.user.varParty = this.user.calledfrom = '';
    // Otherwise the next form would open for attendance, too.
    this.user.ATTENDANCE_DASH = 'N';
  }

  private tellTime(): void {
    this.curtime = momentText(new Date());
  }

  /** Updates the proposed times and dates that the user hasn't changed: a page may stay open overnight. */
  private renew(): void {
    const { entry, unsaved } = this;
    if ((unsaved.filled as CheckoutEntry).followdt) unsaved.renew(entry, { followdt: today() });
    if (!entry.visit) return;
    const { checkout_tm, rmk, rmk2 } = chosen(entry.visit, this.user);
    unsaved.renew(entry, { checkout_tm, rmk, rmk2 });
  }

  private async comeBack(): Promise<void> {
    await this.takePicture();
    await this.load();
  }

  /** Restores the form that was stored for the camera, or before the phone closed the app. False if there is none. */
  private async takePicture(): Promise<boolean> {
    const left = await this.leftForms.back<LeftForm>(this.page, form => this.isOther(form));
    if (left) this.restore(left.form, left.picture);
    return !!left;
  }

  private async start(): Promise<void> {
    const { user } = this;
    this.ATTENDANCE_DASH = user.ATTENDANCE_DASH;
    this.tellTime();
    this.begin();
    void this.saving.loadRecipients();
    await this.listCall();
    const isBack = await this.takePicture();
    await this.load();
    if (isBack && this.withFigures) void this.countParties();
    const popup = user.filter_gentbl('AUTO OPEN PARTY')[0]?.NAME === 'Y';
    // Don't open the list over another page, or over this one if it was opened anew: the choice would be lost.
    const isHere = isShown(this.page) && !this.destroyed.destroyed;
    if (popup && isHere && !this.entry.visit) await this.overlays.inTurn(() => this.callChkinout_modal());
  }

  private begin(): void {
    this.entry = emptyCheckout();
    this.unsaved.fill(this.entry, { action: '' });
    this.preset();
  }

  private async listCall(): Promise<void> {
    const rows = this.user.filter_gentbl('FOLLOWUP ACTION');
    this.followList = rows.filter(({ NAME }) => NAME && !isOfDay(NAME));
    this.remark_disable = this.user.filter_gentbl('DISABLE REMARK')[0]?.NAME === 'Y';
    this.visible = await readVisibility(this.user, 'Y');
    this.preset();
  }

  /** Proposes the company's default follow-up. Its settings may arrive after the user has chosen a visit. */
  private preset(): void {
    const { entry, unsaved, user } = this;
    // The user has chosen an action, and the date that belongs to it.
    if (entry.action !== ((unsaved.filled as Partial<CheckoutEntry>).action ?? '')) return;
    // If the form has no date field, the proposed date would add a follow-up that nobody wanted.
    const isDated = user.default_followdt === 'Y' && user.shwfollowdt === 'Y';
    if (isDated && !entry.followdt) unsaved.fill(entry, { followdt: today() });
    if (entry.visit && !entry.action && this.asksFollowup) {
      unsaved.fill(entry, { action: presetAction(this.followList) });
    }
  }

  private restore({ entry, filled, key, ...form }: LeftForm, picture: string): void {
    this.entry = { ...entry, webcamImage: picture || entry.webcamImage };
    this.unsaved.filled = filled;
    this.saving.key.resume(key);
    this.wanted = form.wanted;
    this.ATTENDANCE_DASH = this.user.ATTENDANCE_DASH = form.ATTENDANCE_DASH;
    this.user.calledfrom = form.calledfrom;
    this.others = form.others ?? [];
    this.measure(entry.visit);
  }

  /** Whether a stored form doesn't belong here: this one has input already, or was opened for something else. */
  private isOther({ ATTENDANCE_DASH, wanted }: LeftForm): boolean {
    if (this.mayBeLeft() !== true || !wanted !== !this.wanted || wanted?.SNO !== this.wanted?.SNO) return true;
    return this.ATTENDANCE_DASH === 'Y' && ATTENDANCE_DASH !== 'Y';
  }

  /** Loads how many parties the user visited on the day that is being ended. */
  private countParties = async (): Promise<void> => {
    const { varUsr: LLUSR, varComp: COMPNM } = this.user;
    const { SNO } = this.entry.visit ?? {};
    const text = filled({ LLUSR, COMPNM, typ: 'CHECKOUT', SNO }) + stamp();
    const request = this.user.p_service<{ status: string; parties_cnt: number }>('visitedparties_cnt.php', text);
    const answer = await answerOf(this.user, request, this.countParties);
    if (answer?.status === 'success' && SNO === this.entry.visit?.SNO) this.visited_parties = answer.parties_cnt;
  };

  /** Loads the open visits, and chooses the one for which the page was opened. */
  private load = async (): Promise<void> => {
    if (!(await this.open.load(this.load)) || this.entry.visit) return;
    const { rows } = this.open;
    if (this.wanted || this.ATTENDANCE_DASH === 'Y') return this.take(dayVisit(rows, this.wanted ?? {}), true);
    if (this.user.checkout_manadatory !== 'Y') return;
    const visits = rows.filter(row => !isOfDay(row.FOLLOWACTION));
    const [held] = openParties(this.user);
    // If the page was opened by its URL, no party is handed over. Then a single open visit is chosen.
    if (held)
      this.take(
        visits.findLast(row => isSameParty(row.PARTY, held.PARTY)),
        true,
      );
    else if (visits.length === 1) this.take(visits[0], true);
  };

  /** Whether the visit is a working day that needs its own form, with fields for the meter, a photo and the orders. */
  private hasOwnForm({ FOLLOWACTION }: OpenVisit): boolean {
    const { shwmeter, attendance_checkin_form, live_offline } = this.user;
    const asked = shwmeter === 'Y' || (attendance_checkin_form === 'Y' && live_offline === 'LIVE');
    return FOLLOWACTION === 'ATTENDANCE' && (asked || !!this.wanted);
  }

  /** Takes the visit that the user chose. A day's form has no list to switch back, so other entries would be lost. */
  protected async choose(visit?: OpenVisit): Promise<void> {
    const isEntered = this.others.length > 0 || (!!this.entry.visit && this.isEntered);
    if (visit && this.hasOwnForm(visit) && isEntered) {
      if (!(await leavesUnsaved(this.user))) return;
      this.others = [];
      this.begin();
    }
    this.take(visit);
  }

  /** Whether the user has entered anything besides choosing a visit. */
  private get isEntered(): boolean {
    return this.unsaved.isEntered({ ...this.entry, visit: undefined });
  }

  /** Makes this visit the one to check out. `unasked` means that the form chose it, not the user. */
  protected take(visit?: OpenVisit, unasked = false): void {
    // Choosing the same visit again must not reset its remark.
    if (!visit || this.isChosen(visit)) return;
    if (this.entry.visit) {
      if (this.isEntered) this.others.push({ entry: this.entry, filled: this.unsaved.filled });
      const begun = this.others.find(({ entry }) => isSameRecord(visit, entry.visit));
      if (begun) return this.goOn(begun);
      this.begin();
    }
    const { action, ...rest } = chosen(visit, this.user);
    const { rmk: written, action: picked } = this.entry;
    if (!unasked) this.entry.visit = visit;
    this.unsaved.fill(this.entry, { ...rest, action, ...(unasked && { visit }) });
    // A remark or an action that was entered before choosing a visit belongs to it.
    if (written) this.entry.rmk = written;
    if (picked && !isOfDay(action)) this.entry.action = picked;
    this.preset();
    if (this.hasOwnForm(visit)) this.user.ATTENDANCE_DASH = this.ATTENDANCE_DASH = 'Y';
    if (this.withFigures) void this.countParties();
    this.measure(visit);
  }

  private goOn(begun: HeldVisit): void {
    const { entry, filled } = begun;
    this.others = this.others.filter(held => held !== begun);
    this.entry = entry;
    this.unsaved.filled = filled;
    this.renew();
    this.measure(entry.visit);
  }

  /** Compares the records and not the objects, because the list may have been loaded again. */
  protected isChosen = (row: OpenVisit): boolean => isSameRecord(row, this.entry.visit);

  private measure(visit?: OpenVisit): void {
    if (visit) this.place.measureTo(visit.PARTY_LAT ?? null, visit.PARTY_LONG ?? null);
  }

  // Values that result from the entry

  protected get shown(): OpenVisit[] {
    const wanted = wantedText(this.srchTerm);
    return this.open.rows.filter(({ PARTY }) => foldText(PARTY ?? '').includes(wanted));
  }

  /** Whether the form asks for the follow-up. It doesn't if the check-in does, or if the company wants none. */
  protected get asksFollowup(): boolean {
    return this.ATTENDANCE_DASH === 'N' && this.user.shwfollowdt === 'Y' && this.visible.vis_followdt !== 'Y';
  }

  protected get withFigures(): boolean {
    const asked = this.user.filter_gentbl('END DAY ORDER FIELDS')[0]?.NAME === 'Y';
    const form = this.user.attendance_checkin_form === 'Y' && this.user.live_offline === 'LIVE';
    return this.hasFigures && asked && form && this.ATTENDANCE_DASH === 'Y';
  }

  private get rules(): CheckoutRules {
    const { user, place, visible, withFigures, visited_parties } = this;
    const located = place.lat !== undefined && place.long !== undefined;
    return { user, located, vis_followdt: visible.vis_followdt, withFigures, visited_parties };
  }

  protected get lacking(): Set<string> {
    return new Set(refusals(this.entry, this.rules).map(([field]) => field));
  }

  protected get book_msg(): string {
    const { booked_parties } = this.entry;
    return this.withFigures && Number(booked_parties) > Number(this.visited_parties) ? tooManyBooked : '';
  }

  protected get distance(): string {
    const known = this.entry.visit && this.user.allowed_withoutgps !== 'Y';
    return known ? distanceText(this.place, this.entry.visit?.ALLOWED_MTR) : '';
  }

  /** When the day began that is being ended. Two days may be open, and the user has to know which one this is. */
  protected get dayBegan(): string {
    const { visit } = this.entry;
    return visit?.FOLLOWACTION === 'ATTENDANCE' ? momentText(readDate(visit.DT ?? '')) : '';
  }

  protected get isForgotten(): boolean {
    return !!this.entry.visit && !isOfToday(this.entry.visit);
  }

  protected get diff_meter(): number {
    return diff_meter(this.entry);
  }

  /** The photo of the check-in. Values of up to 20 characters are placeholders for a missing one. */
  protected get visitimage(): string {
    const image = this.entry.visit?.IMG ?? '';
    const { shwmeter, nomachine } = this.user;
    const isShown = this.ATTENDANCE_DASH === 'N' && ![shwmeter, nomachine].includes('Y');
    const isPicture = image.startsWith('/') || image.startsWith('data:image') || image.startsWith('http');
    return isShown && isPicture && image.length > 20 ? image : '';
  }

  // Filling in the form

  protected async callChkinout_modal(): Promise<void> {
    if (!this.open.rows.length && !(await this.open.load(this.load))) return;
    if (!this.open.rows.length) return this.user.showtoast('No Data Found');
    await this.choose(await this.pickers.openVisit(this.open.rows));
  }

  protected remove_remark(): void {
    this.entry.rmk = this.entry.rmk2 = '';
  }

  protected async callFlwAct(): Promise<void> {
    const picked = await this.pickers.value('FOLLOWLIST', this.followList);
    if (!picked?.NAME) return;
    this.entry.action = picked.NAME;
    this.unsaved.fill(this.entry, { followdt: picked.NAME === 'CLOSE' ? today() : '' });
  }

  protected get_diff_meter(): void {
    const { visit, out_meter_reading } = this.entry;
    const both = Number(visit?.INITIAL_METER) && Number(out_meter_reading);
    if (both && !this.diff_meter) this.user.showtoast('Please Enter Valid Meter..');
  }

  private left(): LeftForm {
    const { entry, others, ATTENDANCE_DASH, wanted } = this;
    const { filled } = this.unsaved;
    const { calledfrom } = this.user;
    return { entry, filled, others, ATTENDANCE_DASH, wanted, calledfrom, key: this.saving.key };
  }

  protected openclosecamera(): void {
    void this.leftForms.toCamera(this.page, this.left(), this.entry.action, true);
  }

  // Saving

  mayBeLeft(): MayBeLeft {
    const may = this.unsaved.mayBeLeft(this.entry, this.disable_save);
    return may === true && this.others.length ? 'ask' : may;
  }

  protected readonly saveOut = async (): Promise<void> => {
    if (this.disable_save) return;
    this.disable_save = true;
    this.saving.save_message = 'Please wait...';
    try {
      if (!knowsCompany(this.user)) return;
      await this.place.bringUpToDate();
      this.renew();
      const refused = refusals(this.entry, this.rules)[0] ?? (await this.open.meterRefusal(this.entry));
      // While the save runs, the fields are inert and can't take the focus. So wait until it has ended.
      if (refused) return void setTimeout(() => refuse(this.user, refused, reason => this.place.tellRefusal(reason)));
      const message = meterDoubt(this.entry);
      if (message && !(await confirmed(this.user, { message }))) return;
      const { entry, visible, withFigures, visited_parties } = this;
      if (this.user.live_offline !== 'LIVE') {
        await this.saving.queue(entry, visible);
        await this.leave();
        return;
      }
      const saved = await this.saving.post(entry, { visible, withFigures, visited_parties }, this.saveOut);
      if (saved === 'REFUSED') await this.dropClosed();
      else if (saved) await this.leave(saved === 'UPLOADED' && this.user.calledfrom === 'BEATVISIT');
    } finally {
      this.disable_save = false;
    }
  };

  /** Removes the visit from the form if another device has closed it meanwhile. */
  private async dropClosed(): Promise<void> {
    const { visit } = this.entry;
    if (!(await this.open.load(this.load)) || this.open.rows.some(({ SNO }) => SNO === visit?.SNO)) return;
    if (this.others.length) this.goOnByItself();
    else this.begin();
  }

  /** Continues with another entry. Save is disabled for a second, or a double tap would check that visit out, too. */
  private goOnByItself(): void {
    this.goOn(this.others[0]);
    this.isNext = true;
    setTimeout(() => (this.isNext = false), 1000);
  }

  private async leave(toBeat = false): Promise<void> {
    // Don't navigate if the user has opened another page meanwhile.
    if (!this.isOpen) return;
    if (this.entry.visit?.FOLLOWACTION === 'ATTENDANCE') this.user.backfrom = 'CHECKOUT';
    this.user.ATTENDANCE_DASH = 'N';
    this.user.selected_party = [];
    this.entry = emptyCheckout();
    // Entries for other visits would be lost with the page, so stay here.
    if (this.others.length) {
      this.goOnByItself();
      return void this.load();
    }
    // `navigateRoot` would destroy the pages below, and one of them has unsaved input: go back to it.
    const isAwaited = this.stack.pages.slice(0, -1).some(page => page.mayBeLeft && page.mayBeLeft() !== true);
    if (isAwaited) return void (await this.nav.pop());
    await this.nav.navigateRoot(toBeat ? '/beatvisit' : '/dashboard');
  }
}
