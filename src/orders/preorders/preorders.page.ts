import { Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { firstValueFrom } from 'rxjs';
import { getFormatDt } from '../../platform/dates';
import { Fields, filled } from '../../platform/form';
import { numeric } from '../../platform/money';
import type { AnyRow, StatusReply } from '../../session/rows';
import type { DepartmentRow, RequisitionItemRow, RequisitionSaveRequest } from '../../session/rows/orders';
import { SaveKey } from '../../session/save-key';
import { emptiesForm } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';
import { formParts } from '../../shared/form/form-parts';
import { MayBeLeft } from '../../shared/form/leaving';
import { BarComponent } from '../../shared/bar/bar.component';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { MoreRowsComponent, pagesOf } from '../../shared/table/more-rows.component';
import { Overlays } from '../../shared/picker/overlays.service';
import { Pickers } from '../../shared/picker/pickers.service';
import { forgive, refuse } from '../../shared/form/refuse';
import { SearchFieldComponent } from '../../shared/search-field/search-field.component';
import { StrayTaps } from '../../shared/form/stray-taps';
import { TotalComponent } from '../../shared/table/total.component';
import { ItemChecklistComponent, ItemGroup } from './item-checklist.component';
import {
  lineToSave,
  ofSaved,
  refusal,
  RequisitionEntryLine,
  totals,
  withAmount,
  withItems,
  withLess,
} from './requisition';

interface CategoryCard {
  REMARK?: string | null;
  INDBL?: string;
}
type Reply<T> = StatusReply & T;

/** A requisition: what a party wants of a department, filled in from its categories. */
@Component({
  selector: 'app-preorders',
  templateUrl: './preorders.page.html',
  styleUrl: './preorders.page.scss',
  imports: [
    formParts,
    BarComponent,
    BottomBarComponent,
    IonContent,
    ItemChecklistComponent,
    MoreRowsComponent,
    SearchFieldComponent,
    TotalComponent,
  ],
})
export class PreordersPage {
  protected readonly user = inject(UserService);
  private readonly overlays = inject(Overlays);
  private readonly pickers = inject(Pickers);

  protected depart_list: DepartmentRow[] = [];
  protected selectedcode = '';
  protected show_dept_load = false;
  private readonly bill_list_filter = signal<CategoryCard[]>([]);
  protected readonly dx_ctg = signal('');
  protected readonly bill_list = computed(() => {
    const text = this.dx_ctg().trimEnd().toUpperCase();
    return text
      ? this.bill_list_filter().filter(({ REMARK }) => REMARK?.toUpperCase().includes(text))
      : this.bill_list_filter();
  });
  protected all_ctg_list: ItemGroup[] = [];
  /** The category cards and the checklist stand in the place of the lines. */
  protected view: 'LINES' | 'CATEGORIES' | 'CHECKLIST' = 'LINES';

  protected billstatus: 'NEW' | 'OLD' = 'NEW';
  protected indbl = '';
  protected party = '';
  protected todt = getFormatDt(Date.now());
  protected dx_remark = '';
  protected readonly lists = signal<RequisitionEntryLine[]>([]);
  /** The lines before the user changed any. Others are drawn from the first one on; changed ones stay where they are. */
  private readonly asFilled = signal(this.lists());
  protected readonly lines = pagesOf(this.lists, this.asFilled);
  protected readonly totals = computed(() => totals(this.lists()));
  protected disabled_save = false;
  /** Counts what was asked to fill the lines: only the newest may. */
  private asked = 0;
  private readonly key = new SaveKey();
  private readonly taps = new StrayTaps();

  constructor() {
    void this.loadDepartments();
  }

  // Departments and their categories

  /** The answer of a success; anything else is told. */
  private async ask<T>(script: string, fields: Fields, failed: string): Promise<Reply<T> | undefined> {
    const request = this.user.p_service<Reply<T> | null>(script, filled(fields));
    const answer = await firstValueFrom(request).catch(() => undefined);
    if (answer === undefined) this.user.showtoast(failed);
    if (answer?.STATUS && answer.STATUS !== 'success') this.user.showtoast(answer.MESSAGE ?? '');
    return answer?.STATUS === 'success' ? answer : undefined;
  }

  private async loadDepartments(): Promise<void> {
    this.show_dept_load = true;
    const answer = await this.ask<{ DEPART?: DepartmentRow[] }>(
      'P_reqdepart.php',
      {},
      'Unable to get department list.',
    );
    this.show_dept_load = false;
    this.depart_list = answer?.DEPART ?? [];
    if (!this.depart_list.length) return;
    this.selectedcode = this.depart_list[0].CODE;
    this.get_Depart();
  }

  protected get_Depart(): void {
    const code = this.selectedcode;
    this.bill_list_filter.set([]);
    this.all_ctg_list = [];
    const failed = 'Unable to get bill list.';
    void this.ask<{ DATA?: CategoryCard[] }>('P_reqcat.php', { type: 'CTG', code, indbl: '' }, failed).then(answer => {
      if (answer && code === this.selectedcode) this.bill_list_filter.set(answer.DATA ?? []);
    });
    void this.ask<{ DATA?: ItemGroup[] }>('P_reqallctg.php', { code }, failed).then(answer => {
      if (answer && code === this.selectedcode) this.all_ctg_list = answer.DATA ?? [];
    });
  }

  // Filling in the lines

  protected async pickParty(): Promise<void> {
    const picked = await this.pickers.party();
    if (picked) this.party = picked.party ?? '';
  }

  /** Opens the categories or the checklist, or closes them again. */
  protected toggle(view: 'CATEGORIES' | 'CHECKLIST'): void {
    if (!this.party) return refuse(this.user, ['party', 'Select Party']);
    this.view = this.view === view ? 'LINES' : view;
  }

  protected async get_itmlist({ REMARK, INDBL }: CategoryCard): Promise<void> {
    this.billstatus = 'NEW';
    this.view = 'LINES';
    this.dx_remark = REMARK ?? '';
    const turn = ++this.asked;
    const fields = { type: 'ITEM', code: this.selectedcode, indbl: INDBL };
    const answer = await this.ask<{ DATA?: RequisitionItemRow[] }>('P_reqcat.php', fields, 'Unable to get bill list.');
    if (answer && turn === this.asked) this.fill(withItems([], answer.DATA ?? []));
  }

  /** Other lines are another requisition. */
  private fill(lines: RequisitionEntryLine[]): void {
    this.lists.set(lines);
    this.asFilled.set(lines);
    this.key.renew();
  }

  /** Adds what is ticked. The ticks stay, so that a second time adds a piece of each. */
  protected get_list(): void {
    this.view = 'LINES';
    const ticked = this.all_ctg_list.flatMap(({ DETAIL }) => DETAIL ?? []).filter(({ CHK }) => CHK);
    this.lists.update(lines => withItems(lines, ticked));
  }

  protected edit(place: number, columns: Partial<RequisitionEntryLine>): void {
    this.lists.update(lines => lines.with(place, withAmount({ ...lines[place], ...columns })));
  }

  protected addqnty(place: number): void {
    this.edit(place, { QNTY: numeric(this.lists()[place].QNTY) + 1 });
  }

  protected del(place: number): void {
    this.taps.remove(
      () => this.lists().length,
      () => this.lists.update(lines => withLess(lines, place)),
    );
  }

  // Saved requisitions

  protected async view_saved(): Promise<void> {
    const fields = { type: 'LIST', deptcode: this.selectedcode };
    const answer = await this.ask<{ BILLS?: AnyRow[] }>('P_viewreq.php', fields, 'Unable to get view list.');
    if (!answer) return;
    const inputs = { list: answer.BILLS ?? [], pageLabel: 'View Orders', colnm: '', colValue: '' };
    const picked = await this.overlays.modal<AnyRow[]>('lists', { ...inputs, cols: ['REQBL', 'REQDT'] });
    if (picked?.[0]) await this.view_det(String(picked[0]['REQBL']));
  }

  private async view_det(dxindbl: string): Promise<void> {
    const turn = ++this.asked;
    const answer = await this.ask<{ REQ_LIST?: AnyRow[]; REQC_LIST?: AnyRow[] }>(
      'P_viewreq.php',
      { type: 'DET', dxindbl },
      'Unable to get bill detail.',
    );
    if (!answer || turn !== this.asked) return;
    this.view = 'LINES';
    this.billstatus = 'OLD';
    this.dx_remark = '';
    const [head] = answer.REQ_LIST ?? [];
    if (head) {
      this.todt = getFormatDt(String(head['DT']));
      this.indbl = String(head['REQBL']);
      this.party = String(head['NAME'] ?? '');
    }
    this.fill((answer.REQC_LIST ?? []).map(ofSaved));
  }

  // Saving

  private get hasChanges(): boolean {
    return this.lists().length > 0 && this.lists() !== this.asFilled();
  }

  mayBeLeft(): MayBeLeft {
    return !this.hasChanges || (this.disabled_save ? false : 'ask');
  }

  protected async askToClear(): Promise<void> {
    const isEntered = this.hasChanges || (this.billstatus === 'NEW' && !!this.party);
    if (isEntered && !(await emptiesForm(this.user))) return;
    this.clear();
    // They may have been out of reach when the page opened.
    if (!this.depart_list.length && !this.show_dept_load) void this.loadDepartments();
  }

  private clear(): void {
    forgive();
    this.asked++;
    this.billstatus = 'NEW';
    this.view = 'LINES';
    this.dx_remark = this.indbl = this.party = '';
    this.todt = getFormatDt(Date.now());
    this.fill([]);
    for (const { DETAIL } of this.all_ctg_list) DETAIL?.forEach(item => (item.CHK = false));
  }

  protected async save(): Promise<void> {
    if (this.disabled_save) return;
    const { user, indbl, billstatus } = this;
    this.lists.update(lines => (lines.every(({ NAME }) => NAME) ? lines : lines.filter(({ NAME }) => NAME)));
    const lines = this.lists();
    const refused = refusal(lines);
    if (refused) return refuse(user, refused);
    const request: RequisitionSaveRequest = {
      indbl,
      billstatus,
      loginuser: user.varUsr,
      deptcode: this.selectedcode,
      dt: this.todt,
      party: this.party,
      remark: this.dx_remark,
      ...this.totals(),
      i_data: lines.map(lineToSave),
    };
    this.disabled_save = true;
    const data = filled({ data: JSON.stringify([request]) }) + this.key.pair;
    const answer = await firstValueFrom(user.p_service<StatusReply | null>('P_reqsave.php', data)).catch(
      () => undefined,
    );
    this.disabled_save = false;
    user.showtoast(answer?.MESSAGE || 'Some error occurred in service');
    if (answer?.STATUS === 'success') this.clear();
  }
}
