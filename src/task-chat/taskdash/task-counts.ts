import type { RowInput } from 'jspdf-autotable';
import type { TablePdf } from '../../platform/table-pdf';
import type { VisitRow } from '../../session/rows';

type CountName =
  | 'PENDING_CNT'
  | 'PENDING_OVER_CNT'
  | 'PENDING_WITHIN_TARGET_CNT'
  | 'NEW_TASK_CNT'
  | 'CLOSED_CNT'
  | 'NEW_WRITE_CNT'
  | 'OTHER_WRITE_CNT'
  | 'READ_CNT'
  | 'UNREAD_CNT'
  | 'SET_REM_CNT'
  | 'RECEIVE_REM_CNT'
  | 'LAST_READ_DAYS';
type RowsName =
  'PENDING_DATA' | 'PENDING_OVER_DATA' | 'PENDING_WITHIN_TARGET_DATA' | 'NEW_TASK' | 'CLOSED_DATA' | 'NEW_CHAT_DETAILS';

/** One user's counts for a date range, with the tasks behind them. */
export type TaskCountRow = Partial<Record<CountName, number | string>> &
  Partial<Record<RowsName, VisitRow[]>> & {
    /** The server sends the user's name as USR in the counts of one user, and as USER in the summary of all users. */
    USR?: string;
    USER?: string;
    LAST_READ_DT?: string;
  };

export const userOf = ({ USER, USR }: TaskCountRow): string => USER ?? USR ?? '';

export interface CountCell {
  heading: string;
  count: CountName;
  /** Only for counts that open their tasks: the code of the count. `tasks` names the column with its tasks. */
  code?: 'P' | 'PO' | 'PW' | 'N' | 'C' | 'NW';
  tasks?: RowsName;
}

const pending: CountCell = { heading: 'Pending', count: 'PENDING_CNT', code: 'P', tasks: 'PENDING_DATA' };
const overDue: CountCell = { heading: 'Over Due', count: 'PENDING_OVER_CNT', code: 'PO', tasks: 'PENDING_OVER_DATA' };
const inTarget: CountCell = {
  heading: 'Within Target',
  count: 'PENDING_WITHIN_TARGET_CNT',
  code: 'PW',
  tasks: 'PENDING_WITHIN_TARGET_DATA',
};
const newTasks: CountCell = { heading: 'New Tasks', count: 'NEW_TASK_CNT', code: 'N', tasks: 'NEW_TASK' };
const newWrite: CountCell = { heading: 'New Write', count: 'NEW_WRITE_CNT', code: 'NW', tasks: 'NEW_CHAT_DETAILS' };
const read: CountCell[] = [
  { heading: 'Read', count: 'READ_CNT' },
  { heading: 'Unread', count: 'UNREAD_CNT' },
];

export const closedTasks: CountCell = { heading: 'Closed', count: 'CLOSED_CNT', code: 'C', tasks: 'CLOSED_DATA' };

/** The counts on the cards for a single user. */
export const cards = {
  pendency: [pending, overDue, inTarget, newTasks],
  communication: [newWrite, { heading: 'Others', count: 'OTHER_WRITE_CNT' } as CountCell, ...read],
  reminders: [
    { heading: 'Set', count: 'SET_REM_CNT' },
    { heading: 'Received', count: 'RECEIVE_REM_CNT' },
  ] as CountCell[],
};

/** The columns of the summary of all users. */
export const summary: CountCell[] = [
  pending,
  overDue,
  inTarget,
  { ...newTasks, heading: 'New' },
  closedTasks,
  newWrite,
  ...read,
  { heading: 'Set', count: 'SET_REM_CNT' },
  { heading: 'Recieve', count: 'RECEIVE_REM_CNT' },
];

/** The counts of each user as a table to print. */
export function summaryPdf(rows: TaskCountRow[], fdt: string, tdt: string): Omit<TablePdf, 'company' | 'printedBy'> {
  const over = (content: string, colSpan: number) => ({ content, colSpan, styles: { halign: 'center' as const } });
  const counts = summary.map(({ heading }) => (heading === 'Recieve' ? 'Receive' : heading));
  const body: RowInput[] = rows.map((row, place) => [
    place + 1,
    userOf(row),
    ...summary.map(({ count }) => row[count] ?? ''),
    row.LAST_READ_DT ?? '',
  ]);
  return {
    orientation: 'l',
    head: [
      [
        '',
        '',
        over(`Pending Before ${fdt}`, 3),
        over(`${fdt} to ${tdt}`, 2),
        over(`Communication (${fdt} to ${tdt})`, 3),
        over('Reminders', 2),
        over('Last Read', 1),
      ],
      ['Sno', 'User', ...counts, ''],
    ],
    body,
    columnStyles: Object.fromEntries(Array.from({ length: 13 }, (_, column) => [column, { halign: 'center' }])),
    title: 'Summary Report',
    from: `From: ${fdt}`,
    to: `To: ${tdt}`,
    note: '',
  };
}
