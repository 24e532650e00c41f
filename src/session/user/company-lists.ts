import { map, Observable } from 'rxjs';
import { pairs } from '../../platform/form';
import { GentblRow, StatusReply, UserListRow } from '../rows';
import type { UserReports } from './reports';

interface MailAddress {
  USR: string;
  EMAIL: string;
}

/** The lists of a company that are stored on the device, for the task form and for notices. */
export interface CompanyLists {
  Task_calltype: GentblRow;
  Task_Telegrams: GentblRow;
  Task_Emails: MailAddress;
  userList: UserListRow;
}

/** Whether a messenger can reach the user. Users with a closed account get no messages. */
const isReachable = ({ ACTIVEYN, EXPTYP, TELE_ID, PHONE }: UserListRow): boolean =>
  ACTIVEYN !== 'N' && Boolean((EXPTYP?.includes('T') && TELE_ID) || (EXPTYP?.includes('W') && PHONE));

/** The request for each list. If the response has no rows, the stored list stays. */
export const askForList: {
  [Key in keyof CompanyLists]: (user: UserReports) => Observable<CompanyLists[Key][] | undefined>;
} = {
  Task_calltype: user => user.get_Gentvlvstlist().pipe(map(({ CURRENT_CALL_TYPE }) => CURRENT_CALL_TYPE)),
  Task_Telegrams: user => user.gettelegram('TELEGRAM CHATID').pipe(map(lists => lists['TASK TELEGRAM'])),
  userList: user =>
    user
      .subadmin(pairs({ company: user.varCompany, type: 'VIEW' }))
      .pipe(map(({ STATUS, DATA }) => (STATUS === 'success' ? DATA?.filter(isReachable) : undefined))),
  Task_Emails: user =>
    user.p_service<StatusReply & { IDS?: MailAddress[] }>('getEmail.php').pipe(
      map(({ STATUS, MESSAGE, IDS }) => {
        if (STATUS !== 'SUCCESS') user.showtoast(MESSAGE ?? 'Error While fetching Emails');
        return STATUS === 'SUCCESS' ? IDS : undefined;
      }),
    ),
};
