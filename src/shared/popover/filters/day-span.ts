import { AnyRow } from '../../../session/rows';
import { ProjectStatusGroup } from '../../../session/rows/complaints';

/** The smallest and largest number in a column, both undefined if it has none. */
export function daySpan(rows: AnyRow[], column: string): { min?: number; max?: number } {
  const days = rows
    .map(row => row[column])
    .filter(value => value != null && value !== '')
    .map(Number)
    .filter(Number.isFinite)
    .sort((a, b) => a - b);
  return { min: days[0], max: days.at(-1) };
}

/**
 * The most days by which a task of the project is overdue, or has left until its target. Undefined if there is no such
 * task.
 */
export function mostDays(groups: Pick<ProjectStatusGroup, 'DATA'>[], overdue: boolean): number | undefined {
  const rows = groups.flatMap(({ DATA }) => DATA ?? []);
  const { min = 0, max = 0 } = daySpan(rows, 'DAYS');
  const most = overdue ? -min : max;
  return most > 0 ? most : undefined;
}
