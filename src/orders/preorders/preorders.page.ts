import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { firstValueFrom, map } from 'rxjs';
import { Fields, filled } from '../../platform/form';
import { money, sum } from '../../platform/money';
import { filter } from '../../platform/rows';
import { today } from '../../platform/today';
import type { AnyRow, StatusReply } from '../../session/rows';
import type { DepartmentRow, RequisitionItemRow, RequisitionSaveRequest } from '../../session/rows/orders';
import { SaveKey } from '../../session/save-key';
import { emptiesForm, leavesUnsaved } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';
import { ByHandDirective } from '../../shared/form/by-hand.directive';
import { formParts } from '../../shared/form/form-parts';
import { agreesToLeave, MayBeLeft } from '../../shared/form/leaving';
import { BarComponent } from '../../shared/bar/bar.component';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { MoreRowsComponent, pagesOf } from '../../shared/table/more-rows.component';
import { Overlays } from '../../shared/picker/overlays.service';
import { Pickers } from '../../shared/picker/pickers.service';
import { forgive, refuse } from '../../shared/form/refuse';
import { SearchFieldComponent } from '../../shared/search-field/search-field.component';
import { StrayTaps } from '../../shared/form/stray-taps';
import { answerOf, answerToSave } from '../../shared/request/answer';
import { TotalComponent } from '../../shared/table/total.component';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { ItemChecklistComponent, ItemGroup } from './item-checklist.component';
import {
  calledUp,
  contentOf,
  emptyHead,
  lineToSave,
  refusal,
  RequisitionEntryLine,
  RequisitionHead,
  totals,
  withAmount,
  withItems,
  withLess,
} from './requisition';

interface CategoryCard {
  REMARK?: string | null;
  INDBL?: string;
}
interface SavedRequisition {
  REQ_LIST?: AnyRow[];
  REQC_LIST?: AnyRow[];
}
type Reply<T> = StatusReply & T;

const noItems = 'Unable to get bill list.';
const wasChanged = 'This requisition was changed meanwhile. Nothing was saved. Please open it again.';

/** Lets the user order items from a department for a party, in a requisition. Its lines come from categories. */
@Component({
  selector: 'app-preorders',
  templateUrl: './preorders.page.html',
  styleUrl: './preorders.page.scss',
  imports: [
    formParts,
    BarComponent,
    BottomBarComponent,
    ByHandDirective,
    IonContent,
    ItemChecklistComponent,
    MoreRowsComponent,
    SearchFieldComponent,
    TotalComponent,
  ],
  providers: [UnsavedForm],
})
export class PreordersPage {
  protected readonly user = inject(UserService);
  protected readonly money = money;
  private readonly overlays = inject(Overlays);
  private readonly pickers = inject(Pickers);
  private readonly unsaved = inject(UnsavedForm);
  private readonly page = inject(DestroyRef);

  /** Undefined until the departments are loaded, like the chosen one's categories and items below. */
  protected depart_list?: DepartmentRow[];
  protected selectedcode = '';
  protected show_dept_load = false;
  private readonly bill_list_filter = signal<CategoryCard[] | undefined>(undefined);
  protected readonly dx_ctg = signal('');
  protected readonly bill_list = computed(() => {
    const cards = this.bill_list_filter();
    return cards && filter(cards, ['REMARK'], this.dx_ctg());
  });
  protected all_ctg_list?: ItemGroup[];
  /** The categories and the checklist are shown in place of the lines. */
  protected view: 'LINES' | 'CATEGORIES' | 'CHECKLIST' = 'LINES';

