import type { VisitRow } from '../../src/session/rows';
import { Call } from '../call';
import { leadsOthers } from './admin-team';
import { isSeen } from './analysis-rows';

/** Finds a task that the user gave or works on. Administrators may use all tasks. */
export function ownTask({ company, user }: Call, sno: VisitRow['SNO']): VisitRow | undefined {
  const row = company.visits.find(({ SNO }) => SNO === sno);
  const own = user.agent_dealer === 'ADMIN' || [row?.USR, row?.ALLOCATE_TO].includes(user.USR);
  return own ? row : undefined;
}

/** Finds a task that the user or their team gave or works on, since leaders also move and reopen their team's work. */
export function teamTask(call: Call, sno: VisitRow['SNO']): VisitRow | undefined {
  const row = call.company.visits.find(({ SNO }) => SNO === sno);
  return [row?.USR, row?.ALLOCATE_TO].some(isSeen(call)) ? row : undefined;
}

/** Refuses to turn an existing row into a working day or a leave: its old date and kilometres would count for that. */
export const notADay = 'Please mark the working day or a leave by itself.';

/** Whether the user may write instructions. Only administrators and team leaders may, all others write remarks. */
export const mayInstruct = ({ company, user }: Call): boolean => leadsOthers(company, user);
