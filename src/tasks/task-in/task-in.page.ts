import { Component, ElementRef, inject, viewChild } from '@angular/core';
import type { ViewDidEnter, ViewDidLeave, ViewWillEnter } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { getday, getDtTmNew } from '../../platform/dates';
import { isTyping } from '../../platform/fields';
import { onNewDay } from '../../platform/today';
import { openAddress } from '../../platform/windows';
import { PartyMaster } from '../../session/party-master';
import { GentblRow, PartyRow } from '../../session/rows';
import { PickedParty, pickedParty } from '../../session/user/party';
import { SaveKey } from '../../session/save-key';
import { emptiesForm } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';
import { formParts } from '../../shared/form/form-parts';
import { MayBeLeft } from '../../shared/form/leaving';
import { BarComponent } from '../../shared/bar/bar.component';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { distanceText } from '../../shared/party/distance';
import { tellChat } from '../../shared/task/notices';
import { answerOf, answerToSave } from '../../shared/request/answer';
import { findParty, ownParty } from '../../shared/party/find-party';
import { Overlays } from '../../shared/picker/overlays.service';
import { renumbered } from '../../shared/payment/payment';
import { PaymentFieldsComponent } from '../../shared/payment/payment-fields.component';
import { PhotoFieldComponent } from '../../shared/photo/photo-field.component';
import { LocateButtonComponent } from '../../shared/party/locate-button.component';
import { Pickers } from '../../shared/picker/pickers.service';
import { noLocation, PartyPosition } from '../../shared/party/party-position';
import { refuse } from '../../shared/form/refuse';
import { LeftForms } from '../../shared/form/left-forms.service';
import { UnsavedForm, untouched } from '../../shared/form/unsaved-form';
import { closedList, taskBody } from '../task-body';
import { toldUsers } from '../task-notices';
import { NumberedType, prefixOf } from '../../shared/task/task-number';
import { EntryLists } from './entry-lists';
import { emptyEntry, entryNews, newDays, refusal, TaskEntry, typeOf } from './task-entry';

/** The party's open task; `usr` is its creator. */
interface OpenTask extends NumberedType {
  usr: string;
}

/** The form's state, which is stored while the capture page is open or the app is in the background. */
interface LeftForm {
  task: TaskEntry;
  filled: object;
  picked?: GentblRow;
  open?: OpenTask;
  key: object;
}

/** The form for a new task with its party, location, photo and payment. */
@Component({
  selector: 'app-task-in',
  templateUrl: './task-in.page.html',
  styleUrl: './task-in.page.scss',
  imports: [
    formParts,
    BarComponent,
    BottomBarComponent,
    IonContent,
    LocateButtonComponent,
    PaymentFieldsComponent,
    PhotoFieldComponent,
  ],
  providers: [EntryLists, PartyPosition, UnsavedForm],
})
export class TaskInPage implements ViewWillEnter, ViewDidEnter, ViewDidLeave {
  protected readonly user = inject(UserService);
  protected readonly lists = inject(EntryLists);
  protected readonly place = inject(PartyPosition);
  private readonly overlays = inject(Overlays);
  private readonly pickers = inject(Pickers);
  private readonly nav = inject(NavController);
  private readonly master = inject(PartyMaster);
  private readonly unsaved = inject(UnsavedForm);
  private readonly leftForms = inject(LeftForms);
  private readonly txtremarks = viewChild.required<ElementRef<HTMLElement>>('txtremarks');

  protected readonly getday = getday;
  protected curdt = getDtTmNew(Date.now());
  protected task = emptyEntry();
  protected disable_save = false;
  private entered = false;
  /** Whether the navigation to the home page has started. */
  private leading = false;
  private readonly key = new SaveKey();
  /** The name of the party that the form was opened with, until the party's record is found. */
  private named = '';
  private allowed_mtr?: string | null;
  private picked?: GentblRow;
  private open?: OpenTask;

  constructor() {
    this.leftForms.keepHidden(() => (this.mayBeLeft() !== true ? { page: 'task-in', form: this.left() } : undefined));
    this.place.readOnce();
    this.place.counted = true;
    this.place.exact = false;
    onNewDay(() => {
      this.curdt = getDtTmNew(Date.now());
      this.followDay();
    });
  }

  /**
   * Moves untouched dates to the new day. After an unanswered save they stay, since the server may have stored the
   * task.
   */
  private followDay(): void {
    if (!this.key.isPending) this.unsaved.renew(this.task, newDays());
  }

