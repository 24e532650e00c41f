import { Component, computed, ElementRef, inject, signal, viewChild } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { Router } from '@angular/router';
import type { ViewWillEnter } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonModal } from '@ionic/angular/ion-modal';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom } from 'rxjs';
import { getFormatDt } from '../../platform/dates';
import type { DepartmentRow, ImportedRow, RejectedRow, SaleOrderLine } from '../../session/rows/orders';
import { SaveKey } from '../../session/save-key';
import { leavesUnsaved } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';
import { BarComponent } from '../../shared/bar/bar.component';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { FieldComponent } from '../../shared/controls/field.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { openParties } from '../../shared/current-party';
import { MoreRowsComponent, pagesOf } from '../../shared/more-rows.component';
import { Overlays } from '../../shared/overlays.service';
import { Pickers } from '../../shared/pickers.service';
import { forgive, refuse } from '../../shared/refuse';
import { emptyHead, grandTotal, importedLine, LineHandOver, refusal, requestOf, withLine } from './sale-order';
import { sheetRows } from './sheet-rows';

const serviceFailed = 'Some error occurred in service';

/** A sale order of one party, booked line by line or read from a spreadsheet. */
@Component({
  selector: 'app-saleord-fre',
  templateUrl: './saleord-fre.page.html',
  styleUrl: './saleord-fre.page.scss',
  imports: [
    BarComponent,
    BottomBarComponent,
    FieldComponent,
    FormsModule,
    IconButtonComponent,
    IconComponent,
    IonContent,
    IonFooter,
    IonModal,
    MoreRowsComponent,
  ],
})
export class SaleordFrePage implements ViewWillEnter {
  protected readonly user = inject(UserService);
  private readonly overlays = inject(Overlays);
  private readonly pickers = inject(Pickers);
  private readonly nav = inject(NavController);
  private readonly router = inject(Router);
  private readonly handOver = inject(LineHandOver);
  private readonly orderNo = viewChild.required<ElementRef<HTMLElement>>('orderNo');

  protected departcode: DepartmentRow[] = [];
  protected head = emptyHead();
  protected readonly showdata = signal<SaleOrderLine[]>([]);
  protected readonly G_TOT = computed(() => grandTotal(this.showdata()));
  private readonly imports = signal(0);
  protected readonly lines = pagesOf(this.showdata, this.imports);
  protected errData: RejectedRow[] = [];
  protected SHOW_ERR = false;
  protected busy: '' | 'SAVE' | 'IMPORT' = '';

  private readonly key = new SaveKey();

  constructor() {
    const [party, another] = openParties(this.user);
    if (party && !another) this.head.current_party = party.PARTY ?? '';
  }

  ionViewWillEnter(): void {
    this.takeLine();
    this.setToday();
    void this.loadDepartments();
  }

  /** The line entry and the month list lead back to the order, which waits below them. */
  mayBeLeft(): boolean | Promise<boolean> {
    const target = String(this.router.currentNavigation()?.extractedUrl);
    if (!this.showdata().length || target.startsWith('/saleord-')) return true;
    return this.busy !== 'SAVE' && leavesUnsaved(this.user);
  }

  private setToday(): void {
    this.head.dt = this.head.byorddt = getFormatDt(Date.now());
  }

  private takeLine(): void {
    const { callback } = this.handOver;
    if (callback) this.showdata.update(lines => withLine(lines, callback));
    this.handOver.callback = undefined;
  }

  private async loadDepartments(): Promise<void> {
    await this.user.showLoading_msg('Loading department..');
    const answer = await firstValueFrom(this.user.departcode('SALEORDER')).catch(() => undefined);
    await this.user.dismiss();
    if (!answer) return this.user.showtoast(serviceFailed);
    if (!answer.length) return;
    const [{ errocr, message }] = answer;
    if (errocr) return void this.user.showAlert(errocr, message ?? '');
    this.departcode = answer as unknown as DepartmentRow[];
    this.head.selectedcode = this.departcode[0].CODE;
  }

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
    this.showdata.update(lines => lines.filter((_, index) => index !== place));
  }

  protected openMonth(): void {
    void this.nav.navigateForward('/saleord-view');
  }

  protected clear(): void {
    forgive();
    this.head = emptyHead();
    this.showdata.set([]);
    this.key.renew();
  }

  /** The lines that stand here give way only to an answer. */
  protected async importSheet(input: HTMLInputElement): Promise<void> {
    const file = input.files?.[0];
    if (!file || this.busy) return;
    this.busy = 'IMPORT';
    const rows = await sheetRows(file).catch(() => undefined);
    // The same file, corrected, can be picked again.
    input.value = '';
    const answer = rows && (await firstValueFrom(this.user.xls_products(rows)).catch(() => undefined));
    this.busy = '';
    if (!rows) return this.user.showtoast('This file could not be read.');
    if (!answer?.DATA && !answer?.ERR_DATA) return this.user.showtoast(serviceFailed);
    this.showdata.set(((answer.DATA ?? []) as ImportedRow[]).map(importedLine));
    this.imports.update(count => count + 1);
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
    await user.showLoading_msg('Saving Data..');
    const data = encodeURIComponent(JSON.stringify([requestOf(head, lines, user)]));
    const answer = await firstValueFrom(user.save_saleorderfre(data + this.key.pair)).catch(() => undefined);
    await user.dismiss();
    this.busy = '';
    const { message, ordno = '' } = answer?.[0] ?? {};
    user.showtoast(message || serviceFailed);
    if (message !== 'Saved successfully') return;
    user.mail(data, user.varCompany, ordno).subscribe({ error: () => undefined });
    this.clear();
    this.head.selectedcode = this.departcode[0]?.CODE ?? '';
    this.setToday();
    this.orderNo().nativeElement.focus();
  }
}
