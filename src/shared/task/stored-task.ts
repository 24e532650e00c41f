import { hourOf } from '../../platform/dates';
import { pairs } from '../../platform/form';
import { VisitRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { answerOf } from '../request/answer';

/** The columns of a stored task under every name that the lists have for them. */
export const underAllNames = (task: VisitRow): VisitRow => ({
  ...task,
  FOLLOWUPACTION: task.FOLLOWACTION,
  FOLLOWUPDT: task.FOLLOWDT,
  SHOW_FOLLOWUPDT: task.FOLLOWDT,
  SHOW_TARGETDT: task.TARGET_DT,
  DD: hourOf(task.FOLLOW_TM ?? ''),
});

/** The task as it is stored now. Empty where it is gone or no longer the user's; nothing where nobody answered. */
export async function storedTask(
  user: UserService,
  { SNO: sno = '', COMPLAINT_NO: complaint_no = '' }: VisitRow,
  again?: () => unknown,
): Promise<VisitRow[] | undefined> {
  const request = user.p_getvisitbysno(pairs({ sno, complaint_no, type: user.app_type }));
  return (await answerOf(user, request, again))?.map(underAllNames);
}

/** After a save: the row of a list that isn't loaded anew says what is stored. False where the task is gone from it. */
export async function renewTask(user: UserService, row: VisitRow): Promise<boolean> {
  const rows = await storedTask(user, row, () => renewTask(user, row));
  Object.assign(row, rows?.[0]);
  return rows?.length !== 0;
}
