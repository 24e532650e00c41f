import { Columns } from './common';

/** A dated note on a task for one or more of its users. PERIOD holds the task's number. */
export type ReminderRow = Columns<'SNO' | 'DT' | 'TM' | 'REMARKS' | 'BYUSR' | 'TOUSR' | 'PERIOD' | 'TASKREM'>;
