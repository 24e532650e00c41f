import { getFormatDt } from '../../platform/dates';
import { VisitRow } from '../../session/rows';

/** The saved task as the form hands it back; the hours of a day hold theirs in the same shape. */
export type HourTaskCell = Record<
  | 'title'
  | 'description'
  | 'time'
  | 'allocate'
  | 'followup'
  | 'tskno'
  | 'sno'
  | 'blno'
  | 'usr'
  | 'followaction'
  | 'followdt'
  | 'targetdt'
  | 'unread',
  string
>;

/** Every page opens existing tasks by their row; only the task home page gives "MAIN_TASK", for an hour of its day. */
type AddtaskCalledFrom = 'MAIN_TASK' | 'ALL' | 'TASK_STATUS' | 'FOLLOWUP' | 'TASK_REPORT' | 'PRODUCT_DASH' | 'ANALYSIS';

/** What the task form is opened with, and hands back with what became of the task. */
export interface TaskList {
  called_from: AddtaskCalledFrom;
  task_list?: VisitRow;
  page_from?: 'CHAT';
  /** What became of the task. The form writes it into `task_list`, too. */
  outcome?: 'SAVED' | 'CLOSED' | 'OPENED';
  /** The saved task, as the hours of a day hold it and as the columns of its row. */
  tasks_grid?: HourTaskCell;
  saved?: VisitRow;
  // Of the task home page
  datemon?: string;
  currentHour?: string;
}

/** Lists have the days in the service's form. */
const listDay = (day: string): string => day && getFormatDt(day);

/**
 * The columns of a task's row that a save may have changed, whatever its list calls them. The cell has no room for the
 * type and the minute.
 */
export function savedColumns(
  task: HourTaskCell,
  typeAndTime: Pick<VisitRow, 'CURRENTCALL_TYPE' | 'FOLLOW_TM'>,
): VisitRow {
  const [followdt, targetdt] = [task.followdt, task.targetdt].map(listDay);
  return {
    PARTY: task.title,
    REMARKS: task.description,
    ALLOCATE_TO: task.allocate,
    FOLLOWUP_USER: task.followup,
    FUSER: task.followup,
    FOLLOWACTION: task.followaction,
    FOLLOWUPACTION: task.followaction,
    FOLLOWDT: followdt,
    FOLLOWUPDT: followdt,
    SHOW_FOLLOWUPDT: followdt,
    TARGET_DT: targetdt,
    SHOW_TARGETDT: targetdt,
    DD: task.time,
    ...typeAndTime,
  };
}
