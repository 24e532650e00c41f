import { Directive, inject, Input } from '@angular/core';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { readDate } from '../platform/dates';
import { today } from '../platform/today';
import { GentblRow, VisitListsReply, VisitRow } from '../session/rows';
import { UserService } from '../session/user/user.service';
import { askBeforeClosing, MayBeLeft } from '../shared/form/leaving';
import { UnsavedForm } from '../shared/form/unsaved-form';
import { Overlays } from '../shared/picker/overlays.service';
import { Pickers } from '../shared/picker/pickers.service';
import { answerOf } from '../shared/request/answer';
import { ComplaintRules, isComplaint } from '../shared/task/complaint-rules';
import { storedTask } from '../shared/task/stored-task';

/** The common base of the two follow-up forms. They open as dialogs for a row; opened by their URL, they stay empty. */
@Directive()
export abstract class FollowupDialog {
  protected readonly user = inject(UserService);
  protected readonly overlays = inject(Overlays);
  protected readonly pickers = inject(Pickers);
  protected readonly unsaved = inject(UnsavedForm);
  private readonly rules = inject(ComplaintRules);
  private readonly overlay = inject(IonModalToken, { optional: true });

  /** The follow-up, task or complaint that the form continues or changes. */
  @Input() list?: VisitRow;

  protected abstract entry: { followdt: string; action: string };
  /** The lists to choose from, undefined until loaded. */
  protected lists?: VisitListsReply;
  protected disable_save = false;
  private wasClosed = false;

  constructor() {
    askBeforeClosing(() => this.mayBeLeft());
  }

  /** Called when the form has its first values. Later changes are compared with them. */
  protected begin(list: VisitRow): void {
    this.unsaved.begin(this.entry);
    this.wasClosed = list.FOLLOWACTION === 'CLOSE';
    if (this.isOfComplaint) this.rules.load(this.complaint.party);
    void this.askLists();
  }

  mayBeLeft(): MayBeLeft {
    return this.unsaved.mayBeLeft(this.entry, this.disable_save);
  }

  protected async dismissnow(result: unknown = 'CLOSE'): Promise<void> {
    if (this.overlay) return void this.overlay.dismiss(result);
    if (!(await this.user.navCtrl.pop())) await this.user.navCtrl.navigateRoot('/followup');
  }

  /** Closes the form after a save, without the question about unsaved changes. */
  protected done(result: unknown): Promise<void> {
    this.unsaved.begin(this.entry);
    return this.dismissnow(result);
  }

  // What there is to choose from

  protected readonly askLists = async (): Promise<void> => {
    const answer = await answerOf(this.user, this.user.get_Gentvlvstlist(), this.askLists);
    if (answer) this.take(answer);
  };

  protected take(lists: VisitListsReply): void {
    this.lists = lists;
  }

  protected async openCalendar(): Promise<void> {
    const option = { from: this.user.startdate, to: this.user.enddate, value: this.entry.followdt };
    const day = await this.overlays.modal<string>('calendar', { option });
    if (day) this.entry.followdt = day;
  }

  /** Whether the date has passed. The form may have been open overnight, or the follow-up is overdue. */
  protected get isOver(): boolean {
    return readDate(this.entry.followdt) < readDate(today());
  }

  /** Lets the user pick an action. Without a list of actions, the user types one. */
  protected async callFlwAct(): Promise<GentblRow | undefined> {
    if (!this.lists) await this.askLists();
    const rows = (this.lists?.FOLLOWUP ?? []).filter(({ PRODISC }) => PRODISC == null);
    if (!rows.length || this.user.shwfollowdt !== 'Y') return undefined;
    const picked = await this.pickers.value('FOLLOWLIST', rows);
    if (picked) this.entry.action = picked.NAME ?? '';
    return picked;
  }

  // Before a save

  /** Loads the follow-up's current state, and also updates the row in the opener's list. */
  protected async stored(list: VisitRow): Promise<VisitRow[] | undefined> {
    const rows = await storedTask(this.user, list);
    Object.assign(list, rows?.[0]);
    return rows;
  }

  /** Whether another user has closed the follow-up since the form was opened. */
  protected isClosedSince({ FOLLOWACTION }: VisitRow): boolean {
    return FOLLOWACTION === 'CLOSE' && !this.wasClosed && !this.unsaved.wasSent('action');
  }

  private get complaint(): { party: string; calltype: string; complaint_no: string } {
    const { PARTY, CURRENTCALL_TYPE, COMPLAINT_NO } = this.list ?? {};
    return { party: PARTY ?? '', calltype: CURRENTCALL_TYPE ?? '', complaint_no: COMPLAINT_NO ?? '' };
  }

  /** Whether the row is a complaint with a number. A visit about a complaint has none, and needs no closing code. */
  protected get isOfComplaint(): boolean {
    return !!this.complaint.complaint_no && isComplaint(this.complaint);
  }

  /**
   * Asks for the customer's code if this save closes a complaint. Returns '' if no code is needed, and undefined if the
   * user hasn't entered it: then nothing may be saved.
   */
  protected async closingCode(again: () => unknown): Promise<string | undefined> {
    if (this.entry.action !== 'CLOSE' || this.wasClosed || !this.isOfComplaint) return '';
    if (await this.user.whileSaving(this.rules.known())) return this.rules.closingCode(this.complaint, again);
    this.user.internetchecker(again, 'ACTION');
    return undefined;
  }
}
