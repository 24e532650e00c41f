import { Component, inject, OnInit } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { filled, pairs, stamp } from '../../platform/form';
import { ItemMaster } from '../../session/item-master';
import { GentblRow, ItemRow, StatusReply } from '../../session/rows';
import { ComplianceRow, ComplianceUserRow } from '../../session/rows/complaints';
import { SaveKey } from '../../session/save-key';
import { UserService } from '../../session/user/user.service';
import { formParts } from '../../shared/form/form-parts';
import { agreesToLeave, MayBeLeft } from '../../shared/form/leaving';
import { answerOf, answerToSave } from '../../shared/request/answer';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { Pickers } from '../../shared/picker/pickers.service';
import { forgive, refuse } from '../../shared/form/refuse';
import { withHeld } from '../../shared/form/with-held';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { hasTableRoom } from '../../shared/table/table-room';
import { isGone, UnsavedForm } from '../../shared/form/unsaved-form';
import { emptyTask, recordOf, refusal, taskOf } from './checklist-task';

type ListReply = StatusReply & { DATA?: ComplianceRow[] };

/** Defines the checklists: which tasks are due on which weekday, and who does them. */
@Component({
  selector: 'app-compliance',
  templateUrl: './compliance.page.html',
  styleUrl: './compliance.page.scss',
  imports: [formParts, BottomBarComponent, IonButtons, IonContent, IonHeader, IonToolbar, NetworkBannerComponent],
  providers: [UnsavedForm],
})
export class CompliancePage implements OnInit {
  private readonly user = inject(UserService);
  private readonly pickers = inject(Pickers);
  private readonly items = inject(ItemMaster);
  private readonly unsaved = inject(UnsavedForm);

  protected readonly hasTableRoom = hasTableRoom;
  protected readonly withHeld = withHeld;
  protected readonly days = ['MONDAY', 'TUESDAY', 'WEDNESDAY', 'THURSDAY', 'FRIDAY', 'SATURDAY', 'SUNDAY'];
  protected task = emptyTask();
  /** The number of the row that is being changed. */
  private sno = '';
  protected shift_list?: GentblRow[];
  /** Undefined until the tasks are loaded. */
  protected mod_list?: ComplianceRow[];
  protected show_grid = false;
  /** The number of running requests. */
  protected waiting = 0;
  private saving = false;
  private readonly key = new SaveKey();

  ngOnInit(): void {
    void this.getParameters();
  }

  closesByBack(): boolean {
    const { show_grid } = this;
    this.show_grid = false;
    return show_grid;
  }

  mayBeLeft(): MayBeLeft {
    return this.unsaved.mayBeLeft(this.task, this.saving);
  }

  /** True while a picked row is being changed. */
  protected get modVal(): boolean {
    return this.sno !== '';
  }

  private readonly getParameters = async (): Promise<void> => {
    const { varCstr, varCusr, varUsr, varComp, varUrl } = this.user;
    const connection = pairs({ CNSTR: varCstr, USR: varCusr, IMGPATH: '', bgrp: '' });
    const body = connection + stamp() + filled({ LLUSR: varUsr, COMPNM: varComp });
    const request = this.user.servicecall<{ SHIFT_LIST?: GentblRow[]; USERLIST?: ComplianceUserRow[] }>(
      body,
      `${varUrl}compliance_param.php`,
    );
    const answer = await this.wait(answerOf(this.user, request, this.getParameters), 'Unable to fetch parameters');
    if (!answer) return;
    this.shift_list = answer.SHIFT_LIST ?? [];
    this.user.compliance_usrlist = answer.USERLIST ?? [];
  };

  private async wait<T>(answered: Promise<T | undefined>, failure: string): Promise<T | undefined> {
    this.waiting++;
    const loading = await this.user.showLoading();
    const answer = await answered;
    await this.user.dismiss(loading);
    this.waiting--;
    if (!answer) this.user.showtoast(failure);
    this.user.giveWay(failure);
    return answer;
  }

  // Filling in the form

  /** Loads the shifts and users if they are missing, and returns whether they are there. */
  protected async needParameters(): Promise<boolean> {
    if (!this.shift_list && !this.waiting) await this.getParameters();
    return !!this.shift_list;
  }

