import type { AnyRow, PartyRow, VisitRow } from '../../src/session/rows';
import { Call, Scripts } from '../call';
import { listedParties } from '../party-table';

/** Whether a task is open, and the user gave it, works on it or is copied. Administrators are concerned by all. */
function isOpenFor({ user }: Call, { FOLLOWACTION, USR, ALLOCATE_TO, FOLLOWUP_USER }: VisitRow): boolean {
  const own = [USR, ALLOCATE_TO, ...(FOLLOWUP_USER ?? '').split(',')].includes(user.USR);
  return FOLLOWACTION !== 'CLOSE' && (own || user.agent_dealer === 'ADMIN');
}

/** The party's row with the columns of one of its tasks. */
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

/** A row for each open task of a party, or one for a party without any. */
function partiesWithTasks(call: Call): PartyRow[] {
  const tasks = call.company.visits.filter(row => isOpenFor(call, row));
  const listed = new Set(listedParties(call));
  return call.parties.flatMap(party => {
    const own = tasks.filter(({ PARTY }) => PARTY === party.PARTY);
    if (own.length) return own.map(task => withTask(party, task));
    return listed.has(party) ? [party] : [];
  });
}

const detailColumns = (details: AnyRow = {}): PartyRow =>
  Object.fromEntries(Object.entries(details).map(([name, value]) => [`C${name}`, value]));

/** The row of a complaint with its party, closing code and details. */
const complaintRow = (party: PartyRow, task: VisitRow): PartyRow => ({
  ...withTask(party, task),
  ...detailColumns(task.COMP_DETAIL?.[0]),
  PARTY: task.PARTY,
  PHONE: task.PHONE || party.PHONE,
  // "TASK" means that nothing has been done about the complaint yet.
  FOLLOWACTION: task.FOLLOWACTION === 'TASK' ? '' : task.FOLLOWACTION,
  USR: task.USR,
});

/** The open work that is allocated to the user: a row for each complaint or, in projects, for each milestone. */
function allocatedWork(call: Call): PartyRow[] {
  const { company, user } = call;
  const parties = new Map(call.parties.map(party => [party.PARTY, party]));
  const milestones = new Map(company.milestones.map(held => [held.COMPLAINT_NO, held]));
  const types = company.settings.filter(({ TYPE }) => TYPE === 'CURRENT CALL TYPE');
  return company.visits
    .filter(({ COMPLAINT_NO: number, PARTY, ALLOCATE_TO, FOLLOWACTION }) => {
      const isWork = company.edition === 'PROJECT' ? milestones.has(number ?? '') : !!number;
      return isWork && parties.has(PARTY) && ALLOCATE_TO === user.USR && FOLLOWACTION !== 'CLOSE';
    })
    .map(task => {
      const party = parties.get(task.PARTY) ?? {};
      const milestone = milestones.get(task.COMPLAINT_NO ?? '');
      const type = types.find(({ NAME }) => NAME === task.CURRENTCALL_TYPE);
      return {
        ...complaintRow(party, task),
        ...(milestone
          ? { CURRENTCALL_TYPE: party.GSTIN, AREA: party.TERRITORY, REMARKS: milestone.REMARKS }
          : { OTHREG: type?.OTHREG, PREREG: type?.PREREG }),
      };
    });
}

export const complaintPartyScripts: Scripts = {
  'devparty_complaint.php': call => ({
    data: ['COMPLAINT', 'PROJECT'].includes(call.company.edition) ? allocatedWork(call) : partiesWithTasks(call),
  }),
};
