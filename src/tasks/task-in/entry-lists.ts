import { Injectable } from '@angular/core';
import { pairs } from '../../platform/form';
import { presetAction } from '../../session/company-settings';
import { GentblRow, UserListRow } from '../../session/rows';
import { companyUsers, mayGetWork } from '../../shared/picker/company-users';
import { AskedLists, given } from '../../shared/request/asked-lists';
import { ReceiptBook } from '../../shared/payment/payment';

/** What the form offers to choose from, and what the company presets. */
@Injectable()
export class EntryLists extends AskedLists {
  private user_list?: UserListRow[];
  currentcalltype: GentblRow[] = [];
  paymentList: GentblRow[] = [];
  user_receipt_no: ReceiptBook[] = [];
  private telegram_task?: GentblRow[];
  imgtype = '';
  action = '';
  /** The type with which a user of one party works. */
  fixed = '';
  show_seq = false;

  /** Asks for everything at once; each list is there when its answer is. */
  load(): void {
    for (const ask of [this.listCall, this.users, this.pictures, this.receipts, this.chats]) void ask();
  }

  /** Whoever opens a list that is still missing asks for it again. */
  async people(): Promise<UserListRow[] | undefined> {
    if (!this.user_list) await this.users();
    return this.user_list;
  }

  async types(): Promise<GentblRow[] | undefined> {
    if (!this.currentcalltype.length) await this.listCall();
    return this.currentcalltype.length ? this.currentcalltype : undefined;
  }

  /** How users are told of a task. What the device keeps stands in for an answer that didn't come. */
  addresses = async (): Promise<GentblRow[]> => this.telegram_task ?? this.user.companyList('Task_Telegrams');

  private readonly listCall = (): Promise<void> =>
    this.take(this.listCall, this.user.get_Gentvlvstlist(), ({ PAYMENT, FOLLOWUP, CURRENT_CALL_TYPE }) => {
      this.paymentList = given(PAYMENT, this.paymentList);
      this.currentcalltype = given(CURRENT_CALL_TYPE, this.currentcalltype);
      if (this.user.shwfollowdt === 'Y') this.action = presetAction(FOLLOWUP) || this.action;
    });

  /** Who has no chat can't be told of a task. */
  private readonly users = (): Promise<void> =>
    this.take(this.users, companyUsers(this.user), ({ STATUS, DATA }) => {
      if (STATUS === 'success') this.user_list = (DATA ?? []).filter(row => row.TELE_ID && mayGetWork(row));
    });

  private readonly pictures = (): Promise<void> => {
    const asked = pairs({ LLUSR: this.user.varUsr, COMPNM: this.user.varComp });
    return this.take(this.pictures, this.user.p_service<{ data?: GentblRow[] }>('IMGTYP.php', asked), ({ data }) => {
      this.imgtype = data?.findLast(({ PRODISC }) => PRODISC === '*')?.NAME ?? this.imgtype;
    });
  };

  readonly receipts = (): Promise<void> =>
    this.take(this.receipts, this.user.getgentbltype('USER RECEIPT NO', 'Y', this.user.varUsr), answer => {
      this.user_receipt_no = given(answer['USER RECEIPT NO'] as ReceiptBook[], this.user_receipt_no);
    });

  private readonly chats = (): Promise<void> =>
    this.take(this.chats, this.user.gettelegram('TELEGRAM CHATID'), answer => {
      this.telegram_task = given(answer['TASK TELEGRAM'], this.telegram_task ?? []);
    });

  /** Whether the user works with one type only. */
  async sequence(): Promise<boolean> {
    const { fix_party, app_type } = this.user;
    if (fix_party !== 'Y' || !['COMPLAINT', 'TASK'].includes(app_type)) return false;
    this.show_seq = true;
    await this.ownType();
    this.show_seq = false;
    return !!this.fixed;
  }

  private readonly ownType = (): Promise<void> =>
    this.take(this.ownType, this.user.get_gentfield(pairs({ type: 'FId_X CALL TYPE' })), rows => {
      this.fixed = rows.find(({ NAME }) => NAME === this.user.varUsr)?.LABEL ?? '';
    });
}
