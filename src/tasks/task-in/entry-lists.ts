import { inject, Injectable } from '@angular/core';
import { Observable } from 'rxjs';
import { pairs } from '../../platform/form';
import { GentblRow, UserListRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { answerOf } from '../../shared/request/answer';
import { ReceiptBook } from '../../shared/payment/payment';

/** What the form offers to choose from, and what the company presets. */
@Injectable()
export class EntryLists {
  private readonly user = inject(UserService);

  user_list: UserListRow[] = [];
  currentcalltype: GentblRow[] = [];
  paymentList: GentblRow[] = [];
  user_receipt_no: ReceiptBook[] = [];
  telegram_task: GentblRow[] = [];
  imgtype = '';
  action = '';
  /** The type with which a user of one party works. */
  fixed = '';
  show_seq = false;

  /** Asks for everything at once; each list is there when its answer is. */
  load(): void {
    const { user } = this;
    const { varUsr, varComp, varCompany } = user;
    void this.listCall();
    // Who has no chat, or whose account is closed, can't be told of a task.
    void this.take(user.subadmin(pairs({ company: varCompany, type: 'VIEW' })), ({ STATUS, DATA }) => {
      if (STATUS === 'success')
        this.user_list = (DATA ?? []).filter(({ TELE_ID, ACTIVEYN }) => TELE_ID && ACTIVEYN !== 'N');
    });
    const pictures = user.p_service<{ data?: GentblRow[] }>('IMGTYP.php', pairs({ LLUSR: varUsr, COMPNM: varComp }));
    void this.take(pictures, ({ data }) => {
      this.imgtype = data?.findLast(({ PRODISC }) => PRODISC === '*')?.NAME ?? this.imgtype;
    });
    void this.take(user.getgentbltype('USER RECEIPT NO', 'Y', varUsr), answer => {
      this.user_receipt_no = given(answer['USER RECEIPT NO'] as ReceiptBook[], this.user_receipt_no);
    });
    void this.take(user.gettelegram('TELEGRAM CHATID'), answer => {
      this.telegram_task = given(answer['TASK TELEGRAM'], this.telegram_task);
    });
  }

  listCall(): Promise<void> {
    return this.take(this.user.get_Gentvlvstlist(), ({ PAYMENT, FOLLOWUP, CURRENT_CALL_TYPE }) => {
      this.paymentList = given(PAYMENT, this.paymentList);
      this.currentcalltype = given(CURRENT_CALL_TYPE, this.currentcalltype);
      const preset = this.user.shwfollowdt === 'Y' && FOLLOWUP?.findLast(({ YREGISTER }) => YREGISTER === 'Y');
      if (preset) this.action = preset.NAME ?? '';
    });
  }

  /** Whether the user works with one type only. */
  async sequence(): Promise<boolean> {
    const { fix_party, app_type, varUsr } = this.user;
    if (fix_party !== 'Y' || !['COMPLAINT', 'TASK'].includes(app_type)) return false;
    this.show_seq = true;
    await this.take(this.user.get_gentfield(pairs({ type: 'FId_X CALL TYPE' })), rows => {
      this.fixed = rows.find(({ NAME }) => NAME === varUsr)?.LABEL ?? '';
    });
    this.show_seq = false;
    return !!this.fixed;
  }

  private async take<T>(request: Observable<T>, keep: (answer: T) => void): Promise<void> {
    const answer = await answerOf(this.user, request, () => this.take(request, keep));
    if (answer) keep(answer);
  }
}

/** A list that comes empty leaves what is there. */
const given = <T>(rows: T[] | undefined, held: T[]): T[] => (rows?.length ? rows : held);
