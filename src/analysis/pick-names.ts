import type { GentblRow } from '../session/rows/common';
import type { Pickers } from '../shared/picker/pickers.service';

/** The ticked names, as the service's scripts want them and as people read them. */
export interface PickedNames {
  data: string;
  data1: string;
}

/** Lets the user tick names to filter by. The settings may hold one several times, as for each project. */
export function pickNames(
  pickers: Pickers,
  list: 'CALLLIST_FILTER' | 'FOLLOWLIST_FILTER',
  rows: GentblRow[],
): Promise<PickedNames | undefined> {
  return pickers.row(list, [...new Map(rows.map(row => [row.NAME, row])).values()]);
}
