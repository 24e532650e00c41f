import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import type { ViewDidLeave, ViewWillEnter } from '@ionic/angular';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { currentPosition, DevicePosition } from '../../platform/position';
import { onNewDay, today } from '../../platform/today';
import { ExpenseListRow, ExpenseMode, ExpenseSaveReply } from '../../session/rows/expenses';
import { SaveKey } from '../../session/save-key';
import { UserService } from '../../session/user/user.service';
import { formParts } from '../../shared/form/form-parts';
import { agreesToLeave, MayBeLeft } from '../../shared/form/leaving';
import { isSameParty } from '../../shared/attendance/base-party';
import { answerToSave } from '../../shared/request/answer';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { openParties } from '../../shared/party/current-party';
import { Overlays } from '../../shared/picker/overlays.service';
import { base64Of, storePhoto, storesPhotos } from '../../shared/photo/photo-store';
import { LeftForms } from '../../shared/form/left-forms.service';
import { Pickers } from '../../shared/picker/pickers.service';
import { forgive, refuse } from '../../shared/form/refuse';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { emptyEntry, ExpenseEntry, entryOf, expenseBody, modesFor, refusal, remarkFor } from './expense-entry';
import { ExpenseLists } from './expense-lists';

/** The form's state, which is stored while the capture page is open or the app is in the background. */
interface LeftForm {
  mode: ExpenseMode;
  entry: ExpenseEntry;
  filled: object;
  seq_name: string;
  forupdate?: ExpenseListRow;
  photo: string;
  /** Stored as well, since the server may have saved the entry although the response got lost. */
  key: SaveKey;
}

/** Records an expense, or a collection from a customer, with a photo of the bill. */
@Component({
  selector: 'app-expenses',
  templateUrl: './expenses.page.html',
  styleUrl: './expenses.page.scss',
  imports: [formParts, BottomBarComponent, IonButtons, IonContent, IonHeader, IonToolbar],
  providers: [ExpenseLists, UnsavedForm],
})
export class ExpensesPage implements ViewWillEnter, ViewDidLeave {
  protected readonly user = inject(UserService);
  protected readonly lists = inject(ExpenseLists);
  private readonly overlays = inject(Overlays);
  private readonly pickers = inject(Pickers);
  private readonly nav = inject(NavController);
  private readonly leftForms = inject(LeftForms);
  private readonly unsaved = inject(UnsavedForm);

  protected readonly modesFor = modesFor;
  protected collection_expense: ExpenseMode = 'EXPENSE';
  protected entry = emptyEntry();
  /** The earlier entry that the form shows. The user can add a photo to it, but change nothing else. */
  protected forupdate?: ExpenseListRow;
  /** The photo that was taken for the entry, as a data URL. */
  protected photo = '';
  protected saving = false;
  private key = new SaveKey();
  private place?: DevicePosition;
  private isOpen = false;
  /** The saved entry whose photo is still being uploaded. If the phone closes the app, no other copy exists. */
  private uploading?: LeftForm;
  /** The mode and name with which the page was opened, if the phone has closed the app since and it restarts here. */
  private opened: { mode?: ExpenseMode; name?: string } = (!inject(Router).navigated && history.state?.opened) || {};

  constructor() {
    this.leftForms.keepHidden(() => {
      const form = this.mayBeLeft() !== true ? this.left() : this.uploading;
      return form && { page: 'expenses', form };
    });
    onNewDay(() => this.followDay());
  }

  /** Starts a new entry, since the page may have stayed open below the check-in page, with the previous one. */
  async ionViewWillEnter(): Promise<void> {
    const { user, lists } = this;
    this.isOpen = true;
    // The check-in page opens this one to record a collection.
    const isCollected = user.COL_SALE_CALLED === 'COLLECTION';
    user.COL_SALE_CALLED = '';
    const { opened } = this;
    this.opened = {};
    this.setMode(isCollected ? 'COLLECTION' : (opened.mode ?? this.wantedMode));
    this.start({ name: opened.name ?? (user.current_party === 'Y' ? this.openParty : ''), pmode: 'Cash' });
    this.remember();
    lists.load();

    // A stored collection from another party isn't restored now, or this party's payment would be booked there.
    const isOther = ({ mode, entry }: LeftForm): boolean =>
      this.mayBeLeft() !== true || (isCollected && !(mode === 'COLLECTION' && isSameParty(entry.name, this.openParty)));
    const left = await this.leftForms.back<LeftForm>('expenses', isOther);
    user.backfrom = '';
    if (!left) return;
    const { mode, entry, filled, seq_name, forupdate, photo, key } = left.form;
    this.setMode(mode);
    this.entry = entry;
    this.unsaved.filled = filled;
    this.forupdate = forupdate;
    this.photo = left.picture || photo;
    this.key.resume(key);
    lists.seq_name = seq_name;
    this.followDay();
  }

