import { StatusLists } from './status-lists';

it('a null is a list without rows; what an answer leaves out stays', () => {
  const lists = new StatusLists();
  const rows = [{ COMPLAINT_NO: 'T-1' }];
  expect(lists.take({ PENDING_DATA: rows, DATA: rows, PROJECT_DATA: rows })).toBe(true);
  expect(lists.take({})).toBe(false);
  expect(lists.take({ PENDING_DATA: null, PROJECT_DATA: null })).toBe(true);
  expect([lists.gridData1, lists.PROJECT_DATA, lists.gridData]).toEqual([[], [], rows]);
});
