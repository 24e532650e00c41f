import { Component, OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { getFormatDt } from '../../platform/dates';
import { filled } from '../../platform/form';
import { GentblRow, StatusReply, VisitRow } from '../../session/rows';
import { SaveKey } from '../../session/save-key';
import { UserService } from '../../session/user/user.service';
import { formParts } from '../../shared/form/form-parts';
import { answerToSave } from '../../shared/request/answer';
import { BarComponent } from '../../shared/bar/bar.component';
import { refuse } from '../../shared/form/refuse';
import { isClosed, isPassedOn, UnsavedForm } from '../../shared/form/unsaved-form';
import { ComplaintRules } from '../../shared/task/complaint-rules';
import { FollowupDialog } from '../followup-dialog';

/** The form's result, from which its opener can update the row. */
interface FollowupEditResult {
  status: 'SUCCESS';
  followdt: string;
  sno?: string | null;
  remarks: string;
  extrem2: string;
  usr: string;
  action: string;
  party?: string | null;
}

/**
 * The form's fields from a stored follow-up. For the user who gave it, they include the stored instruction, so that a
 * save doesn't remove it. For everybody else, that field is empty.
 */
const fieldsOf = ({ FOLLOWDT, FOLLOWACTION, EXTREM2, USR }: VisitRow, { varUsr }: UserService) => ({
  followdt: FOLLOWDT ? getFormatDt(FOLLOWDT) : '',
  action: FOLLOWACTION ?? '',
  manager_inst: (USR === varUsr && EXTREM2) || '',
});

/** The form that moves a follow-up to another day or closes it. */
@Component({
  selector: 'app-editfollowup',
  templateUrl: './editfollowup.page.html',
  styleUrl: '../followup-dialog.scss',
  providers: [ComplaintRules, UnsavedForm],
  imports: [formParts, BarComponent, IonContent],
})
export class EditfollowupPage extends FollowupDialog implements OnInit {
  protected entry = { ...fieldsOf({}, this.user), remark: '' };
  /** "Y" if the picked action needs a reason for closing. */
  private prodcon_close: string | null | undefined = '';
  private readonly key = new SaveKey();

  ngOnInit(): void {
    if (!this.list) return;
    this.entry = { ...fieldsOf(this.list, this.user), remark: '' };
    this.begin(this.list);
  }

  protected get isOwn(): boolean {
    return this.list?.USR === this.user.varUsr;
  }

  protected get mayInstruct(): boolean {
    return this.user.agent_dealer === 'ADMIN' || this.user.SUBADMINYN === 'Y';
  }

  protected get remarkLabel(): string {
    return this.entry.action === 'CLOSE' ? 'Reason' : 'Remarks';
  }

  protected get needsReason(): boolean {
    return this.entry.action === 'CLOSE' && this.prodcon_close === 'Y';
  }

  protected override async callFlwAct(): Promise<GentblRow | undefined> {
    const picked = await super.callFlwAct();
    if (picked) this.prodcon_close = picked.PRODCONS;
    return picked;
  }

  protected readonly edit = async (): Promise<void> => {
    const { user, list, entry } = this;
    if (this.disable_save || !list) return;
    if (this.needsReason && !entry.remark) return refuse(user, ['remark', 'Please Enter Reason.']);
    this.disable_save = true;
    const answer = await this.send(list);
    this.disable_save = false;
    if (!answer) return;
    const saved = answer.STATUS === 'success';
    user.errtoast(answer.STATUS ? (answer.MESSAGE ?? '') : 'Error while modifying followup', saved);
    if (!saved) return;
    await this.done({
      status: 'SUCCESS',
      followdt: entry.followdt,
      sno: list.SNO,
      remarks: entry.remark,
      extrem2: entry.manager_inst,
      usr: user.varUsr,
      action: entry.action,
      party: list.PARTY,
    } satisfies FollowupEditResult);
  };

  private async send(list: VisitRow): Promise<StatusReply | undefined> {
    const { user, entry } = this;
    const isCurrent = await this.unsaved.catchUp(user, entry, {
      request: this.stored(list),
      again: this.edit,
      read: rows => {
        const row = rows?.[0];
        if (!row) return isPassedOn;
        return this.isClosedSince(row) ? isClosed : fieldsOf(row, user);
      },
    });
    const OTP = isCurrent ? await this.closingCode(this.edit) : undefined;
    if (OTP === undefined) return undefined;
    const change = {
      next_followdt: entry.followdt,
      prev_followdt: list.FOLLOWDT,
      sno: list.SNO,
      remarks: entry.remark,
      extrem2: entry.manager_inst,
      agent_dealer: user.agent_dealer,
      subadminyn: user.SUBADMINYN,
      usr: list.USR,
      lusr: user.varUsr,
      action: entry.action,
      party: list.PARTY,
      ...(OTP && { OTP }),
    };
    return answerToSave(user, user.modify_followup(user.varParam + filled(change) + this.key.pair), this.edit);
  }
}
