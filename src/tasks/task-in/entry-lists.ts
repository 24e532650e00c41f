import { Injectable } from '@angular/core';
import { pairs } from '../../platform/form';
import { presetAction } from '../../session/company-settings';
import { GentblRow, UserListRow } from '../../session/rows';
import { companyUsers, mayGetWork } from '../../shared/picker/company-users';
import { AskedLists, given } from '../../shared/request/asked-lists';
import { ReceiptBook } from '../../shared/payment/payment';

/** The lists that the form offers to choose from, and the company's presets. */
@Injectable()
export class EntryLists extends AskedLists {
  private user_list?: UserListRow[];
  currentcalltype: GentblRow[] = [];
  paymentList: GentblRow[] = [];
  user_receipt_no: ReceiptBook[] = [];
  private telegram_task?: GentblRow[];
  imgtype = '';
  action = '';
  /** The only call type for a user who is tied to one party. Empty if there is none. */
  fixed = '';
  show_seq = false;

  /** Requests all lists in parallel. Each one is filled as soon as its response arrives. */
  load(): void {
    for (const ask of [this.listCall, this.users, this.pictures, this.receipts, this.chats]) void ask();
  }

  /** The users to choose from. Requests them again if they are still missing when the user opens the list. */
  async people(): Promise<UserListRow[] | undefined> {
    if (!this.user_list) await this.users();
    return this.user_list;
  }

  async types(): Promise<GentblRow[] | undefined> {
    if (!this.currentcalltype.length) await this.listCall();
    return this.currentcalltype.length ? this.currentcalltype : undefined;
  }

  /** The messenger chats for notifications. Until the server has sent them, the ones stored on the device are used. */
  addresses = async (): Promise<GentblRow[]> => this.telegram_task ?? this.user.companyList('Task_Telegrams');

  private readonly listCall = (): Promise<void> =>
    this.take(this.listCall, this.user.get_Gentvlvstlist(), ({ PAYMENT, FOLLOWUP, CURRENT_CALL_TYPE }) => {
      this.paymentList = given(PAYMENT, this.paymentList);
      this.currentcalltype = given(CURRENT_CALL_TYPE, this.currentcalltype);
      if (this.user.shwfollowdt === 'Y') this.action = presetAction(FOLLOWUP) || this.action;
    });

  /** Leaves out users without a messenger chat, since they couldn't be notified of the task. */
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

  /** Loads the call type that is fixed for this user, and returns whether there is one. */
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
