import { summaryPdf, TaskCountRow } from './task-counts';

it('prints the task counts of each user with their name', () => {
  const counts: TaskCountRow = {
    PENDING_CNT: 9,
    PENDING_OVER_CNT: 4,
    PENDING_WITHIN_TARGET_CNT: 5,
    NEW_TASK_CNT: 3,
    CLOSED_CNT: 2,
    NEW_WRITE_CNT: 11,
    OTHER_WRITE_CNT: 99,
    READ_CNT: 7,
    UNREAD_CNT: 1,
    SET_REM_CNT: 6,
    RECEIVE_REM_CNT: 0,
    LAST_READ_DT: '05-JAN-2026 09:07 AM',
    LAST_READ_DAYS: 99,
  };
  const rows = [
    { USER: 'RAVI', ...counts },
    { USR: 'MEENA', ...counts },
  ];
  const { head, body } = summaryPdf(rows, '01-JAN-2026', '05-JAN-2026');
  const numbers = [9, 4, 5, 3, 2, 11, 7, 1, 6, 0, '05-JAN-2026 09:07 AM'];
  expect(body).toEqual([
    [1, 'RAVI', ...numbers],
    [2, 'MEENA', ...numbers],
  ]);
  const widths = (head[0] as (string | { colSpan: number })[]).map(cell =>
    typeof cell === 'string' ? 1 : cell.colSpan,
  );
  expect(widths.reduce((sum, width) => sum + width)).toBe(13);
  expect(head[1]).toContain('Receive');
});
