import { Component } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { getday, inputDate, two } from '../../../platform/dates';
import { today } from '../../../platform/today';
import { pairs } from '../../../platform/form';
import { BusyDirective } from '../../controls/busy.directive';
import { FieldComponent } from '../../controls/field.component';
import { IconComponent } from '../../controls/icon.component';
import { refuse } from '../../form/refuse';
import { DateFieldComponent } from '../dates/date-field.component';
import { Panel } from '../panel';

interface Reopened {
  action: string;
  followdt: string;
  remarks: string;
}

/** Reopens a closed task or lead, with a new day and hour for its follow-up. */
@Component({
  selector: 'app-reopen-panel',
  templateUrl: './reopen.component.html',
  styles: `
    b {
      color: var(--prim-clr);
    }
  `,
  imports: [BusyDirective, DateFieldComponent, FieldComponent, FormsModule, IconComponent],
})
export class ReopenComponent extends Panel<Reopened> {
  private readonly row = this.user.dx_list;
  protected readonly mindate = (): string => inputDate(today());
  protected followdt = '';
  protected selectedHour = '1 AM';
  protected remarks = '';

  protected fol_day = (): string => (this.followdt ? getday(this.followdt) : '');

  protected async reopen(): Promise<void> {
    if (!this.followdt) return refuse(this.user, ['followdt', 'Please Enter Followup Date']);
    if (this.followdt < this.mindate()) {
      return refuse(this.user, ['followdt', 'Followup Date can not be before today']);
    }
    const hour = two(this.user.HoursList.indexOf(this.selectedHour));
    // The server sets the action, as the user doesn't choose one here.
    const reopened = { action: '', followdt: `${this.followdt} ${hour}:00:00`, remarks: this.remarks };
    const { varUsr, SUBADMINYN, agent_dealer } = this.user;
    const by = { subadmin: SUBADMINYN, agent_dealer, data: JSON.stringify(this.row) };
    const request = this.user.open_checkin(pairs({ lusr: varUsr, ...reopened, ...by }) + this.key.pair);
    const answer = await this.send(request);
    if (!answer?.STATUS) return;
    this.user.showtoast(answer.MESSAGE ?? '');
    if (answer.STATUS === 'SUCCESS') this.close(reopened);
  }
}
