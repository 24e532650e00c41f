import { searchText, wantedText } from '../../platform/rows';
import type { Column } from './column';

/** The rows of which one of the columns holds the term, letter case ignored; all of them for an empty one. */
export function matchRows<T extends object>(rows: readonly T[], columns: readonly string[], term?: string | null): T[] {
  const wanted = wantedText(term);
  return wanted ? rows.filter(row => searchText(row, columns).includes(wanted)) : [...rows];
}

/** Where a search looks: in the opener's columns, or else in those on screen. */
export const searchedColumns = (shown: Column[], searched?: string[]): string[] =>
  searched ?? shown.flatMap(({ show }) => (typeof show === 'string' ? show : []));
