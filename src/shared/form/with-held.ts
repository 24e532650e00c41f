import type { GentblRow } from '../../session/rows';

/** The choices of a list, and what a stored record holds though the company has dropped or renamed it since. */
export const withHeld = (rows: GentblRow[] = [], held?: string | number | null): GentblRow[] =>
  !held || rows.some(({ NAME }) => NAME === held) ? rows : [{ NAME: `${held}` }, ...rows];
