import type { PartyRow, VisitRow } from '../../src/session/rows';
import { Call, Scripts } from '../call';
import { followupEntryScripts } from './followup-entry';
import { partyAreaScripts } from './party-areas';
import { partySaveScripts } from './party-saves';

/** Whether a task is open and concerns the caller; an administrator is concerned by all. */
function isOpenFor({ user }: Call, { FOLLOWACTION, USR, ALLOCATE_TO, FOLLOWUP_USER }: VisitRow): boolean {
  const own = [USR, ALLOCATE_TO, ...(FOLLOWUP_USER ?? '').split(',')].includes(user.USR);
  return FOLLOWACTION !== 'CLOSE' && (own || user.agent_dealer === 'ADMIN');
}

/** The party as the row of one of its tasks. */
const withTask = (party: PartyRow, task: VisitRow): PartyRow => ({
  ...party,
  COMPLAINT_NO: task.COMPLAINT_NO,
  COMPLAINT_BLNO: task.COMPLAINT_BLNO,
  CUST_COMPLAINT_NO: task.CUST_COMPLAINT_NO,
  ALLOCATE_TO: task.ALLOCATE_TO,
  CURRENTCALL_TYPE: task.CURRENTCALL_TYPE,
  FOLLOWUP_USER: task.FOLLOWUP_USER,
  TARGET_DT: task.TARGET_DT,
  FOLLOWACTION: task.FOLLOWACTION,
  OTP: task.OTP,
  REMARKS: task.REMARKS,
});

export const partyScripts: Scripts = {
  ...partySaveScripts,
  ...partyAreaScripts,
  ...followupEntryScripts,

  /** Each party once for every open task, and once when it has none. */
  'devparty_complaint.php': call => {
    const tasks = call.company.visits.filter(row => isOpenFor(call, row));
    const rows = call.parties.flatMap(party => {
      const own = tasks.filter(({ PARTY }) => PARTY === party.PARTY);
      return own.length ? own.map(task => withTask(party, task)) : [party];
    });
    return { data: rows };
  },
};
