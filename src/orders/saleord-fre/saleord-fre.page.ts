import { Component, computed, DestroyRef, ElementRef, inject, signal, viewChild } from '@angular/core';
import type { ViewDidEnter, ViewWillEnter } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { IonModal } from '@ionic/angular/ion-modal';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom } from 'rxjs';
import { money } from '../../platform/money';
import { onNewDay, today } from '../../platform/today';
import type { DepartmentRow, ImportedRow, RejectedRow, SaleOrderLine } from '../../session/rows/orders';
import { SaveKey } from '../../session/save-key';
import { confirmed, emptiesForm } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';
import { formParts } from '../../shared/form/form-parts';
import { MayBeLeft } from '../../shared/form/leaving';
import { BarComponent } from '../../shared/bar/bar.component';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { openParties } from '../../shared/party/current-party';
import { LeftForms } from '../../shared/form/left-forms.service';
import { MoreRowsComponent, pagesOf } from '../../shared/table/more-rows.component';
import { Overlays } from '../../shared/picker/overlays.service';
import { Pickers } from '../../shared/picker/pickers.service';
import { forgive, refuse } from '../../shared/form/refuse';
import { answerOf } from '../../shared/request/answer';
import { StrayTaps } from '../../shared/form/stray-taps';
import { TotalComponent } from '../../shared/table/total.component';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import {
  emptyHead,
  grandTotal,
  importedLine,
  LineHandOver,
  OrderHead,
  refusal,
  requestOf,
  withLine,
} from './sale-order';
import { sheetRows } from './sheet-rows';

/** The order's state, which is stored while the app is in the background. */
interface LeftOrder {
  head: OrderHead;
  lines: SaleOrderLine[];
  filled: object;
  /** Stored as well, since the server may have saved the order although the response got lost. */
  key: SaveKey;
}

const serviceFailed = 'Some error occurred in service';

/** Records a sale order of one party, line by line or from a spreadsheet. */
@Component({
  selector: 'app-saleord-fre',
  templateUrl: './saleord-fre.page.html',
  styleUrl: './saleord-fre.page.scss',
  imports: [formParts, BarComponent, BottomBarComponent, IonContent, IonModal, MoreRowsComponent, TotalComponent],
  providers: [UnsavedForm],
})
export class SaleordFrePage implements ViewWillEnter, ViewDidEnter {
  protected readonly user = inject(UserService);
  private readonly overlays = inject(Overlays);
  private readonly pickers = inject(Pickers);
  private readonly nav = inject(NavController);
  private readonly handOver = inject(LineHandOver);
  private readonly unsaved = inject(UnsavedForm);
  private readonly leftForms = inject(LeftForms);
  private readonly page = inject(DestroyRef);
  private readonly orderNo = viewChild.required<ElementRef<HTMLElement>>('orderNo');
  private readonly addButton = viewChild.required<ElementRef<HTMLElement>>('addButton');

  protected readonly money = money;
  /** Undefined until the departments are loaded. */
  protected departcode?: DepartmentRow[];
  protected head = emptyHead();
  protected readonly showdata = signal<SaleOrderLine[]>([]);
  protected readonly G_TOT = computed(() => grandTotal(this.showdata()));
  /** The lines of the last spreadsheet. While they are unchanged, the next one replaces them without a question. */
  private imported: SaleOrderLine[] = [];
  private readonly imports = signal(0);
  protected readonly lines = pagesOf(this.showdata, this.imports);
  protected errData: RejectedRow[] = [];
  protected SHOW_ERR = false;
  protected busy: '' | 'SAVE' | 'IMPORT' = '';

  private readonly key = new SaveKey();
  private readonly taps = new StrayTaps();
  private resumed?: Promise<void>;
  private hasGrown = false;

  constructor() {
    this.begin();
    const [party, another] = openParties(this.user);
    if (party && !another) this.unsaved.fill(this.head, { current_party: party.PARTY ?? '' });
    this.leftForms.keepHidden(() =>
      this.mayBeLeft() !== true ? { page: 'saleord-fre', form: this.left() } : undefined,
    );
    onNewDay(() => this.followDay());
  }