  protected async pickUser(): Promise<void> {
    if (!(await this.needParameters())) return;
    const picked = await this.pick<ComplianceUserRow>('COMPLIANCE_USERLIST');
    if (picked && picked.COMPANY != null) this.task.usr = String(picked.USR);
  }

  /** Lets the user pick an item of the product master as the task's name. Other names can be typed. */
  protected readonly pickTask = async (event?: Event): Promise<void> => {
    event?.preventDefault();
    if (!this.items.items.length) {
      const answered = answerOf(this.user, this.items.read(), this.pickTask);
      if (!(await this.wait(answered, 'Unable to get list'))) return;
    }
    const picked = await this.pick<ItemRow>('TASKLIST');
    if (picked) this.task.tname = picked.NAME ?? '';
  };

  protected readonly modList = async (): Promise<void> => {
    if (!(await agreesToLeave(this.user, this.mayBeLeft()))) return;
    if (!(await this.readList(this.modList))) return;
    const picked = await this.pick<ComplianceRow>('COMPLIANCE CHECKLIST');
    if (picked) this.modify(picked);
  };

  protected modify(row: ComplianceRow): void {
    forgive();
    this.task = taskOf(row);
    this.unsaved.begin(this.task);
    this.sno = row.SNO ?? '';
    this.key.renew();
    this.show_grid = false;
  }

  private async pick<T>(type: string): Promise<T | undefined> {
    return (await this.pickers.row<{ data: T }>(type, this.mod_list ?? []))?.data;
  }

  protected readonly gridView = async (): Promise<void> => {
    this.show_grid = true;
    await this.readList(this.gridView);
  };

  private tasks = () => this.user.p_service<ListReply>('compliance_save.php', filled({ data: '', mode: 'LIST' }));

  private async readList(again: () => unknown): Promise<boolean> {
    const answer = await this.wait(answerOf(this.user, this.tasks(), again), 'Unable to get list');
    if (answer?.STATUS === 'success') this.mod_list = answer.DATA ?? [];
    return answer?.STATUS === 'success';
  }

  // Saving

  protected readonly saveData = async (): Promise<void> => {
    const refused = refusal(this.task);
    if (refused) return refuse(this.user, refused);
    const answer = await this.send('SAVE', 'Unable to save data.', this.saveData);
    if (answer) this.user.showtoast(answer.MESSAGE ?? '');
    if (answer?.STATUS === 'success') this.clrData();
  };

  protected readonly updateData = async (): Promise<void> => {
    const answer = await this.send('UPDATE', 'Unable to update data', this.updateData);
    const isDone = answer?.STATUS === 'success';
    if (answer) this.user.showtoast(isDone ? 'Updated successfully' : (answer.MESSAGE ?? ''));
    if (isDone) this.clrData();
  };

  private async send(mode: 'SAVE' | 'UPDATE', failure: string, again: () => unknown): Promise<StatusReply | undefined> {
    if (this.saving) return undefined;
    this.saving = true;
    const isCurrent = mode === 'SAVE' || (await this.catchUp(again));
    const answer = isCurrent ? await this.wait(this.save(mode, again), failure) : undefined;
    this.saving = false;
    return answer;
  }

  private catchUp(again: () => unknown): Promise<boolean> {
    const read = ({ DATA }: ListReply) => {
      const row = DATA?.find(({ SNO }) => SNO === this.sno);
      return row ? taskOf(row) : isGone;
    };
    return this.unsaved.catchUp(this.user, this.task, { request: this.tasks(), again, read });
  }

  private save(mode: 'SAVE' | 'UPDATE', again: () => unknown): Promise<StatusReply | undefined> {
    const { task, user, sno, key } = this;
    const data = JSON.stringify([recordOf(task, user.varUsr, sno)]);
    const record = key.pairFor(...(sno ? [sno] : [task.day, task.lname, task.tname]));
    return answerToSave(
      user,
      user.p_service<StatusReply>('compliance_save.php', filled({ data, mode }) + record),
      again,
    );
  }

  private clrData(): void {
    this.task = emptyTask();
    this.unsaved.begin(this.task);
    this.sno = '';
    this.key.renew();
  }
}
