import type { VisitRow } from '../../src/session/rows';
import { Call } from '../call';
import { leadsOthers } from './admin-team';
import { isSeen } from './analysis-rows';

/** A task that the caller made or works on; an administrator works on all of them. */
export function ownTask({ company, user }: Call, sno: VisitRow['SNO']): VisitRow | undefined {
  const row = company.visits.find(({ SNO }) => SNO === sno);
  const own = user.agent_dealer === 'ADMIN' || [row?.USR, row?.ALLOCATE_TO].includes(user.USR);
  return own ? row : undefined;
}

/** A row that the caller or his team made or was given: who leads others moves and opens their work, too. */
export function teamTask(call: Call, sno: VisitRow['SNO']): VisitRow | undefined {
  const row = call.company.visits.find(({ SNO }) => SNO === sno);
  return [row?.USR, row?.ALLOCATE_TO].some(isSeen(call)) ? row : undefined;
}

/** The row of an old visit would bring its day and its kilometres along. */
export const notADay = 'Please mark the working day or a leave by itself.';

/** Administrators and team leaders leave an instruction where others remark. */
export const mayInstruct = ({ company, user }: Call): boolean => leadsOthers(company, user);
