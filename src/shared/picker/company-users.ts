import { Observable } from 'rxjs';
import { pairs } from '../../platform/form';
import { StatusReply, UserListRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';

/** All users of the company, for pickers and lists of people. */
export const companyUsers = (user: UserService): Observable<StatusReply & { DATA?: UserListRow[] }> =>
  user.subadmin(pairs({ type: 'VIEW', company: user.varCompany }));

/** Whether the user can be given work. Users whose account is closed would never see it. */
export const mayGetWork = ({ ACTIVEYN }: UserListRow): boolean => ACTIVEYN !== 'N';
