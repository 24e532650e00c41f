import { inject, Injectable } from '@angular/core';
import { AnyRow, GentblRow, StationRow, UserListRow, VisitListsReply, VisitRow } from '../../session/rows';
import { OpenVisitRow } from '../../session/rows/attendance';
import { CompanyConnectionRow } from '../../session/rows/dashboard';
import { AppStorage } from '../../session/storage';
import { PickedParty } from '../../session/user/party';
import { UserService } from '../../session/user/user.service';
import { answerOf } from '../request/answer';
import { Overlays } from './overlays.service';
import type { AddedChoice } from '../popover/additions/choice.component';
import type { DateFilterResult } from '../popover/filters/date-filter.component';
import { TaskList } from '../task/task-list';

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

/** The types of the settings table that users may extend, and where the service lists their rows. */
const extended = {
  'CURRENT CALL TYPE': 'CURRENT_CALL_TYPE',
  'FOLLOWUP ACTION': 'FOLLOWUP',
  PRODUCT: 'PRODUCT',
} satisfies Record<string, keyof VisitListsReply>;
export type ExtendedType = keyof typeof extended;

interface PartyInputs {
  dis_Party?: string;
  popparty?: string;
  mayLeave?: () => boolean | Promise<boolean>;
}

/** What the list of parties closes with when its user wants to add one. */
export const newParty = 'ADD PARTY';

/**
 * Everything that a page lets its user pick. The lists take their rows from the user's shared fields; here they are
 * handed over for the caller, so that no list shows what another one left there.
 */
@Injectable({ providedIn: 'root' })
export class Pickers {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly overlays = inject(Overlays);

  // Parties and visits

