import { Component, OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { of } from 'rxjs';
import { pairs } from '../../platform/form';
import { presetAction } from '../../session/company-settings';
import { UserListRow, VisitListsReply, VisitRow } from '../../session/rows';
import { SaveKey } from '../../session/save-key';
import type { VisitSaveReply } from '../../session/user/party-calls';
import { formParts } from '../../shared/form/form-parts';
import { answerOf, answerToSave } from '../../shared/request/answer';
import { companyUsers, mayGetWork } from '../../shared/picker/company-users';
import { BarComponent } from '../../shared/bar/bar.component';
import { custCallNo } from '../../shared/task/task-number';
import { refuse } from '../../shared/form/refuse';
import { isClosed, UnsavedForm } from '../../shared/form/unsaved-form';
import { ComplaintRules } from '../../shared/task/complaint-rules';
import { FollowupDialog } from '../followup-dialog';
import {
  bodyOf,
  callTypeOf,
  entryOf,
  isTypeFixed,
  isUserFixed,
  recordsVisit,
  refusalOf,
  wantsType,
} from './followup-entry';

/** The form for a new follow-up of a party that already has one. */
@Component({
  selector: 'app-newfollow-check',
  templateUrl: './newfollow-check.page.html',
  styleUrl: '../followup-dialog.scss',
  providers: [ComplaintRules, UnsavedForm],
  imports: [formParts, BarComponent, IonContent],
})
export class NewfollowCheckPage extends FollowupDialog implements OnInit {
  protected entry = entryOf(undefined, this.user);
  /** Whether the company requires an assignee for complaints. Undefined until this setting is loaded. */
  protected needsUser = this.isComplaint ? undefined : false;
  private user_list?: UserListRow[];
  private readonly key = new SaveKey();

  ngOnInit(): void {
    if (!this.list) return;
    this.entry = entryOf(this.list, this.user);
    this.begin(this.list);
    if (!this.isComplaint) return;
    void this.getUserList();
    void this.getgentbl();
  }

  protected get isComplaint(): boolean {
    return this.user.app_type === 'COMPLAINT';
  }

  protected readonly isFixed = isUserFixed(this.user);
  protected readonly isTypeFixed = isTypeFixed(this.user);
  protected readonly wantsType = wantsType;

  /** The complaint's own number and the number for its customer, as far as the company shows them. */
  protected get callNo(): string {
    const { complaint_hide, cust_complaint_show } = this.user;
    const { comp_blno, comp_seq, complaint_no } = this.entry;
    const own = complaint_hide === 'N' ? complaint_no : '';
    return `${own} ${comp_seq && cust_complaint_show === 'Y' ? custCallNo(comp_blno) : ''}`.trim();
  }

  // Lists

  /** The lists may arrive late, so the usual action is filled in only if the user hasn't entered one. */
  protected override take(lists: VisitListsReply): void {
    super.take(lists);
    const usual = presetAction(lists.FOLLOWUP);
    if (usual && this.user.shwfollowdt === 'Y' && !this.entry.action) this.unsaved.fill(this.entry, { action: usual });
  }

  private readonly getUserList = async (): Promise<void> => {
    const answer = await answerOf(this.user, companyUsers(this.user), this.getUserList);
    if (answer) this.user_list = ((answer.STATUS === 'success' && answer.DATA) || []).filter(mayGetWork);
  };

  private readonly getgentbl = async (): Promise<void> => {
    const request = this.user.selectdata_parameter('', 'COMPLAINT REQUIRED');
    const answer = await answerOf(this.user, request, this.getgentbl);
    const rows = answer?.[0]?.['COMPLAINT REQUIRED'] ?? [];
    if (answer) this.needsUser = rows.findLast(({ NAME }) => NAME === 'ALLOCATE_TO')?.PRODISC === 'Y';
  };

  // Filling in the form

  protected async callctype(): Promise<void> {
    if (this.isTypeFixed) return;
    if (!this.lists) await this.askLists();
    const picked = this.lists && (await this.pickers.value('CURRENTCALLLIST', this.lists.CURRENT_CALL_TYPE ?? []));
    if (picked) Object.assign(this.entry, callTypeOf(picked, this.user));
  }

  protected addtype(event: Event): Promise<void> {
    return this.pickers.newValue('CURRENT CALL TYPE', event, row => this.lists?.CURRENT_CALL_TYPE?.push(row));
  }

  protected async calluser(): Promise<void> {
    if (this.isFixed) return;
    if (!this.user_list) await this.getUserList();
    const picked = this.user_list && (await this.pickers.oneUser(this.user_list, 'COMPLAINT_USERS'));
    if (picked) this.entry.allocate_to = picked.USR ?? '';
  }

  // Saving

  protected readonly save = async (): Promise<void> => {
    if (this.needsUser === undefined) await this.getgentbl();
    const { user, list, entry, needsUser } = this;
    if (this.disable_save || !list || needsUser === undefined) return;
    const refusal = refusalOf(entry, user, needsUser);
    if (refusal) return refuse(user, refusal);
    this.disable_save = true;
    const answer = await this.send(list);
    this.disable_save = false;
    if (!answer) return;
    user.showtoast(answer.message ?? (answer as { MESSAGE?: string }).MESSAGE ?? '');
    if (answer.status !== 'Success') return;
    // Discards what a half-filled visit has kept for the camera page, since the party has been dealt with now.
    user.captureimage = user.c_action = '';
    await this.done('SUCCESS');
  };

  /** Saves the entry, unless another user has closed its complaint in the meantime, which the entry would reopen. */
  private async send(list: VisitRow): Promise<VisitSaveReply | undefined> {
    const { user, entry, save: again } = this;
    const stored = {
      request: this.isOfComplaint ? this.stored(list) : of([]),
      again,
      read: (rows?: VisitRow[]) => (rows?.some(row => this.isClosedSince(row)) ? isClosed : {}),
    };
    if (!(await this.unsaved.catchUp(user, entry, stored))) return undefined;
    const goesOn = this.isComplaint && entry.complaint_no === list.COMPLAINT_NO;
    const OTP = goesOn ? await this.closingCode(again) : '';
    if (OTP === undefined) return undefined;
    const body = bodyOf(user, entry) + (OTP && pairs({ OTP })) + this.key.pair;
    const request = recordsVisit(user) ? user.saveVisit(body, entry.action) : user.saveVisit_comp(body);
    return answerToSave(user, request, again);
  }
}
