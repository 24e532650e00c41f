import { inject, Injectable } from '@angular/core';
import { GentblRow } from '../../session/rows';
import { ReceiptBook } from '../../shared/payment/payment';
import { given } from '../../shared/request/asked-lists';
import { ComplaintDetails } from '../detail-fields/complaint-details';
import { WorkLists } from '../work-form/work-lists';

/** What the complaint form offers to choose from, and what the company has laid down for it. */
@Injectable()
export class ComplaintLists extends WorkLists {
  private readonly details = inject(ComplaintDetails);

  remarks_list: GentblRow[] = [];
  user_receipt_no: ReceiptBook[] = [];
  product_for_other = 'N';
  allocate_to_required?: string;
  /** The ways on which a new complaint's customer gets the code that closes it. */
  SMSOTP?: 'Y' | 'N';
  WHATSAPPOTP?: 'Y' | 'N';
  /** "Wait.." until the working day is known, then "MARK" or when it began. */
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

  /** Another day has begun, and what is known of yesterday's tells nothing of it. */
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
