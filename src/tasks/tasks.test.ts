import { VisitRow } from '../session/rows';
import { hourTask, taskRow, tasksByHour } from './hour-task';
import { toggleAfter, unreadFirst } from './new-task-in/unread-order';

describe('hours of a day', () => {
  it('list each task once, and none without a valid hour', () => {
    const rows = [
      { SNO: '1', DD: '2 PM' },
      { SNO: '1', DD: '2 PM' },
      { SNO: '1', DD: '12 AM' },
      { SNO: '2', DD: '2 PM' },
      { SNO: '3', DD: '13 PM' },
      { SNO: '4', DD: null },
    ];
    const shown = Object.entries(tasksByHour(rows)).filter(([, cells]) => cells.length);
    expect(shown.map(([hour, cells]) => [hour, cells.map(({ sno }) => sno)])).toEqual([
      ['12 AM', ['1']],
      ['2 PM', ['1', '2']],
    ]);
  });

  it('turn a task back into its row', () => {
    const row = { SNO: '7', PARTY: 'Kapoor Traders', COMPLAINT_NO: 'TSK-RAVI-7', UNREAD: '3' };
    expect(taskRow(hourTask(row))).toMatchObject(row);
    expect(hourTask({}).unread).toBe('0');
  });
});

describe('unread order', () => {
  it('puts the latest unread task on top and leaves the others in their places', () => {
    const row = (SNO: string, UNREAD: string, MAX_DT?: string): VisitRow => ({ SNO, UNREAD, MAX_DT });
    const rows = [
      row('a', '0', '05-JAN-2026 12:00'),
      row('b', '3', '05-JAN-2026 9:30'),
      row('c', '1', '05-JAN-2026 11:00'),
      row('d', '0'),
      row('e', '2'),
      row('f', '12', '05-JAN-2026 9:30'),
    ];
    expect(unreadFirst(rows).map(({ SNO }) => SNO)).toEqual(['c', 'b', 'f', 'e', 'a', 'd']);
  });

  it.each<['Y' | 'N', boolean, boolean, boolean]>([
    ['N', true, false, true],
    ['N', true, true, true],
    ['N', false, false, false],
    ['N', false, true, true],
    ['Y', true, false, false],
    ['Y', true, true, false],
    ['Y', false, false, false],
    ['Y', false, true, true],
  ])('sets the toggle (used: %s, unread tasks: %s, before: %s) to %s', (manual, anyUnread, on, after) => {
    expect(toggleAfter(manual, anyUnread, on)).toBe(after);
  });
});
