import { inject, Injectable } from '@angular/core';
import { AnyRow, GentblRow, UserListRow } from '../session/rows';
import { PickedParty } from '../session/user/party';
import { UserService } from '../session/user/user.service';
import { Overlays } from './overlays.service';
import { TaskList } from './task-list';

/** Lists of the company's own values. */
type ValueList =
  | 'CURRENTCALLLIST'
  | 'FOLLOWLIST'
  | 'PAYMENTLIST'
  | 'PRODUCTLIST'
  | 'SUBTYPE'
  | 'OPTION'
  | 'ctg'
  | 'transport'
  | 'seq'
  | 'COMDETAIL'
  | 'CONTACTLIST';

interface PartyInputs {
  dis_Party?: string;
  popparty?: string;
  mayLeave?: () => boolean | Promise<boolean>;
}

/** What the list of parties closes with when its user wants to add one. */
export const newParty = 'ADD PARTY';

/**
 * Everything that a page lets its user pick. The lists take their rows from the user's shared fields; here they are
 * filled for the caller, so that no page finds there what another one left.
 */
@Injectable({ providedIn: 'root' })
export class Pickers {
  private readonly user = inject(UserService);
  private readonly overlays = inject(Overlays);

  /**
   * `dis_Party` "CHECKIN" may want parties with a position only; `popparty` "Y" lists them at once. Who wants to add a
   * party is led to its form once `mayLeave` agrees; the caller then finds "DISMISS" in `new_task_dismiss`.
   */
  async party({ mayLeave, ...inputs }: PartyInputs = {}): Promise<PickedParty | undefined> {
    this.user.partytype = '';
    this.user.allparty = 'Y';
    const picked = await this.open<PickedParty | typeof newParty>('LIST', inputs);
    if (picked !== newParty) return picked;
    if ((await mayLeave?.()) !== false) this.addParty();
    return undefined;
  }

  /** Leads from a list of parties to the form of a new one. */
  addParty(): void {
    const { user } = this;
    user.new_task_dismiss = 'DISMISS';
    user.calledfrom = 'partylist';
    if (user.live_offline === 'OFFLINE') void user.navCtrl.navigateRoot('/new-party-offline');
    else void user.navCtrl.navigateForward('/newparty');
  }

  /** One user of a list; `title` "Select User" unless a task is given away. */
  oneUser(rows: UserListRow[], type: 'USERS' | 'COMPLAINT_USERS' = 'USERS'): Promise<UserListRow | undefined> {
    this.user.userlist_m = rows;
    return this.open(type);
  }

  /** Several users; `chosen` names those who are ticked already, joined by commas. */
  users(rows: UserListRow[], chosen: string): Promise<UserListRow[] | undefined> {
    this.user.userlist_m = rows;
    this.user.followers = chosen;
    return this.open('TASK_FUSERS');
  }

  /** One of the company's values; `label` heads the lists that have no title of their own. */
  async value(type: ValueList, rows: GentblRow[] | AnyRow[], label = ''): Promise<GentblRow | undefined> {
    this.user.param_list = rows;
    this.user.detaillist_label = label;
    return (await this.open<{ name: GentblRow }>(type, { label }))?.name;
  }

  /** One row of any other list that takes its rows from the caller, in the shape that its mode hands back. */
  row<T>(type: string, rows: AnyRow[], inputs: object = {}): Promise<T | undefined> {
    this.user.param_list = rows;
    return this.open(type, inputs);
  }

  /** The task form: the list comes back once the task was saved, closed or opened again. */
  task(list: TaskList): Promise<TaskList | undefined> {
    return this.overlays.modal('addtask-modal', { list });
  }

  private open = <T>(type: string, inputs: object = {}): Promise<T | undefined> =>
    this.overlays.modal<T>('partylist', { type, ...inputs });
}
