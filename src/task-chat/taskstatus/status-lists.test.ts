import { VisitRow } from '../../session/rows';
import { Segment, segments, StatusAnswer, StatusLists } from './status-lists';

const [pendency, closures, allocations] = segments;
const task = (SNO: string, more: VisitRow = {}): VisitRow => ({ SNO, USR: 'MEENA', PARTY: 'Orchid', ...more });

const answer = (): StatusAnswer => ({
  PROJECT_DATA: [{ PARTY: 'Orchid' }, { PARTY: 'Kapoor' }],
  PENDING_DATA: [
    task('1', { MAX_CHAT_DT: '05-JAN-2026', T_OVER_DAYS: '10' }),
    task('2', { MAX_CHAT_DT: '', T_OVER_DAYS: null, PARTY: 'Kapoor' }),
    task('3', { USR: 'AMIT', T_OVER_DAYS: '9' }),
  ],
  USR_CLOSED_DATA: [task('4', { FOLLOWACTION: 'TASK', PARTY: 'Kapoor' }), task('5')],
  DATA: [task('6', { ALLOCATE_TO: 'RAVI' }), task('7', { ALLOCATE_TO: 'RAVI', MAX_CHAT_DT: '05-JAN-2026' })],
  CLOSED_DATA: [task('8')],
});

describe('the task status lists', () => {
  let lists: StatusLists;
  const shown = ({ shown }: Segment): string => lists[shown].map(({ SNO }) => SNO).join('');
  /** The rows shown in each list, in the order of `segments`. */
  const all = (): string => segments.map(shown).join(' ');

  /** The marked button of each of the two open lists. */
  const marked = (): string => [pendency, allocations].map(segment => lists.btnval(segment)).join(' ');

  beforeEach(() => {
    lists = new StatusLists();
    lists.take(answer());
  });

  it('start unfiltered, with closed tasks marked as closed', () => {
    expect([all(), marked()]).toEqual(['123 45 67 8', 'ALL ALL']);
    expect(lists.gridData4.map(({ FOLLOWACTION }) => FOLLOWACTION)).toEqual(['CLOSE', 'CLOSE']);
  });

  it('stay unchanged if the response lacks them', () => {
    lists.filterData('M');
    expect(lists.take({})).toBe(false);
    expect([all(), marked()]).toEqual(['1 45 7 8', 'M M']);
    lists.take({ PENDING_DATA: [] });
    expect(all()).toBe(' 45 7 8');
  });

  it('are empty if the response has null for them', () => {
    expect(lists.take({ PENDING_DATA: null, PROJECT_DATA: null })).toBe(true);
    expect([all(), lists.PROJECT_DATA]).toEqual([' 45 67 8', []]);
  });

  it.each<[string, () => void, string, string]>([
    ['moved', () => lists.filterData('M'), '1 45 7 8', 'M M'],
    ['inactive', () => lists.filterData('IN'), '23 45 6 8', 'IN IN'],
    ['a project', () => lists.ofProject('Kapoor'), '2 4  ', ' '],
    ['a user', () => lists.ofUser(pendency, 'AMIT'), '3 45 67 8', ' ALL'],
    [
      'a user after a project',
      () => (lists.ofProject('Kapoor'), lists.ofUser(allocations, 'RAVI')),
      '123 45 67 8',
      'ALL ',
    ],
    ['all after a project', () => (lists.ofProject('Kapoor'), lists.filterData('ALL')), '123 4 67 ', 'ALL ALL'],
    ['sorted after moved', () => (lists.filterData('M'), lists.sort('SNO', pendency, 'X')), '123 45 7 8', 'ALL M'],
  ])('show the rows and the button that match the filter: %s', (_, act, rows, choices) => {
    act();
    expect([all(), marked()]).toEqual([rows, choices]);
  });

  it('tell which filter applies to each of them', () => {
    lists.ofProject('Kapoor');
    lists.filterData('ALL');
    expect(lists.filters).toEqual({ C: 'PROJECT', AC: 'PROJECT' });
    lists.ofUser(pendency, 'AMIT');
    expect(lists.filters).toEqual({ P: 'USER' });
    lists.sort('T_OVER_DAYS', pendency, 'T_OVER_P');
    expect(lists.filters).toEqual({});
  });

  it('sort by number, reverse on each sort, and keep the order when filtered', () => {
    lists.sort('T_OVER_DAYS', pendency, 'T_OVER_P');
    expect([shown(pendency), lists.sortcol, lists.sortbool]).toEqual(['231', 'T_OVER_P', true]);
    expect(lists.people(pendency)).toEqual(['MEENA', 'AMIT']);
    lists.filterData('IN');
    expect(shown(pendency)).toBe('23');
    lists.sort('F_OVER_DAYS', closures, 'F_OVER_P');
    lists.sort('T_OVER_DAYS', pendency, 'T_OVER_P');
    lists.sort('T_OVER_DAYS', pendency, 'T_OVER_P');
    expect(shown(pendency)).toBe('132');
  });
});
