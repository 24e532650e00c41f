import { Component, OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { GentblRow, UserListRow } from '../../session/rows';
import { SaveKey } from '../../session/save-key';
import { formParts } from '../../shared/form/form-parts';
import { answerToSave } from '../../shared/request/answer';
import { companyUsers } from '../../shared/picker/company-users';
import { BarComponent } from '../../shared/bar/bar.component';
import { custCallNo } from '../../shared/task/task-number';
import { refuse } from '../../shared/form/refuse';
import { FollowupDialog } from '../followup-dialog';
import { bodyOf, callTypeOf, entryOf, FollowupEntry, recordsVisit, refusalOf } from './followup-entry';

/** A new follow-up against the party of an existing one. */
@Component({
  selector: 'app-newfollow-check',
  templateUrl: './newfollow-check.page.html',
  styleUrl: '../followup-dialog.scss',
  imports: [formParts, BarComponent, IonContent],
})
export class NewfollowCheckPage extends FollowupDialog implements OnInit {
  protected entry = entryOf(undefined, this.user);
  protected cust_callno = '';
  private allocate_to_required = 'N';
  private currentcalltype: GentblRow[] = [];
  private user_list: UserListRow[] = [];
  private readonly key = new SaveKey();

  ngOnInit(): void {
    if (!this.list) return;
    this.entry = entryOf(this.list, this.user);
    void this.listCall();
    if (!this.isComplaint) return;
    this.getUserList();
    this.getgentbl();
  }

  protected get isComplaint(): boolean {
    return this.user.app_type === 'COMPLAINT';
  }

  /** Where users don't number complaints themselves, an entry goes on with the row's. */
  protected get isFixed(): boolean {
    return this.user.complaint_allowed === 'N';
  }

  protected get isTypeFixed(): boolean {
    return this.isFixed && ['COMPLAINT', 'MARKETING'].includes(this.user.app_type);
  }

  protected get callNo(): string {
    const { complaint_hide, cust_complaint_show } = this.user;
    const own = complaint_hide === 'N' ? this.entry.complaint_no : '';
    return `${own} ${cust_complaint_show === 'Y' ? this.cust_callno : ''}`.trim();
  }

  // Lists

  private readonly listCall = async (): Promise<void> => {
    const { FOLLOWUP = [], CURRENT_CALL_TYPE } = await this.askLists(this.listCall);
    // It may come late: what the user has chosen or typed meanwhile stays.
    const usual = FOLLOWUP.findLast(({ YREGISTER }) => YREGISTER === 'Y')?.NAME;
    if (usual && this.user.shwfollowdt === 'Y') this.action ||= usual;
    if (CURRENT_CALL_TYPE?.length) this.currentcalltype = CURRENT_CALL_TYPE;
  };

  private getUserList(): void {
    companyUsers(this.user).subscribe({
      next: answer => (this.user_list = (answer.STATUS === 'success' && answer.DATA) || []),
      error: () => undefined,
    });
  }

  private getgentbl(): void {
    this.user.selectdata_parameter('', 'COMPLAINT REQUIRED').subscribe({
      next: answer => {
        const rows = answer?.[0]?.['COMPLAINT REQUIRED'] ?? [];
        this.allocate_to_required = rows.findLast(({ NAME }) => NAME === 'ALLOCATE_TO')?.PRODISC ?? 'N';
      },
      error: () => undefined,
    });
  }

  // Filling in the form

  protected async callctype(): Promise<void> {
    if (this.isTypeFixed) return;
    const picked = await this.pickers.value('CURRENTCALLLIST', this.currentcalltype);
    if (!picked) return;
    Object.assign(this.entry, callTypeOf(picked, this.user));
    const { complaint_no, comp_blno } = this.entry;
    this.cust_callno = complaint_no && this.user.cust_complaint_show === 'Y' ? custCallNo(comp_blno) : '';
  }

  protected addtype(event: Event): Promise<void> {
    return this.pickers.newValue('CURRENT CALL TYPE', event, row => this.currentcalltype.push(row));
  }

  protected async calluser(): Promise<void> {
    if (this.isFixed) return;
    const picked = await this.pickers.oneUser(this.user_list, 'COMPLAINT_USERS');
    if (picked) this.entry.allocate_to = picked.USR ?? '';
  }

  // Saving

  protected async save(): Promise<void> {
    const { user } = this;
    if (this.disable_save || !this.list) return;
    const entry: FollowupEntry = { ...this.entry, followdt: this.followdt, action: this.action };
    const refusal = refusalOf(entry, user, this.allocate_to_required === 'Y');
    if (refusal) return refuse(user, refusal);
    this.disable_save = true;
    const body = bodyOf(user, entry) + this.key.pair;
    const request = recordsVisit(user) ? user.saveVisit(body, entry.action) : user.saveVisit_comp(body);
    const answer = await answerToSave(user, request, () => this.save());
    this.disable_save = false;
    if (!answer) return;
    user.showtoast(answer.message ?? (answer as { MESSAGE?: string }).MESSAGE ?? '');
    if (answer.status !== 'Success') return;
    // A half-filled visit that a camera page keeps is of no use once the party was dealt with.
    user.captureimage = user.c_action = '';
    await this.dismissnow('SUCCESS');
  }
}
