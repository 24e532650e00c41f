import { getDtTmNew, getFormatDt, onlyTime, readDate } from '../../src/platform/dates';
import type { GentblRow, PartyRow, VisitRow } from '../../src/session/rows';
import type {
  CheckProjectRow,
  MilestoneHistoryRow,
  MilestoneRow,
  ProjectSaveReply,
  ProjectStatusGroup,
} from '../../src/session/rows/complaints';
import { Call, changes, Scripts, words } from '../call';
import { findParty } from '../party-table';
import { addEntry, barred, byNumber, earlierEntry, isConcerned, markDay, refused, reply } from './complaint-entries';
import { complianceScripts } from './compliance';
import { takeSerial } from './task-numbers';
import { askedRange, askedUser, tasksOf } from './task-reports';
import { listed } from './tasks';
import { isOfDay } from './visit-table';
import type { Milestone } from '../tables';

const day = 86_400_000;
const is =
  (name: string, type: string) =>
  ({ NAME, CTYPE }: { NAME?: string | null; CTYPE?: string | null }): boolean =>
    NAME === name && CTYPE === type;

/** The milestones that the settings define for the project's type. Those without a type belong to all projects. */
const planned = (call: Call, { TERRITORY }: PartyRow): GentblRow[] =>
  call.settings('CURRENT CALL TYPE').filter(({ PRODISC, YRNREG }) => PRODISC && (YRNREG ?? TERRITORY) === TERRITORY);

function checkProject(call: Call): object {
  const { company, text } = call;
  const project = findParty(call, text('PARTY'));
  if (!project) return { status: 'error', message: 'This project does not exist.' };
  const held = company.milestones.filter(({ PARTY }) => PARTY === project.PARTY);
  if (!held.length) return { status: 'success', detail: [] };
  const detail = planned(call, project).map(({ NAME, PRODISC }): CheckProjectRow => {
    const milestone = held.find(is(PRODISC ?? '', NAME ?? ''));
    return {
      NAME: PRODISC,
      CTYPE: NAME,
      COMPLAINT_NO: milestone?.COMPLAINT_NO,
      ALLOC_DATE: milestone?.ALLOC_DATE,
      TARGET_DATE: milestone && byNumber(call, milestone.COMPLAINT_NO)?.TARGET_DT,
    };
  });
  return { status: 'success', detail };
}

interface SentMilestone {
  NAME?: string;
  PRODISC?: string;
  CALLNO?: string;
  REMARKS?: string;
  TARGET_DT?: string;
  FOLLOWUP_DT?: string;
  FOLLOWUP_ACTION?: string;
  SELECTEDBOOL?: boolean;
}

const isDate = (date?: string): boolean => !date || !isNaN(readDate(date).getTime());

/** Allocates milestones to a user: those that are ticked or, if none is, all that were sent. */
function allocate(call: Call, sent: SentMilestone[]): ProjectSaveReply {
  const { company, text } = call;
  const [project, to] = [findParty(call, text('PARTY')), call.findUser(text('ALLOCATE_TO'))];
  if (!project) return refused('This project does not exist.');
  if (!to) return refused(`There is no user ${text('ALLOCATE_TO')}.`);
  const ticked = sent.filter(({ SELECTEDBOOL }) => SELECTEDBOOL === true);
  const rows = ticked.length ? ticked : sent;
  if (!rows.length || rows.some(row => !row.CALLNO || !row.NAME || !row.PRODISC || !isDate(row.TARGET_DT))) {
    return refused('The milestones could not be read.');
  }
  const heldAs = (row: SentMilestone): Milestone | undefined =>
    company.milestones.find(held => held.PARTY === project.PARTY && is(row.PRODISC ?? '', row.NAME ?? '')(held));
  const taken = rows.find(row => heldAs(row) && !earlierEntry(call, heldAs(row)?.COMPLAINT_NO));
  if (taken) return refused(`${taken.PRODISC} is allocated already. Please choose the project again.`);
  takeBack(call, project, held => !rows.some(row => heldAs(row) === held));
  const proposed = new Set(sent.map(({ CALLNO }) => CALLNO));
  const made = (rows as Required<SentMilestone>[]).map(row => {
    const number = heldAs(row)?.COMPLAINT_NO ?? freeNumber(call, row.CALLNO, proposed);
    return keepMilestone(call, project, { ...row, CALLNO: number }, to.USR);
  });
  const detail = made.map(({ CURRENTCALL_TYPE, REMARKS, COMPLAINT_NO }) => ({
    NAME: CURRENTCALL_TYPE ?? '',
    PRODISC: REMARKS ?? '',
    CALLNO: COMPLAINT_NO ?? '',
  }));
  return { ...saved(made[0]), detail };
}

