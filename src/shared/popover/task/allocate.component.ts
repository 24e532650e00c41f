import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { chevronDownOutline, personOutline } from 'ionicons/icons';
import { pairs } from '../../../platform/form';
import { UserListRow, VisitRow } from '../../../session/rows';
import { Overlays } from '../../overlays.service';
import { Panel } from '../panel';

type TaskRow = VisitRow & { PINCODE?: string; ADD?: string; COM_DETAIL?: unknown };

/** Gives a task to another user, who is told by SMS. */
@Component({
  selector: 'app-allocate-panel',
  template: `
    <form (ngSubmit)="allocate()">
      <label class="field">
        <ion-icon name="person-outline" aria-hidden="true" />
        <span>User <ion-icon name="chevron-down-outline" aria-hidden="true" /></span>
        <input name="dx_usr" [(ngModel)]="dx_usr" (input)="dx_phone = ''" (click)="pickUser()" />
      </label>
      <button class="main-action" [disabled]="busy">Update</button>
    </form>
  `,
  imports: [FormsModule, IonIcon],
})
export class AllocateComponent extends Panel<{ usr: string; sno: TaskRow['SNO'] }> {
  private readonly overlays = inject(Overlays);
  private readonly row = this.user.dx_list as TaskRow;
  protected dx_usr = '';
  /** Known of a picked user only; who types another name must not send the SMS to the one picked before. */
  protected dx_phone = '';

  constructor() {
    super();
    addIcons({ chevronDownOutline, personOutline });
  }

  protected async pickUser(): Promise<void> {
    const picked = await this.overlays.modal<UserListRow>('partylist', { type: 'COMPLAINT_USERS' });
    if (!picked) return;
    this.dx_usr = picked.USR ?? '';
    this.dx_phone = picked.PHONE ?? '';
  }

  protected async allocate(): Promise<void> {
    if (!this.dx_usr) return this.user.showtoast('Please Select User.');
    const { SNO, PARTY } = this.row;
    const change = { allocate_to: this.dx_usr, sno: SNO, party: PARTY, complaint_arr: JSON.stringify(this.row) };
    const failure = 'Something went wrong.Unable to update user.';
    const answer = await this.send(this.user.update_allocate(pairs(change)), failure);
    if (!answer?.STATUS) return;
    this.user.showtoast(answer.MESSAGE ?? '');
    if (answer.MESSAGE !== 'Updated Successfully.') return;
    this.close({ usr: this.dx_usr, sno: SNO });
    if (this.dx_phone) this.sendSms();
  }

  private sendSms(): void {
    this.user.send_sms_phno(pairs({ data: JSON.stringify(this.sms()) })).subscribe({
      next: ({ STATUS, MESSAGE }) => STATUS && this.user.showtoast(MESSAGE ?? ''),
      error: () => this.user.showtoast('The SMS was not sent. Please Try again later'),
    });
  }

  private sms(): Record<string, unknown> {
    const { row, user } = this;
    const known = user.complaint_hide === 'N' ? row.COMPLAINT_NO : undefined;
    return {
      type: 'Allot complaint',
      phone: this.dx_phone,
      party_phone: row.PHONE,
      complaint_no: user.cust_complaint_show === 'Y' ? row.CUST_COMPLAINT_NO : known,
      usr: user.varUsr,
      remark: row.REMARKS,
      company: user.varCompany,
      party: row.PARTY,
      pincode: row.PINCODE,
      station: row.STATION,
      add: row.ADD,
      dt: row.DT,
      tm: row.DTTM?.split(' ').slice(1).join(' ') || undefined,
      com_detail: row.COM_DETAIL,
    };
  }
}
