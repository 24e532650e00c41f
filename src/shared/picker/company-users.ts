import { Observable } from 'rxjs';
import { pairs } from '../../platform/form';
import { StatusReply, UserListRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';

/** Everybody who works for the company, as pickers and lists of people show them. */
export const companyUsers = (user: UserService): Observable<StatusReply & { DATA?: UserListRow[] }> =>
  user.subadmin(pairs({ type: 'VIEW', company: user.varCompany }));

/** Whether somebody may be given work: nobody hears of it where the account is closed. */
export const mayGetWork = ({ ACTIVEYN }: UserListRow): boolean => ACTIVEYN !== 'N';
