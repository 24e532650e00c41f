import { removeDuplicates, sort_data } from '../../platform/rows';
import { VisitRow } from '../../session/rows';

/** The lists in the server's response, by their names there. */
export type StatusAnswer = Partial<
  Record<'PROJECT_DATA' | 'DATA' | 'PENDING_DATA' | 'CLOSED_DATA' | 'USR_CLOSED_DATA', VisitRow[] | null>
>;

/**
 * One of the four lists. `full` and `shown` name the fields with all of its rows, and with those that the filter
 * leaves.
 */
export interface Segment {
  code: 'P' | 'C' | 'A' | 'AC';
  label: string;
  /** The name of the list in the task card and in reports. */
  status: string;
  /** The list's entry in the phone's menu. */
  entry: [text: string, code: string];
  answer: Exclude<keyof StatusAnswer, 'PROJECT_DATA'>;
  shown: 'gridData' | 'gridData1' | 'gridData3' | 'gridData4';
  full: 'gridData_1' | 'gridData_pending' | 'gridData3_1' | 'gridData4_1';
  /** The column with the task's other person. */
  person: 'USR' | 'ALLOCATE_TO';
  closed: boolean;
}

export const segments: Segment[] = [
  {
    code: 'P',
    label: 'My Pendency',
    status: 'My Pendency',
    entry: ['* My Pendency ', 'P'],
    answer: 'PENDING_DATA',
    shown: 'gridData1',
    full: 'gridData_pending',
    person: 'USR',
    closed: false,
  },
  {
    code: 'C',
    label: 'My Closures',
    status: 'My Closures',
    entry: ['* My Closure', 'C'],
    answer: 'USR_CLOSED_DATA',
    shown: 'gridData4',
    full: 'gridData4_1',
    person: 'USR',
    closed: true,
  },
  {
    code: 'A',
    label: 'My Pending Allocations',
    status: 'My Allocations',
    entry: ['* My Pending Allocations', 'A'],
    answer: 'DATA',
    shown: 'gridData',
    full: 'gridData_1',
    person: 'ALLOCATE_TO',
    closed: false,
  },
  {
    code: 'AC',
    label: 'My Closed Allocations',
    status: 'My Closed Allocations',
    entry: ['* My Closed Allocations', 'CA'],
    answer: 'CLOSED_DATA',
    shown: 'gridData3',
    full: 'gridData3_1',
    person: 'ALLOCATE_TO',
    closed: true,
  },
];

export type Movement = 'M' | 'IN' | 'ALL';

const movements: Record<Movement, (row: VisitRow) => boolean> = {
  M: ({ MAX_CHAT_DT }) => !!MAX_CHAT_DT,
  IN: ({ MAX_CHAT_DT }) => !MAX_CHAT_DT,
  ALL: () => true,
};

/** The filters of a list: by project, by user or, in the open lists only, tasks that have moved or are inactive. */
export type ListFilter = 'PROJECT' | 'USER' | Exclude<Movement, 'ALL'>;

/**
 * The four lists with their filters and sorting, which all run on the device. Each filter starts from the full lists.
 */
export class StatusLists {
  gridData: VisitRow[] = [];
  gridData_1: VisitRow[] = [];
  gridData1: VisitRow[] = [];
  gridData_pending: VisitRow[] = [];
  gridData3: VisitRow[] = [];
  gridData3_1: VisitRow[] = [];
  gridData4: VisitRow[] = [];
  gridData4_1: VisitRow[] = [];
  PROJECT_DATA: VisitRow[] = [];

  /** The active filter of each list, by the list's code. */
  filters: { [Code in Segment['code']]?: ListFilter | undefined } = {};
  /** The sort direction. It is shared by all columns, and each sort reverses it. */
  sortbool = false;
  sortcol = '';

  /**
   * Which of the buttons "Moved", "Inactive" and "All" is marked. None is while the list is filtered by project or
   * user.
   */
  btnval({ code }: Segment): Movement | '' {
    const filter = this.filters[code] ?? 'ALL';
    return filter === 'PROJECT' || filter === 'USER' ? '' : filter;
  }

  /** Stores the lists in a response, and returns whether there were any. `null` stands for an empty list. */
  take(answer: StatusAnswer): boolean {
    if (answer.PROJECT_DATA !== undefined) this.PROJECT_DATA = answer.PROJECT_DATA ?? [];
    const answered = segments.filter(segment => answer[segment.answer] !== undefined);
    for (const { code, answer: name, full, shown, closed } of answered) {
      const rows = answer[name] ?? [];
      this.filters[code] = undefined;
      if (closed) rows.forEach(row => (row.FOLLOWACTION = 'CLOSE'));
      this[full] = this[shown] = rows;
    }
    return answered.length > 0;
  }

  /** Filters the open lists. Tasks with chat messages count as moved, all others as inactive. */
  filterData(value: Movement): void {
    for (const { code, full, shown, closed } of segments) {
      if (closed) continue;
      this.filters[code] = value === 'ALL' ? undefined : value;
      this[shown] = value === 'ALL' ? this[full] : this[full].filter(movements[value]);
    }
  }

  ofProject(party: VisitRow['PARTY']): void {
    this.filters = { P: 'PROJECT', C: 'PROJECT', A: 'PROJECT', AC: 'PROJECT' };
    for (const { full, shown } of segments) this[shown] = this[full].filter(({ PARTY }) => PARTY === party);
  }

  people = ({ full, person }: Segment) => removeDuplicates(this[full].map(row => row[person]));

  /** Filters one list by user, and shows the others in full. */
  ofUser(segment: Segment, name: VisitRow['USR']): void {
    this.filters = { [segment.code]: 'USER' };
    for (const { full, shown, person } of segments) {
      this[shown] = shown === segment.shown ? this[full].filter(row => row[person] === name) : this[full];
    }
  }

  /** Sorts the full list, which also removes its filter. */
  sort(key: keyof VisitRow, { code, full, shown }: Segment, column: string): void {
    this.sortbool = !this.sortbool;
    this.sortcol = column;
    this.filters[code] = undefined;
    this[full] = this[shown] = sort_data([...this[full]], key, 'number', this.sortbool);
  }
}
