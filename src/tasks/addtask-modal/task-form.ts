import { displayForm, generateHours, hourLabel, labelTime, readDate } from '../../platform/dates';
import { VisitRow } from '../../session/rows';
import { PickedParty } from '../../session/user/party';
import { HourTaskCell, TaskList } from '../../shared/task-list';
import { TaskToSave } from '../task-body';
import { prefixOf, TypedTask } from '../task-type';

/** The task as the user sees and changes it. Its dates are in the form in which they are shown. */
export interface TaskForm extends TypedTask, TaskToSave {
  task_status: 'NEW' | 'OLD';
  follow_action: string;
  sno: string;
  usr: string;
  closed_by: string;
  currentHour: string;
}

const hourOf = (time: string): string | undefined => generateHours()[parseInt(labelTime(time))];

/** The hour of a task that is made now: the chosen one, or the next when that has begun or is over. */
export function hourOfNewTask(chosen: string, now = new Date()): string {
  const hours = generateHours();
  return hours.indexOf(chosen) > now.getHours() ? chosen : hours[(now.getHours() + 1) % 24];
}

export function newTask({ currentHour = '' }: TaskList, day: Date, user: string): TaskForm {
  return {
    ...{ task_status: 'NEW', follow_action: 'TASK', sno: '', usr: user, closed_by: '' },
    ...{ party: '', remark: '', allocate_to: '', followup_usr: '' },
    ...{ calltype: '', comp_seq: '', comp_blno: 0, complaint_no: '' },
    followdt: displayForm(day),
    targetdt: displayForm(day),
    currentHour: hourOfNewTask(currentHour),
  };
}

export function existingTask(row: VisitRow, day: Date): TaskForm {
  const shown = (date?: string | null): string => displayForm(date ? readDate(date) : day);
  const complaint_no = row.COMPLAINT_NO ?? '';
  return {
    task_status: 'OLD',
    follow_action: row.FOLLOWACTION ?? '',
    sno: row.SNO ?? '',
    usr: row.USR ?? '',
    closed_by: row.CLOSE_USR ?? '',
    party: row.PARTY ?? '',
    remark: row.REMARKS ?? '',
    allocate_to: row.ALLOCATE_TO ?? '',
    followup_usr: row.FOLLOWUP_USER ?? '',
    calltype: row.CURRENTCALL_TYPE ?? '',
    comp_seq: prefixOf(complaint_no),
    comp_blno: row.COMPLAINT_BLNO ?? 0,
    complaint_no,
    followdt: shown(row.FOLLOWUPDT || row.FOLLOWDT),
    targetdt: shown(row.TARGET_DT),
    currentHour: hourOf(row.DD || row.FOLLOW_TM || '') ?? hourLabel(new Date()),
  };
}

/** What a new task takes from an open one that was picked in the party's stead. */
export function takenOver(picked: PickedParty) {
  const complaint_no = picked.complaint_no ?? '';
  return {
    calltype: picked.currentcall_type ?? '',
    comp_seq: prefixOf(complaint_no),
    comp_blno: picked.complaint_blno ?? 0,
    complaint_no,
    allocate_to: picked.allocate_to ?? '',
    followup_usr: picked.followup_user ?? '',
    ...(picked.target_dt && { targetdt: displayForm(picked.target_dt) }),
  };
}

/** Who only gets copies of a task may not change it. */
export const isCopied = ({ followup_usr, usr, allocate_to }: TaskForm, user: string): boolean =>
  followup_usr.split(',').includes(user) && user !== usr && user !== allocate_to;

/** Why a task can't be saved as it stands. */
export function refusal({ party, allocate_to, remark, followdt, targetdt }: TaskForm): string | undefined {
  if (!party.trim()) return 'Please select Party.';
  if (!allocate_to) return 'Please select user to allocate task.';
  if (!remark.trim()) return 'Please enter Remark.';
  if (readDate(targetdt) < readDate(followdt)) return 'Target Date must be greater than equal to Follow date.';
  return undefined;
}

/** The saved task for the hours of a day. */
export const savedCell = (task: TaskForm): HourTaskCell => ({
  title: task.party,
  description: task.remark,
  time: task.currentHour,
  allocate: task.allocate_to,
  followup: task.followup_usr,
  tskno: task.complaint_no,
  sno: task.sno,
  blno: String(task.comp_blno),
  usr: task.usr,
  followaction: 'TASK',
  followdt: task.followdt,
  targetdt: task.targetdt,
  unread: '0',
});
