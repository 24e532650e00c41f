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

/**
 * The types in the settings table to which users may add values, each with the name of its list in the server's
 * answer.
 */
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

/** The party list's result when the user wants to add a new party. */
export const newParty = 'ADD PARTY';

/**
 * Opens all lists from which users pick. The lists read their rows from the user's shared fields. These are set here
 * for each call, so that no list shows the rows of an earlier one.
 */
@Injectable({ providedIn: 'root' })
export class Pickers {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly overlays = inject(Overlays);

  // Parties and visits

  /**
   * Picks a party. `dis_Party` "CHECKIN" shows only parties with a position if the company wants that; `popparty` "Y"
   * lists parties before the user has searched. A user who wants to add a party is led to its form if `mayLeave`
   * agrees; the caller then finds "DISMISS" in `new_task_dismiss`.
   */
  async party({ mayLeave, ...inputs }: PartyInputs = {}, onlyshow_offline = 'NO'): Promise<PickedParty | undefined> {
    this.user.new_task_dismiss = 'XX';
    const shared = { partytype: '', allparty: 'Y', onlyshow_offline };
    const picked = await this.open<PickedParty | typeof newParty>('LIST', shared, inputs);
    if (picked !== newParty) return picked;
    if ((await mayLeave?.()) !== false) this.addParty();
    return undefined;
  }

  /** Opens the form for a new party from a party list. */
  addParty(): void {
    const { user } = this;
    user.new_task_dismiss = 'DISMISS';
    user.calledfrom = 'partylist';
    if (user.live_offline === 'OFFLINE') void user.navCtrl.navigateRoot('/new-party-offline');
    else void user.navCtrl.navigateForward('/newparty');
  }

  /** Picks one of the visits that wait for their check-out. */
  openVisit<T extends OpenVisitRow>(rows: T[]): Promise<T | undefined> {
    return this.open('CHECKOUT', { checkoutparty: rows });
  }

  /** Picks a station with its state, or only a state. `current` is the initial search text. */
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

  /** Picks one user of a list. */
  oneUser(rows: UserListRow[], type: 'USERS' | 'COMPLAINT_USERS' = 'USERS'): Promise<UserListRow | undefined> {
    return this.open(type, { userlist_m: rows });
  }

  /** Picks several users. `chosen` has the names of those already ticked, separated by commas. */
  users(rows: UserListRow[], chosen: string): Promise<UserListRow[] | undefined> {
    return this.open('TASK_FUSERS', { userlist_m: rows, followers: chosen });
  }

  /** Picks one of the names in a column of the caller's rows. */
  async userName(names: (string | null | undefined)[]): Promise<string | undefined> {
    const userlist_sel = [...new Set(names)].map(name => ({ NAME: name ?? '' }));
    return (await this.open<{ NAME: string }>('USERS_SEL', { userlist_sel }))?.NAME;
  }

  /** Picks one user of the company, or "ALL". */
  expenseUser(): Promise<UserListRow | 'ALL' | undefined> {
    return this.open('EXPCONSOLE USER');
  }

  /** Picks one of the accounts of a company. */
  account<T extends UserListRow>(rows: T[]): Promise<T | undefined> {
    return this.named({ usrformlabel: 'Select User', userlist: rows });
  }

  /** Picks one of the companies whose accounts the user manages. */
  company(rows: CompanyConnectionRow[]): Promise<CompanyConnectionRow | undefined> {
    return this.named({ usrformlabel: 'Select Company', complist: rows });
  }

  private async named<T>(shared: Partial<UserService>): Promise<T | undefined> {
    return (await this.open<{ data: T }>('USERLIST', shared))?.data;
  }

  // The company's values

  /** Picks one of the company's values. `label` is the heading of lists without a title of their own. */
  async value(type: ValueList, rows: GentblRow[] | AnyRow[], label = ''): Promise<GentblRow | undefined> {
    const shared = { param_list: rows, detaillist_label: label };
    return (await this.open<{ name: GentblRow }>(type, shared, { label }))?.name;
  }

  /**
   * Lets the user add a value. `take` receives its row at once; the columns that the server adds are filled in later.
   */
  async newValue(type: ExtendedType, event: Event, take: (row: GentblRow) => void): Promise<void> {
    const shared = { gentbl_type: type };
    const added = await this.overlays.panel<AddedChoice>('ADD_GENTBL', event, {}, 'my-custom-class', shared);
    if (added?.RESULT !== 'SUCCESS') return;
    const row: GentblRow = { TYPE: type, NAME: added.NAME.trim(), PRODISC: added.SEQ };
    take(row);
    this.user.gentbl_online_data = [...this.user.gentbl_online_data, row];
    await this.keepValue(type, row);
  }

  /**
   * Stores the new value with the columns that only the server knows, such as the first number for records of a new
   * type.
   */
  private async keepValue(type: ExtendedType, row: GentblRow): Promise<void> {
    const again = (): Promise<void> => this.keepValue(type, row);
    const lists = await answerOf(this.user, this.user.get_Gentvlvstlist(), again);
    Object.assign(
      row,
      lists?.[extended[type]]?.findLast(({ NAME }) => isSame(NAME, row.NAME)),
    );
    // If the settings failed to load, the next start would take this one value for the whole table.
    if (this.user.hasSettings) await this.storage.set('GENTBL_ONLINE', this.user.gentbl_online_data);
  }

  /** Picks a row of any other list that shows the caller's rows. The result has the shape of that list's mode. */
  row<T>(type: string, rows: AnyRow[], inputs: object = {}): Promise<T | undefined> {
    return this.open(type, { param_list: rows }, inputs);
  }

  /** Lets the user create an SMS group, or an item with its picture. Returns whether one was saved. */
  async make(form: 'ADDPGRP' | 'UPLOADIMG'): Promise<boolean> {
    return (await this.open<{ SAVE?: string }>(form))?.SAVE === 'Y';
  }

  /** Picks the period of a report. `from` and `to` are the current ones. */
  async days(event: Event, from: string, to: string): Promise<{ from: string; to: string } | undefined> {
    const inputs = { fd_fdt: from, td_tdt: to };
    const [range] = (await this.overlays.panel<DateFilterResult>('TASK STATUS DATA FILTER', event, inputs)) ?? [];
    return range && { from: range.from ?? from, to: range.to ?? to };
  }

  // Pictures, tasks and stored lists

  /**
   * Shows a picture. `SHOWIMAGE` bypasses the cache, for pictures that may have been replaced under the same address.
   */
  async picture(type: 'SHOWIMAGE' | 'EXPIMAGE', address: string): Promise<void> {
    await this.open(type, { param_list: address });
  }

  /** Shows a task of the status lists; `list` is the one that it is in. Returns whether the task was changed there. */
  async taskCard(task: VisitRow, list: string): Promise<boolean> {
    const before = JSON.stringify(task);
    const leftList = await this.open<true>('VIEW_TASK_STATUS', { taskType: list, param_list: task });
    return !!leftList || JSON.stringify(task) !== before;
  }

  /** Shows a list that is stored on the device for work without a network. */
  async stored(view: string): Promise<void> {
    const onlyshow_offline = 'YES';
    if (view === 'STATIONS') {
      await this.stations({ label: 'both', stationorstate: 'both', ifstate: '', onlyshow_offline });
    } else await (view ? this.open(view, { onlyshow_offline }) : this.party({}, onlyshow_offline));
  }

  /** Opens the task form. Returns `list` after the task was saved, closed or reopened. */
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
