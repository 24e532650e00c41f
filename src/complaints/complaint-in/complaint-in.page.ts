import { NgTemplateOutlet } from '@angular/common';
import { Component, ElementRef, inject, viewChild } from '@angular/core';
import { FormsModule } from '@angular/forms';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { getday, getDtTmNew, getFormatDt } from '../../platform/dates';
import { openAddress } from '../../platform/windows';
import { GentblRow } from '../../session/rows';
import { SaveKey } from '../../session/save-key';
import { PickedParty, pickedParty } from '../../session/user/party';
import { UserService } from '../../session/user/user.service';
import { answerToSave } from '../../shared/answer';
import { baseName, isOfDay } from '../../shared/attendance/base-party';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { complaintVisit } from '../../shared/complaint-record';
import { FieldComponent } from '../../shared/controls/field.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { distanceText } from '../../shared/distance';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { Overlays } from '../../shared/overlays.service';
import { PartyPosition } from '../../shared/party-position';
import { nextReceipt, paymentRemark } from '../../shared/payment';
import { PhotoTrip } from '../../shared/photo-trip.service';
import { Pickers } from '../../shared/pickers.service';
import { forgive, refuse } from '../../shared/refuse';
import { DayMarks } from '../day-marks';
import { ComplaintDetails } from '../detail-fields/complaint-details';
import { asksDetails, heldDetails, HeldDetails, restoreDetails, takeValues } from '../detail-fields/detail-fields';
import { DetailFieldsComponent } from '../detail-fields/detail-fields.component';
import { attendanceRemark, handedOver, rowOf, WorkParties } from '../work-parties';
import {
  asksProduct,
  CallType,
  ComplaintEntry,
  dayEntry,
  emptyEntry,
  refusal,
  takeParty,
  typeOf,
  visitOf,
} from './complaint-entry';
import { ComplaintLists } from './complaint-lists';
import { save_detail, SavedComplaint, tellOfComplaint } from './complaint-saved';

/** What waits while the camera is open. */
interface LeftForm {
  entry: ComplaintEntry;
  details: HeldDetails;
}

/** Registers a complaint, or records a visit on one that was allocated to the user, and closes it. */
@Component({
  selector: 'app-complaint-in',
  templateUrl: './complaint-in.page.html',
  styleUrl: './complaint-in.page.scss',
  imports: [
    BottomBarComponent,
    DetailFieldsComponent,
    FieldComponent,
    FormsModule,
    IconButtonComponent,
    IconComponent,
    IonButtons,
    IonContent,
    IonFooter,
    IonHeader,
    IonToolbar,
    NetworkBannerComponent,
    NgTemplateOutlet,
  ],
  providers: [ComplaintDetails, ComplaintLists, DayMarks, PartyPosition, WorkParties],
})
export class ComplaintInPage implements ViewWillEnter, ViewWillLeave {
  protected readonly user = inject(UserService);
  protected readonly lists = inject(ComplaintLists);
  protected readonly details = inject(ComplaintDetails);
  protected readonly place = inject(PartyPosition);
  private readonly days = inject(DayMarks);
  protected readonly parties = inject(WorkParties);
  private readonly trip = inject(PhotoTrip);
  private readonly overlays = inject(Overlays);
  private readonly pickers = inject(Pickers);
  private readonly questions = viewChild(DetailFieldsComponent);
  private readonly txtremarks = viewChild<ElementRef<HTMLElement>>('txtremarks');

  protected readonly getday = getday;
  protected curdt = getDtTmNew(Date.now());
  protected entry = emptyEntry();
  protected segment: 'basic' | 'detail' = 'basic';
  protected disable_save = false;
  private readonly key = new SaveKey();
  /** Changes whenever the page is entered or left: what was asked before must not fill the form then. */
  private stay = 0;
  private given = handedOver(this.user);
  /** The complaint whose code the customer has told already. */
  private opened = '';

  constructor() {
    Object.assign(this.place, { calllocation: 3, pause: 3000 });
    void this.place.getLocation();
  }

  ionViewWillEnter(): void {
    void this.myconstfunc();
  }

  ionViewWillLeave(): void {
    this.stay++;
    this.user.captureimage = '';
  }

  // Starting

  private async myconstfunc(): Promise<void> {
    const stay = ++this.stay;
    this.curdt = getDtTmNew(Date.now());
    this.given = handedOver(this.user);
    this.user.varParty = '';
    this.start({ ...emptyEntry(), party: this.given.party });
    const left = await this.trip.back<LeftForm>('complaint-in');
    if (stay !== this.stay) return;
    if (left) this.comeBack(left.form, left.picture);
    void this.details.load();
    if (!left) void this.allparty();
    else void this.parties.load(this.allparty);
    await this.lists.load();
    // With party and type given, the remark is what is left to say.
    if (stay === this.stay && this.lists.fixed) setTimeout(() => this.txtremarks()?.nativeElement.focus(), 500);
  }

