import { searchText, wantedText } from '../../platform/rows';
import type { Column } from './column';

/** The rows with the term in one of the columns, letter case ignored; all rows if the term is empty. */
export function matchRows<T extends object>(rows: readonly T[], columns: readonly string[], term?: string | null): T[] {
  const wanted = wantedText(term);
  return wanted ? rows.filter(row => searchText(row, columns).includes(wanted)) : [...rows];
}

/** The columns to search: those that the opener names, else those on screen. */
export const searchedColumns = (shown: Column[], searched?: string[]): string[] =>
  searched ?? shown.flatMap(({ show }) => (typeof show === 'string' ? show : []));
