import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { pairs } from '../../../platform/form';
import { UserListRow, VisitRow } from '../../../session/rows';
import { BusyDirective } from '../../controls/busy.directive';
import { Pickers } from '../../picker/pickers.service';
import { refuse } from '../../form/refuse';
import { Panel } from '../panel';
import { PickFieldComponent } from '../sheet/pick-field.component';

type TaskRow = VisitRow & { PINCODE?: string; ADD?: string; COM_DETAIL?: unknown };

/** Allocates a task to another user and notifies them by SMS. */
@Component({
  selector: 'app-allocate-panel',
  template: `
    <form (ngSubmit)="allocate()">
      <h2>Allocate to</h2>
      <app-pick-field name="user" label="User" icon="person-outline" [(value)]="dx_usr" (pick)="pickUser()" />
      <button class="main-action" [appBusy]="busy">Update</button>
    </form>
  `,
  imports: [BusyDirective, FormsModule, PickFieldComponent],
})
export class AllocateComponent extends Panel<{ usr: string; sno: TaskRow['SNO'] }> {
  private readonly pickers = inject(Pickers);
  private readonly row = this.user.dx_list as TaskRow;
  protected dx_usr = '';
  private picked?: UserListRow;

  protected async pickUser(): Promise<void> {
    const picked = await this.pickers.oneUser(this.user.userlist_m, 'COMPLAINT_USERS');
    if (!picked) return;
    this.picked = picked;
    this.dx_usr = picked.USR ?? '';
  }

  protected async allocate(): Promise<void> {
    if (!this.dx_usr) return refuse(this.user, ['user', 'Please Select User.']);
    const { SNO, PARTY } = this.row;
    const change = { allocate_to: this.dx_usr, sno: SNO, party: PARTY, complaint_arr: JSON.stringify(this.row) };
    const failure = 'Something went wrong.Unable to update user.';
    const answer = await this.send(this.user.update_allocate(pairs(change)), failure);
    if (!answer?.STATUS) return;
    this.user.showtoast(answer.MESSAGE ?? '');
    if (answer.MESSAGE !== 'Updated Successfully.') return;
    this.close({ usr: this.dx_usr, sno: SNO });
    // If the user typed another name after picking one, the SMS must not go to the one picked.
    if (this.picked?.USR === this.dx_usr && this.picked.PHONE) this.sendSms(this.picked.PHONE);
  }

  private sendSms(phone: string): void {
    this.user.send_sms_phno(pairs({ data: JSON.stringify(this.sms(phone)) })).subscribe({
      next: ({ STATUS, MESSAGE }) => STATUS && this.user.showtoast(MESSAGE ?? ''),
      error: () => this.user.showtoast('The SMS was not sent. Please Try again later'),
    });
  }

  private sms(phone: string): Record<string, unknown> {
    const { row, user } = this;
    const known = user.complaint_hide === 'N' ? row.COMPLAINT_NO : undefined;
    return {
      type: 'Allot complaint',
      phone,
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
