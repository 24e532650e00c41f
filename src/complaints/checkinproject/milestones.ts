import { getFormatDt, inputDate, isDate } from '../../platform/dates';
import { folded } from '../../platform/text';
import { GentblRow } from '../../session/rows';
import { CheckProjectRow, ProjectSaveReply } from '../../session/rows/complaints';

/** A milestone as the form lists and sends it. It contains the company's own row, which is sent back unchanged. */
export type MilestoneEntry = GentblRow & {
  YRNREG1?: string | null;
  ALLOCATE_DT?: string;
  TARGET_DT?: string;
  /** "Y" if it is allocated, "N" if it can be allocated, undefined if the server doesn't know it. */
  SELECTEDYN?: 'Y' | 'N';
  SELECTEDBOOL?: boolean;
  CALLNO?: string | null;
  /** Its position in the list, "#" and its name, such as "1#Survey". */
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
  // Nothing is allocated yet, so every milestone of the call type can be.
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

/** Reads the call type from a number like <project>-<call type>-<position>, whose project may contain hyphens. */
export function callTypeOf(number: string, Projectname: string): string {
  const own = number.startsWith(`${Projectname}-`) ? Projectname.length : number.indexOf('-');
  return number.slice(own + 1).replace(/-\d+$/, '');
}

/** The milestones that can still be allocated, ticked or not, as they are sent. */
export const toAllocate = (rows: MilestoneEntry[], now = new Date()): MilestoneEntry[] =>
  rows
    .filter(({ SELECTEDYN }) => SELECTEDYN === 'N')
    .map(row => ({ ...row, ALLOCATE_DT: getFormatDt(now), TARGET_DT: getFormatDt(row.TARGET_DT || now) }));

/** Sets the numbers that the server has given, because others may have taken those that the form proposed. */
export const numbered = (sent: MilestoneEntry[], given: ProjectSaveReply['detail'] = []): MilestoneEntry[] =>
  sent.map(row => {
    const held = given.find(({ NAME, PRODISC }) => NAME === row.NAME && PRODISC === row.PRODISC);
    return held ? { ...row, CALLNO: held.CALLNO } : row;
  });

/** The milestones that the server allocates: the ticked ones, or all of them if none is ticked. */
export function allocated(sent: MilestoneEntry[]): MilestoneEntry[] {
  const ticked = sent.filter(({ SELECTEDBOOL }) => SELECTEDBOOL);
  return ticked.length ? ticked : sent;
}

/** The call types on offer, without duplicates. A project of an unknown type has none. */
export function callTypesFor(
  projecttype: string,
  types: readonly GentblRow[],
  rows: readonly GentblRow[],
): GentblRow[] {
  if (!types.some(({ NAME }) => folded(NAME) === folded(projecttype))) return [];
  return rows.filter(({ NAME }, i) => rows.findIndex(row => row.NAME === NAME) === i);
}
