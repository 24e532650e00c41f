import { catchError, forkJoin, map, Observable, of, Subscription } from 'rxjs';
import { readDate } from '../../platform/dates';
import { pairs } from '../../platform/form';
import { ReminderRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { matchRows } from '../table/match-rows';

export type ReminderDay = 'PREVIOUS' | 'TODAY' | 'NEXT';

interface RemindersReply {
  STATUS?: string;
  /** The rows, or what went wrong. Without rows it may be empty. */
  MESSAGE?: ReminderRow[] | string | null;
}

const searched = ['DT', 'TM', 'REMARKS', 'BYUSR', 'TOUSR', 'PERIOD', 'TASKREM'];

/** Where a reminder lies from today; nowhere when its date can't be read. */
export function dayOf({ DT }: ReminderRow, now = new Date()): ReminderDay | undefined {
  const day = readDate(DT ?? '').setHours(0, 0, 0, 0);
  const today = new Date(now).setHours(0, 0, 0, 0);
  if (isNaN(day)) return undefined;
  return day === today ? 'TODAY' : day < today ? 'PREVIOUS' : 'NEXT';
}

/** A user's reminders and those for others: of one task where its number is given, else of all of them. */
export class ReminderLists {
  my_reminders: ReminderRow[] = [];
  others_reminders: ReminderRow[] = [];
  segmentnm: 'MY' | 'OTHERS' = 'MY';
  selected_day?: ReminderDay;
  rem_srch = '';
  /** A list did not arrive: its absence is no empty list. */
  isMissing = false;
  private request?: Subscription;

  constructor(
    private readonly user: UserService,
    readonly taskNo?: string,
  ) {}

  /** What the viewer shows: the segment's reminders of the chosen day, or those that the search finds among all. */
  get View_reminders(): ReminderRow[] {
    const rows = this.segmentnm === 'MY' ? this.my_reminders : this.others_reminders;
    if (this.selected_day) return rows.filter(row => dayOf(row) === this.selected_day);
    return matchRows(rows, searched, this.rem_srch);
  }

  get todayreminder_count(): number {
    return this.my_reminders.filter(row => dayOf(row) === 'TODAY').length;
  }

  changeSegment(segment: 'MY' | 'OTHERS'): void {
    this.segmentnm = segment;
    this.rem_srch = '';
    this.selected_day = undefined;
  }

  filterRemindData(day?: ReminderDay): void {
    this.rem_srch = '';
    this.selected_day = day;
  }

  /** Searches the whole segment, whichever day was chosen. */
  rem_search(text: string): void {
    this.rem_srch = text;
    this.selected_day = undefined;
  }

  /** The user's own reminders; where there are days to choose from, today's before those of the past and the next days. */
  showMine(): void {
    this.changeSegment('MY');
    if (this.taskNo) return;
    const days: ReminderDay[] = ['TODAY', 'PREVIOUS', 'NEXT'];
    this.filterRemindData(days.find(day => this.my_reminders.some(row => dayOf(row) === day)));
  }

  /** A list whose load fails stays as it was. */
  readonly getAllReminders = (): void => {
    const { failures } = this.user;
    const [mine, others] = this.taskNo ? ['TO_ME', 'TO_OTHERS'] : ['ALL_MY', 'ALL_OTHERS'];
    const [segment, day, search] = [this.segmentnm, this.selected_day, this.rem_srch];
    this.request?.unsubscribe();
    this.isMissing = false;
    this.user.forgetFailed(this.getAllReminders);
    this.request = forkJoin([this.select(mine), this.select(others)]).subscribe(([mine, others]) => {
      this.my_reminders = mine ?? this.my_reminders;
      this.others_reminders = others ?? this.others_reminders;
      this.isMissing = !mine || !others;
      if (this.isMissing) failures.loads.add(this.getAllReminders);
      // What the user has chosen since stays.
      const same = segment === this.segmentnm && day === this.selected_day && search === this.rem_srch;
      if (same && segment === 'MY') this.showMine();
    });
  };

  private select(REM_TYPE: string): Observable<ReminderRow[] | undefined> {
    const query = { BYUSR: this.user.varUsr, ...(this.taskNo && { TASKNO: this.taskNo }) };
    return this.user
      .p_service<RemindersReply>('save_reminder.php', pairs({ data: JSON.stringify(query), type: 'SELECT', REM_TYPE }))
      .pipe(
        map(({ STATUS, MESSAGE }) => {
          const rows = MESSAGE || [];
          return STATUS === 'success' && Array.isArray(rows) ? rows : undefined;
        }),
        catchError(() => of(undefined)),
      );
  }
}
