import {
  displayForm,
  generateHours,
  hourLabel,
  hourOf,
  inputDate,
  isDate,
  labelTime,
  readDate,
} from '../../platform/dates';
import { VisitRow } from '../../session/rows';
import { Refusal } from '../../shared/form/refuse';
import { HourTaskCell, TaskList } from '../../shared/task/task-list';
import { TaskToSave } from '../task-body';
import { NumberedType, prefixOf } from '../../shared/task/task-number';

/** The task as the user edits it. Its dates are in display format. */
export interface TaskForm extends NumberedType, TaskToSave {
  task_status: 'NEW' | 'OLD';
  follow_action: string;
  sno: string;
  usr: string;
  closed_by: string;
  currentHour: string;
}

/** The hour of a new task: the chosen one or, if none was chosen or it has already begun today, the next full hour. */
export function hourOfNewTask(chosen: string, day: Date, now = new Date()): string {
  const hours = generateHours();
  const isToday = inputDate(day) === inputDate(now);
  return hours.indexOf(chosen) > (isToday ? now.getHours() : -1) ? chosen : hours[(now.getHours() + 1) % 24];
}

/** The time that a save sends. If the hour is unchanged, the stored time is kept with its minutes. */
export function timeOf({ currentHour }: TaskForm, row?: VisitRow): string {
  const held = labelTime(row?.FOLLOW_TM ?? '');
  return held && hourOf(held) === currentHour ? held : labelTime(currentHour);
}

export function newTask({ currentHour = '' }: TaskList, day: Date, user: string, now = new Date()): TaskForm {
  const hour = hourOfNewTask(currentHour, day, now);
  // After 11 PM the next full hour is tomorrow's first.
  const isLast = now.getHours() === 23 && inputDate(day) === inputDate(now);
  const date = displayForm(isLast ? new Date(day.getFullYear(), day.getMonth(), day.getDate() + 1) : day);
  return {
    task_status: 'NEW',
    follow_action: 'TASK',
    sno: '',
    usr: user,
    closed_by: '',
    party: '',
    remark: '',
    allocate_to: '',
    followup_usr: '',
    calltype: '',
    comp_seq: '',
    comp_blno: 0,
    complaint_no: '',
    followdt: date,
    targetdt: date,
    currentHour: hour,
  };
}

export function existingTask(row: VisitRow, day = new Date()): TaskForm {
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
    followup_usr: (row.FOLLOWUP_USER ?? '').replace(/,$/, ''),
    calltype: row.CURRENTCALL_TYPE ?? '',
    comp_seq: prefixOf(complaint_no),
    comp_blno: row.COMPLAINT_BLNO ?? 0,
    complaint_no,
    followdt: displayForm([row.FOLLOWUPDT, row.FOLLOWDT].find(isDate) ?? day),
    // Complaints and follow-ups may have no target date.
    targetdt: isDate(row.TARGET_DT) ? displayForm(row.TARGET_DT) : '',
    currentHour: hourOf(row.DD || row.FOLLOW_TM || '') ?? hourLabel(new Date()),
  };
}

/** Whether the user is only in copy of the task, and so may not change it. */
export const isCopied = ({ followup_usr, usr, allocate_to }: TaskForm, user: string): boolean =>
  followup_usr.split(',').includes(user) && user !== usr && user !== allocate_to;

/** The first reason why the task can't be saved: the field and its message. */
export function refusal({ party, allocate_to, remark, followdt, targetdt }: TaskForm): Refusal | undefined {
  if (!party.trim()) return ['party', 'Please select Party.'];
  if (!allocate_to) return ['allocate_to', 'Please select user to allocate task.'];
  if (!remark.trim()) return ['remark', 'Please enter Remark.'];
  if (targetdt && readDate(targetdt) < readDate(followdt)) {
    return ['targetdt', 'Target Date must be greater than equal to Follow date.'];
  }
  return undefined;
}

/** The saved task as an entry of the day view. */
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
