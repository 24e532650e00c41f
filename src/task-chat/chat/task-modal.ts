import { VisitRow } from '../../session/rows';

/** What the task modal is opened with, and closes with once the user saved, closed or reopened the task. */
export interface TaskModalList {
  task_list: VisitRow;
  called_from: 'ALL';
  page_from: 'CHAT';
  /** The saved task */
  tasks_grid?: SavedTask;
}

type SavedTask = Record<
  'allocate' | 'description' | 'followaction' | 'followup' | 'followdt' | 'targetdt' | 'time',
  string
>;

/** The columns of a task row that a save in the modal may have changed. */
export const savedColumns = (task: SavedTask): VisitRow => ({
  ALLOCATE_TO: task.allocate,
  REMARKS: task.description,
  FOLLOWACTION: task.followaction,
  FOLLOWUP_USER: task.followup,
  FOLLOWDT: task.followdt,
  FOLLOWUPDT: task.followdt,
  TARGET_DT: task.targetdt,
  DD: task.time,
});