/** Removes milestones that only the first attempt of this save allocated, unless somebody has begun to work on them. */
function takeBack(call: Call, { PARTY }: PartyRow, isLeftOut: (held: Milestone) => boolean): void {
  const { company } = call;
  for (const held of company.milestones.filter(milestone => milestone.PARTY === PARTY && isLeftOut(milestone))) {
    const isOther = ({ COMPLAINT_NO }: { COMPLAINT_NO?: string | null }): boolean => COMPLAINT_NO !== held.COMPLAINT_NO;
    const isBegun = company.entries.filter(entry => !isOther(entry)).length > 1;
    if (isBegun || !earlierEntry(call, held.COMPLAINT_NO)) continue;
    company.milestones = company.milestones.filter(isOther);
    company.visits = company.visits.filter(isOther);
    company.entries = company.entries.filter(isOther);
  }
}

/**
 * Returns the proposed number of a milestone, or the next free one if it is taken. Devices number milestones by their
 * position in the list, and don't know other projects with the same short name or milestones of other types.
 */
function freeNumber(call: Call, number: string, proposed: Set<string | undefined>): string {
  if (!byNumber(call, number)) return number;
  const [, name, place] = /^(.*?)(\d*)$/.exec(number) ?? [];
  for (let next = Number(place) + 1; ; next++) {
    const free = `${name}${next}`;
    if (!proposed.has(free) && !byNumber(call, free)) return free;
  }
}

/** Creates the task of a milestone, or updates it if the save is repeated. */
function keepMilestone(call: Call, project: PartyRow, sent: Required<SentMilestone>, to: string): VisitRow {
  const { text } = call;
  const row = byNumber(call, sent.CALLNO) ?? newMilestone(call, project, sent);
  const written = {
    PHONE: project.PHONE,
    FOLLOWACTION: sent.FOLLOWUP_ACTION || 'MEETING',
    TARGET_DT: getFormatDt(sent.TARGET_DT || Date.now()),
    ALLOCATE_TO: to,
    LATITUDE: text('LATI'),
    LONGITUDE: text('LNG'),
  };
  call.write<VisitRow>(row, `MILESTONE ${row.COMPLAINT_NO}`, written);
  addEntry(call, row, { REMARKS: sent.PRODISC, ALLOCATE_TO: to, FOLLOWACTION: written.FOLLOWACTION });
  return row;
}

function newMilestone(call: Call, project: PartyRow, sent: Required<SentMilestone>): VisitRow {
  const { company, user } = call;
  const [SNO, now] = [call.next('SNO'), Date.now()];
  const row: VisitRow = {
    SNO,
    MIN_SNO: SNO,
    USR: user.USR,
    DT: getFormatDt(now),
    DTTM: getDtTmNew(now),
    PARTY: project.PARTY,
    REMARKS: sent.PRODISC,
    FOLLOWDT: getFormatDt(now),
    FOLLOW_TM: onlyTime(new Date(now)),
    CURRENTCALL_TYPE: sent.NAME,
    COMPLAINT_NO: sent.CALLNO,
    COMPLAINT_BLNO: takeSerial(call),
    FOLLOWUP_USER: '',
  };
  company.visits.push(row);
  company.milestones.push({
    COMPLAINT_NO: sent.CALLNO,
    PARTY: project.PARTY ?? '',
    CTYPE: sent.NAME,
    NAME: sent.PRODISC,
    REMARKS: sent.REMARKS,
    ALLOC_DATE: getFormatDt(now),
  });
  return row;
}

const saved = (row?: VisitRow) => ({
  status: 'Success',
  message: 'Saved Successfully',
  sno: row?.SNO ?? '',
  indbl: row?.COMPLAINT_NO ?? '',
});

function replyToMilestone(call: Call, [sent]: SentMilestone[]): object {
  const action = sent?.FOLLOWUP_ACTION ?? '';
  if (!isDate(sent?.FOLLOWUP_DT)) return refused('The follow-up date is not valid.');
  const followdt = getFormatDt(sent?.FOLLOWUP_DT || Date.now());
  const mark = { action, party: call.text('PARTY'), remark: sent?.REMARKS ?? '', from: followdt };
  if (isOfDay(action)) return markDay(call, mark);
  const row = byNumber(call, sent?.CALLNO ?? '');
  if (!row) return refused('This task does not exist.');
  if (!isConcerned(call, row)) return refused('This task was given to a colleague meanwhile.');
  const refusal = barred(call, row, action);
  if (refusal) return refusal;
  reply(call, row, { action, followdt, remark: sent.REMARKS ?? '', picture: call.text('IMG') });
  return saved(row);
}

function saveProject(call: Call): object {
  const rows = call.json<SentMilestone[] | null>('data') ?? [];
  const sent = rows.map(row => ({ ...words(row), SELECTEDBOOL: row?.SELECTEDBOOL === true }));
  return call.text('GEN_COMPNO') === 'Y' ? allocate(call, sent) : replyToMilestone(call, sent);
}

const midnight = (date: string | number): number => readDate(date).setHours(0, 0, 0, 0);

