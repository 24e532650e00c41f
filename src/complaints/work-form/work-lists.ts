import { pairs } from '../../platform/form';
import { presetAction } from '../../session/company-settings';
import { GentblRow, UserListRow } from '../../session/rows';
import { given } from '../../shared/request/asked-lists';
import { companyUsers, mayGetWork } from '../../shared/picker/company-users';
import { AwaitedLists } from '../awaited-lists';

export abstract class WorkLists extends AwaitedLists {
  user_list?: UserListRow[];
  followList?: GentblRow[];
  currentcalltype?: GentblRow[];
  paymentList?: GentblRow[];
  telegram_usr: GentblRow[] = [];
  telegram_task: GentblRow[] = [];
  telgram_chatid: GentblRow[] = [];
  /** The action that the company presets. */
  action = '';
  /** The only type with which this user works, if the company has set one. `show_seq` is true while it is loading. */
  fixed = '';
  show_seq = false;

  /** Loads all lists at once. Each can be used as soon as its response has arrived. */
  abstract load(): Promise<void>;
  /** Loads the lists again that may have changed while the form was open. */
  abstract refresh(): Promise<void>;
  /** Whether all lists are loaded without which a save would store something wrong. */
  abstract isKnown(): Promise<boolean>;

  readonly colleagues = () => this.arrived(() => this.user_list, this.users);
  readonly actions = () => this.arrived(() => this.followList, this.types);
  readonly callTypes = () => this.arrived(() => this.currentcalltype, this.types);
  readonly payments = () => this.arrived(() => this.paymentList, this.types);

  protected readonly users = (): Promise<void> =>
    this.take(this.users, companyUsers(this.user), ({ STATUS, DATA }) => {
      if (STATUS === 'success') this.user_list = (DATA ?? []).filter(mayGetWork);
    });

  protected readonly types = (): Promise<void> =>
    this.take(this.types, this.user.get_Gentvlvstlist(), ({ FOLLOWUP, CURRENT_CALL_TYPE, PAYMENT }) => {
      this.followList = given(FOLLOWUP, this.followList ?? []);
      this.currentcalltype = given(CURRENT_CALL_TYPE, this.currentcalltype ?? []);
      this.paymentList = given(PAYMENT, this.paymentList ?? []);
      if (this.user.shwfollowdt === 'Y') this.action = presetAction(this.followList);
    });

  protected readonly chats = (): Promise<void> =>
    this.take(this.chats, this.user.gettelegram('TELEGRAM CHATID'), answer => {
      this.telegram_usr = given(answer['TELEGRAM_USR'], this.telegram_usr);
      this.telegram_task = given(answer['TASK TELEGRAM'], this.telegram_task);
      this.telgram_chatid = given(answer['TELEGRAM CHATID'], this.telgram_chatid);
    });

  /** Loads the fixed type, which only some users with a single party have. */
  protected readonly sequence = async (): Promise<void> => {
    const { fix_party, app_type, varUsr } = this.user;
    if (fix_party !== 'Y' || app_type !== 'COMPLAINT') return;
    this.show_seq = true;
    await this.take(this.sequence, this.user.get_gentfield(pairs({ type: 'FId_X CALL TYPE' })), rows => {
      this.fixed = rows.find(({ NAME }) => NAME === varUsr)?.LABEL ?? '';
    });
    this.show_seq = false;
  };
}
