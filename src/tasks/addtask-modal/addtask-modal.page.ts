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

/** The form in which a task is made, changed, closed and opened again. Once that is done it closes with its `list`. */
@Component({
  selector: 'app-addtask-modal',
  templateUrl: './addtask-modal.page.html',
  styleUrl: './addtask-modal.page.scss',
  // The kit's frame around the form takes its size from here.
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

  /** Given by the opener. */
  list: TaskList = { called_from: 'MAIN_TASK' };

  protected readonly hours = generateHours();
  protected count?: number | 'ERROR';
  /** Unknown until the service or the device has given them: saved without its type, a complaint would be a mere task. */
  private currentcalltype?: GentblRow[];
  /** The type that the form itself has put in. */
  private proposed = '';
  private left = false;
  /** The list of parties is about to open by itself. */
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
    // Back closes it without `leave`.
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
      // It opens over this form, which is still on its way.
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

  /** The types with the next number of each. Until they come, those that the device keeps serve as well. */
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
    // A late answer leaves alone what the user has picked meanwhile.
    if (this.actions.row || !first || this.task.calltype !== this.proposed) return;
    this.unsaved.fill(this.task, this.typed(first));
    this.proposed = this.task.calltype;
  }

  // Filling in the form

  /** All lists come in one file. On a stalled line it is long on its way: who can't wait may leave, and none opens then. */
  private async hasLists(): Promise<boolean> {
    // As everywhere, a tap counts for nothing while what an earlier one asked for is on its way.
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
      // The user has left to add a party.
      void this.leave();
    } else this.focus(this.partyInput(), 100);
  }

  private takeParty(picked: PickedParty): void {
    this.task.party = picked.party ?? '';
    this.complaint.setPhone(this.task.party, picked.phone);
  }

  /** A party that was typed may be known all the same. */
  protected typedParty(): void {
    void this.complaint.findPhone(this.task.party);
    // Who has gone on to another field stays there.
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

  /** Enter goes on to the next field where a user is chosen already. */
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
    // They may have failed to load when the form opened.
    if (!this.currentcalltype?.length) await this.listCall();
    const picked = (await this.hasLists()) && (await this.pickers.value('CURRENTCALLLIST', this.currentcalltype ?? []));
    if (picked) Object.assign(this.task, this.typed(picked));
  }

  /** In projects a type names a milestone, and the service alone numbers tasks. */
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

  /** Who may close the task may open it again. */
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

  /** Closing saves nothing of what was typed, here or in the chat that ends with the task. */
  protected async close(): Promise<void> {
    if (!(await agreesToLeave(this.user, this.mayBeLeft(), this.list.mayEnd?.() ?? true))) return;
    await this.finish(this.actions.close_task());
  }

  /** A refused attempt leaves the form unlocked. The next one takes along the day and the hour, and nothing else. */
  protected async open(): Promise<void> {
    const { party, remark, allocate_to, followup_usr, calltype, targetdt } = this.task;
    const lost = { party, remark, allocate_to, followup_usr, calltype, targetdt };
    if (this.actions.disable_save || !(await agreesToLeave(this.user, this.unsaved.mayBeLeft(lost)))) return;
    await this.finish(this.actions.confirmOpenTask());
  }

  /** Closes with the list once the action is done. */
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
   * Not while something is being saved or a list is on its way, which would open over nothing; and not without a question
   * when that would cost what was typed.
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
