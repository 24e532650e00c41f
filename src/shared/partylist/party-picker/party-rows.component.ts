import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { PartyRow } from '../../../session/rows';
import { UserService } from '../../../session/user/user.service';
import { avatarColour } from '../../photo/avatar';
import { IconComponent } from '../../controls/icon.component';
import { MarkDirective } from '../../table/mark.directive';
import { worksOnOwn } from '../../task/own-work';

/** The parties as the picker draws them: the name, its task number, and what tells two of one name apart. */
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

  /** The task's number, or the customer's own where the company shows that one. */
  protected number({ COMPLAINT_NO, CUST_COMPLAINT_NO }: PartyRow): string | null | undefined {
    if (!this.showsNumber) return undefined;
    return this.user.cust_complaint_show === 'Y' ? CUST_COMPLAINT_NO : COMPLAINT_NO;
  }

  /** Of one party several works may stand here. A milestone's text begins with its place in the project. */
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

/** The town stands before it already. */
const address = ({ ADD1 }: PartyRow): string => (ADD1 ? `Address: ${ADD1}` : '');