  /** Sets up the form before the page is visible, so that text typed right after opening isn't overwritten. */
  ionViewWillEnter(): void {
    if (!this.entered || this.user.varParty) this.start({ ...emptyEntry(), party: this.user.varParty });
    this.entered = true;
    this.user.varParty = '';
  }

  async ionViewDidEnter(): Promise<void> {
    this.curdt = getDtTmNew(Date.now());
    void this.place.getLocation();
    const isOther = ({ task }: LeftForm): boolean =>
      this.mayBeLeft() !== true || (!!this.task.party && task.party !== this.task.party);
    const left = await this.leftForms.back<LeftForm>('task-in', isOther);
    if (left) {
      const { task, filled, picked, open, key } = left.form;
      this.start({ ...task, webcamImage: left.picture || task.webcamImage }, emptyEntry());
      // Forms that an older release stored on the device have no `filled`.
      this.unsaved.filled = { ...this.unsaved.filled, ...filled };
      [this.picked, this.open] = [picked, open];
      this.key.resume(key);
      this.followDay();
    }
    void this.load();
  }

  ionViewDidLeave(): void {
    this.user.captureimage = '';
  }

  // Starting

  private start(entry: TaskEntry, filled = entry): void {
    this.task = entry;
    this.unsaved.begin(filled);
    this.named = entry.party;
    this.place.measureTo();
    this.picked = this.open = undefined;
    this.key.renew();
  }

  private async load(): Promise<void> {
    this.lists.load();
    void this.findNamed();
    // Party and type are fixed for this user, so the remark is the first field to fill in.
    if (await this.lists.sequence()) setTimeout(() => isTyping() || this.txtremarks().nativeElement.focus(), 500);
  }

  protected async refresh(): Promise<void> {
    if (this.disable_save || (this.unsaved.isEntered(this.task) && !(await emptiesForm(this.user)))) return;
    this.start(emptyEntry());
    void this.load();
  }

  private readonly findNamed = async (): Promise<void> => {
    const only = await ownParty(this.user, this.master, this.findNamed);
    if (only) this.unsaved.fill(this.task, { party: (this.named = only.PARTY ?? '') });
    const { named } = this;
    if (!named) return;
    const answer = await answerOf(this.user, this.user.callpartyList(), this.findNamed);
    const row = findParty((!Array.isArray(answer) && answer?.data) || [], named);
    // The user may have picked another party in the meantime.
    if (!row || this.named !== named) return;
    const picked = pickedParty(row, false);
    this.locate(picked);
    if (!this.continues(row)) return;
    const { currentcall_type, complaint_no, complaint_blno } = picked;
    this.open = {
      calltype: currentcall_type ?? '',
      comp_seq: prefixOf(complaint_no ?? ''),
      comp_blno: complaint_blno ?? 0,
      complaint_no: complaint_no ?? '',
      usr: picked.usr ?? '',
    };
    const allocate_to = this.task.allocate_to || (picked.allocate_to ?? '');
    this.unsaved.fill(this.task, { allocate_to, party_remark: picked.remarks ?? '' });
  };

  /** Whether a new entry continues the open task in the party's row. */
  private continues({ COMPLAINT_NO, ALLOCATE_TO }: PartyRow): boolean {
    const { app_type, complaint_allowed } = this.user;
    const wanted = complaint_allowed === 'N' || (app_type === 'TASK' && !!ALLOCATE_TO);
    return wanted && !!COMPLAINT_NO && ['COMPLAINT', 'TASK'].includes(app_type);
  }

  private locate({ latitude, longitude, allowed_mtr }: PickedParty): void {
    this.named = '';
    this.allowed_mtr = allowed_mtr;
    this.place.measureTo(latitude, longitude);
  }

  // Values that result from the entry

  protected get typed(): NumberedType {
    const { picked, open } = this;
    return typeOf({ picked, open, fixed: this.lists.fixed, rows: this.lists.currentcalltype }, this.user);
  }

  protected get distance(): string {
    return distanceText(this.place, this.allowed_mtr);
  }

  // Filling in the form

  protected async partyList(): Promise<void> {
    const chosen = await this.pickers.party();
    if (!chosen) return;
    const party = { party: chosen.party ?? '', party_remark: chosen.remarks ?? '' };
    // Keeps what the user entered, and resets what the form had filled in for the previous party.
    const proposed = untouched(this.task, this.unsaved.filled, emptyEntry());
    const type = this.picked;
    this.start({ ...this.task, ...proposed, ...party }, { ...emptyEntry(), ...party });
    this.picked = type;
    this.locate(chosen);
  }

