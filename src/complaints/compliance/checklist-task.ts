import { ComplianceRecord, ComplianceRow } from '../../session/rows/complaints';
import { Refusal } from '../../shared/form/refuse';

/** The form's values for a task of a checklist. */
export type ChecklistTask = Record<'day' | 'lname' | 'tname' | 'usr' | 'equipment' | 'shift', string> & {
  orderby: string | number | null;
};

export const emptyTask = (): ChecklistTask => ({
  day: '',
  lname: '',
  tname: '',
  usr: '',
  equipment: '',
  shift: '',
  orderby: '',
});

export const taskOf = (row: ComplianceRow): ChecklistTask => ({
  day: row.ENTDAY ?? '',
  lname: row.BEATNM ?? '',
  tname: row.PARTYNM ?? '',
  usr: row.USERNM ?? '',
  equipment: row.EQUIPMENT ?? '',
  shift: row.SHIFT ?? '',
  orderby: row.ORDER_BY ?? '',
});

const needed: [field: keyof ChecklistTask, reason: string][] = [
  ['day', 'Please select day'],
  ['lname', 'Please Enter List Name'],
  ['tname', 'Please Select Task Name'],
  ['usr', 'Please Select User'],
  ['equipment', 'Please Enter Equipment and Material Used'],
  ['shift', 'Please Select Shift.'],
  ['orderby', 'Please Select Order by'],
];

/** The first value that is missing, and what the user is told. */
export const refusal = (task: ChecklistTask): Refusal | undefined =>
  needed.find(([field]) => !String(task[field] ?? '').trim());

/** The task as it is sent, with its keys in a fixed order. Only a task that exists already has a number. */
export const recordOf = (task: ChecklistTask, entusr: string, sno = ''): ComplianceRecord => ({
  tname: task.tname,
  lname: task.lname,
  day: task.day,
  usr: task.usr,
  orderby: String(task.orderby ?? ''),
  entusr,
  equipment: task.equipment,
  shift: task.shift,
  ...(sno && { sno }),
});
