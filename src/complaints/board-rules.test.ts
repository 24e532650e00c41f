import * as board from './board-rules';

const row = (own: Partial<board.BoardRow>): board.BoardRow => ({
  bgcolor: '#BBBBBB',
  DT: '05-MAR-2026',
  ALLOCATE_TO: 'AMIT',
  P_USR: 'RAVI',
  FOLLOWACTION: 'MEETING',
  ...own,
});
const rows = {
  given: row({ NAME: 'Site survey', DAYS: 3 }),
  doing: row({ NAME: 'Site fence', P_USR: 'AMIT', DAYS: -2, OVERDAYS: 2 }),
  closed: row({ NAME: 'Roof', FOLLOWACTION: 'CLOSE' }),
  free: row({ NAME: null, DT: null, ALLOCATE_TO: null, FOLLOWACTION: null }),
};
const project: board.BoardProject = { SPROTYPE: 'Tower', CREATION_DATE: '', DATA: Object.values(rows) };
const namesOf = ([{ DATA }]: board.BoardProject[]) =>
  DATA.map(shown => Object.entries(rows).find(([, held]) => held === shown)?.[0]).join(' ');

it('puts milestones into the column of their state, and shows its percentage', () => {
  const { columns, total } = board.columnsOf(project.DATA);
  expect(columns.map(({ name, rows: held, percent }) => [name, held.length, percent])).toEqual([
    ['Allocated', 1, '33.33'],
    ['Doing', 1, '33.33'],
    ['Closed', 1, '33.33'],
  ]);
  expect(total).toBe(3);
  expect(board.columnsOf([]).columns[0].percent).toBe('0.00');
});

it.each<[string, string, string, string]>([
  ['AMIT', 'AGENT', 'given doing', 'closed'],
  ['RAVI', 'AGENT', '', ''],
  ['RAVI', 'ADMIN', 'given doing', 'closed'],
])('lets %s (%s) close "%s" and reopen "%s"', (varUsr, agent_dealer, closes, opens) => {
  const user = { varUsr, agent_dealer, app_type: 'PROJECT' };
  expect(namesOf(board.filtered([project], held => board.mayClose(held, user)))).toBe(closes);
  expect(namesOf(board.filtered([project], held => board.mayOpen(held, user)))).toBe(opens);
});

it.each<[Parameters<typeof board.filterOf>[0], string]>([
  [{ type: 'ASSIGN TASK', value: 'NOT ALLOCATED' }, 'free'],
  [{ type: 'ASSIGN TASK', value: 'ALL' }, 'given doing closed free'],
  [{ type: 'OPEN CLOSED TASK', value: 'OPEN' }, 'given doing'],
  [{ type: 'OPEN CLOSED TASK', value: 'CLOSE' }, 'closed'],
  [{ type: 'NEAR TARGET', value: 3 }, 'given'],
  [{ type: 'ABOVE TARGET', value: 1 }, ''],
  [{ type: 'ABOVE TARGET', value: 2 }, 'doing'],
  [{ type: 'FILTER DATE', fdt: '2026-03-05', tdt: '2026-03-05' }, 'given doing closed'],
])('the filter %j keeps "%s"', (filter, kept) => {
  const keeps = board.filterOf(filter);
  expect(keeps && namesOf(board.filtered([project], keeps))).toBe(kept);
});

it('shows the first match in each project, or everything for an empty search', () => {
  expect(namesOf(board.searched([project], 'site'))).toBe('given');
  expect(namesOf(board.searched([project], 'cellar'))).toBe('');
  expect(namesOf(board.searched([project], ''))).toBe('given doing closed free');
});

it('keeps the shown milestones on a reload, and adds newly allocated ones', () => {
  const all = [
    {
      ...project,
      DATA: [
        row({ SNO: '1', NAME: 'Roof' }),
        row({ SNO: '2', NAME: 'Fence' }),
        row({ SNO: null, NAME: 'Gate', DT: null }),
      ],
    },
  ];
  const shown = board.filtered(all, ({ SNO }) => SNO === '1');
  const now = [
    { SNO: '1', NAME: 'Roof', FOLLOWACTION: 'CLOSE' },
    { SNO: '2', NAME: 'Fence', FOLLOWACTION: 'MEETING' },
    { SNO: '3', NAME: 'Gate', FOLLOWACTION: 'MEETING', DT: '06-MAR-2026' },
    { SNO: '4', NAME: 'Wall', FOLLOWACTION: 'CLOSE', DT: '06-MAR-2026' },
  ];
  const renewed = board.renewed({ all, shown }, [{ ...project, DATA: now }], board.isOpen);
  const names = ([{ DATA }]: board.BoardProject[]) => DATA.map(({ NAME, FOLLOWACTION }) => `${NAME}: ${FOLLOWACTION}`);
  expect(names(renewed.shown)).toEqual(['Roof: CLOSE', 'Gate: MEETING']);
  expect(names(renewed.all)).toHaveLength(4);
  expect(renewed.shown[0].DATA[0]).toBe(all[0].DATA[0]);
});
