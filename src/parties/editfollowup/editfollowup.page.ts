import { Component, OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { getFormatDt } from '../../platform/dates';
import { filled } from '../../platform/form';
import { GentblRow } from '../../session/rows';
import { SaveKey } from '../../session/save-key';
import { formParts } from '../../shared/form/form-parts';
import { answerToSave } from '../../shared/request/answer';
import { BarComponent } from '../../shared/bar/bar.component';
import { refuse } from '../../shared/form/refuse';
import { FollowupDialog } from '../followup-dialog';

/** What the form closes with, for an opener that shows the row as it is now. */
export interface FollowupEditResult {
  status: 'SUCCESS';
  followdt: string;
  sno?: string | null;
  remarks: string;
  extrem2: string;
  usr: string;
  action: string;
  party?: string | null;
}

/** Moves a follow-up to another day or closes it. */
@Component({
  selector: 'app-editfollowup',
  templateUrl: './editfollowup.page.html',
  styleUrl: '../followup-dialog.scss',
  imports: [formParts, BarComponent, IonContent],
})
export class EditfollowupPage extends FollowupDialog implements OnInit {
  protected remark = '';
  protected manager_inst = '';
  /** "Y" where the picked closing action wants a reason. */
  private prodcon_close: string | null | undefined = '';
  private readonly key = new SaveKey();

  ngOnInit(): void {
    if (!this.list) return;
    const { FOLLOWDT, FOLLOWACTION, EXTREM2 } = this.list;
    this.followdt = FOLLOWDT ? getFormatDt(FOLLOWDT) : '';
    this.action = FOLLOWACTION ?? '';
    if (this.isOwn) this.manager_inst = EXTREM2 ?? '';
    void this.myngonint();
  }

  private readonly myngonint = async (): Promise<void> => void (await this.askLists(this.myngonint));

  protected get isOwn(): boolean {
    return this.list?.USR === this.user.varUsr;
  }

  protected get mayInstruct(): boolean {
    return this.user.agent_dealer === 'ADMIN' || this.user.SUBADMINYN === 'Y';
  }

  protected get remarkLabel(): string {
    return this.action === 'CLOSE' ? 'Reason' : 'Remarks';
  }

  protected get needsReason(): boolean {
    return this.action === 'CLOSE' && this.prodcon_close === 'Y';
  }

  protected override async callFlwAct(): Promise<GentblRow | undefined> {
    const picked = await super.callFlwAct();
    if (picked) this.prodcon_close = picked.PRODCONS;
    return picked;
  }

  protected async edit(): Promise<void> {
    const { user, list, action, remark, manager_inst } = this;
    if (this.disable_save || !list) return;
    if (this.needsReason && !remark) return refuse(user, ['remark', 'Please Enter Reason.']);
    const followdt = this.followdt && getFormatDt(this.followdt);
    const change = {
      next_followdt: followdt,
      prev_followdt: list.FOLLOWDT,
      sno: list.SNO,
      remarks: remark,
      extrem2: manager_inst,
      agent_dealer: user.agent_dealer,
      subadminyn: user.SUBADMINYN,
      usr: list.USR,
      lusr: user.varUsr,
      action,
      party: list.PARTY,
    };
    this.disable_save = true;
    const request = user.modify_followup(user.varParam + filled(change) + this.key.pair);
    const answer = await answerToSave(user, request, () => this.edit());
    this.disable_save = false;
    if (!answer) return;
    const saved = answer.STATUS === 'success';
    user.errtoast(answer.STATUS ? (answer.MESSAGE ?? '') : 'Error while modifying followup', saved);
    if (!saved) return;
    await this.dismissnow({
      status: 'SUCCESS',
      followdt,
      sno: list.SNO,
      remarks: remark,
      extrem2: manager_inst,
      usr: user.varUsr,
      action,
      party: list.PARTY,
    } satisfies FollowupEditResult);
  }
}
