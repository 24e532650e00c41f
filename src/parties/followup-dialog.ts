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

/** What the two follow-up forms have in common. They open over a row; by their address they stand empty. */
@Directive()
export abstract class FollowupDialog {
  protected readonly user = inject(UserService);
  protected readonly overlays = inject(Overlays);
  protected readonly pickers = inject(Pickers);
  protected readonly unsaved = inject(UnsavedForm);
  private readonly rules = inject(ComplaintRules);
  private readonly overlay = inject(IonModalToken, { optional: true });

  /** The follow-up, task or complaint that the form goes on with. */
  @Input() list?: VisitRow;

  protected abstract entry: { followdt: string; action: string };
  /** What there is to choose from, once it has arrived. */
  protected lists?: VisitListsReply;
  protected disable_save = false;
  private wasClosed = false;

  constructor() {
    askBeforeClosing(() => this.mayBeLeft());
  }

  /** The form stands as it opens. */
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

  /** After a save there is nothing left to lose. */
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

  /** The day may be over, since the form can lie open for a night, and a late follow-up comes with its old one. */
  protected get isOver(): boolean {
    return readDate(this.entry.followdt) < readDate(today());
  }

  /** A company without a list of actions has them typed. */
  protected async callFlwAct(): Promise<GentblRow | undefined> {
    if (!this.lists) await this.askLists();
    const rows = (this.lists?.FOLLOWUP ?? []).filter(({ PRODISC }) => PRODISC == null);
    if (!rows.length || this.user.shwfollowdt !== 'Y') return undefined;
    const picked = await this.pickers.value('FOLLOWLIST', rows);
    if (picked) this.entry.action = picked.NAME ?? '';
    return picked;
  }

  // Before a save

  /** The follow-up as it is now, which the list behind the form shows, too. */
  protected async stored(list: VisitRow): Promise<VisitRow[] | undefined> {
    const rows = await storedTask(this.user, list);
    Object.assign(list, rows?.[0]);
    return rows;
  }

  /** Somebody else has closed it since the form opened. */
  protected isClosedSince({ FOLLOWACTION }: VisitRow): boolean {
    return FOLLOWACTION === 'CLOSE' && !this.wasClosed && !this.unsaved.wasSent('action');
  }

  private get complaint(): { party: string; calltype: string; complaint_no: string } {
    const { PARTY, CURRENTCALL_TYPE, COMPLAINT_NO } = this.list ?? {};
    return { party: PARTY ?? '', calltype: CURRENTCALL_TYPE ?? '', complaint_no: COMPLAINT_NO ?? '' };
  }

  /** A visit may be about one, but has no number, and so no code either. */
  protected get isOfComplaint(): boolean {
    return !!this.complaint.complaint_no && isComplaint(this.complaint);
  }

  /** The customer's code, where the entry closes a complaint: empty where it needs none, nothing where he doesn't agree. */
  protected async closingCode(again: () => unknown): Promise<string | undefined> {
    if (this.entry.action !== 'CLOSE' || this.wasClosed || !this.isOfComplaint) return '';
    if (await this.user.whileSaving(this.rules.known())) return this.rules.closingCode(this.complaint, again);
    this.user.internetchecker(again, 'ACTION');
    return undefined;
  }
}
