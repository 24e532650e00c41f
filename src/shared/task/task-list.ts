import { VisitRow } from '../../session/rows';
import { MayBeLeft } from '../form/leaving';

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
  /** For an opener that ends with its task. */
  mayEnd?: () => MayBeLeft;
  /** What became of the task. */
  outcome?: 'SAVED' | 'CLOSED' | 'OPENED';
  /** The saved task, as the hours of a day hold it. */
  tasks_grid?: HourTaskCell;
  // Of the task home page
  datemon?: string;
  currentHour?: string;
}
