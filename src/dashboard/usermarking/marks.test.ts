import { MarkedUserRow } from '../../session/rows/dashboard';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { cellsOf, leadersOf, savedMarks, ticked, usersOf, withCells, withUsers } from './marks';

const rows: MarkedUserRow[] = [
  { USR: 'ADMIN', AGENT_DEALER: 'ADMIN', MARKSUBADMIN: 'N' },
  { USR: 'LEELA', AGENT_DEALER: 'SUBADMIN', MARKSUBADMIN: 'Y', MARKSUBADMINTF: true },
  { USR: 'MEENA', AGENT_DEALER: 'AGENT', MARKSUBADMIN: 'Y', MARKSUBADMINTF: false, EXPTYP: 'TW' },
  { USR: 'GUEST', AGENT_DEALER: 'OTHER', MARKSUBADMIN: 'N' },
];

it('saves one changed cell and keeps the rest as stored', () => {
  const [unsaved, shown] = [new UnsavedForm(), rows.map(row => ({ ...row }))];
  unsaved.begin(cellsOf(shown));
  shown[2].EXPTYP = 'T';
  const cells = cellsOf(shown);
  const stored = rows.map(row => ({ ...row, PHONE: '9811000000', EXPTYP: 'M' }));
  unsaved.renew(cells, cellsOf(stored));
  expect(withCells(stored, cells)).toEqual(stored.map((row, i) => (i === 2 ? { ...row, EXPTYP: 'T' } : row)));
});

it('marked users can lead; all but administrators and sub-admins can be led', () => {
  expect(leadersOf(rows).map(({ NAME }) => NAME)).toEqual(['LEELA', 'MEENA']);
  expect(usersOf(rows).map(({ NAME }) => NAME)).toEqual(['MEENA', 'GUEST']);
});

it('saves the marks as ticked', () => {
  expect(savedMarks(rows).map(row => [row.MARKSUBADMIN, row.EXPTYP, row.OTHREG])).toEqual([
    ['N', '', ''],
    ['Y', '', ''],
    ['N', 'TW', ''],
    ['N', '', ''],
  ]);
});

it("lists a mapping's users, and marks unticked ones for removal", () => {
  const { USERS_NEW } = withUsers({ NAME: 'MEENA', PRODISC: 'AMIT,SUNIL' });
  USERS_NEW[0].MARKUSERTF = false;
  expect(ticked(USERS_NEW).map(({ USER, MARKUSERYN }) => USER + MARKUSERYN)).toEqual(['AMITN', 'SUNILY']);
  expect(withUsers({ NAME: 'LEELA', PRODISC: null }).USERS_NEW).toEqual([]);
});
