import { AnyRow } from '../../../session/rows';
import { ProjectStatusGroup } from '../../../session/rows/complaints';

/** The smallest and the largest number that the rows hold in a column; nothing when none holds one. */
export function daySpan(rows: AnyRow[], column: string): { min?: number; max?: number } {
  const days = rows
    .map(row => row[column])
    .filter(value => value != null && value !== '')
    .map(Number)
    .filter(Number.isFinite)
    .sort((a, b) => a - b);
  return { min: days[0], max: days.at(-1) };
}

/** How many days a project's task can be past its target or short of it. Nothing when no task is. */
export function mostDays(groups: Pick<ProjectStatusGroup, 'DATA'>[], overdue: boolean): number | undefined {
  const rows = groups.flatMap(({ DATA }) => DATA ?? []);
  const { min = 0, max = 0 } = daySpan(rows, 'DAYS');
  const most = overdue ? -min : max;
  return most > 0 ? most : undefined;
}