  protected billstatus: 'NEW' | 'OLD' = 'NEW';
  protected indbl = '';
  protected head = emptyHead();
  protected dx_remark = '';
  protected readonly lists = signal<RequisitionEntryLine[]>([]);
  /** The lines as last filled in. New ones are drawn from the first page on; after an edit, the drawn rows stay. */
  private readonly asFilled = signal(this.lists());
  protected readonly lines = pagesOf(this.lists, this.asFilled);
  protected readonly totals = computed(() => totals(this.lists()));
  protected disabled_save = false;
  /** Counts the requests that fill in the lines. Only the response to the newest one may do so. */
  private asked = 0;
  private readonly key = new SaveKey();
  /** The save key of the last request. */
  private sent = '';
  /**
   * The contents that the server may have stored for the opened requisition: what was loaded, and whatever was sent,
   * since responses may get lost.
   */
  private readonly known = new Set<string>();
  private readonly taps = new StrayTaps();

  constructor() {
    this.unsaved.begin(this.entered);
    void this.loadDepartments();
  }

  // Departments and their categories

  /** Returns the response if it reports success, and tells the user about failures. With `again`, Retry is offered. */
  private async ask<T>(
    script: string,
    fields: Fields,
    failed: string,
    again?: () => unknown,
  ): Promise<Reply<T> | undefined> {
    const request = this.user.p_service<Reply<T> | null>(script, filled(fields)).pipe(map(reply => reply ?? {}));
    const answer: Partial<Reply<T>> | undefined = await (again
      ? answerOf(this.user, request, again)
      : firstValueFrom(request).catch(() => undefined));
    if (!answer) this.user.showtoast(failed);
    if (answer?.STATUS && answer.STATUS !== 'success') this.user.showtoast(answer.MESSAGE ?? '');
    return answer?.STATUS === 'success' ? (answer as Reply<T>) : undefined;
  }

  private readonly loadDepartments = async (): Promise<void> => {
    this.show_dept_load = true;
    const failed = 'Unable to get department list.';
    const answer = await this.ask<{ DEPART?: DepartmentRow[] }>('P_reqdepart.php', {}, failed, this.loadDepartments);
    this.show_dept_load = false;
    if (!answer) return;
    this.depart_list = answer.DEPART ?? [];
    if (!this.depart_list.length) return;
    this.selectedcode = this.depart_list[0].CODE;
    this.get_Depart();
  };

  protected get_Depart(): void {
    this.bill_list_filter.set(undefined);
    this.all_ctg_list = undefined;
    void this.loadCategories();
    void this.loadChecklist();
  }

  private readonly loadCategories = async (): Promise<void> => {
    const code = this.selectedcode;
    const fields = { type: 'CTG', code, indbl: '' };
    const answer = await this.ask<{ DATA?: CategoryCard[] }>('P_reqcat.php', fields, noItems, this.loadCategories);
    if (answer && code === this.selectedcode) this.bill_list_filter.set(answer.DATA ?? []);
  };

  private readonly loadChecklist = async (): Promise<void> => {
    const code = this.selectedcode;
    const answer = await this.ask<{ DATA?: ItemGroup[] }>('P_reqallctg.php', { code }, noItems, this.loadChecklist);
    if (answer && code === this.selectedcode) this.all_ctg_list = answer.DATA ?? [];
  };

  /** Loads those lists again that haven't arrived. Called when the user needs them. */
  private askForMissing(): void {
    if (this.show_dept_load) return;
    if (!this.depart_list) void this.loadDepartments();
    else if (!this.bill_list_filter() || !this.all_ctg_list) this.get_Depart();
  }

  // Filling in the lines

  protected async pickParty(): Promise<void> {
    const picked = await this.pickers.party();
    if (picked) this.head.party = picked.party ?? '';
  }

  /** Opens the categories or the checklist, or closes them again. */
  protected toggle(view: 'CATEGORIES' | 'CHECKLIST'): void {
    if (!this.head.party) return refuse(this.user, ['party', 'Select Party']);
    this.view = this.view === view ? 'LINES' : view;
    this.askForMissing();
  }

