import { VisitRow } from '../../../session/rows';

/** A column of dates, numbers of days or ratings. */
export interface TaskColumn {
  /** The upper heading, which adjacent columns can share. */
  group: string;
  heading?: string;
  show: keyof VisitRow;
  tone?: 'good' | 'late';
  /** The background colour that a date shares with its columns of days. */
  ground?: 'target' | 'then';
  /** Identifies a sortable column. The others have none. */
  id?: string;
}

const target = (date: keyof VisitRow): TaskColumn[] => [
  { group: 'Target', heading: 'Date', show: date, ground: 'target' },
  { group: 'Days', heading: 'Pending', show: 'T_PENDING_DAYS', tone: 'good', ground: 'target', id: 'T_PENDING_P' },
  { group: 'Days', heading: 'Over', show: 'T_OVER_DAYS', tone: 'late', ground: 'target', id: 'T_OVER_P' },
];
const over: TaskColumn = {
  group: 'Days',
  heading: 'Over',
  show: 'F_OVER_DAYS',
  tone: 'late',
  ground: 'then',
  id: 'F_OVER_P',
};
const followUp = (date: keyof VisitRow): TaskColumn[] => [
  { group: 'Followup', heading: 'Date', show: date, ground: 'then' },
  { group: 'Days', heading: 'Pending', show: 'F_PENDING_DAYS', tone: 'good', ground: 'then', id: 'F_PENDING_P' },
  over,
];

export const openColumns = [...target('TARGET_DT'), ...followUp('FOLLOWDT')];
export const closedColumns: TaskColumn[] = [
  ...target('TARGET_DT'),
  { group: 'Closed', heading: 'Date', show: 'CLOSE_DT', ground: 'then' },
  over,
  { group: 'Days', heading: 'Ratings', show: 'RATING', tone: 'good', ground: 'then', id: 'RATING' },
];

const pendency = [...target('SHOW_TARGETDT'), ...followUp('SHOW_FOLLOWUPDT')];
const targetDate: TaskColumn = { group: 'Target Date', show: 'TARGET_DT' };
const withFollowUp: TaskColumn[] = [targetDate, { group: 'Followup Date', show: 'FOLLOWUPDT' }];

/** The columns for the tasks behind a count of the task dashboard, by the code of the count. */
export const countColumns: Record<string, TaskColumn[] | undefined> = {
  P: pendency,
  PO: pendency,
  PW: pendency,
  N: withFollowUp,
  C: [targetDate, { group: 'Closed Date', show: 'CLOSE_DT' }],
  NW: withFollowUp,
};

/** The name of the date to which a column of days belongs, e.g. "Target" */
export const whatOf = (columns: TaskColumn[], column: TaskColumn): string =>
  columns.findLast(({ heading }, place) => heading === 'Date' && place < columns.indexOf(column))?.group ?? '';

/** The upper headings, each with the number of columns that it spans. */
export function headGroups(columns: TaskColumn[]): { name: string; span: number }[] {
  const groups: { name: string; span: number }[] = [];
  for (const { group } of columns) {
    const last = groups.at(-1);
    if (last?.name === group) last.span++;
    else groups.push({ name: group, span: 1 });
  }
  return groups;
}
