import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { pairs } from '../../../platform/form';
import { BusyDirective } from '../../controls/busy.directive';
import { FieldComponent } from '../../controls/field.component';
import { refuse } from '../../form/refuse';
import { ComplaintRules } from '../../task/complaint-rules';
import { Panel } from '../panel';

type Step = 'Bill Raised' | 'Bill Approved';

export interface VerifyCloseResult {
  status: 'success';
  bill_type: Step;
  'Approved Remark': string;
  'Proposed Remark': string;
}

const emptyBill = { PARTS_USED: '', AMT_PROPOSED: '', AMT_APPROVED: '', approved_rem: '', proposed_rem: '' };

/** The fields that each step requires, in the order in which the user is told about them. */
const required: Record<Step, [field: keyof typeof emptyBill, message: string][]> = {
  'Bill Raised': [
    ['PARTS_USED', 'Please Enter Parts Used'],
    ['AMT_PROPOSED', 'Please Enter Amount Proposed'],
    ['proposed_rem', 'Please Enter Remarks'],
  ],
  'Bill Approved': [
    ['AMT_APPROVED', 'Please Enter Amount Approved'],
    ['approved_rem', 'Please Enter Approved Remark'],
  ],
};

/** Records a complaint's bill, which is first proposed and then approved. */
@Component({
  selector: 'app-verify-close-panel',
  templateUrl: './verify-close.component.html',
  styles: `
    .steps {
      display: grid;
      grid-template-columns: 1fr 1fr;
    }
    .steps button {
      min-height: var(--target);
      border-bottom: 2px solid transparent;
      font-weight: 600;
    }
    .steps [aria-pressed='true'] {
      border-color: var(--prim-clr);
    }
  `,
  imports: [BusyDirective, FieldComponent, FormsModule],
  providers: [ComplaintRules],
})
export class VerifyCloseComponent extends Panel<VerifyCloseResult> {
  private readonly rules = inject(ComplaintRules);
  protected readonly bills = this.user.verify_close_list;
  /** If the bill is already proposed, the proposal is only shown and the user enters its approval. */
  protected readonly proposed = this.bills[0]?.BILL_TYPE === 'BILL RAISED';
  protected step: Step = this.proposed ? 'Bill Approved' : 'Bill Raised';
  protected readonly bill = { ...emptyBill };

  constructor() {
    super();
    if (!this.proposed) return;
    // The approval sends the proposal again. Empty columns must not be stored as the word "null".
    const stored = (column: 'PARTS_USED' | 'AMT_PROPOSED' | 'PROPOSED_REM'): string =>
      String(this.bills[0][column] ?? '');
    this.bill.PARTS_USED = stored('PARTS_USED');
    this.bill.AMT_PROPOSED = stored('AMT_PROPOSED');
    this.bill.proposed_rem = stored('PROPOSED_REM');
  }

  /** Asks for the customer's code if the company requires it, since saving the proposal closes the complaint. */
  private customerAgrees(): Promise<string | undefined> {
    const { PARTY, CURRENTCALL_TYPE, COMPLAINT_NO } = this.user.verify_list;
    const complaint = { party: PARTY ?? '', calltype: CURRENTCALL_TYPE ?? '', complaint_no: COMPLAINT_NO ?? '' };
    return this.rules.closingCode(complaint, () => this.saveBill());
  }

  async saveBill(): Promise<void> {
    const { step, bill } = this;
    const missing = required[step].find(([field]) => !bill[field]);
    if (missing) return refuse(this.user, missing);
    const { SNO, FOLLOWUPDT, COMPLAINT_NO, COMPLAINT_BLNO } = this.user.verify_list;
    const { PARTS_USED, AMT_PROPOSED, AMT_APPROVED, approved_rem, proposed_rem } = bill;
    const row = { sno: SNO, followdt: FOLLOWUPDT, action: 'CLOSE', type: this.user.app_type };
    const complaint = { COMPLAINT_NO, COMPLAINT_BLNO, PARTS_USED, AMT_PROPOSED, AMT_APPROVED };
    const OTP = this.proposed ? '' : await this.customerAgrees();
    if (OTP === undefined) return;
    const text = pairs({ ...row, ...complaint, BILL_TYPE: step, approved_rem, proposed_rem, ...(OTP && { OTP }) });
    const answer = await this.send(this.user.verifclose(text));
    if (answer === undefined) return;
    if (!answer?.status || answer.status.toLowerCase() === 'error') {
      return this.user.showtoast(answer?.message ?? 'Please Try again later');
    }
    this.user.showtoast(`${step} Successfully`);
    this.close({
      status: 'success',
      bill_type: step,
      'Approved Remark': approved_rem,
      'Proposed Remark': proposed_rem,
    });
  }
}
