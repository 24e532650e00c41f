import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { PartyRow } from '../../../session/rows';
import { UserService } from '../../../session/user/user.service';
import { avatarColour } from '../../photo/avatar';
import { IconComponent } from '../../controls/icon.component';
import { MarkDirective } from '../../table/mark.directive';
import { worksOnOwn } from '../../task/own-work';

/** The rows of the party picker: the name, the task's number, and what distinguishes parties of the same name. */
@Component({
  selector: 'app-party-rows',
  imports: [IconComponent, MarkDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './party-rows.component.html',
  styleUrl: './party-rows.component.scss',
})
export class PartyRowsComponent {
  private readonly user = inject(UserService);
  readonly rows = input.required<readonly PartyRow[]>();
  readonly term = input('');
  /** Shows each party's position too. */
  readonly located = input(false);
  readonly picked = output<PartyRow>();

  private readonly showsNumber = ['COMPLAINT', 'PROJECT', 'TASK'].includes(this.user.app_type);
  protected readonly colour = avatarColour;

  /** The task's number, or the customer's own number if the company shows that one. */
  protected number({ COMPLAINT_NO, CUST_COMPLAINT_NO }: PartyRow): string | null | undefined {
    if (!this.showsNumber) return undefined;
    return this.user.cust_complaint_show === 'Y' ? CUST_COMPLAINT_NO : COMPLAINT_NO;
  }

  /**
   * What the work is about, since a party may have several rows. Leaves out a milestone's place in the project, with
   * which its text begins.
   */
  protected work({ REMARKS }: PartyRow): string {
    return worksOnOwn(this.user) ? (REMARKS ?? '').replace(/^\d+#/, '') : '';
  }

  protected lines(row: PartyRow): string[] {
    const position = this.located() ? `Location: ${row.LATITUDE}, ${row.LONGITUDE}` : '';
    const distance = position && row.ALLOWED_MTR != null ? ` (${row.ALLOWED_MTR})` : '';
    const reach = [row.STATION, row.PHONE].filter(Boolean).join(' · ');
    return [reach, loan(row), position + distance, address(row)].filter(Boolean);
  }
}

function loan({ WORKFLG, TINNO }: PartyRow): string {
  if (WORKFLG != null) return TINNO == null ? `Loan No: ${WORKFLG}` : '';
  return TINNO == null ? '' : `Cif Id: ${TINNO}`;
}

/** Only the first line of the address, since the town is already shown. */
const address = ({ ADD1 }: PartyRow): string => (ADD1 ? `Address: ${ADD1}` : '');
