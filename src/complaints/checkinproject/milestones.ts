import { getFormatDt, inputDate, isDate } from '../../platform/dates';
import { folded } from '../../platform/text';
import { GentblRow } from '../../session/rows';
import { CheckProjectRow, ProjectSaveReply } from '../../session/rows/complaints';

/** A milestone as the form lists it and sends it: the company's own row, which the service gets back as it came. */
export type MilestoneEntry = GentblRow & {
  YRNREG1?: string | null;
  ALLOCATE_DT?: string;
  TARGET_DT?: string;
  /** "Y" once somebody works on it, "N" where it can be allocated; none where the service doesn't know it. */
  SELECTEDYN?: 'Y' | 'N';
  SELECTEDBOOL?: boolean;
  CALLNO?: string | null;
  /** Its place in the list, "#" and its name. */
  REMARKS?: string;
  FOLLOWUP_DT?: string;
  FOLLOWUP_ACTION?: string;
  CTYPE?: string | null;
};

export interface Project {
  Projectname: string;
  projecttype: string;
}

/** The milestones of one call type, with a number for each that can be allocated. */
export function milestonesOf(
  calltype: string,
  { Projectname, projecttype }: Project,
  rows: readonly GentblRow[],
  known: readonly CheckProjectRow[],
  now = new Date(),
): MilestoneEntry[] {
  const [day, input] = [getFormatDt(now), inputDate(now)];
  const free = (row: MilestoneEntry, k: number): MilestoneEntry => ({
    ...row,
    ALLOCATE_DT: input,
    TARGET_DT: '',
    SELECTEDYN: 'N',
    SELECTEDBOOL: false,
    CALLNO: `${Projectname}-${calltype}-${k}`,
    REMARKS: `${k}#${row.PRODISC}`,
    FOLLOWUP_DT: day,
    FOLLOWUP_ACTION: 'MEETING',
  });
  const own = rows.filter(({ NAME }) => NAME === calltype);
  // Nothing was allocated yet, so every milestone of the call type can be.
  if (!known.length) return own.map((row, i) => free(row, i + 1));
  return own
    .filter(({ PRODISC, YRNREG }) => PRODISC != null && (YRNREG ?? projecttype) === projecttype)
    .map((row, i) => {
      const entry = { ...row, YRNREG1: row.YRNREG ?? projecttype };
      const held = known.find(({ NAME, CTYPE }) => NAME === row.PRODISC && CTYPE === row.NAME);
      if (!held) return entry;
      if (!held.COMPLAINT_NO) return { ...free(entry, i + 1), CTYPE: held.CTYPE };
      return {
        ...entry,
        ALLOCATE_DT: isDate(held.ALLOC_DATE) ? inputDate(held.ALLOC_DATE) : '',
        TARGET_DT: isDate(held.TARGET_DATE) ? inputDate(held.TARGET_DATE) : '',
        SELECTEDYN: 'Y',
        SELECTEDBOOL: true,
        CALLNO: held.COMPLAINT_NO,
        REMARKS: '',
        FOLLOWUP_DT: isDate(held.ALLOC_DATE) ? getFormatDt(held.ALLOC_DATE) : '',
        FOLLOWUP_ACTION: 'MEETING',
        CTYPE: held.CTYPE,
      };
    });
}

/** A milestone's number is its project's short name, which may have hyphens of its own, its call type and its place. */
export function callTypeOf(number: string, Projectname: string): string {
  const own = number.startsWith(`${Projectname}-`) ? Projectname.length : number.indexOf('-');
  return number.slice(own + 1).replace(/-\d+$/, '');
}

/** What can still be allocated, ticked or not, as it is sent. */
export const toAllocate = (rows: MilestoneEntry[], now = new Date()): MilestoneEntry[] =>
  rows
    .filter(({ SELECTEDYN }) => SELECTEDYN === 'N')
    .map(row => ({ ...row, ALLOCATE_DT: getFormatDt(now), TARGET_DT: getFormatDt(row.TARGET_DT || now) }));

/** With the numbers that the service has given: others may have taken those that the form proposed. */
export const numbered = (sent: MilestoneEntry[], given: ProjectSaveReply['detail'] = []): MilestoneEntry[] =>
  sent.map(row => {
    const held = given.find(({ NAME, PRODISC }) => NAME === row.NAME && PRODISC === row.PRODISC);
    return held ? { ...row, CALLNO: held.CALLNO } : row;
  });

/** Of these the service allocates the ticked ones, or all where none is ticked. */
export function allocated(sent: MilestoneEntry[]): MilestoneEntry[] {
  const ticked = sent.filter(({ SELECTEDBOOL }) => SELECTEDBOOL);
  return ticked.length ? ticked : sent;
}

/** The call types on offer, each once. A project of an unknown type has none. */
export function callTypesFor(
  projecttype: string,
  types: readonly GentblRow[],
  rows: readonly GentblRow[],
): GentblRow[] {
  if (!types.some(({ NAME }) => folded(NAME) === folded(projecttype))) return [];
  return rows.filter(({ NAME }, i) => rows.findIndex(row => row.NAME === NAME) === i);
}