  private start(entry: ComplaintEntry): void {
    forgive();
    this.entry = entry;
    this.segment = 'basic';
    this.opened = '';
    this.details.answer();
    this.locate();
  }

  /** From the camera the form comes back as it was left, with the picture. Only its follow-up starts again today. */
  private comeBack({ entry, details }: LeftForm, picture: string): void {
    const webcamImage = picture || entry.webcamImage;
    this.start({ ...entry, webcamImage, followdt: getFormatDt(Date.now()) });
    this.details.answer(fields => restoreDetails(fields, details));
  }

  /** Reads the parties and fills in the one that was handed over. Who works on complaints begins by choosing one. */
  private readonly allparty = async (): Promise<void> => {
    const { stay, given } = this;
    const rows = await this.parties.load(this.allparty);
    if (!rows || stay !== this.stay || this.entry.party !== given.party) return;
    const row = given.party ? rowOf(rows, given) : undefined;
    if (row) this.take({ ...pickedParty(row, this.keepsDetails()), party: given.party });
    else if (!given.party && this.user.complaint_allowed === 'N') await this.partyList();
  };

  /** Empties the whole form. A user who works with one party keeps it. */
  protected clear(): void {
    this.given = handedOver(this.user);
    this.user.captureimage = '';
    this.start({ ...emptyEntry(), party: this.given.party, paymt: 'CASH' });
    if (this.given.party) void this.allparty();
    void this.lists.refresh();
  }

  // What follows from the form

  protected get typed(): CallType {
    const { entry, lists } = this;
    return typeOf({ entry, fixed: lists.fixed, rows: lists.currentcalltype }, this.user);
  }

  /** What the company presets holds until something else is chosen. */
  protected get action(): string {
    return this.entry.action || this.lists.action;
  }

  protected get distance(): string {
    return this.entry.party ? distanceText(this.place, this.entry.allowed_mtr) : '';
  }

  protected asksProduct = (): boolean => asksProduct(this.user, this.lists.product_for_other);
  private keepsDetails = (): boolean => this.user.comdetail_allowed === 'Y' && this.user.complaint_allowed === 'N';

  /** Leaving the details by the tab only reminds of what is missing. */
  protected basic(): void {
    if (this.segment === 'detail') this.questions()?.backtobasic();
    this.segment = 'basic';
  }

  // Filling in the form

  protected async partyList(): Promise<void> {
    const { stay } = this;
    const picked = await this.parties.pick();
    if (picked && stay === this.stay) this.take(picked);
  }

  private take(picked: PickedParty): void {
    Object.assign(this.entry, takeParty(picked, this.user));
    if (this.keepsDetails()) this.details.answer(fields => takeValues(fields, picked));
    this.locate();
  }

  private locate(): void {
    const { party, party_lat, party_long } = this.entry;
    const { lat, long } = this.place;
    Object.assign(this.place, { party_lat: party ? (party_lat ?? null) : undefined, party_long, distancem: undefined });
    if (party && lat !== undefined && long !== undefined) this.place.diffkm({ latitude: lat, longitude: long });
  }

  protected async callctype(): Promise<void> {
    const picked = await this.pickers.value('CURRENTCALLLIST', this.lists.currentcalltype);
    if (picked) this.entry.calltype = picked.NAME ?? '';
  }

  protected addtype(type: 'CURRENT CALL TYPE' | 'FOLLOWUP ACTION', event: Event): Promise<void> {
    const rows = type === 'FOLLOWUP ACTION' ? this.lists.followList : this.lists.currentcalltype;
    return this.pickers.newValue(type, event, row => rows.push(row));
  }

  protected async calluser(): Promise<void> {
    const picked = await this.pickers.oneUser(this.lists.user_list, 'COMPLAINT_USERS');
    if (picked) Object.assign(this.entry, { allocate_to: picked.USR ?? '', allocate_phone: picked.PHONE ?? '' });
  }

  protected async getremarks(): Promise<void> {
    const picked = await this.pickers.row<GentblRow>('REMARKLIST', this.lists.remarks_list);
    if (!picked) return;
    forgive();
    this.entry.remark = picked.NAME ?? '';
  }

  protected async openCalendar(): Promise<void> {
    const day = await this.overlays.modal<string>('calendar', { option: { value: this.entry.followdt } });
    if (day) this.entry.followdt = day;
  }

