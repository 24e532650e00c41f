import type { UserService } from '../../session/user/user.service';

/** How a report names its users: `asked` in the request, `printed` in the document. */
export interface ReportUser {
  asked: string;
  printed: string;
}

type Caller = Pick<UserService, 'agent_dealer' | 'SUBADMINYN' | 'SUBUSERS' | 'varUsr'>;

const quoted = (name: string): string => `'${name}'`;
const roleOf = ({ agent_dealer, SUBADMINYN }: Caller): 'ADMIN' | 'SUBADMIN' | 'USER' =>
  agent_dealer === 'ADMIN' ? 'ADMIN' : SUBADMINYN === 'Y' ? 'SUBADMIN' : 'USER';

/** For the general report, which covers all users whom the caller may see, even if one of them is chosen. */
export function generalUser(caller: Caller): ReportUser {
  const own = caller.varUsr;
  return {
    ADMIN: { asked: 'ALL', printed: 'ALL' },
    SUBADMIN: { asked: own, printed: 'SUBADMIN' },
    USER: { asked: own, printed: own },
  }[roleOf(caller)];
}

/** For the other reports, which cover the chosen user, or else all users whom the caller may see. */
export function chosenUser(caller: Caller, chosen: string): ReportUser {
  const own = quoted(caller.varUsr);
  const team = `${own},${caller.SUBUSERS}`;
  return {
    ADMIN: { asked: chosen ? quoted(chosen) : 'ALL', printed: chosen || 'ALL' },
    SUBADMIN: { asked: chosen ? quoted(chosen) : team, printed: 'SUBADMIN' },
    USER: { asked: own, printed: own },
  }[roleOf(caller)];
}

/** For the day-end reports, which have the same names in capitals, in the document, too. */
export function dayEndUser(caller: Caller, chosen: string): ReportUser {
  const asked = chosenUser(caller, chosen).asked.toUpperCase();
  return { asked, printed: asked };
}

export const shownUser = (caller: Caller, chosen: string): string =>
  roleOf(caller) === 'USER' ? caller.varUsr : chosen || 'ALL';