  /** Moves the default date on to the new day, unless the entry may be stored although the response got lost. */
  private followDay(): void {
    if (!this.forupdate && !this.key.isPending) this.unsaved.renew(this.entry, { udt: today() });
  }

  private get wantedMode(): ExpenseMode {
    const { backfrom, collection_expense, expense_mode } = this.user;
    const wanted = backfrom === 'EXPCONSOLE' ? collection_expense : expense_mode;
    return wanted === 'COLLECTION' ? 'COLLECTION' : 'EXPENSE';
  }

  ionViewDidLeave(): void {
    this.isOpen = false;
  }

  mayBeLeft(): MayBeLeft {
    return this.unsaved.mayBeLeft(this.entered, this.saving);
  }

  /** Starts a new entry, with the values that the form proposes. */
  private start(proposed: Partial<ExpenseEntry> = {}): void {
    this.entry = emptyEntry();
    this.unsaved.begin(this.entry);
    this.unsaved.fill(this.entry, proposed);
    forgive();
    this.forupdate = undefined;
    this.photo = '';
    this.saving = false;
    this.key = new SaveKey();
    void this.getlocation();
  }

  /** Clears the form, except for the mode and the sequence. */
  protected async refresh(): Promise<void> {
    if (await agreesToLeave(this.user, this.mayBeLeft())) this.start();
  }

  private async getlocation(): Promise<void> {
    this.place = undefined;
    if (this.user.varplatform === 'core' || this.user.allowed_withoutgps === 'Y') return;
    this.place = await currentPosition().catch(() => undefined);
  }

  // What the form shows

  private get entered(): object {
    return { ...this.entry, photo: this.photo };
  }

  protected get isCollection(): boolean {
    return this.collection_expense === 'COLLECTION';
  }

  protected get hasPicture(): boolean {
    return this.forupdate?.IMGL === 'EXIST';
  }

  protected get webcamImage(): string {
    return this.hasPicture ? (this.forupdate?.IMG ?? '') : this.photo;
  }

  /** The party of the open visit. */
  private get openParty(): string {
    return openParties(this.user)[0]?.PARTY ?? '';
  }

  // Filling in the form

  private setMode(mode: ExpenseMode): void {
    this.collection_expense = this.user.collection_expense = mode;
  }

  protected collection(): void {
    this.setMode(this.isCollection ? 'EXPENSE' : 'COLLECTION');
    this.unsaved.fill(this.entry, { name: this.isCollection ? this.openParty : '' });
    this.remember();
  }

  private remember(): void {
    const { collection_expense: mode, entry } = this;
    history.replaceState({ ...history.state, opened: { mode, name: entry.name } }, '');
  }

  protected async pop_modal(kind: 'ctg' | 'transport', label: string): Promise<void> {
    const { entry } = this;
    const rows = this.lists[kind];
    if (!rows.length) return this.user.showtoast(`Please define ${label}`);
    const picked = await this.pickers.value(kind, rows);
    if (picked) entry[kind] = picked.NAME ?? '';
  }

  protected async openCalendar(): Promise<void> {
    const { entry, user } = this;
    const option = { from: user.startdate, to: user.enddate, value: entry.udt };
    entry.udt = (await this.overlays.modal<string>('calendar', { option })) ?? entry.udt;
  }

  protected async searchparties(): Promise<void> {
    const { entry } = this;
    entry.name = (await this.pickers.party({ popparty: 'Y' }))?.party ?? entry.name;
  }

  protected setRemark(): void {
    this.entry.rmk = remarkFor(this.entry, this.collection_expense);
  }

  private left(): LeftForm {
    const { collection_expense: mode, entry, forupdate, photo, key, lists } = this;
    const { filled } = this.unsaved;
    return { mode, entry, filled, seq_name: lists.seq_name, forupdate, photo, key };
  }

