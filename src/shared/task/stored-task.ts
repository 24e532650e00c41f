import { hourOf, isDate, readDate } from '../../platform/dates';
import { pairs } from '../../platform/form';
import { today } from '../../platform/today';
import { VisitRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { answerOf } from '../request/answer';

/** The number of days left until a day, or since it has passed. */
function daysTo(day?: string | null): { left?: string; over?: string } {
  if (!isDate(day)) return {};
  const days = Math.round((readDate(day).getTime() - readDate(today()).getTime()) / 86_400_000);
  return days < 0 ? { over: String(-days) } : { left: String(days) };
}

/** Copies a stored task's columns to all the names that lists use for them, and adds the days that lists count. */
function underAllNames(task: VisitRow): VisitRow {
  const [target, follow] = [daysTo(task.TARGET_DT), daysTo(task.FOLLOWDT)];
  return {
    ...task,
    FOLLOWUPACTION: task.FOLLOWACTION,
    FOLLOWUPDT: task.FOLLOWDT,
    SHOW_FOLLOWUPDT: task.FOLLOWDT,
    SHOW_TARGETDT: task.TARGET_DT,
    DD: hourOf(task.FOLLOW_TM ?? ''),
    T_PENDING_DAYS: target.left,
    T_OVER_DAYS: target.over,
    F_PENDING_DAYS: follow.left,
    F_OVER_DAYS: follow.over,
  };
}

/** The users who get copies of a task, as shown on screen. The server ends their list with a comma. */
export const copiedUsers = ({ FOLLOWUP_USER }: VisitRow): string =>
  (FOLLOWUP_USER ?? '').split(',').filter(Boolean).join(', ');

/**
 * Loads the task as it is stored now. The list is empty if the task is gone or no longer the user's; undefined after a
 * failure.
 */
export async function storedTask(
  user: UserService,
  { SNO: sno = '', COMPLAINT_NO: complaint_no = '' }: VisitRow,
  again?: () => unknown,
): Promise<VisitRow[] | undefined> {
  const request = user.p_getvisitbysno(pairs({ sno, complaint_no, type: user.app_type }));
  return (await answerOf(user, request, again))?.map(underAllNames);
}

/**
 * Updates a list's row after a save, without reloading the list. Returns false if the task is gone. Lists that show
 * copies of their rows pass their own `again`.
 */
export async function renewTask(
  user: UserService,
  row: VisitRow,
  again: () => unknown = () => renewTask(user, row),
): Promise<boolean> {
  const rows = await storedTask(user, row, again);
  Object.assign(row, rows?.[0]);
  return rows?.length !== 0;
}