  /** Some actions mark the working day: they bring the party at which days begin. */
  protected async callFlwAct(): Promise<void> {
    const picked = await this.pickers.value('FOLLOWLIST', this.lists.followList);
    if (!picked) return;
    const [action, base] = [picked.NAME ?? '', picked.PRODISC];
    if (this.entry.alldisable) Object.assign(this.entry, dayEntry(), { remark: '' });
    this.entry.action = action;
    this.locate();
    if (base) await this.setparty(action, base);
  }

  private async setparty(action: string, base: string): Promise<void> {
    const { stay, lists, user, place } = this;
    const name = isOfDay(action) ? baseName(user, action as 'ATTENDANCE', lists.followList) : base;
    const row = await this.parties.dayParty(name, place, { station: 'OFFICE', state: 'OFFICE' });
    if (!row || stay !== this.stay || this.entry.action !== action) return;
    Object.assign(this.entry, dayEntry(row), { remark: attendanceRemark(user.varUsr) });
    this.locate();
  }

  protected rect(book: string): void {
    Object.assign(this.entry, nextReceipt(this.lists.user_receipt_no, book));
  }

  protected async callPymt(): Promise<void> {
    const picked = await this.pickers.value('PAYMENTLIST', this.lists.paymentList);
    if (!picked) return;
    this.entry.paymt = picked.NAME ?? '';
    this.onamt();
  }

  protected onamt(): void {
    this.entry.remark = paymentRemark(this.entry);
  }

  // The picture

  protected openclosecamera(): void {
    const { entry, action, details } = this;
    void this.trip.leave('complaint-in', { entry, details: heldDetails(details.flex_arr ?? []) }, action);
  }

  protected async viewimage(): Promise<void> {
    const picture = { type: 'MARKVISIT', img: this.entry.webcamImage };
    if ((await this.overlays.modal('vstconzoom', picture)) === 'NOIMAGE') this.entry.webcamImage = '';
  }

  // Saving

  protected async saveVisit(): Promise<void> {
    const { user, lists, place, typed: type } = this;
    if (this.disable_save) return;
    const entry = { ...this.entry, action: this.action };
    const fields = isOfDay(entry.action) || !asksDetails(type.enqDetail, user) ? [] : (this.details.flex_arr ?? []);
    const { product_for_other, allocate_to_required } = lists;
    const rules = { type, fields, product_for_other, allocate_to_required, located: place.lat !== undefined };
    const refused = refusal(entry, rules, user);
    if (refused) {
      this.segment = fields.some(({ NAME }) => NAME === refused[0]) ? 'detail' : 'basic';
      return void setTimeout(() => refuse(user, refused));
    }
    this.disable_save = true;
    this.disable_save = (await this.mayClose(entry, type)) && (await this.savecom(entry, type, fields));
  }

  /** A complaint that has a code is closed only with its customer. */
  private async mayClose(
    { action, com_otp: OTPTOMATCH }: ComplaintEntry,
    { complaint_no }: CallType,
  ): Promise<boolean> {
    const asks = OTPTOMATCH && action === 'CLOSE' && this.user.shwfollowaction === 'Y';
    if (!asks || this.opened === complaint_no) return true;
    if ((await this.overlays.panel('ASK OTP', undefined, { OTPTOMATCH })) !== 'DONE') return false;
    this.opened = complaint_no;
    return true;
  }

  /** Whether the complaint was saved, and the page is left. */
  private async savecom(entry: ComplaintEntry, type: CallType, fields: SavedComplaint['fields']): Promise<boolean> {
    const { user, lists } = this;
    const { lat, long, distancem } = this.place;
    const again = () => this.saveVisit();
    const visit = visitOf(entry, type);
    // The service knows a complaint that is sent again by its new number; everything else needs the key.
    const registers = user.complaint_allowed === 'Y' && visit.complaint_no;
    const body = complaintVisit(user, { ...visit, lat, long, distancem }, 'COMPLAINT');
    const reply = await answerToSave(user, user.saveVisit_comp(body + (registers ? '' : this.key.pair)), again);
    if (!reply) return false;
    if (reply.status !== 'Success') {
      user.showtoast(reply.message ?? '');
      // Somebody may have taken the number meanwhile.
      void lists.listCall();
      return false;
    }
    const saved = { entry, type, visit, fields, reply };
    if (!fields.length) user.showtoast(reply.message ?? '');
    else if (!(await save_detail(user, saved, again))) return false;
    this.key.renew();
    tellOfComplaint(user, saved, lists);
    this.start(emptyEntry());
    await user.navCtrl.navigateRoot('/dashboard');
    return true;
  }

  // Leading elsewhere

  protected attendance(): void {
    void this.days.attendance(this.lists.attendancetime, this.place);
  }

  protected openxls(): void {
    openAddress(this.user.soplink);
  }
}
