import type { GentblRow } from '../session/rows/common';
import type { Pickers } from '../shared/picker/pickers.service';

/** The ticked names: `data` quotes them for the server's scripts, `data1` is for people. */
export interface PickedNames {
  data: string;
  data1: string;
}

/** Lets the user tick names to filter by. The settings may contain a name several times, once for each project. */
export function pickNames(
  pickers: Pickers,
  list: 'CALLLIST_FILTER' | 'FOLLOWLIST_FILTER',
  rows: GentblRow[],
): Promise<PickedNames | undefined> {
  return pickers.row(list, [...new Map(rows.map(row => [row.NAME, row])).values()]);
}
