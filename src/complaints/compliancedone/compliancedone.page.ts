import { Component, inject, OnInit } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { filled } from '../../platform/form';
import { onNewDay } from '../../platform/today';
import { StatusReply } from '../../session/rows';
import { ComplianceRow } from '../../session/rows/complaints';
import { UserService } from '../../session/user/user.service';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { FieldComponent } from '../../shared/controls/field.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { MayBeLeft } from '../../shared/form/leaving';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { answerOf, answerToSave } from '../../shared/request/answer';
import { hasTableRoom } from '../../shared/table/table-room';
import { dateOf, dueToday, percentDone } from './checklist-day';
import { PhotoViewerComponent } from './photo-viewer.component';

type DoneReply = StatusReply & { LIST?: ComplianceRow[]; DATA?: ComplianceRow[] };

/** Shows the tasks of a checklist, which users mark as done. */
@Component({
  selector: 'app-compliancedone',
  templateUrl: './compliancedone.page.html',
  styleUrl: './compliancedone.page.scss',
  imports: [
    BottomBarComponent,
    FieldComponent,
    FormsModule,
    IconButtonComponent,
    IconComponent,
    IonContent,
    IonHeader,
    IonToolbar,
    NetworkBannerComponent,
    PhotoViewerComponent,
  ],
})
export class CompliancedonePage implements OnInit {
  protected readonly user = inject(UserService);
  protected readonly hasTableRoom = hasTableRoom;

  /** Undefined until the checklists are loaded. */
  protected list?: ComplianceRow[];
  /** The tasks of all checklists, and those of the chosen one. */
  private list_det1: ComplianceRow[] = [];
  protected list_det: ComplianceRow[] = [];
  protected beatnm = '';
  /** Whether the user has chosen the checklist. Otherwise the page changes to the next day's by itself. */
  private isPicked = false;
  protected entday = '';
  protected dxdt = '';
  /** The task whose photos are shown. */
  protected shown?: ComplianceRow;
  /** The assignees that were typed but not saved yet, by the numbers of their tasks. */
  private readonly typed = new Map<ComplianceRow['SNO'], string>();
  /** The number of running requests. */
  protected waiting = 0;
  /** Whether the last request failed. Then an empty list doesn't mean that there are no tasks. */
  protected failed = false;

  constructor() {
    onNewDay(() => void this.load());
  }

  ngOnInit(): void {
    void this.load();
  }

  closesByBack(): boolean {
    const { shown } = this;
    this.shown = undefined;
    return !!shown;
  }

  mayBeLeft(): MayBeLeft {
    return this.typed.size ? 'ask' : true;
  }

  /** Loads the checklists, and the tasks of the one that is due today or was chosen. */
  protected readonly load = async (): Promise<void> => {
    const answer = await this.ask({ type: 'LIST' }, this.load);
    if (!answer) return;
    this.list = answer.LIST ?? [];
    const stays = this.isPicked || this.typed.size > 0;
    await this.select(stays ? this.beatnm : (dueToday(this.list)?.BEATNM ?? ''));
  };

  protected get dx_per(): number {
    return percentDone(this.list_det);
  }

  protected async pick(name: string): Promise<void> {
    this.isPicked = true;
    await this.select(name);
  }

  private async select(name: string): Promise<void> {
    this.beatnm = name;
    this.entday = this.list?.find(({ BEATNM }) => BEATNM === name)?.ENTDAY ?? '';
    this.dxdt = dateOf(this.entday);
    this.show();
    if (name) await this.getDetails();
  }

  private show(): void {
    this.list_det = this.list_det1.filter(({ BEATNM }) => BEATNM === this.beatnm);
  }

  private readonly getDetails = async (): Promise<void> => {
    const answer = await this.ask({ type: 'DET' }, this.getDetails);
    if (!answer) return;
    this.list_det1 = answer.DATA ?? [];
    this.show();
  };

  protected showPhotos(row: ComplianceRow, { detail, currentTarget }: MouseEvent): void {
    // When the photos close, the focus returns to the button if it has it now. That serves keyboard users, whose clicks
    // have no `detail`. After a tap, a scanner's Enter would press the button.
    if (detail) (currentTarget as HTMLElement).blur();
    this.shown = row;
  }

  // The assignee of a task is saved together with its mark

  protected doneBy = ({ SNO, ALLOCATE_TO }: ComplianceRow): string => this.typed.get(SNO) ?? ALLOCATE_TO ?? '';

  protected write({ SNO, ALLOCATE_TO }: ComplianceRow, name: string): void {
    if (name === (ALLOCATE_TO ?? '')) this.typed.delete(SNO);
    else this.typed.set(SNO, name);
  }

  /** Marks a task done, or opens it again. */
  protected async mark(row: ComplianceRow, val: 'Y' | 'N'): Promise<void> {
    if (this.waiting) return;
    const answer = await this.wait(this.save(row, val));
    if (!answer) return;
    this.typed.delete(row.SNO);
    this.user.showtoast(answer.MESSAGE ?? '');
    await this.getDetails();
  }

  /** Loads the task first, because others may have entered an assignee, whom only a typed name may replace. */
  private async save(row: ComplianceRow, val: 'Y' | 'N'): Promise<DoneReply | undefined> {
    const { user } = this;
    const again = (): Promise<void> => this.mark(row, val);
    const stored = await answerToSave(user, this.post({ type: 'DET', loginusr: user.varUsr }), again);
    if (stored?.STATUS !== 'success') return stored;
    const marked = {
      val,
      type: 'UPDATE',
      allocate_to: this.doneBy(stored.DATA?.find(({ SNO }) => SNO === row.SNO) ?? row),
      beatnm: row.BEATNM,
      partynm: row.PARTYNM,
      usernm: row.USERNM,
      entday: row.ENTDAY,
      sno: row.SNO,
    };
    return answerToSave(user, this.post(marked), again);
  }

  private async ask(asked: object, again: () => unknown): Promise<DoneReply | undefined> {
    const request = this.post({ ...asked, loginusr: this.user.varUsr });
    const answer = await this.wait(answerOf(this.user, request, again));
    this.failed = !answer;
    return answer;
  }

  private post = (asked: object) => this.user.p_service<DoneReply>('compliance_done.php', filled({ ...asked }));

  /** Waits for a response. If there is none, or the server has refused, tells the user and returns undefined. */
  private async wait(answered: Promise<DoneReply | undefined>): Promise<DoneReply | undefined> {
    this.waiting++;
    const loading = await this.user.showLoading();
    const answer = await answered;
    await this.user.dismiss(loading);
    this.waiting--;
    if (!answer) this.user.showtoast('Unable to get data');
    if (answer?.STATUS === 'success') return answer;
    if (answer?.STATUS) this.user.showtoast(answer.MESSAGE ?? '');
    return undefined;
  }
}