  protected openclosecamera(): void {
    void this.leftForms.toCamera('expenses', this.left(), '', true);
  }

  // Earlier entries

  protected async viewExpenses(): Promise<void> {
    const rows = await this.lists.earlierEntries();
    // The user has left the page, and the list would cover the next one.
    if (!rows || !this.isOpen) return;
    if (!rows.length) return this.user.showtoast('No Data Found');
    const row = await this.pickers.row<ExpenseListRow>(
      'viewExpense',
      rows.map(row => ({ ...row })),
    );
    if (!row || !(await agreesToLeave(this.user, this.mayBeLeft()))) return;
    this.start(entryOf(row));
    this.forupdate = row;
  }

  protected expconsole(): void {
    this.user.backfrom = 'EXPCONSOLE';
    this.user.calledfrom = '';
    void this.nav.navigateRoot('/expconsole');
  }

  // Saving

  protected readonly save = async (): Promise<void> => {
    const { user, entry, photo, collection_expense: mode, lists } = this;
    if (this.saving) return;
    const refused = refusal(entry, mode);
    if (refused) return refuse(user, refused, text => user.errtoast(text, false));

    this.saving = true;
    if (mode === 'COLLECTION' && !(await this.isCounted())) {
      this.saving = false;
      return;
    }
    const script = user.pkgmode === 'MEDICAL' ? 'expenses31jul.php' : 'expenses.php';
    const beside = { mode, seq: lists.seq_name, place: this.place, photo: photo && base64Of(photo) };
    const body = expenseBody(user, entry, beside) + this.key.pairFor(mode);
    const answer = await answerToSave(user, user.p_service<ExpenseSaveReply>(script, body), this.save);
    const saved = answer?.status === 'Success';
    const uploads = saved && photo && storesPhotos(user);
    if (answer && !uploads) user.errtoast(answer.message || 'Some error occurred in service', saved);
    // The user may have left the form or begun another entry during the request.
    const isShown = this.entry === entry;
    if (isShown) this.saving = false;
    if (!saved) return;
    if (isShown) {
      this.uploading = uploads ? this.left() : undefined;
      this.beginNext();
    }
    const goesOn = mode === 'COLLECTION' && isShown ? this.whileUntouched(() => this.movetocheck_in()) : undefined;
    if (!uploads || (await this.storeBill(answer.sno, photo))) goesOn?.();
  };

  /**
   * Checks that the collection gets a number, since it can't get one later. If several sequences are loaded only now,
   * the user still has to choose one.
   */
  private async isCounted(): Promise<boolean> {
    const { user, lists } = this;
    if (lists.seq_name || lists.collection_sequence) return true;
    const rows = await user.whileSaving(lists.sequences());
    if (rows && (rows.length < 2 || lists.seq_name)) return true;
    if (!rows) user.internetchecker(this.save, 'ACTION');
    // The form is still inert, so the field can't have the focus yet.
    else setTimeout(() => refuse(user, ['sequence', 'Select Sequence'], text => user.errtoast(text, false)));
    return false;
  }

  private beginNext(): void {
    this.start({ name: this.openParty });
    this.lists.load();
  }

  /** Uploads the bill's photo and links it with its saved entry. Returns whether this succeeded. */
  private async storeBill(sno: string | undefined, photo: string): Promise<boolean> {
    const { uploading } = this;
    const stored = await storePhoto(this.user, { sno, kind: 'expense' }, base64Of(photo));
    if (this.uploading === uploading) this.uploading = undefined;
    if (stored === 'linked') this.lists.load();
    return stored === 'linked';
  }

  /** Returns a function that runs the action only if the page is still open and nothing was entered since. */
  private whileUntouched(action: () => void): () => void {
    const { entry } = this;
    return () => {
      if (this.isOpen && this.entry === entry && !this.unsaved.isEntered(this.entered)) action();
    };
  }

  private movetocheck_in(): void {
    void this.nav.navigateBack('/checkin');
  }

  /** Adds the photo to the earlier entry. */
  protected async update(): Promise<void> {
    const { user, entry, forupdate, photo } = this;
    if (this.saving || !forupdate || !photo) return;
    this.saving = true;
    const stored = await storePhoto(user, { sno: forupdate.SNO, kind: 'expense' }, base64Of(photo));
    if (this.entry !== entry) return;
    this.saving = false;
    if (stored === 'failed') return;
    this.start();
    this.lists.load();
  }
}
