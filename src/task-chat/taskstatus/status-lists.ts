import { removeDuplicates, sort_data } from '../../platform/rows';
import { VisitRow } from '../../session/rows';

/** The lists that reach the page, by their names in the answer. */
export type StatusAnswer = Partial<
  Record<'PROJECT_DATA' | 'DATA' | 'PENDING_DATA' | 'CLOSED_DATA' | 'USR_CLOSED_DATA', VisitRow[] | null>
>;

/** One of the four lists, and where its rows are held: all of them, and those that a filter leaves. */
export interface Segment {
  code: 'P' | 'C' | 'A' | 'AC';
  label: string;
  /** What the task card and the reports call it. */
  status: string;
  /** Its entry in the phone's menu. */
  entry: [text: string, code: string];
  answer: Exclude<keyof StatusAnswer, 'PROJECT_DATA'>;
  shown: 'gridData' | 'gridData1' | 'gridData3' | 'gridData4';
  full: 'gridData_1' | 'gridData_pending' | 'gridData3_1' | 'gridData4_1';
  /** The other side of the task. */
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

/** What narrows a list, and the moved or inactive tasks of an open one. */
export type ListFilter = 'PROJECT' | 'USER' | Exclude<Movement, 'ALL'>;

/** The four lists with their filters and their order, all on the device. A filter always starts from the full lists. */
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

  /** What narrows each list, by its code. */
  filters: { [Code in Segment['code']]?: ListFilter | undefined } = {};
  /** One direction for all columns: each sort turns it. */
  sortbool = false;
  sortcol = '';

  /** The marked one of the three choices. None while another filter holds, so that none of them claims the rows. */
  btnval({ code }: Segment): Movement | '' {
    const filter = this.filters[code] ?? 'ALL';
    return filter === 'PROJECT' || filter === 'USER' ? '' : filter;
  }

  /** Takes the lists that an answer has; tells whether it had any. A null is a list without rows. */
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

  /** Tasks with a chat have moved, the others are inactive. */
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

  /** Narrows one list to a user and shows the others whole. */
  ofUser(segment: Segment, name: VisitRow['USR']): void {
    this.filters = { [segment.code]: 'USER' };
    for (const { full, shown, person } of segments) {
      this[shown] = shown === segment.shown ? this[full].filter(row => row[person] === name) : this[full];
    }
  }

  /** Orders the whole list, which drops its filter. */
  sort(key: keyof VisitRow, { code, full, shown }: Segment, column: string): void {
    this.sortbool = !this.sortbool;
    this.sortcol = column;
    this.filters[code] = undefined;
    this[full] = this[shown] = sort_data([...this[full]], key, 'number', this.sortbool);
  }
}
