import { Component, inject, OnInit } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { firstValueFrom } from 'rxjs';
import { filled } from '../../platform/form';
import { StatusReply } from '../../session/rows';
import { ComplianceRow } from '../../session/rows/complaints';
import { UserService } from '../../session/user/user.service';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { FieldComponent } from '../../shared/controls/field.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { hasTableRoom } from '../../shared/table/table-room';
import { dateOf, dueToday, percentDone } from './checklist-day';
import { PhotoViewerComponent } from './photo-viewer.component';

type DoneReply = StatusReply & { LIST?: ComplianceRow[]; DATA?: ComplianceRow[] };

/** Works through a checklist on the day on which it is due. */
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

  protected list: ComplianceRow[] = [];
  /** The tasks of all checklists, and those of the chosen one. */
  private list_det1: ComplianceRow[] = [];
  protected list_det: ComplianceRow[] = [];
  protected beatnm = '';
  protected entday = '';
  protected dxdt = '';
  /** The task whose photos are on screen. */
  protected shown?: ComplianceRow;
  /** Who does a task, as typed but not saved yet, by the task's number. */
  protected readonly typed = new Map<ComplianceRow['SNO'], string>();
  /** How many answers are on their way. */
  protected waiting = 0;
  /** Without an answer nobody knows whether there are tasks. */
  protected failed = false;

  ngOnInit(): void {
    void this.load();
  }

  closesByBack(): boolean {
    const { shown } = this;
    this.shown = undefined;
    return !!shown;
  }

  /** The lists, or the tasks of the one that is chosen. */
  protected readonly load = async (): Promise<void> => {
    if (this.beatnm) return this.getDetails();
    const answer = await this.ask({ type: 'LIST', loginusr: this.user.varUsr });
    this.list = answer?.LIST ?? [];
    const due = dueToday(this.list);
    if (due) await this.select(due.BEATNM ?? '');
  };

  protected get dx_per(): number {
    return percentDone(this.list_det);
  }

  protected async select(name: string): Promise<void> {
    this.beatnm = name;
    this.entday = this.list.find(({ BEATNM }) => BEATNM === name)?.ENTDAY ?? '';
    this.dxdt = dateOf(this.entday);
    this.show();
    await this.getDetails();
  }

  private show(): void {
    this.list_det = this.list_det1.filter(({ BEATNM }) => BEATNM === this.beatnm);
  }

  private async getDetails(): Promise<void> {
    const answer = await this.ask({ type: 'DET', loginusr: this.user.varUsr });
    if (!answer) return;
    this.list_det1 = (answer.DATA ?? []).map(row => ({
      ...row,
      ALLOCATE_TO: this.typed.get(row.SNO) ?? row.ALLOCATE_TO,
    }));
    this.show();
  }

  /** Marks a task done, or opens it again; who does it is saved with that. */
  protected async mark(row: ComplianceRow, val: 'Y' | 'N'): Promise<void> {
    if (this.waiting) return;
    const answer = await this.ask({
      val,
      type: 'UPDATE',
      allocate_to: row.ALLOCATE_TO,
      beatnm: row.BEATNM,
      partynm: row.PARTYNM,
      usernm: row.USERNM,
      entday: row.ENTDAY,
      sno: row.SNO,
    });
    if (!answer) return;
    this.typed.delete(row.SNO);
    this.user.showtoast(answer.MESSAGE ?? '');
    await this.getDetails();
  }

  /** What the service refuses, the user is told. */
  private async ask(asked: object): Promise<DoneReply | undefined> {
    this.waiting++;
    await this.user.showLoading();
    const request = this.user.p_service<DoneReply>('compliance_done.php', filled({ ...asked }));
    const answer = await firstValueFrom(request).catch(() => undefined);
    await this.user.dismiss();
    this.waiting--;
    this.failed = !answer;
    if (!answer) this.user.showtoast('Unable to get data');
    if (answer?.STATUS === 'success') return answer;
    if (answer?.STATUS) this.user.showtoast(answer.MESSAGE ?? '');
    return undefined;
  }
}