  protected async get_itmlist({ REMARK, INDBL }: CategoryCard): Promise<void> {
    if (!(await this.linesMayGo())) return;
    this.view = 'LINES';
    const turn = ++this.asked;
    const fields = { type: 'ITEM', code: this.selectedcode, indbl: INDBL };
    const answer = await this.ask<{ DATA?: RequisitionItemRow[] }>('P_reqcat.php', fields, noItems);
    // The user may have entered lines during the request, which must not be replaced.
    if (!answer || turn !== this.asked || this.hasChanges) return;
    // The new lines belong to a new requisition. One that was opened before stays as it is stored.
    this.billstatus = 'NEW';
    this.dx_remark = REMARK ?? '';
    this.fill(withItems([], answer.DATA ?? []));
  }

  /**
   * Asks before lines that the user has changed are replaced. They are then removed at once, so that they can't be
   * saved while the new ones are being loaded.
   */
  private async linesMayGo(): Promise<boolean> {
    if (!this.hasChanges) return true;
    if (!(await leavesUnsaved(this.user))) return false;
    this.billstatus = 'NEW';
    this.fill([]);
    return true;
  }

  /** Replaces all lines. The new ones are another requisition, which needs a save key of its own. */
  private fill(lines: RequisitionEntryLine[]): void {
    this.lists.set(lines);
    this.asFilled.set(lines);
    this.key.renew();
  }

  /** Adds the ticked items. Their ticks stay, so that a second tap adds another piece of each. */
  protected get_list(): void {
    forgive();
    this.view = 'LINES';
    const ticked = (this.all_ctg_list ?? []).flatMap(({ DETAIL }) => DETAIL ?? []).filter(({ CHK }) => CHK);
    // Without ticks, the lines must not count as changed, or a category that is still being loaded would be discarded.
    if (ticked.length) this.lists.update(lines => withItems(lines, ticked));
  }

  protected edit(place: number, columns: Partial<RequisitionEntryLine>): void {
    this.lists.update(lines =>
      lines.map((line, index) => (index === place ? withAmount({ ...line, ...columns }) : line)),
    );
  }

  protected addqnty(place: number): void {
    this.edit(place, { QNTY: sum([this.lists()[place].QNTY, 1]) });
  }

  protected del(place: number): void {
    this.taps.remove(
      () => this.lists().length,
      () => this.lists.update(lines => withLess(lines, place)),
    );
    // What is entered after the last line was removed is another requisition, even if a response got lost before.
    if (!this.lists().length) this.key.renew();
  }

  // Saved requisitions

  protected async view_saved(): Promise<void> {
    const fields = { type: 'LIST', deptcode: this.selectedcode };
    const answer = await this.ask<{ BILLS?: AnyRow[] }>('P_viewreq.php', fields, 'Unable to get view list.');
    // The user has left the page, and the list would cover the next one.
    if (!answer || this.page.destroyed) return;
    const inputs = { list: answer.BILLS ?? [], pageLabel: 'View Orders', colnm: '', colValue: '' };
    const picked = await this.overlays.modal<AnyRow[]>('lists', { ...inputs, cols: ['REQBL', 'REQDT'] });
    if (!picked?.[0] || !(await agreesToLeave(this.user, this.mayBeLeft()))) return;
    this.clear();
    await this.view_det(String(picked[0]['REQBL']));
  }

  private async view_det(dxindbl: string): Promise<void> {
    const turn = ++this.asked;
    const fields = { type: 'DET', dxindbl };
    const answer = await this.ask<SavedRequisition>('P_viewreq.php', fields, 'Unable to get bill detail.');
    // The user may have entered something during the request, which must not be replaced.
    if (!answer || turn !== this.asked || this.unsaved.isEntered(this.entered)) return;
    const { indbl, party, todt, lines } = calledUp(answer);
    this.begin({ party, todt }, lines);
    this.billstatus = 'OLD';
    this.indbl = indbl;
    this.known.add(contentOf({ party, todt, lines }));
  }

  // Leaving and emptying

