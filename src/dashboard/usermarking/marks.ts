import { MappedUser, MappingRow, MarkedUserRow } from '../../session/rows/dashboard';

/** Turns the table into a form with a field for each cell, so that a save changes only the cells that were edited. */
export const cellsOf = (rows: MarkedUserRow[]): Record<string, unknown> =>
  Object.fromEntries(
    rows.flatMap(row => Object.entries(row).map(([column, value]) => [`${row.USR}/${column}`, value])),
  );

/** The rows with the values of these cells. */
export const withCells = (rows: MarkedUserRow[], cells: Record<string, unknown>): MarkedUserRow[] =>
  rows.map(row => Object.fromEntries(Object.keys(row).map(column => [column, cells[`${row.USR}/${column}`]])));

/** The rows as the server expects them: without missing fields, and with the tick as "Y" or "N". */
export const savedMarks = (rows: MarkedUserRow[]): MarkedUserRow[] =>
  rows.map(row => ({
    ...row,
    EXPTYP: row.EXPTYP ?? '',
    PRODCONS: row.PRODCONS ?? '',
    OTHREG: row.OTHREG ?? '',
    MARKSUBADMIN: row.MARKSUBADMINTF ? 'Y' : 'N',
  }));

const named = (row: MarkedUserRow): MarkedUserRow => ({ ...row, NAME: row.USR });

/** The users who can lead others. `usersOf` returns those who can be led. */
export const leadersOf = (rows: MarkedUserRow[]): MarkedUserRow[] =>
  rows.filter(({ MARKSUBADMIN }) => MARKSUBADMIN === 'Y').map(named);
export const usersOf = (rows: MarkedUserRow[]): MarkedUserRow[] =>
  rows.filter(({ AGENT_DEALER }) => !['ADMIN', 'SUBADMIN'].includes(AGENT_DEALER ?? '')).map(named);

/** Adds to a sub-admin's row an entry for each user who is mapped to them. */
export function withUsers(row: MappingRow): MappingRow & { USERS_NEW: MappedUser[] } {
  const PRODISC = row.PRODISC ?? '';
  const names = PRODISC.split(',').filter(Boolean);
  return { ...row, PRODISC, USERS_NEW: names.map(USER => ({ USER, MARKUSERTF: true, MARKUSERYN: 'Y' })) };
}

/** Writes each tick as "Y" or "N". Saving the row removes the users with "N". */
export const ticked = (users: MappedUser[]): MappedUser[] =>
  users.map(user => ({ ...user, MARKUSERYN: user.MARKUSERTF ? 'Y' : 'N' }));
