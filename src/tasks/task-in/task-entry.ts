import { getFormatDt, readDate } from '../../platform/dates';
import { today } from '../../platform/today';
import { GentblRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { Refusal } from '../../shared/form/refuse';
import { TaskToSave } from '../task-body';
import { details } from '../task-notices';
import { applyType } from '../task-type';
import { NumberedType } from '../../shared/task/task-number';

function tomorrow(): string {
  const day = readDate(today());
  day.setDate(day.getDate() + 1);
  return getFormatDt(day);
}

/** The fields that the user fills in. The task's type and number come from `typeOf`. */
export interface TaskEntry extends Omit<TaskToSave, keyof NumberedType | 'lat' | 'long'> {
  prodpitch: string;
  /** The description of the party's open task. */
  party_remark: string;
  rect_type: string;
  rect_start_no: string;
  rect_no: string;
  paymt: string;
  amt: string;
  /** The photo as a data URL, or empty. */
  webcamImage: string;
}

/** The default dates of a new task. */
export const newDays = () => ({ followdt: today(), targetdt: tomorrow() });

export const emptyEntry = (): TaskEntry => ({
  party: '',
  remark: '',
  allocate_to: '',
  followup_usr: '',
  prodpitch: '',
  party_remark: '',
  rect_type: '',
  rect_start_no: '',
  rect_no: '',
  paymt: 'CASH',
  amt: '',
  webcamImage: '',
  ...newDays(),
});

/** The sources that a task's type can come from. */
export interface TypeSources {
  /** The user's own choice */
  picked?: GentblRow;
  /** The open task that the entry continues */
  open?: NumberedType;
  /** The only type that this user may use */
  fixed?: string;
  /** All types */
  rows: GentblRow[];
}

const numberedEditions = ['COMPLAINT', 'MARKETING', 'TASK'];

/**
 * Determines the type and number of the task. `picked` has priority, then `open`, `fixed` and the first of `rows`, no
 * matter in which order they were loaded.
 */
export function typeOf({ picked, open, fixed, rows }: TypeSources, { app_type, varUsr }: UserService): NumberedType {
  if (open && !picked) return open;
  const row = picked ?? (fixed ? (rows.find(({ NAME }) => NAME === fixed) ?? { NAME: fixed }) : rows[0]);
  return applyType(numberedEditions.includes(app_type) ? { ...row } : { NAME: row?.NAME }, varUsr);
}

/** The first reason why the task can't be saved: the field and its message. */
export function refusal(
  { party, allocate_to, remark }: TaskEntry,
  calltype: string,
  action: string,
): Refusal | undefined {
  if (!party.trim()) return ['party', 'Please select Party.'];
  if (!allocate_to) return ['allocate_to', 'Please select user to allocate task.'];
  if (!calltype && action !== 'ATTENDANCE') return ['calltype', 'Please enter Call Type.'];
  return remark.trim() ? undefined : ['remark', 'Please enter Remark.'];
}

/** The notification about a saved task, for the task's users. */
export function entryNews(task: TaskEntry & { complaint_no: string }, { tele_compname, varUsr }: UserService): string {
  const { party, party_remark, remark, complaint_no } = task;
  const who = details(task, '\n ');
  const company = tele_compname ? `[${tele_compname}]` : '';
  return party_remark
    ? `${company} \nTask No : ${complaint_no}\n ${who}\n Task : ${party_remark}\n Party : ${party}\n${varUsr} : ${remark}`
    : `${company} \nNew Task has been assigned by ${varUsr}\n ${who}\n Remark : ${remark}\n Party : ${party}`;
}
