import { VisitRow } from '../../session/rows';
import { MayBeLeft } from '../form/leaving';

/** The saved task as the form returns it. The hours of a day keep their tasks in the same form. */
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

/**
 * The page that opens the form. All of them pass the row of an existing task, except "MAIN_TASK", the task home page,
 * which opens the form for a new task in an hour of its day.
 */
type AddtaskCalledFrom = 'MAIN_TASK' | 'ALL' | 'TASK_STATUS' | 'FOLLOWUP' | 'TASK_REPORT' | 'PRODUCT_DASH' | 'ANALYSIS';

/** The input of the task form, which it returns with the outcome. */
export interface TaskList {
  called_from: AddtaskCalledFrom;
  task_list?: VisitRow;
  page_from?: 'CHAT';
  /** Set by a page that closes together with the task, such as its chat: whether that page may be left. */
  mayEnd?: () => MayBeLeft;
  /** What the user did with the task. */
  outcome?: 'SAVED' | 'CLOSED' | 'OPENED';
  /** The saved task, in the form in which the hours of a day keep it. */
  tasks_grid?: HourTaskCell;
  // Set by the task home page
  datemon?: string;
  currentHour?: string;
}
