import { Columns } from './common';

/** A dated note on a task for one or more of its users. PERIOD holds the task's number. */
export type ReminderRow = Columns<'SNO' | 'DT' | 'TM' | 'REMARKS' | 'BYUSR' | 'TOUSR' | 'PERIOD' | 'TASKREM'>;

/** Who gave a task to whom, and its dates, for the panel that a shared link's page opens. */
export interface TaskDetails {
  ALLOCATE_BY?: string;
  ALLOCATE_TO?: string;
  FOLLOW_USER?: string[];
  TARGET_DT?: string;
  FOLLOW_DT?: string;
  CLOSE_DT?: string;
}
