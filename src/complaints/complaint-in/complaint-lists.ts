import { inject, Injectable } from '@angular/core';
import { GentblRow } from '../../session/rows';
import { ReceiptBook } from '../../shared/payment/payment';
import { given } from '../../shared/request/asked-lists';
import { ComplaintDetails } from '../detail-fields/complaint-details';
import { WorkLists } from '../work-form/work-lists';

/** The choices of the complaint form, and the company's rules for it. */
@Injectable()
export class ComplaintLists extends WorkLists {
  private readonly details = inject(ComplaintDetails);

  remarks_list: GentblRow[] = [];
  user_receipt_no: ReceiptBook[] = [];
  product_for_other = 'N';
  allocate_to_required?: string;
  /** The channels by which the customer of a new complaint gets the code that closes it. */
  SMSOTP?: 'Y' | 'N';
  WHATSAPPOTP?: 'Y' | 'N';
  /** "Wait.." until the state of the working day is loaded, then "MARK" or the time when the day began. */
  attendancetime = 'Wait..';

  async load(): Promise<void> {
    this.product_for_other = this.user.filter_gentbl('C_PRODUCT FOR OTHER')[0]?.NAME ?? this.product_for_other;
    await Promise.all([this.refresh(), this.day(), this.users(), this.remarks(), this.receipts(), this.sequence()]);
  }

  async refresh(): Promise<void> {
    await Promise.all([this.listCall(), this.required(), this.chats()]);
  }

  async listCall(): Promise<void> {
    await Promise.all([this.types(), this.smsTypes()]);
  }

  async isKnown(): Promise<boolean> {
    const held = await Promise.all([
      this.callTypes(),
      this.arrived(() => this.allocate_to_required, this.required),
      this.arrived(() => this.SMSOTP, this.smsTypes),
      this.details.isAsked ? this.details.asked() : [],
    ]);
    return !held.includes(undefined);
  }

  /** Loads the state of the new working day, because yesterday's doesn't count any more. */
  newDay(): void {
    this.attendancetime = 'Wait..';
    void this.day();
  }

  readonly day = (): Promise<void> =>
    this.take(this.day, this.user.checkattend(), ({ status, time }) => {
      if (!status) return;
      this.attendancetime = status === 'Error' ? String(time) : 'MARK';
    });

  private readonly remarks = (): Promise<void> =>
    this.take(this.remarks, this.user.getrangeinfo('CHECKIN REMARKS DROPDOWN'), rows => {
      this.remarks_list = rows[0]?.ERROR ? [] : rows.filter(({ PRODISC }) => PRODISC === 'Y');
    });

  readonly receipts = (): Promise<void> =>
    this.take(this.receipts, this.user.getgentbltype('USER RECEIPT NO', 'Y', this.user.varUsr), answer => {
      this.user_receipt_no = given(answer['USER RECEIPT NO'] as ReceiptBook[], this.user_receipt_no);
    });

  private readonly smsTypes = (): Promise<void> =>
    this.take(this.smsTypes, this.user.selectdata_parameter('', 'SMS TYPE'), ([answer]) => {
      const isOn = (name: string) => answer?.['SMS TYPE']?.some(row => row.NAME === name && row.PRODISC === 'Y');
      this.SMSOTP = isOn('SMS') ? 'Y' : 'N';
      this.WHATSAPPOTP = isOn('WHATSAPP') ? 'Y' : 'N';
    });

  private readonly required = (): Promise<void> =>
    this.take(this.required, this.user.selectdata_parameter('', 'COMPLAINT REQUIRED'), ([answer]) => {
      const row = answer?.['COMPLAINT REQUIRED']?.find(({ NAME }) => NAME === 'ALLOCATE_TO');
      this.allocate_to_required = row?.PRODISC ?? 'N';
    });
}
