import type { UserService } from '../../session/user/user.service';

/** How a report names its users: in the request, on paper, and for the report page. */
export interface ReportUser {
  asked: string;
  printed: string;
}

type Caller = Pick<UserService, 'agent_dealer' | 'SUBADMINYN' | 'SUBUSERS' | 'varUsr'>;

const quoted = (name: string): string => `'${name}'`;
const roleOf = ({ agent_dealer, SUBADMINYN }: Caller): 'ADMIN' | 'SUBADMIN' | 'USER' =>
  agent_dealer === 'ADMIN' ? 'ADMIN' : SUBADMINYN === 'Y' ? 'SUBADMIN' : 'USER';

/** The general report covers everybody whom the caller sees, whoever is chosen. */
export function generalUser(caller: Caller): ReportUser {
  const own = caller.varUsr;
  return {
    ADMIN: { asked: 'ALL', printed: 'ALL' },
    SUBADMIN: { asked: own, printed: 'SUBADMIN' },
    USER: { asked: own, printed: own },
  }[roleOf(caller)];
}

/** The others cover the chosen user, or everybody whom the caller sees. */
export function chosenUser(caller: Caller, chosen: string): ReportUser {
  const own = quoted(caller.varUsr);
  const team = `${own},${caller.SUBUSERS}`;
  return {
    ADMIN: { asked: chosen ? quoted(chosen) : 'ALL', printed: chosen || 'ALL' },
    SUBADMIN: { asked: chosen ? quoted(chosen) : team, printed: 'SUBADMIN' },
    USER: { asked: own, printed: own },
  }[roleOf(caller)];
}

/** The day-end reports write the same users in capitals, on paper too. */
export function dayEndUser(caller: Caller, chosen: string): ReportUser {
  const asked = chosenUser(caller, chosen).asked.toUpperCase();
  return { asked, printed: asked };
}

export const shownUser = (caller: Caller, chosen: string): string =>
  roleOf(caller) === 'USER' ? caller.varUsr : chosen || 'ALL';
