import type { GentblRow } from '../../session/rows';

/** The choices of a list, with the record's own value in case the company has since removed or renamed that choice. */
export const withHeld = (rows: GentblRow[] = [], held?: string | number | null): GentblRow[] =>
  !held || rows.some(({ NAME }) => NAME === held) ? rows : [{ NAME: `${held}` }, ...rows];
