import { inject, Injectable } from '@angular/core';
import { Observable } from 'rxjs';
import { GentblRow, UserListRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { answerOf } from '../../shared/answer';
import { companyUsers } from '../../shared/company-users';
import { ReceiptBook } from '../../shared/payment';
import { fixedType, hasFixedType } from '../call-type';
import { presetAction } from '../preset-action';

/** What the complaint form offers to choose from, and what the company has laid down for it. */
@Injectable()
export class ComplaintLists {
  private readonly user = inject(UserService);

  user_list: UserListRow[] = [];
  currentcalltype: GentblRow[] = [];
  followList: GentblRow[] = [];
  paymentList: GentblRow[] = [];
  remarks_list: GentblRow[] = [];
  user_receipt_no: ReceiptBook[] = [];
  telegram_task: GentblRow[] = [];
  telegram_usr: GentblRow[] = [];
  /** The action that the company presets. */
  action = '';
  /** The one type with which the user works, and whether it is still being asked for. */
  fixed = '';
  show_seq = false;
  product_for_other = 'N';
  allocate_to_required = 'N';
  SMSOTP: 'Y' | 'N' = 'N';
  WHATSAPPOTP: 'Y' | 'N' = 'N';
  /** "Wait.." until the working day is known, then "MARK" or when it began. */
  attendancetime = 'Wait..';

  /** Asks for everything at once; each list is there when its answer is. */
  async load(): Promise<void> {
    const { user } = this;
    this.product_for_other = user.filter_gentbl('C_PRODUCT FOR OTHER')[0]?.NAME ?? this.product_for_other;
    await Promise.all([
      this.refresh(),
      this.take(user.checkattend(), ({ status, time }) => {
        if (status) this.attendancetime = status === 'Error' ? String(time) : 'MARK';
      }),
      this.take(companyUsers(user), ({ STATUS, DATA }) => {
        if (STATUS === 'success') this.user_list = DATA ?? [];
      }),
      this.take(user.getrangeinfo('CHECKIN REMARKS DROPDOWN'), rows => {
        this.remarks_list = rows[0]?.ERROR ? [] : rows.filter(({ PRODISC }) => PRODISC === 'Y');
      }),
      this.take(user.getgentbltype('USER RECEIPT NO', 'Y', user.varUsr), answer => {
        this.user_receipt_no = given(answer['USER RECEIPT NO'] as ReceiptBook[], this.user_receipt_no);
      }),
      this.sequence(),
    ]);
  }

  /** What a refresh asks again. */
  async refresh(): Promise<void> {
    await Promise.all([this.listCall(), this.getgentbl()]);
  }

  async listCall(): Promise<void> {
    const { user } = this;
    await Promise.all([
      this.take(user.get_Gentvlvstlist(), ({ FOLLOWUP, CURRENT_CALL_TYPE, PAYMENT }) => {
        this.followList = given(FOLLOWUP, this.followList);
        this.currentcalltype = given(CURRENT_CALL_TYPE, this.currentcalltype);
        this.paymentList = given(PAYMENT, this.paymentList);
        if (user.shwfollowdt === 'Y') this.action = presetAction(this.followList);
      }),
      this.take(user.selectdata_parameter('', 'SMS TYPE'), ([answer]) => {
        const isOn = (name: string) => answer?.['SMS TYPE']?.some(row => row.NAME === name && row.PRODISC === 'Y');
        if (isOn('SMS')) this.SMSOTP = 'Y';
        if (isOn('WHATSAPP')) this.WHATSAPPOTP = 'Y';
      }),
    ]);
  }

  private async getgentbl(): Promise<void> {
    const { user } = this;
    await Promise.all([
      this.take(user.selectdata_parameter('', 'COMPLAINT REQUIRED'), ([answer]) => {
        const rows = answer?.['COMPLAINT REQUIRED'];
        const row = rows?.find(({ NAME }) => NAME === 'ALLOCATE_TO');
        if (rows) this.allocate_to_required = rows.length ? (row?.PRODISC ?? this.allocate_to_required) : 'N';
      }),
      this.take(user.gettelegram('TELEGRAM CHATID'), answer => {
        this.telegram_usr = given(answer['TELEGRAM_USR'], this.telegram_usr);
        this.telegram_task = given(answer['TASK TELEGRAM'], this.telegram_task);
      }),
    ]);
  }

  private readonly sequence = async (): Promise<void> => {
    if (!hasFixedType(this.user)) return;
    this.show_seq = true;
    this.fixed = (await fixedType(this.user, this.sequence)) ?? this.fixed;
    this.show_seq = false;
  };

  private async take<T>(request: Observable<T>, keep: (answer: T) => void): Promise<void> {
    const answer = await answerOf(this.user, request, () => this.take(request, keep));
    if (answer) keep(answer);
  }
}

/** A list that comes empty leaves what is there. */
const given = <T>(rows: T[] | undefined, held: T[]): T[] => (rows?.length ? rows : held);
