import { Component, DestroyRef, ElementRef, inject, OnInit, viewChild, ViewEncapsulation } from '@angular/core';
import type { ViewDidEnter } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { IonPopover } from '@ionic/angular/ion-popover';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { NavController } from '@ionic/angular/nav-controller';
import { modals } from '../../pages';
import { displayForm, generateHours } from '../../platform/dates';
import { isTyping } from '../../platform/fields';
import { pairs } from '../../platform/form';
import { AppStorage } from '../../session/storage';
import { GentblRow, UserListRow, VisitListsReply } from '../../session/rows';
import { PickedParty } from '../../session/user/party';
import { UserService } from '../../session/user/user.service';
import { formParts } from '../../shared/form/form-parts';
import { BarComponent } from '../../shared/bar/bar.component';
import { answerOf } from '../../shared/request/answer';
import { given } from '../../shared/request/asked-lists';
import { agreesToLeave, askBeforeClosing, MayBeLeft } from '../../shared/form/leaving';
import { isOpening } from '../../shared/picker/opening';
import { Overlays } from '../../shared/picker/overlays.service';
import { Pickers } from '../../shared/picker/pickers.service';
import { TaskList } from '../../shared/task/task-list';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { NumberedType } from '../../shared/task/task-number';
import { applyType } from '../task-type';
import { ComplaintRules } from '../../shared/task/complaint-rules';
import { TaskActions } from './task-actions';
import { isCopied, TaskForm } from './task-form';

/**
 * The form that creates, changes, closes and reopens a task. After a successful action it closes and returns its
 * `list`.
 */
@Component({
  selector: 'app-addtask-modal',
  templateUrl: './addtask-modal.page.html',
  styleUrl: './addtask-modal.page.scss',
  // Without encapsulation, since the styles also set the size of Ionic's modal around the form.
  encapsulation: ViewEncapsulation.None,
  imports: [formParts, BarComponent, IonContent, IonPopover],
  providers: [ComplaintRules, TaskActions, UnsavedForm],
})
export class AddtaskModalPage implements OnInit, ViewDidEnter {
  protected readonly user = inject(UserService);
  protected readonly actions = inject(TaskActions);
  private readonly complaint = inject(ComplaintRules);
  private readonly unsaved = inject(UnsavedForm);
  private readonly storage = inject(AppStorage);
  private readonly overlays = inject(Overlays);
  private readonly pickers = inject(Pickers);
  private readonly nav = inject(NavController);
  private readonly frame = inject(IonModalToken, { optional: true });

  private readonly partyInput = viewChild.required<ElementRef<HTMLElement>>('partyInput');
  private readonly input1 = viewChild.required<ElementRef<HTMLElement>>('input1');
  private readonly input3 = viewChild.required('input3', { read: ElementRef<HTMLElement> });

  /** Set by the page that opens the modal. */
  list: TaskList = { called_from: 'MAIN_TASK' };

  protected readonly hours = generateHours();
  protected count?: number | 'ERROR';
  /**
   * The call types, undefined until loaded. A new task can't be saved before: without its type, a complaint would be
   * stored as a plain task.
   */
  private currentcalltype?: GentblRow[];
  /** The call type that the form has filled in by itself. */
  private proposed = '';
  private left = false;
  /** Whether the party list is about to open automatically. */
  private leadsOn = false;
  private awaitsLists = false;

  protected get task(): TaskForm {
    return this.actions.task;
  }

  protected get isLocked(): boolean {
    return this.actions.disable_input_change;
  }

  protected get is_cc_user(): boolean {
    return isCopied(this.task, this.user.varUsr);
  }

  constructor() {
    askBeforeClosing(() => this.mayBeLeft());
    // The Back button closes the modal without calling `leave`.
    inject(DestroyRef).onDestroy(() => {
      this.left = true;
      if (this.awaitsLists) isOpening.set(false);
    });
  }

  ngOnInit(): void {
    this.actions.start(this.list);
    this.actions.finish = action => this.finish(action);
    if (this.actions.row) void this.loadExisting();
    else {
      void this.listCall();
      // The party list opens on top of this modal, so it waits until the modal itself has opened.
      this.leadsOn = true;
      void this.overlays.inTurn(() => {
        this.leadsOn = false;
        return this.partyList();
      });
    }
  }