  async ionViewWillEnter(): Promise<void> {
    // Restores a stored order only once. Users who come back from a line or from the month continue with this one.
    await (this.resumed ??= this.resume());
    this.takeLine();
    this.propose();
    if (!this.departcode) void this.loadDepartments();
  }

  /** After a new line, focuses "Add Item": the next line is then a tap or an Enter away, however long the order is. */
  async ionViewDidEnter(): Promise<void> {
    await this.resumed;
    // Waits until the new line is drawn, which moves the button down.
    if (this.hasGrown) setTimeout(() => this.focusAddButton());
    this.hasGrown = false;
  }

  /**
   * A user who works by keyboard has got the focus back to the button already, before the new line pushed it down.
   * Browsers scroll only to an element that gets the focus, so the button loses it first.
   */
  private focusAddButton(): void {
    const { nativeElement: button } = this.addButton();
    button.blur();
    button.focus();
  }

  private left(): LeftOrder {
    const { head, unsaved, key } = this;
    return { head, lines: this.showdata(), filled: unsaved.filled, key };
  }

  /** Restores an order after the phone has closed the app, unless the user has begun another or is at another party. */
  private async resume(): Promise<void> {
    const { current_party: party } = this.head;
    const isOther = ({ head }: LeftOrder): boolean =>
      this.mayBeLeft() !== true || (!!party && head.current_party !== party);
    const left = await this.leftForms.back<LeftOrder>('saleord-fre', isOther);
    if (!left) return;
    this.head = left.form.head;
    this.showdata.set(left.form.lines);
    this.unsaved.filled = left.form.filled;
    this.key.resume(left.form.key);
    this.followDay();
  }

  mayBeLeft(): MayBeLeft {
    return this.unsaved.mayBeLeft(this.entered, this.busy === 'SAVE');
  }

  private begin(): void {
    this.head = emptyHead();
    this.showdata.set([]);
    this.unsaved.begin(this.entered);
    this.key.renew();
  }

  private get entered(): object {
    return { ...this.head, lines: this.showdata() };
  }

  /** Moves the default dates on to the new day, unless the order may be stored although the response got lost. */
  private followDay(): void {
    if (!this.key.isPending) this.unsaved.renew(this.head, { dt: today(), byorddt: today() });
  }

  /** Turns what is entered next into another order, even if the response to the last save got lost. */
  private makeAnother(): void {
    this.key.renew();
    this.followDay();
  }

  /** Proposes dates and department only where they are empty, since this also runs when the user comes back here. */
  private propose(): void {
    const { dt, byorddt, selectedcode } = this.head;
    this.unsaved.fill(this.head, {
      ...(!dt && { dt: today() }),
      ...(!byorddt && { byorddt: today() }),
      ...(!selectedcode && { selectedcode: this.departcode?.[0]?.CODE ?? '' }),
    });
  }

  private takeLine(): void {
    const { callback } = this.handOver;
    if (callback) this.showdata.update(lines => withLine(lines, callback));
    this.hasGrown = callback?.status === 'new';
    this.handOver.callback = undefined;
  }

  private readonly loadDepartments = async (): Promise<void> => {
    const loading = await this.user.showLoading_msg('Loading department..');
    const answer = await answerOf(this.user, this.user.departcode('SALEORDER'), this.loadDepartments);
    await this.user.dismiss(loading);
    if (!answer) return this.user.showtoast(serviceFailed);
    if (!answer.length)
      return this.user.showtoast('There is no department yet. Your office adds them in its own system.');
    const [{ errocr, message }] = answer;
    if (errocr) return void this.user.showAlert(errocr, message ?? '');
    this.departcode = answer as unknown as DepartmentRow[];
    this.propose();
  };

  // Filling in the order

  protected async pickParty(): Promise<void> {
    const picked = await this.pickers.party();
    if (picked) this.head.current_party = picked.party ?? '';
  }

