import { Component, ElementRef, inject, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { GentblRow } from '../../session/rows';
import { PickedParty } from '../../session/user/party';
import { formParts } from '../../shared/form/form-parts';
import { answerToSave } from '../../shared/request/answer';
import { isOfDay } from '../../shared/attendance/base-party';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { complaintVisit } from '../../shared/task/complaint-record';
import { Overlays } from '../../shared/picker/overlays.service';
import { PartyPosition } from '../../shared/party/party-position';
import { PaymentFieldsComponent } from '../../shared/payment/payment-fields.component';
import { PhotoFieldComponent } from '../../shared/photo/photo-field.component';
import { forgive, refuse } from '../../shared/form/refuse';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { CallType, typeOf } from '../call-type';
import { DayMarks } from '../day-marks';
import { ComplaintDetails } from '../detail-fields/complaint-details';
import { asksDetails } from '../detail-fields/detail-fields';
import { DetailFieldsComponent } from '../detail-fields/detail-fields.component';
import { WorkParties } from '../work-parties';
import { FollowupFieldsComponent } from '../work-form/followup-fields.component';
import { PartyFieldComponent } from '../work-form/party-field.component';
import { WorkBarComponent } from '../work-form/work-bar.component';
import { WorkForm } from '../work-form/work-form';
import {
  asksProduct,
  ComplaintEntry,
  dayEntry,
  emptyEntry,
  recordOf,
  refusal,
  takeParty,
  visitOf,
} from './complaint-entry';
import { ComplaintLists } from './complaint-lists';
import { save_detail, SavedComplaint, tellOfComplaint } from './complaint-saved';

/** Registers a complaint, or records a visit on one that was allocated to the user, and closes it. */
@Component({
  selector: 'app-complaint-in',
  templateUrl: './complaint-in.page.html',
  styleUrl: './complaint-in.page.scss',
  imports: [
    formParts,
    BottomBarComponent,
    DetailFieldsComponent,
    FollowupFieldsComponent,
    IonContent,
    PartyFieldComponent,
    PaymentFieldsComponent,
    PhotoFieldComponent,
    WorkBarComponent,
  ],
  providers: [ComplaintDetails, ComplaintLists, DayMarks, PartyPosition, UnsavedForm, WorkParties],
})
export class ComplaintInPage extends WorkForm<ComplaintEntry> {
  protected readonly lists = inject(ComplaintLists);
  private readonly days = inject(DayMarks);
  private readonly overlays = inject(Overlays);
  private readonly txtremarks = viewChild<ElementRef<HTMLElement>>('txtremarks');

  protected readonly page = 'complaint-in';
  protected override readonly office = { station: 'OFFICE', state: 'OFFICE' };
  protected readonly emptyEntry = emptyEntry;
  protected readonly dayEntry = dayEntry;
  protected entry = emptyEntry();
  /** The complaint whose code the customer has told already. */
  private opened = '';

  protected taken(picked: PickedParty): Partial<ComplaintEntry> {
    return takeParty(picked, this.user);
  }

  /** The complaint whose answer got lost may have the number that the form proposes: the next one needs another. */
  protected override take(picked: PickedParty, byItself = false): void {
    super.take(picked, byItself);
    if (this.key.isPending) void this.lists.listCall();
  }

  protected override start(entry: ComplaintEntry): void {
    super.start(entry);
    this.opened = '';
  }

  /** With party and type given, the remark is what is left to say. */
  protected override listed(): void {
    if (this.lists.fixed) setTimeout(() => this.txtremarks()?.nativeElement.focus(), 500);
  }

  /** Who works on complaints begins by choosing one, unless he has begun with something else while the list was loading. */
  protected override unhanded(): void {
    const hasBegun = this.unsaved.isEntered(this.entry) || document.querySelector('ion-modal, ion-popover, ion-alert');
    if (this.user.complaint_allowed === 'N' && !hasBegun) void this.partyList();
  }

  protected override clear(): void {
    super.clear();
    this.unsaved.fill(this.entry, { paymt: 'CASH' });
  }

  // What follows from the form

  protected get typed(): CallType {
    const { entry, lists } = this;
    return typeOf({ entry, fixed: lists.fixed, rows: lists.currentcalltype }, this.user);
  }

  protected asksProduct = (): boolean => asksProduct(this.user, this.lists.product_for_other);

  // Filling in the form

  protected async callctype(): Promise<void> {
    const picked = await this.pickers.value('CURRENTCALLLIST', this.lists.currentcalltype);
    if (picked) this.entry.calltype = picked.NAME ?? '';
  }

  protected addtype(type: 'CURRENT CALL TYPE' | 'FOLLOWUP ACTION', event: Event): Promise<void> {
    const rows = type === 'FOLLOWUP ACTION' ? this.lists.followList : this.lists.currentcalltype;
    return this.pickers.newValue(type, event, row => rows.push(row));
  }

  protected async getremarks(): Promise<void> {
    const picked = await this.pickers.row<GentblRow>('REMARKLIST', this.lists.remarks_list);
    if (!picked) return;
    forgive();
    this.entry.remark = picked.NAME ?? '';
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
    if (await this.mayClose(entry, type)) await this.savecom(entry, type, fields);
    this.disable_save = false;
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

  private async savecom(entry: ComplaintEntry, type: CallType, fields: SavedComplaint['fields']): Promise<void> {
    const { user, lists, stay } = this;
    const { lat, long, distancem } = this.place;
    const again = () => this.saveVisit();
    const visit = visitOf(entry, type);
    const body =
      complaintVisit(user, { ...visit, lat, long, distancem }, 'COMPLAINT') + this.key.pairFor(...recordOf(entry));
    const reply = await answerToSave(user, user.saveVisit_comp(body), again);
    if (!reply) return;
    if (reply.status !== 'Success') {
      user.showtoast(reply.message ?? '');
      // Somebody may have taken the number meanwhile.
      return lists.listCall();
    }
    const saved = { entry, type, visit, fields, reply };
    if (!fields.length) user.showtoast(reply.message ?? '');
    else if (!(await save_detail(user, saved, again))) return;
    tellOfComplaint(user, saved, lists);
    this.start(emptyEntry());
    // The user may have opened another page meanwhile.
    if (stay === this.stay) await user.navCtrl.navigateRoot('/dashboard');
  }

  protected async attendance(): Promise<void> {
    const { stay, lists } = this;
    if (!(await lists.knowsDay())) return;
    const isMarked = await this.days.attendance(lists.attendancetime, this.place);
    // The user may have opened another page meanwhile.
    if (!isMarked || stay !== this.stay) return;
    // Who has begun a complaint goes on with it.
    if (this.unsaved.isEntered(this.entry)) await lists.day();
    else await this.user.navCtrl.navigateForward('/dashboard');
  }
}
