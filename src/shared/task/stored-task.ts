import { hourOf, isDate, readDate } from '../../platform/dates';
import { pairs } from '../../platform/form';
import { today } from '../../platform/today';
import { VisitRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { answerOf } from '../request/answer';

/** How long there is until a day, or how long it has been missed by. */
function daysTo(day?: string | null): { left?: string; over?: string } {
  if (!isDate(day)) return {};
  const days = Math.round((readDate(day).getTime() - readDate(today()).getTime()) / 86_400_000);
  return days < 0 ? { over: String(-days) } : { left: String(days) };
}

/** The columns of a stored task under every name that the lists have for them, with the days that lists count. */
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

/** Who gets copies of a task, as screens write it: the service ends its list with a comma. */
export const copiedUsers = ({ FOLLOWUP_USER }: VisitRow): string =>
  (FOLLOWUP_USER ?? '').split(',').filter(Boolean).join(', ');

/** The task as it is stored now. Empty where it is gone or no longer the user's; nothing where nobody answered. */
export async function storedTask(
  user: UserService,
  { SNO: sno = '', COMPLAINT_NO: complaint_no = '' }: VisitRow,
  again?: () => unknown,
): Promise<VisitRow[] | undefined> {
  const request = user.p_getvisitbysno(pairs({ sno, complaint_no, type: user.app_type }));
  return (await answerOf(user, request, again))?.map(underAllNames);
}

/**
 * After a save: the row of a list that isn't loaded anew says what is stored. False where the task is gone from it. A list
 * that shows copies of its rows has an `again` of its own.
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
