import { VisitRow } from '../../session/rows';
import { HourTaskCell } from '../../shared/task-list';

/** The columns of a task row that a save in the modal may have changed. */
export const savedColumns = (task: HourTaskCell): VisitRow => ({
  ALLOCATE_TO: task.allocate,
  REMARKS: task.description,
  FOLLOWACTION: task.followaction,
  FOLLOWUP_USER: task.followup,
  FOLLOWDT: task.followdt,
  FOLLOWUPDT: task.followdt,
  TARGET_DT: task.targetdt,
  DD: task.time,
});
