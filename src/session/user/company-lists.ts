import { map, Observable } from 'rxjs';
import { pairs } from '../../platform/form';
import { GentblRow, StatusReply, UserListRow } from '../rows';
import type { UserReports } from './reports';

interface MailAddress {
  USR: string;
  EMAIL: string;
}

/** What the device keeps of a company, for the task form and for notices. */
export interface CompanyLists {
  Task_calltype: GentblRow;
  Task_Telegrams: GentblRow;
  Task_Emails: MailAddress;
  userList: UserListRow;
}

/** Whether a message can reach a user. Whose account is closed gets none. */
const isReachable = ({ ACTIVEYN, EXPTYP, TELE_ID, PHONE }: UserListRow): boolean =>
  ACTIVEYN !== 'N' && Boolean((EXPTYP?.includes('T') && TELE_ID) || (EXPTYP?.includes('W') && PHONE));

/** How each list is asked for; an answer without rows leaves what is stored. */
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
