import { MappedUser, MappingRow, MarkedUserRow } from '../../session/rows/dashboard';

/** The table as one form: each cell is a field, so that a Save changes only the cells that its user has changed. */
export const cellsOf = (rows: MarkedUserRow[]): Record<string, unknown> =>
  Object.fromEntries(
    rows.flatMap(row => Object.entries(row).map(([column, value]) => [`${row.USR}/${column}`, value])),
  );

/** The rows with what stands in the cells. */
export const withCells = (rows: MarkedUserRow[], cells: Record<string, unknown>): MarkedUserRow[] =>
  rows.map(row => Object.fromEntries(Object.keys(row).map(column => [column, cells[`${row.USR}/${column}`]])));

/** The rows as they are saved: every field set, and the mark as the service writes it. */
export const savedMarks = (rows: MarkedUserRow[]): MarkedUserRow[] =>
  rows.map(row => ({
    ...row,
    EXPTYP: row.EXPTYP ?? '',
    PRODCONS: row.PRODCONS ?? '',
    OTHREG: row.OTHREG ?? '',
    MARKSUBADMIN: row.MARKSUBADMINTF ? 'Y' : 'N',
  }));

const named = (row: MarkedUserRow): MarkedUserRow => ({ ...row, NAME: row.USR });

/** Who can lead others, and who can be led. */
export const leadersOf = (rows: MarkedUserRow[]): MarkedUserRow[] =>
  rows.filter(({ MARKSUBADMIN }) => MARKSUBADMIN === 'Y').map(named);
export const usersOf = (rows: MarkedUserRow[]): MarkedUserRow[] =>
  rows.filter(({ AGENT_DEALER }) => !['ADMIN', 'SUBADMIN'].includes(AGENT_DEALER ?? '')).map(named);

/** A sub-admin's row with one entry for each user who is mapped. */
export function withUsers(row: MappingRow): MappingRow & { USERS_NEW: MappedUser[] } {
  const PRODISC = row.PRODISC ?? '';
  const names = PRODISC.split(',').filter(Boolean);
  return { ...row, PRODISC, USERS_NEW: names.map(USER => ({ USER, MARKUSERTF: true, MARKUSERYN: 'Y' })) };
}

/** Unticked users go when the row is saved. */
export const ticked = (users: MappedUser[]): MappedUser[] =>
  users.map(user => ({ ...user, MARKUSERYN: user.MARKUSERTF ? 'Y' : 'N' }));