function milestoneRow(call: Call, held: Milestone): MilestoneRow {
  const done = call.company.entries.filter(({ COMPLAINT_NO }) => COMPLAINT_NO === held.COMPLAINT_NO);
  const last = done.at(-1);
  const row = byNumber(call, held.COMPLAINT_NO) ?? {};
  // For a closed milestone, the days are counted up to its closing.
  const at = (row.FOLLOWACTION === 'CLOSE' && row.CLOSE_DT) || Date.now();
  const left = row.TARGET_DT ? Math.round((midnight(row.TARGET_DT) - midnight(at)) / day) : null;
  return {
    SNO: row.SNO,
    COMPLAINT_NO: held.COMPLAINT_NO,
    NAME: held.NAME,
    ALLOCATE_TO: row.ALLOCATE_TO,
    P_USR: (last?.USR ?? row.USR)?.toUpperCase(),
    DT: last?.DT ?? row.DT,
    ALLOC_DATE: held.ALLOC_DATE,
    TARGET_DATE: row.TARGET_DT,
    DAYS: left,
    OVERDAYS: left === null ? null : Math.max(0, -left),
    FOLLOWACTION: row.FOLLOWACTION,
    FOLLOWUPDT: row.FOLLOWDT,
    FOLLOWDT: row.FOLLOWDT,
    REMARKS: done.findLast(({ REMARKS }) => REMARKS)?.REMARKS ?? held.NAME,
    PARTY: held.PARTY,
    PHONE: row.PHONE,
  };
}

const unallocated = (NAME: GentblRow['PRODISC'], PARTY: PartyRow['PARTY']): MilestoneRow => ({
  NAME,
  PARTY,
  SNO: null,
  COMPLAINT_NO: null,
  ALLOCATE_TO: null,
  P_USR: null,
  DT: null,
  ALLOC_DATE: null,
  TARGET_DATE: null,
  DAYS: null,
  OVERDAYS: null,
  FOLLOWACTION: null,
  FOLLOWUPDT: null,
  REMARKS: null,
});

/** All projects that have allocated milestones, with all their milestones. The request can limit the call types. */
function projectStatus(call: Call): ProjectStatusGroup[] {
  const { company } = call;
  const types = new Set(call.settings('CURRENT CALL TYPE').map(({ NAME }) => NAME ?? ''));
  const asked = call.list('projectname').filter(name => types.has(name));
  const isAsked = (type?: string | null): boolean => !asked.length || asked.includes(type ?? '');
  return [...new Set(company.milestones.map(({ PARTY }) => PARTY))].map(name => {
    const held = company.milestones.filter(({ PARTY }) => PARTY === name);
    const project = company.parties.find(({ PARTY }) => PARTY === name) ?? {};
    const open = planned(call, project).filter(
      ({ NAME, PRODISC }) => isAsked(NAME) && !held.some(is(PRODISC ?? '', NAME ?? '')),
    );
    const rows = held.filter(({ CTYPE }) => isAsked(CTYPE)).map(milestone => milestoneRow(call, milestone));
    return {
      SPROTYPE: name,
      CREATION_DATE: held[0].ALLOC_DATE,
      DATA: [...rows, ...open.map(({ PRODISC }) => unallocated(PRODISC, name))],
    };
  });
}

/** The history of a milestone, which everybody may see. For the numbers of other tasks it is empty. */
function history({ company, text }: Call): MilestoneHistoryRow[] {
  const isAsked = ({ COMPLAINT_NO }: { COMPLAINT_NO?: string | null }): boolean => COMPLAINT_NO === text('project_no');
  if (!company.milestones.some(isAsked)) return [];
  return company.entries
    .filter(isAsked)
    .map(({ DT, ALLOCATE_TO, FOLLOWACTION, REMARKS }) => ({ DT, ALLOCATE_TO, FOLLOWACTION, REMARKS }));
}

/** A user's tasks in a date range, by project. */
function projectDashboard(call: Call): object {
  const name = askedUser(call);
  if (!name) return { STATUS: 'error', MESSAGE: 'Only an administrator sees the tasks of others.' };
  const { within } = askedRange(call);
  const rows = tasksOf(call, name).filter(({ DT }) => within(DT));
  const isClosed = ({ FOLLOWACTION }: VisitRow): boolean => FOLLOWACTION === 'CLOSE';
  const projects = [...new Set(rows.map(({ PARTY }) => PARTY))].sort();
  return {
    PARTY_LIST: projects.map(PARTY => {
      const own = rows.filter(row => row.PARTY === PARTY);
      const closed = own.filter(isClosed).length;
      return { PARTY, P_CNT: String(own.length - closed), C_CNT: String(closed) };
    }),
    PARTY_DETAILS: rows.map(row => ({ ...listed(call, row), TASKNO: row.COMPLAINT_NO, TASKDET: row.REMARKS })),
  };
}

/** Scripts for projects and compliance checklists. */
export const projectScripts: Scripts = {
  'ctg.php': call => [{ TYPE: call.settings('WEBDEALER CTG') }],
  'checkproject.php': checkProject,
  'visitat_project.php': changes(saveProject),
  'projectstatus.php': projectStatus,
  'projectdetail.php': call => ({ data: history(call) }),
  'projectDash.php': projectDashboard,
  ...complianceScripts,
};
