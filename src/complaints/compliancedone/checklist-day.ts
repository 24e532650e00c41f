import { getday, s_dtformat_sim } from '../../platform/dates';
import { ComplianceRow } from '../../session/rows/complaints';

/** The date of a weekday in the current week, which begins on Sunday, such as "05-JAN-26"; "" for any other text. */
export function dateOf(entday: string | null | undefined, now = new Date()): string {
  const week = Array.from(
    { length: 7 },
    (_, i) => new Date(now.getFullYear(), now.getMonth(), now.getDate() - now.getDay() + i),
  );
  const day = week.find(date => getday(date) === entday);
  return day ? s_dtformat_sim(day) : '';
}

/** The checklist that is due today, unless there are several. */
export function dueToday(lists: ComplianceRow[], now = new Date()): ComplianceRow | undefined {
  const due = lists.filter(({ ENTDAY }) => ENTDAY === getday(now));
  return due.length === 1 ? due[0] : undefined;
}

/** The percentage of tasks that are done, with up to two decimals. */
export const percentDone = (tasks: ComplianceRow[]): number => {
  const done = tasks.filter(({ DONE_YN }) => DONE_YN === 'Y').length;
  return tasks.length ? Math.round((10_000 * done) / tasks.length) / 100 : 0;
};