  /**
   * `dis_Party` "CHECKIN" may want parties with a position only; `popparty` "Y" lists them at once. Who wants to add a
   * party is led to its form once `mayLeave` agrees; the caller then finds "DISMISS" in `new_task_dismiss`.
   */
  async party({ mayLeave, ...inputs }: PartyInputs = {}, onlyshow_offline = 'NO'): Promise<PickedParty | undefined> {
    this.user.new_task_dismiss = 'XX';
    const shared = { partytype: '', allparty: 'Y', onlyshow_offline };
    const picked = await this.open<PickedParty | typeof newParty>('LIST', shared, inputs);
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

  /** One of the visits that wait for their check-out. */
  openVisit<T extends OpenVisitRow>(rows: T[]): Promise<T | undefined> {
    return this.open('CHECKOUT', { checkoutparty: rows });
  }

  /** A station with its state, or a state alone; `current` is what the search begins with. */
  place(rows: StationRow[], label: 'state' | 'both', current: string): Promise<Place | undefined> {
    return this.stations({
      stationlist1: rows,
      label,
      stationorstate: 'station',
      station: current,
      onlyshow_offline: 'NO',
    });
  }

  // Users

  /** One user of a list; `title` "Select User" unless a task is given away. */
  oneUser(rows: UserListRow[], type: 'USERS' | 'COMPLAINT_USERS' = 'USERS'): Promise<UserListRow | undefined> {
    return this.open(type, { userlist_m: rows });
  }

  /** Several users; `chosen` names those who are ticked already, joined by commas. */
  users(rows: UserListRow[], chosen: string): Promise<UserListRow[] | undefined> {
    return this.open('TASK_FUSERS', { userlist_m: rows, followers: chosen });
  }

  /** One of the names that stand in a column of the caller's rows. */
  async userName(names: (string | null | undefined)[]): Promise<string | undefined> {
    const userlist_sel = [...new Set(names)].map(name => ({ NAME: name ?? '' }));
    return (await this.open<{ NAME: string }>('USERS_SEL', { userlist_sel }))?.NAME;
  }

  /** Somebody of the company, or all of them. */
  expenseUser(): Promise<UserListRow | 'ALL' | undefined> {
    return this.open('EXPCONSOLE USER');
  }

  /** One of the accounts of a company. */
  account<T extends UserListRow>(rows: T[]): Promise<T | undefined> {
    return this.named({ usrformlabel: 'Select User', userlist: rows });
  }

  /** One of the companies whose accounts the user looks after. */
  company(rows: CompanyConnectionRow[]): Promise<CompanyConnectionRow | undefined> {
    return this.named({ usrformlabel: 'Select Company', complist: rows });
  }

  private async named<T>(shared: Partial<UserService>): Promise<T | undefined> {
    return (await this.open<{ data: T }>('USERLIST', shared))?.data;
  }

  // The company's values

  /** One of the company's values; `label` heads the lists that have no title of their own. */
  async value(type: ValueList, rows: GentblRow[] | AnyRow[], label = ''): Promise<GentblRow | undefined> {
    const shared = { param_list: rows, detaillist_label: label };
    return (await this.open<{ name: GentblRow }>(type, shared, { label }))?.name;
  }

  /** Lets the user add a value; `take` gets its row at once, and what the service adds to it follows. */
  async newValue(type: ExtendedType, event: Event, take: (row: GentblRow) => void): Promise<void> {
    const shared = { gentbl_type: type };
    const added = await this.overlays.panel<AddedChoice>('ADD_GENTBL', event, {}, 'my-custom-class', shared);
    if (added?.RESULT !== 'SUCCESS') return;
    const row: GentblRow = { TYPE: type, NAME: added.NAME.trim(), PRODISC: added.SEQ };
    take(row);
    this.user.gentbl_online_data = [...this.user.gentbl_online_data, row];
    await this.keepValue(type, row);
  }

  /** Only the service knows with which number the records of a new type begin. */
  private async keepValue(type: ExtendedType, row: GentblRow): Promise<void> {
    const again = (): Promise<void> => this.keepValue(type, row);
    const lists = await answerOf(this.user, this.user.get_Gentvlvstlist(), again);
    Object.assign(
      row,
      lists?.[extended[type]]?.findLast(({ NAME }) => isSame(NAME, row.NAME)),
    );
    await this.storage.set('GENTBL_ONLINE', this.user.gentbl_online_data);
  }

  /** One row of any other list that takes its rows from the caller, in the shape that its mode hands back. */
  row<T>(type: string, rows: AnyRow[], inputs: object = {}): Promise<T | undefined> {
    return this.open(type, { param_list: rows }, inputs);
  }

  /** Makes an SMS group, or an item with its picture; says whether one was saved. */
  async make(form: 'ADDPGRP' | 'UPLOADIMG'): Promise<boolean> {
    return (await this.open<{ SAVE?: string }>(form))?.SAVE === 'Y';
  }

  /** The days of a report; `from` and `to` are those in force. */
  async days(event: Event, from: string, to: string): Promise<{ from: string; to: string } | undefined> {
    const inputs = { fd_fdt: from, td_tdt: to };
    const [range] = (await this.overlays.panel<DateFilterResult>('TASK STATUS DATA FILTER', event, inputs)) ?? [];
    return range && { from: range.from ?? from, to: range.to ?? to };
  }

  // What is only shown

  /** `SHOWIMAGE` for a picture that may have been replaced under its address. */
  async picture(type: 'SHOWIMAGE' | 'EXPIMAGE', address: string): Promise<void> {
    await this.open(type, { param_list: address });
  }

  /** A task of the status lists, by the list in which it stands. Says whether it was changed there. */
  async taskCard(task: VisitRow, list: string): Promise<boolean> {
    const before = JSON.stringify(task);
    const leftList = await this.open<true>('VIEW_TASK_STATUS', { taskType: list, param_list: task });
    return !!leftList || JSON.stringify(task) !== before;
  }

  /** A list that the device keeps for work without a network. */
  async stored(view: string): Promise<void> {
    const onlyshow_offline = 'YES';
    if (view === 'STATIONS') {
      await this.stations({ label: 'both', stationorstate: 'both', ifstate: '', onlyshow_offline });
    } else await (view ? this.open(view, { onlyshow_offline }) : this.party({}, onlyshow_offline));
  }

  /** The task form: the list comes back once the task was saved, closed or opened again. */
  task(list: TaskList): Promise<TaskList | undefined> {
    return this.overlays.modal('addtask-modal', { list });
  }

  private open = <T>(type: string, shared: Partial<UserService> = {}, inputs: object = {}): Promise<T | undefined> =>
    this.overlays.modal<T>('partylist', { type, ...inputs }, undefined, shared);

  private stations = (shared: Partial<UserService>): Promise<Place | undefined> =>
    this.overlays.modal('stationlist', {}, undefined, shared);
}

interface Place {
  state: string;
  station: string;
}

const isSame = (a?: string | null, b?: string | null): boolean => a?.toLowerCase() === b?.toLowerCase();
