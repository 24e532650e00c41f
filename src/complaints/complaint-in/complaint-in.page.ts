import { Component, ElementRef, inject, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { isTyping } from '../../platform/fields';
import { GentblRow, VisitRow } from '../../session/rows';
import { PickedParty } from '../../session/user/party';
import { formParts } from '../../shared/form/form-parts';
import { answerToSave } from '../../shared/request/answer';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { complaintVisit } from '../../shared/task/complaint-record';
import { ComplaintRules } from '../../shared/task/complaint-rules';
import { Overlays } from '../../shared/picker/overlays.service';
import { PartyPosition } from '../../shared/party/party-position';
import { renumbered } from '../../shared/payment/payment';
import { PaymentFieldsComponent } from '../../shared/payment/payment-fields.component';
import { PhotoFieldComponent } from '../../shared/photo/photo-field.component';
import { forgive, Refusal } from '../../shared/form/refuse';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { CallType, typeOf } from '../call-type';
import { DayAtBase } from '../day-at-base';
import { ComplaintDetails } from '../detail-fields/complaint-details';
import { asksDetails } from '../detail-fields/detail-fields';
import { DetailFieldsComponent } from '../detail-fields/detail-fields.component';
import { closeComplaint } from '../notices';
import { WorkParties } from '../work-parties';
import { FollowupFieldsComponent } from '../work-form/followup-fields.component';
import { PartyFieldComponent } from '../work-form/party-field.component';
import { WorkBarComponent } from '../work-form/work-bar.component';
import { notLocated, WorkForm } from '../work-form/work-form';
import {
  asksProduct,
  choosesWork,
  ComplaintEntry,
  dayEntry,
  emptyEntry,
  recordOf,
  refusal,
  storedComplaint,
  takeParty,
  visitOf,
} from './complaint-entry';
import { ComplaintLists } from './complaint-lists';
import { save_detail, SavedComplaint, tellOfComplaint, toldOf } from './complaint-saved';

/** Registers a complaint, or records a visit on one that was allocated to the user. Such a visit may close it. */
@Component({
  selector: 'app-complaint-in',
  templateUrl: './complaint-in.page.html',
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
  providers: [ComplaintDetails, ComplaintLists, ComplaintRules, DayAtBase, PartyPosition, UnsavedForm, WorkParties],
})
export class ComplaintInPage extends WorkForm<ComplaintEntry> {
  protected readonly lists = inject(ComplaintLists);
  private readonly days = inject(DayAtBase);
  private readonly overlays = inject(Overlays);
  private readonly rules = inject(ComplaintRules);
  private readonly txtremarks = viewChild<ElementRef<HTMLElement>>('txtremarks');

  protected readonly page = 'complaint-in';
  protected override readonly office = { station: 'OFFICE', state: 'OFFICE' };
  protected readonly emptyEntry = emptyEntry;
  protected readonly dayEntry = dayEntry;
  protected entry = emptyEntry();
  /** The complaint whose closing code was entered correctly. A repeated save doesn't ask for it again. */
  private opened = '';

  protected get replyTo(): string {
    return this.entry.taken?.complaint_no ?? '';
  }

  protected stored(row: VisitRow): Partial<ComplaintEntry> {
    return storedComplaint(row, this.entry);
  }

  protected override newDay(): void {
    super.newDay();
    this.lists.newDay();
  }

  protected taken(picked: PickedParty): Partial<ComplaintEntry> {
    return takeParty(picked, this.user);
  }

  /** If a save got no response, the server may have used the proposed number, so the next complaint needs a new one. */
  protected override take(picked: PickedParty, byItself = false): void {
    super.take(picked, byItself);
    if (this.key.isPending) void this.lists.listCall();
  }

  protected override start(entry: ComplaintEntry): void {
    super.start(entry);
    this.opened = '';
  }

  /** If the company has fixed the type for this user, only the remark is left to enter, so it gets the focus. */
  protected override listed(): void {
    if (this.lists.fixed) setTimeout(() => isTyping() || this.txtremarks()?.nativeElement.focus(), 500);
  }

  /** Users who work on complaints begin by choosing one, so the list opens unless they have begun something else. */
  protected override unhanded(): void {
    const hasBegun = this.unsaved.isEntered(this.held) || document.querySelector('ion-modal, ion-popover, ion-alert');
    if (this.user.complaint_allowed === 'N' && !hasBegun) void this.overlays.inTurn(() => this.partyList());
  }

  protected override async clear(): Promise<boolean> {
    const isCleared = await super.clear();
    if (isCleared) this.unsaved.fill(this.entry, { paymt: 'CASH' });
    return isCleared;
  }

  // Values that result from the form

  protected get typed(): CallType {
    const { entry, lists } = this;
    return typeOf({ entry, fixed: lists.fixed, rows: lists.currentcalltype ?? [] }, this.user);
  }

  protected asksProduct = (): boolean => asksProduct(this.user, this.lists.product_for_other);
  protected chooses = (): boolean => choosesWork(this.user, this.action);

  // Filling in the form

  protected async callctype(): Promise<void> {
    const rows = await this.lists.callTypes();
    const picked = rows && (await this.pickers.value('CURRENTCALLLIST', rows));
    if (picked) this.entry.calltype = picked.NAME ?? '';
  }

  protected addtype(type: 'CURRENT CALL TYPE' | 'FOLLOWUP ACTION', event: Event): Promise<void> {
    const { lists } = this;
    return this.pickers.newValue(type, event, row => {
      (type === 'FOLLOWUP ACTION' ? lists.followList : lists.currentcalltype)?.push(row);
    });
  }

  protected async getremarks(): Promise<void> {
    const picked = await this.pickers.row<GentblRow>('REMARKLIST', this.lists.remarks_list);
    if (!picked) return;
    forgive();
    this.entry.remark = picked.NAME ?? '';
  }

  // Saving

  protected async save(): Promise<Refusal | undefined> {
    const { user, lists, place, marksDay } = this;
    if (!marksDay && !(await this.isReady())) return undefined;
    const fields = marksDay || !asksDetails(this.typed.enqDetail, user) ? [] : (this.details.flex_arr ?? []);
    const { product_for_other, allocate_to_required } = lists;
    const located = place.lat !== undefined;
    const rules = { type: this.typed, fields, product_for_other, allocate_to_required, located };
    const refused = refusal({ ...this.entry, action: this.action }, rules, user);
    if (refused) {
      this.segment = fields.some(({ NAME }) => NAME === refused[0]) ? 'detail' : 'basic';
      return refused;
    }
    if (!(await this.isLocated())) return notLocated;
    if (!marksDay && this.replyTo && !(await this.catchUp())) return undefined;
    const com_otp = await this.closingCode();
    if (com_otp !== undefined) await this.savecom({ ...this.entry, action: this.action, com_otp }, fields);
    return undefined;
  }

  /**
   * Asks for the customer's code before a complaint is closed: the one from its registration or, if there is none and
   * the company requires one, a new one that is sent now. Undefined if it wasn't entered: then nothing may be saved.
   */
  private async closingCode(): Promise<string | undefined> {
    const { entry, replyTo: complaint_no, typed } = this;
    const { com_otp: OTPTOMATCH, party } = entry;
    if (this.action !== 'CLOSE' || !complaint_no || this.opened === complaint_no) return OTPTOMATCH;
    if (!OTPTOMATCH) return this.rules.closingCode({ party, calltype: typed.calltype, complaint_no }, this.saveVisit);
    if ((await this.overlays.panel('ASK OTP', undefined, { OTPTOMATCH })) !== 'DONE') return undefined;
    this.opened = complaint_no;
    return OTPTOMATCH;
  }

  private async savecom(entry: ComplaintEntry, fields: SavedComplaint['fields']): Promise<void> {
    const { user, lists, stay, typed: type, saveVisit } = this;
    const { lat, long, distancem } = this.place;
    const visit = visitOf(entry, type);
    const isRepeated = this.key.isPending;
    const body =
      complaintVisit(user, { ...visit, lat, long, distancem }, 'COMPLAINT') + this.key.pairFor(...recordOf(entry));
    const reply = await answerToSave(user, user.saveVisit_comp(body), saveVisit);
    if (!reply) return;
    if (reply.status !== 'Success') {
      user.showtoast(reply.message ?? '');
      // Another user may have taken the complaint's or the receipt's number meanwhile, so load the next ones.
      await Promise.all([lists.listCall(), entry.rect_no && lists.receipts()]);
      return void Object.assign(this.entry, renumbered(this.entry, lists.user_receipt_no));
    }
    const saved = { entry, type, visit, fields, reply, isRepeated };
    if (!fields.length) user.showtoast(reply.message ?? '');
    else if (!(await save_detail(user, saved, saveVisit))) return;
    // The messages about a reply contain the complaint's details even if this user may not edit them.
    const told = toldOf(saved, this.replyTo ? this.details.flex_arr : fields);
    const closes = entry.action === 'CLOSE' && !!this.replyTo;
    if (closes && !(await closeComplaint(user, told, { ...entry, OTP: entry.com_otp }, saveVisit))) return;
    void tellOfComplaint(user, saved, told, lists);
    this.start(emptyEntry());
    // The user may have opened another page meanwhile.
    if (stay === this.stay) await user.navCtrl.navigateRoot('/dashboard');
  }

  protected async attendance(): Promise<void> {
    const { stay, lists } = this;
    const isMarked = await this.days.attendance(lists.attendancetime);
    // The user may have opened another page meanwhile.
    if (!isMarked || stay !== this.stay) return;
    // A user who has begun a complaint stays on the form.
    if (this.unsaved.isEntered(this.held)) await lists.day();
    else await this.user.navCtrl.navigateForward('/dashboard');
  }
}
