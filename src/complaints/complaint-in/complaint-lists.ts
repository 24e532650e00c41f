import { Injectable } from '@angular/core';
import { getFormatDt } from '../../platform/dates';
import { GentblRow } from '../../session/rows';
import { ReceiptBook } from '../../shared/payment/payment';
import { given } from '../../shared/request/asked-lists';
import { WorkLists } from '../work-form/work-lists';

/** What the complaint form offers to choose from, and what the company has laid down for it. */
@Injectable()
export class ComplaintLists extends WorkLists {
  remarks_list: GentblRow[] = [];
  user_receipt_no: ReceiptBook[] = [];
  product_for_other = 'N';
  allocate_to_required = 'N';
  SMSOTP: 'Y' | 'N' = 'N';
  WHATSAPPOTP: 'Y' | 'N' = 'N';
  /** "Wait.." until the working day is known, then "MARK" or when it began. */
  attendancetime = 'Wait..';
  /** The day of which that tells. */
  private told = '';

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

  readonly day = (): Promise<void> =>
    this.take(this.day, this.user.checkattend(), ({ status, time }) => {
      if (!status) return;
      this.attendancetime = status === 'Error' ? String(time) : 'MARK';
      this.told = getFormatDt(Date.now());
    });

  /** Whether the working day is known. A page that was left open overnight knows yesterday's, and asks again. */
  async knowsDay(): Promise<boolean> {
    if (this.told === getFormatDt(Date.now())) return true;
    this.attendancetime = 'Wait..';
    await this.day();
    return this.attendancetime !== 'Wait..';
  }

  private readonly remarks = (): Promise<void> =>
    this.take(this.remarks, this.user.getrangeinfo('CHECKIN REMARKS DROPDOWN'), rows => {
      this.remarks_list = rows[0]?.ERROR ? [] : rows.filter(({ PRODISC }) => PRODISC === 'Y');
    });

  private readonly receipts = (): Promise<void> =>
    this.take(this.receipts, this.user.getgentbltype('USER RECEIPT NO', 'Y', this.user.varUsr), answer => {
      this.user_receipt_no = given(answer['USER RECEIPT NO'] as ReceiptBook[], this.user_receipt_no);
    });

  private readonly smsTypes = (): Promise<void> =>
    this.take(this.smsTypes, this.user.selectdata_parameter('', 'SMS TYPE'), ([answer]) => {
      const isOn = (name: string) => answer?.['SMS TYPE']?.some(row => row.NAME === name && row.PRODISC === 'Y');
      if (isOn('SMS')) this.SMSOTP = 'Y';
      if (isOn('WHATSAPP')) this.WHATSAPPOTP = 'Y';
    });

  private readonly required = (): Promise<void> =>
    this.take(this.required, this.user.selectdata_parameter('', 'COMPLAINT REQUIRED'), ([answer]) => {
      const rows = answer?.['COMPLAINT REQUIRED'];
      const row = rows?.find(({ NAME }) => NAME === 'ALLOCATE_TO');
      if (rows) this.allocate_to_required = rows.length ? (row?.PRODISC ?? this.allocate_to_required) : 'N';
    });
}