  private get hasChanges(): boolean {
    const [lines, filled] = [this.lists(), this.asFilled()];
    // Adding items and removing them again is no change.
    return lines !== filled && lines.length + filled.length > 0;
  }

  private get entered(): object {
    return { ...this.head, hasChanges: this.hasChanges };
  }

  mayBeLeft(): MayBeLeft {
    return this.unsaved.mayBeLeft(this.entered, this.disabled_save);
  }

  protected async askToClear(): Promise<void> {
    if (this.unsaved.isEntered(this.entered) && !(await emptiesForm(this.user))) return;
    this.clear();
    this.askForMissing();
  }

  private clear(): void {
    this.asked++;
    this.begin(emptyHead(), []);
    for (const { DETAIL } of this.all_ctg_list ?? []) DETAIL?.forEach(item => (item.CHK = false));
  }

  private begin(head: RequisitionHead, lines: RequisitionEntryLine[]): void {
    forgive();
    this.billstatus = 'NEW';
    this.view = 'LINES';
    this.dx_remark = this.indbl = '';
    this.known.clear();
    this.head = head;
    this.fill(lines);
    this.unsaved.begin(this.entered);
  }

  // Saving

  protected async save(): Promise<void> {
    if (this.disabled_save) return;
    this.lists.update(lines => (lines.every(({ NAME }) => NAME) ? lines : lines.filter(({ NAME }) => NAME)));
    const refused = refusal(this.lists(), this.selectedcode);
    if (!this.selectedcode) this.askForMissing();
    if (refused) return refuse(this.user, refused);
    this.disabled_save = true;
    // Discards lines that are still being loaded, since they don't belong to this requisition.
    this.asked++;
    const answer = this.billstatus === 'NEW' || (await this.isAsKnown()) ? await this.send() : undefined;
    this.disabled_save = false;
    if (answer?.STATUS === 'success') this.clear();
  }

  /**
   * Checks that nobody has changed the requisition since it was opened. Two people's changes can't be merged, so the
   * user then has to open it again.
   */
  private async isAsKnown(): Promise<boolean> {
    const { user, indbl } = this;
    const request = user.p_service<Reply<SavedRequisition>>('P_viewreq.php', filled({ type: 'DET', dxindbl: indbl }));
    const answer = await answerToSave(user, request, () => this.save());
    if (!answer) return false;
    const isKnown = answer.STATUS === 'success' && this.known.has(contentOf(calledUp(answer)));
    const reason = answer.STATUS === 'success' ? wasChanged : answer.MESSAGE;
    if (!isKnown) refuse(user, ['', reason ?? ''], text => user.explain(text));
    return isKnown;
  }

  private async send(): Promise<StatusReply | null | undefined> {
    const { user, indbl, billstatus, head } = this;
    const lines = this.lists();
    // An opened requisition remains the same record even if its party is changed.
    const key = this.key.pairFor(billstatus === 'NEW' ? head.party : indbl);
    // A new requisition keeps the date on which it was first sent, as it may be stored although the response got lost.
    if (billstatus === 'NEW' && key !== this.sent) this.unsaved.fill(head, { todt: today() });
    this.sent = key;
    const request: RequisitionSaveRequest = {
      indbl,
      billstatus,
      loginuser: user.varUsr,
      deptcode: this.selectedcode,
      dt: head.todt,
      party: head.party,
      remark: this.dx_remark,
      ...this.totals(),
      i_data: lines.map(lineToSave),
    };
    this.known.add(contentOf({ ...head, lines }));
    const data = filled({ data: JSON.stringify([request]) }) + key;
    const answer = await firstValueFrom(user.p_service<StatusReply | null>('P_reqsave.php', data)).catch(
      () => undefined,
    );
    const message = answer?.MESSAGE || 'Some error occurred in service';
    if (answer?.STATUS === 'success') user.showtoast(message);
    else refuse(user, ['', message]);
    return answer;
  }
}