  ionViewDidEnter(): void {
    if (!this.actions.row || this.isLocked) return;
    setTimeout(() => isTyping() || this.partyInput().nativeElement.focus(), 200);
  }

  private focus({ nativeElement }: ElementRef<HTMLElement>, wait: number): void {
    setTimeout(() => nativeElement.focus(), wait);
  }

  // Loading

  private async loadExisting(): Promise<void> {
    const task = pairs({ COMPLAINT_NO: this.task.complaint_no });
    this.user.p_service<{ CHAT_COUNT?: number | string }>('getchatcount.php', task).subscribe({
      next: answer => (this.count = answer?.CHAT_COUNT === 'ERROR' ? 'ERROR' : Number(answer?.CHAT_COUNT)),
      error: () => undefined,
    });
    await this.offerKept();
  }

  private offerKept = async (): Promise<void> => this.offer(await this.storage.get<GentblRow[]>('Task_calltype'));

  /**
   * Loads the call types, each with its next number. Until the server responds, the types stored on the device are
   * offered.
   */
  private readonly listCall = async (): Promise<void> => {
    await this.offerKept();
    const request = this.user.p_service<VisitListsReply>('generateTaskno.php', pairs({ app_type: this.user.app_type }));
    const rows = (await answerOf(this.user, request, this.listCall))?.CURRENT_CALL_TYPE;
    if (rows?.length) void this.storage.set('Task_calltype', rows);
    this.offer(rows);
  };

  private offer(rows?: GentblRow[] | null): void {
    if (!rows) return;
    this.currentcalltype = given(rows, this.currentcalltype ?? []);
    const [first] = this.currentcalltype;
    // A late response must not overwrite a type that the user has picked.
    if (this.actions.row || !first || this.task.calltype !== this.proposed) return;
    this.unsaved.fill(this.task, this.typed(first));
    this.proposed = this.task.calltype;
  }

  // Filling in the form

  /**
   * Loads the code of the lists from which the user picks, which can take long on a slow connection. Returns false if
   * the user has left the form in the meantime, so that no list opens.
   */
  private async hasLists(): Promise<boolean> {
    // As everywhere in the app, a tap is ignored while another dialog is still opening.
    if (isOpening()) return false;
    this.awaitsLists = true;
    isOpening.set(true);
    await modals.partylist().catch(() => undefined);
    isOpening.set(false);
    this.awaitsLists = false;
    return !this.left;
  }

  protected async partyList(): Promise<void> {
    if (this.isLocked || !(await this.hasLists())) return;
    const picked = await this.pickers.party({ mayLeave: this.agrees });
    if (picked) {
      this.takeParty(picked);
      this.focus(this.input1(), 100);
    } else if (this.user.new_task_dismiss === 'DISMISS') {
      // The user left the picker to add a new party.
      void this.leave();
    } else this.focus(this.partyInput(), 100);
  }

  private takeParty(picked: PickedParty): void {
    this.task.party = picked.party ?? '';
    this.complaint.setPhone(this.task.party, picked.phone);
  }

  /** Looks up the phone number, since the typed name may belong to a known party. */
  protected typedParty(): void {
    void this.complaint.findPhone(this.task.party);
    // The focus moves on only if the user hasn't moved to another field already.
    const isIdle = (): boolean => document.activeElement === document.body;
    setTimeout(() => this.task.party.trim() && isIdle() && this.input1().nativeElement.focus(), 200);
  }

  private users = (): Promise<UserListRow[]> => this.user.companyList('userList');

  protected async calluser(): Promise<void> {
    const picked = (await this.hasLists()) && (await this.pickers.oneUser(await this.users(), 'COMPLAINT_USERS'));
    if (!picked) return;
    this.task.allocate_to = picked.USR ?? '';
    this.focus(this.input3(), 200);
  }

  /** If a user is already chosen, Enter moves to the next field instead of opening the picker. */
  protected passAllocation(event: Event): void {
    if (!this.task.allocate_to) return;
    event.preventDefault();
    this.focus(this.input3(), 200);
  }

  protected async callfuser(): Promise<void> {
    const others = (await this.users()).filter(({ USR }) => USR !== this.user.varUsr);
    const picked = (await this.hasLists()) && (await this.pickers.users(others, this.task.followup_usr));
    if (picked) this.task.followup_usr = picked.map(({ USR }) => USR).join(',');
  }