  protected async openCalendar(field: 'dt' | 'byorddt'): Promise<void> {
    const option = { from: this.user.startdate, to: this.user.enddate, value: this.head[field] };
    const day = await this.overlays.modal<string>('calendar', { option });
    if (day) this.head[field] = day;
  }

  protected addItem(): void {
    void this.nav.navigateForward('/saleord-fre2', { state: { status: 'new' } });
  }

  protected editLine(list: SaleOrderLine, i_ndex: number): void {
    void this.nav.navigateForward('/saleord-fre2', { state: { status: 'old', list, i_ndex } });
  }

  protected deleteLine(place: number): void {
    this.taps.remove(
      () => this.showdata().length,
      () => this.showdata.update(lines => lines.filter((_, index) => index !== place)),
    );
    if (!this.showdata().length) this.makeAnother();
  }

  protected openMonth(): void {
    void this.nav.navigateForward('/saleord-view');
  }

  protected async askToClear(): Promise<void> {
    if (!this.unsaved.isEntered(this.entered) || (await emptiesForm(this.user))) this.clear();
  }

  private clear(): void {
    forgive();
    this.begin();
  }

  /** Asks before a spreadsheet replaces lines that the user has entered or changed. */
  private async linesMayGo(): Promise<boolean> {
    const lines = this.showdata();
    if (!lines.length || lines === this.imported) return true;
    return confirmed(this.user, {
      header: 'Replace the lines?',
      message: 'The sheet takes the place of what you have entered.',
      no: 'Keep',
      yes: 'Replace',
    });
  }

  /** Imports a spreadsheet. The current lines stay until a response arrives, so that a failure doesn't lose them. */
  protected async importSheet(input: HTMLInputElement): Promise<void> {
    const file = input.files?.[0];
    if (!file || this.busy) return;
    this.busy = 'IMPORT';
    const rows = await sheetRows(file).catch(() => undefined);
    // Lets the user choose the same file again once it is corrected.
    input.value = '';
    const request = rows?.length ? this.user.xls_products(rows) : undefined;
    const answer = request && (await firstValueFrom(request).catch(() => undefined));
    this.busy = '';
    // The user has left the page, and the question would cover the next one.
    if (this.page.destroyed) return;
    if (!rows) return this.user.showtoast('This file could not be read.');
    if (!rows.length) return this.user.showtoast('This file has no rows.');
    if (!answer?.DATA && !answer?.ERR_DATA) return this.user.showtoast(serviceFailed);
    if (!(await this.linesMayGo())) return;
    this.imported = ((answer.DATA ?? []) as ImportedRow[]).map(importedLine);
    this.showdata.set(this.imported);
    this.imports.update(count => count + 1);
    this.makeAnother();
    this.errData = (answer.ERR_DATA ?? []) as RejectedRow[];
    this.SHOW_ERR = this.errData.length > 0;
  }

  // Saving

  protected async save(): Promise<void> {
    const { user, head } = this;
    if (this.busy) return;
    const lines = this.showdata();
    const refused = refusal(head, lines);
    if (refused) return refuse(user, refused);
    this.busy = 'SAVE';
    const loading = await user.showLoading_msg('Saving Data..');
    const data = encodeURIComponent(JSON.stringify([requestOf(head, lines, user)]));
    const answer = await firstValueFrom(user.save_saleorderfre(data, this.key.pairFor(head.current_party))).catch(
      () => undefined,
    );
    await user.dismiss(loading);
    this.busy = '';
    const { message, ordno = '' } = answer?.[0] ?? {};
    if (message !== 'Saved successfully') return refuse(user, ['', message || serviceFailed]);
    user.showtoast(message);
    user.mail(data, user.varCompany, ordno).subscribe({ error: () => undefined });
    this.clear();
    this.propose();
    // The form is still inert, so the field can't have the focus yet.
    setTimeout(() => this.orderNo().nativeElement.focus());
  }
}
