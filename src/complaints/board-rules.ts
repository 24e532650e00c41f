import { readDate } from '../platform/dates';
import { foldText, wantedText } from '../platform/rows';
import { MilestoneRow, ProjectStatusGroup } from '../session/rows/complaints';
import { UserService } from '../session/user/user.service';
import type { ProjectFilter } from '../shared/popover/filters/project-filter.component';

/** A milestone on the board. */
export type BoardRow = MilestoneRow & { bgcolor: string };
export type BoardProject = Omit<ProjectStatusGroup, 'DATA'> & { DATA: BoardRow[] };

type ColumnName = 'Allocated' | 'Doing' | 'Closed';

const isClosed = ({ FOLLOWACTION }: MilestoneRow): boolean => FOLLOWACTION === 'CLOSE';

/** The column of a milestone: none until it is allocated to a user, and "Doing" once that user has replied to it. */
function columnOf(row: MilestoneRow): ColumnName | undefined {
  if (isClosed(row)) return 'Closed';
  if (row.ALLOCATE_TO == null) return undefined;
  return row.P_USR === row.ALLOCATE_TO ? 'Doing' : 'Allocated';
}

type BoardUser = Pick<UserService, 'agent_dealer' | 'varUsr' | 'app_type'>;

const isConcerned = ({ ALLOCATE_TO }: MilestoneRow, { agent_dealer, varUsr }: BoardUser): boolean =>
  ALLOCATE_TO === varUsr || agent_dealer === 'ADMIN';

export const mayClose = (row: MilestoneRow, user: BoardUser): boolean =>
  row.DT != null && !isClosed(row) && isConcerned(row, user);
export const mayOpen = (row: MilestoneRow, user: BoardUser): boolean =>
  isClosed(row) && user.app_type === 'PROJECT' && isConcerned(row, user);

const midnight = (date?: string | null): number => readDate(date ?? NaN).setHours(0, 0, 0, 0);

/** The milestones that the board shows at first: allocated and not closed yet. */
export const isOpen = (row: MilestoneRow): boolean =>
  row.DT != null && row.FOLLOWACTION != null && row.FOLLOWACTION !== 'CLOSE';

/** Turns a filter of the panel into a condition for the rows. Other filters give undefined. */
export function filterOf(
  { type, value, fdt, tdt }: ProjectFilter,
  now = new Date(),
): ((row: MilestoneRow) => boolean) | undefined {
  const days = Number(value);
  switch (type) {
    case 'FILTER DATE': {
      const [from, to] = [midnight(fdt), midnight(tdt)];
      return ({ DT }) => DT != null && midnight(DT) >= from && midnight(DT) <= to;
    }
    case 'TODAY TARGET':
      return ({ FOLLOWDT }) => FOLLOWDT != null && midnight(FOLLOWDT) === new Date(now).setHours(0, 0, 0, 0);
    case 'NEAR TARGET':
      return ({ DT, DAYS }) => DT != null && Number(DAYS) > 0 && Number(DAYS) <= days;
    case 'ABOVE TARGET':
      return ({ DT, DAYS, OVERDAYS }) => DT != null && Number(DAYS) < 0 && Number(OVERDAYS) <= days;
    case 'ASSIGN TASK':
      if (value === 'ALLOCATED') return ({ DT }) => DT != null;
      if (value === 'NOT ALLOCATED') return ({ DT }) => DT == null;
      return value === 'ALL' ? () => true : undefined;
    case 'OPEN CLOSED TASK':
      return value === 'CLOSE' ? isClosed : ({ FOLLOWACTION }) => FOLLOWACTION != null && FOLLOWACTION !== 'CLOSE';
    default:
      return undefined;
  }
}

/** Keeps all projects, but only the rows that meet the condition. */
export const filtered = (projects: BoardProject[], keeps: (row: BoardRow) => boolean): BoardProject[] =>
  projects.map(project => ({ ...project, DATA: project.DATA.filter(keeps) }));

export interface Board {
  all: BoardProject[];
  shown: BoardProject[];
}

/**
 * Updates the board with what the server knows now. The shown rows stay, in their order. Rows that others have
 * allocated meanwhile are added if `keeps` accepts them.
 */
export function renewed({ all, shown }: Board, now: ProjectStatusGroup[], keeps: (row: BoardRow) => boolean): Board {
  const held = all.flatMap(({ DATA }) => DATA);
  const added = new Set<BoardRow>();
  const take = (row: MilestoneRow): BoardRow => {
    const at = held.findIndex(({ SNO, PARTY, NAME }) => SNO === row.SNO && PARTY === row.PARTY && NAME === row.NAME);
    if (at >= 0) return Object.assign(held.splice(at, 1)[0], row);
    const next = { ...row, bgcolor: getRandomColor() };
    added.add(next);
    return next;
  };
  const projects = now.map(project => ({ ...project, DATA: (project.DATA ?? []).map(take) }));
  const shownOf = ({ SPROTYPE, DATA }: BoardProject): BoardRow[] => {
    const before = shown.find(project => project.SPROTYPE === SPROTYPE)?.DATA ?? [];
    return [...before.filter(row => DATA.includes(row)), ...DATA.filter(row => added.has(row) && keeps(row))];
  };
  return { all: projects, shown: projects.map(project => ({ ...project, DATA: shownOf(project) })) };
}

/** Each project with the first milestone that matches the term, or with all of them if the term is empty. */
export function searched(projects: BoardProject[], term: string): BoardProject[] {
  const wanted = wantedText(term);
  if (!wanted) return filtered(projects, () => true);
  return projects.map(project => {
    const hit = project.DATA.find(({ NAME }) => foldText(NAME).includes(wanted));
    return { ...project, DATA: hit ? [hit] : [] };
  });
}

export interface BoardColumn {
  name: ColumnName;
  rows: BoardRow[];
  /** The column's share of the project's milestones in percent, with two decimals. */
  percent: string;
}

/** Distributes a project's milestones to the columns, and counts them. */
export function columnsOf(rows: BoardRow[]): { columns: BoardColumn[]; total: number } {
  const byName: Record<ColumnName, BoardRow[]> = { Allocated: [], Doing: [], Closed: [] };
  for (const row of rows) {
    const name = columnOf(row);
    if (name) byName[name].push(row);
  }
  const total = byName.Allocated.length + byName.Doing.length + byName.Closed.length;
  const names = Object.keys(byName) as ColumnName[];
  return {
    columns: names.map(name => ({
      name,
      rows: byName[name],
      percent: ((100 * byName[name].length) / (total || 1)).toFixed(2),
    })),
    total,
  };
}

/** A random light colour that marks a milestone on the board and in its history. */
const getRandomColor = (): string =>
  `#${Array.from({ length: 6 }, () => 'BCDEF'[Math.floor(Math.random() * 5)]).join('')}`;

/** The first characters of a remark, followed by `end`. */
export const short = (text: string | null | undefined, end: string): string =>
  text == null ? '' : `${text.slice(0, 14)}${end}`;