  protected async callctype(): Promise<void> {
    const types = await this.lists.types();
    this.picked = (types && (await this.pickers.value('CURRENTCALLLIST', types))) ?? this.picked;
  }

  protected addtype(event: Event): Promise<void> {
    return this.pickers.newValue('CURRENT CALL TYPE', event, row => this.lists.currentcalltype.push(row));
  }

  protected async calluser(): Promise<void> {
    const people = await this.lists.people();
    const picked = people && (await this.pickers.oneUser(people, 'COMPLAINT_USERS'));
    if (picked) this.task.allocate_to = picked.USR ?? '';
  }

  protected async callfuser(): Promise<void> {
    const people = await this.lists.people();
    const picked = people && (await this.pickers.users(people, this.task.followup_usr));
    if (picked) this.task.followup_usr = picked.map(({ USR }) => USR).join(',');
  }

  /** A new target date also becomes the date of the next follow-up. */
  protected async openCalendar(field: 'targetdt' | 'followdt'): Promise<void> {
    const day = await this.overlays.modal<string>('calendar', { option: { value: this.task[field] } });
    if (!day) return;
    this.task.followdt = day;
    if (field === 'targetdt') this.task.targetdt = day;
  }

  // The picture

  private left(): LeftForm {
    const { task, unsaved, picked, open, key } = this;
    return { task, filled: unsaved.filled, picked, open, key };
  }

  protected openclosecamera(): void {
    void this.leftForms.toCamera('task-in', this.left(), this.lists.action);
  }

  // Saving

  protected async saveVisit(): Promise<void> {
    if (this.disable_save) return;
    const refused = refusal(this.task, this.typed.calltype, this.lists.action);
    if (refused) return refuse(this.user, refused);
    this.disable_save = true;
    const isSaved = await this.save();
    if (isSaved && (await this.nav.navigateRoot('/dashboard').catch(() => false))) return;
    this.disable_save = false;
    // The dashboard couldn't be opened, so this page stays and is emptied for the next task.
    if (isSaved) await this.refresh();
  }

  private async save(): Promise<boolean> {
    const { user, lists, typed, place } = this;
    await place.bringUpToDate();
    const { lat, long, distancem } = place;
    if (lat === undefined && user.allowed_gpssave === 'Y' && user.allowed_withoutgps !== 'Y') {
      refuse(user, ['', noLocation], reason => place.tellRefusal(reason));
      return false;
    }
    const task = { ...this.task, ...typed, lat, long, followup_usr: closedList(this.task.followup_usr) };
    const own = {
      IMG: task.webcamImage.split(',')[1],
      PRODUCT: task.prodpitch,
      PAYMENT: task.paymt,
      RECEIPT_TYPE: task.rect_type,
      RECEIPT_START_NO: task.rect_start_no,
      RECEIPT_NO: task.rect_no,
      AMOUNT: task.amt,
      imgtyp: lists.imgtype,
      diffmtr: distancem,
    };
    const request = user.saveVisit_task(taskBody(user, task, own) + this.key.pairFor('TASK'));
    const answer = await answerToSave(user, request, () => this.saveVisit());
    if (!answer) return false;
    user.showtoast(answer.message ?? '');
    if (answer.status !== 'Success') {
      // The receipt number may have been used on another device in the meantime. Then the next free one is filled in.
      if (task.rect_no) await lists.receipts();
      Object.assign(this.task, renumbered(this.task, lists.user_receipt_no));
      return false;
    }
    this.unsaved.begin(this.task);
    this.key.renew();
    void this.tell(task);
    return true;
  }

  private async tell(task: TaskEntry & NumberedType): Promise<void> {
    const { user } = this;
    const text = entryNews(task, user);
    const givenBy = (!this.picked && this.open?.usr) || user.varUsr;
    const rows = await this.lists.addresses();
    for (const name of toldUsers(givenBy, task)) {
      for (const row of rows.filter(({ NAME }) => NAME === name)) tellChat(user, row.PRODISC, text);
    }
  }

  // Opening other pages

  mayBeLeft(): MayBeLeft {
    return this.unsaved.mayBeLeft(this.task, this.disable_save);
  }

  protected openxls(): void {
    openAddress(this.user.soplink);
  }

  /** Ignores a second tap, whose navigation would skip the question about unsaved changes. */
  protected async newtask(): Promise<void> {
    if (this.leading) return;
    this.leading = true;
    await this.nav.navigateRoot('/new-task-in').finally(() => (this.leading = false));
  }
}
