import { generateHours } from '../platform/dates';
import { VisitRow } from '../session/rows';

const columns = {
  title: 'PARTY',
  description: 'REMARKS',
  time: 'DD',
  allocate: 'ALLOCATE_TO',
  followup: 'FOLLOWUP_USER',
  tskno: 'COMPLAINT_NO',
  sno: 'SNO',
  blno: 'COMPLAINT_BLNO',
  usr: 'USR',
  followaction: 'FOLLOWACTION',
  followdt: 'FOLLOWDT',
  targetdt: 'TARGET_DT',
  unread: 'UNREAD',
} as const satisfies Record<string, keyof VisitRow>;

const entries = Object.entries(columns) as [keyof HourTaskCell, keyof VisitRow][];

/** A task as an hour row of the day holds it, and as the task modal hands it back. */
export type HourTaskCell = Record<keyof typeof columns, string>;

export type TaskMode = 'MY TASK' | 'MY ALLOCATIONS' | 'MY CC';

/** What the task modal is opened with for a new task, and what it closes with once that is saved. */
export interface NewTaskList {
  called_from: 'MAIN_TASK';
  task_status: 'NEW';
  datemon: string;
  hours: string[];
  selectedRow: number;
  currentHour: string;
  /** Empty on the way in, the saved task on the way back. */
  tasks_grid: HourTaskCell | [];
  service_task_grid: VisitRow[];
}

export const hourTask = (row: VisitRow): HourTaskCell => ({
  ...(Object.fromEntries(entries.map(([key, column]) => [key, row[column] ?? ''])) as HourTaskCell),
  unread: row.UNREAD ?? '0',
});

export const taskRow = (cell: HourTaskCell): VisitRow =>
  Object.fromEntries(entries.map(([key, column]) => [column, cell[key]]));

/** The day's tasks by their hour's label. The service may send a task twice; a row without an hour has no place. */
export function tasksByHour(rows: VisitRow[]): Record<string, HourTaskCell[]> {
  const hours = new Map(generateHours().map(label => [label, new Map<string, HourTaskCell>()]));
  for (const cell of rows.map(hourTask)) {
    const hour = hours.get(cell.time);
    if (!hour?.has(String(cell.sno))) hour?.set(String(cell.sno), cell);
  }
  return Object.fromEntries([...hours].map(([label, cells]) => [label, [...cells.values()]]));
}

/** Whether a new task shows in a user's view. */
export function belongsTo(mode: TaskMode, { allocate, followup }: HourTaskCell, user: string): boolean {
  if (mode === 'MY TASK') return allocate === user;
  return mode === 'MY ALLOCATIONS' || followup.split(',').includes(user);
}
