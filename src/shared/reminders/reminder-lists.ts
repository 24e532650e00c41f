import { catchError, forkJoin, map, Observable, of, Subscription } from 'rxjs';
import { readDate } from '../../platform/dates';
import { pairs } from '../../platform/form';
import { ReminderRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { matchRows } from '../table/match-rows';

export type ReminderDay = 'PREVIOUS' | 'TODAY' | 'NEXT';

interface RemindersReply {
  STATUS?: string;
  /** The rows, or an error message. If there are no rows, it may be empty. */
  MESSAGE?: ReminderRow[] | string | null;
}

const searched = ['DT', 'TM', 'REMARKS', 'BYUSR', 'TOUSR', 'PERIOD', 'TASKREM'];

/** Whether a reminder is for a past day, today or a later day; undefined if its date can't be read. */
export function dayOf({ DT }: ReminderRow, now = new Date()): ReminderDay | undefined {
  const day = readDate(DT ?? '').setHours(0, 0, 0, 0);
  const today = new Date(now).setHours(0, 0, 0, 0);
  if (isNaN(day)) return undefined;
  return day === today ? 'TODAY' : day < today ? 'PREVIOUS' : 'NEXT';
}

/** The user's own reminders and those for others, of one task if its number is given, else of all tasks. */
export class ReminderLists {
  my_reminders: ReminderRow[] = [];
  others_reminders: ReminderRow[] = [];
  segmentnm: 'MY' | 'OTHERS' = 'MY';
  selected_day?: ReminderDay;
  rem_srch = '';
  /** A list couldn't be loaded, so the page must not say that there are no reminders. */
  isMissing = false;
  private request?: Subscription;

  constructor(
    private readonly user: UserService,
    readonly taskNo?: string,
  ) {}

  /** The reminders on screen: those of the chosen day, or all of the segment that match the search. */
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

  /**
   * Shows the user's own reminders. With days to choose from, it selects today if it has reminders, else the past days,
   * else the later ones.
   */
  showMine(): void {
    this.changeSegment('MY');
    if (this.taskNo) return;
    const days: ReminderDay[] = ['TODAY', 'PREVIOUS', 'NEXT'];
    this.filterRemindData(days.find(day => this.my_reminders.some(row => dayOf(row) === day)));
  }

  /** Loads both lists. One that fails keeps the rows that it had. */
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
      // If the user has chosen something while the lists were loading, their choice stays.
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