  protected get copies(): string[] {
    const names = this.task.followup_usr.split(',').map(name => name.trim());
    return names.filter(Boolean);
  }

  protected async callctype(): Promise<void> {
    // The call types may have failed to load when the form opened.
    if (!this.currentcalltype?.length) await this.listCall();
    const picked = (await this.hasLists()) && (await this.pickers.value('CURRENTCALLLIST', this.currentcalltype ?? []));
    if (picked) Object.assign(this.task, this.typed(picked));
  }

  /** In the project edition a type is the name of a milestone, and only the server assigns task numbers. */
  private typed(row: GentblRow): NumberedType {
    return applyType(this.user.app_type === 'PROJECT' ? { NAME: row.NAME } : row, this.user.varUsr);
  }

  protected async openCalendar(field: 'targetdt' | 'followdt'): Promise<void> {
    const from = field === 'targetdt' ? new Date() : undefined;
    const day = await this.overlays.modal<string>('calendar', { option: { from, value: this.task[field] } });
    if (day) this.task[field] = displayForm(day);
  }

  // What the user may do

  private get isCreator(): boolean {
    return this.task.usr === this.user.varUsr;
  }

  /** Whether the user may close the task or, if it is closed, reopen it. */
  protected get mayClose(): boolean {
    const { close_rights, agent_dealer } = this.user;
    const rights = (close_rights === 'Y' && !this.is_cc_user) || agent_dealer === 'ADMIN';
    return this.task.task_status === 'OLD' && rights && this.isCreator;
  }

  protected get maySave(): boolean {
    return !this.is_cc_user && (this.list.called_from === 'MAIN_TASK' || this.isCreator);
  }

  protected get showChatIcon(): boolean {
    return !!this.actions.row && this.list.page_from !== 'CHAT' && this.count !== 'ERROR';
  }

  // Leaving

  protected async save(): Promise<void> {
    if (!this.actions.row && !this.currentcalltype) await this.listCall();
    if (this.actions.row || this.currentcalltype) await this.finish(this.actions.saveVisit());
  }

  /** Asks first if there is unsaved input in this form or in the task's chat: closing the task discards both. */
  protected async close(): Promise<void> {
    if (!(await agreesToLeave(this.user, this.mayBeLeft(), this.list.mayEnd?.() ?? true))) return;
    await this.finish(this.actions.close_task());
  }

  /**
   * Reopens the task. That saves only the follow-up date and hour, so the user is asked first if other fields were
   * changed, which is possible after a refused attempt.
   */
  protected async open(): Promise<void> {
    const { party, remark, allocate_to, followup_usr, calltype, targetdt } = this.task;
    const lost = { party, remark, allocate_to, followup_usr, calltype, targetdt };
    if (this.actions.disable_save || !(await agreesToLeave(this.user, this.unsaved.mayBeLeft(lost)))) return;
    await this.finish(this.actions.confirmOpenTask());
  }

  /** Closes the modal and returns its list if the action succeeds. */
  protected async finish(action: Promise<boolean>): Promise<void> {
    if (await action) await this.leave(this.list);
  }

  protected async openchatbox(): Promise<void> {
    if (!(await this.agrees())) return;
    this.user.chat_comp_id = this.actions.row;
    await this.leave();
    await this.overlays.closeAll();
    await this.nav.navigateForward('/chat');
  }

  protected async cancel(): Promise<void> {
    if (await this.agrees()) await this.leave();
  }

  /**
   * Returns false while a save is running or a picker is opening, which would otherwise open without its form, and
   * 'ask' if unsaved input would be lost. While `hasLists` still loads the pickers, the user may leave.
   */
  mayBeLeft(): MayBeLeft {
    if (this.left) return true;
    if (this.actions.disable_save || this.leadsOn || (isOpening() && !this.awaitsLists)) return false;
    return this.unsaved.mayBeLeft(this.task);
  }

  private readonly agrees = (): Promise<boolean> => agreesToLeave(this.user, this.mayBeLeft());

  private async leave(list?: TaskList): Promise<void> {
    this.left = true;
    this.user.ActiveChat = 'NO';
    if (this.frame) await this.frame.dismiss(list);
    else await this.nav.navigateRoot('/new-task-in');
  }
}
