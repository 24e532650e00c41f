import { Columns } from './common';

/** A dated note on a task, for one or more of its users. `PERIOD` holds the task's number. */
export type ReminderRow = Columns<'SNO' | 'DT' | 'TM' | 'REMARKS' | 'BYUSR' | 'TOUSR' | 'PERIOD' | 'TASKREM'>;

/** A task's users and dates, for the panel on the page that a shared link opens. */
export interface TaskDetails {
  ALLOCATE_BY?: string;
  ALLOCATE_TO?: string;
  FOLLOW_USER?: string[];
  TARGET_DT?: string;
  FOLLOW_DT?: string;
  CLOSE_DT?: string;
}
