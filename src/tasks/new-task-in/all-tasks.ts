import { inject, Injectable, signal } from '@angular/core';
import { foldText, searchText, wantedText } from '../../platform/rows';
import { VisitRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { noPicture } from '../../shared/photo/user-picture';
import { TaskMode } from '../hour-task';
import { TaskView } from './task-view';
import { isUnread, toggleAfter, unreadFirst } from './unread-order';

/** The list of all tasks, with its search and the option to put unread tasks first. */
@Injectable()
export class AllTasks {
  private readonly user = inject(UserService);
  private readonly view = inject(TaskView);

  readonly filter_arr = signal<VisitRow[]>([]);
  readonly searchTerm = signal('');
  isToggleOn = false;
  private manual_y: 'Y' | 'N' = 'N';
  /** All tasks of the last response, in the server's order. */
  private originalArray: VisitRow[] = [];
  /** The text of each task that the search compares, normalized by `foldText`. */
  private texts = new Map<VisitRow, string>();

  /** Loads the list. Tasks with unread messages come first, unless the user has used the toggle for that order. */
  onSelect(mode: TaskMode, manual = this.manual_y, byItself = false): void {
    this.manual_y = manual;
    this.load(mode, byItself, () => {
      const anyUnread = this.originalArray.some(isUnread);
      this.isToggleOn = toggleAfter(this.manual_y, anyUnread, this.isToggleOn);
      this.filterArray();
      if (this.manual_y === 'N' && anyUnread && !this.searchTerm()) this.sortByUnreadAndDateDescending();
    });
  }

  /** Loads the list and shows it in the server's order. */
  onSelect1(mode: TaskMode): void {
    this.load(mode, false, () => this.filterArray());
  }

  private load(mode: TaskMode, byItself: boolean, show: () => void): void {
    this.view.mode = mode;
    const asked = { mode, mode_filter: 'ALL', month: '' };
    const answered = ({ DATA }: { DATA?: VisitRow[] }): void => {
      if (!DATA?.length && !byItself) this.user.showtoast('No Tasks Found...');
      this.originalArray = DATA ?? [];
      this.texts = new Map(this.originalArray.map(row => [row, this.searched(row)]));
      show();
    };
    this.view.load<{ DATA: VisitRow[] }>('task_detail.php', asked, answered, byItself);
  }

  /** The other person of the task, whose picture its row shows: the creator in "MY TASK", otherwise the assignee. */
  private other = ({ USR, ALLOCATE_TO }: VisitRow): string => (this.view.mode === 'MY TASK' ? USR : ALLOCATE_TO) ?? '';

  fullImagePath = (row: VisitRow): string => this.view.pictures.get(this.other(row)) ?? noPicture;

  /**
   * The text that the search compares. In "MY TASK" it contains the creator's name only if the creator has a picture.
   */
  private searched(row: VisitRow): string {
    const who = this.other(row);
    const known = this.view.mode !== 'MY TASK' || this.view.pictures.has(who);
    return `${searchText(row, ['REMARKS', 'DT', 'DAY'])}\n${known ? foldText(who) : ''}`;
  }

  onToggleChange(on: boolean): void {
    this.manual_y = 'Y';
    this.isToggleOn = on;
    if (!on) return this.filterArray();
    if (this.filter_arr().some(isUnread)) this.sortByUnreadAndDateDescending();
    else void this.user.showAlert('', 'There are no unread tasks.');
  }

  private sortByUnreadAndDateDescending(): void {
    this.filter_arr.update(unreadFirst);
  }

  filterArray(): void {
    const term = wantedText(this.searchTerm());
    this.filter_arr.set(
      term ? this.originalArray.filter(row => this.texts.get(row)?.includes(term)) : this.originalArray,
    );
  }

  search(term: string): void {
    this.searchTerm.set(term);
    this.view.stopRefresh = term !== '';
    this.filterArray();
  }
}
