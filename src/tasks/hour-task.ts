import { generateHours } from '../platform/dates';
import { VisitRow } from '../session/rows';
import { HourTaskCell } from '../shared/task/task-list';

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
} as const satisfies Record<keyof HourTaskCell, keyof VisitRow>;

const entries = Object.entries(columns) as [keyof HourTaskCell, keyof VisitRow][];

export type TaskMode = 'MY TASK' | 'MY ALLOCATIONS' | 'MY CC';

export const hourTask = (row: VisitRow): HourTaskCell => ({
  ...(Object.fromEntries(entries.map(([key, column]) => [key, row[column] ?? ''])) as HourTaskCell),
  unread: String(row.UNREAD || 0),
});

export const taskRow = (cell: HourTaskCell): VisitRow =>
  Object.fromEntries(entries.map(([key, column]) => [column, cell[key]]));

/**
 * The line below a task's text: its party and, on wide screens, the other person. In "MY TASK" that is the creator,
 * otherwise the assignee.
 */
export function aboutTask(party: string, [by, to]: [by: string, to: string], mode: TaskMode, wide: boolean): string {
  const who = mode === 'MY TASK' ? by && `By ${by}` : to && `To ${to}`;
  return [party, wide && who].filter(Boolean).join(' · ');
}

/**
 * Groups the day's tasks by the label of their hour. Drops duplicates, which the server may send, and rows without an
 * hour.
 */
export function tasksByHour(rows: VisitRow[]): Record<string, HourTaskCell[]> {
  const hours = new Map(generateHours().map(label => [label, new Map<string, HourTaskCell>()]));
  for (const cell of rows.map(hourTask)) {
    const hour = hours.get(cell.time);
    if (!hour?.has(String(cell.sno))) hour?.set(String(cell.sno), cell);
  }
  return Object.fromEntries([...hours].map(([label, cells]) => [label, [...cells.values()]]));
}
