import { searchText, wantedText } from '../platform/rows';

/** The rows of which one of the columns holds the term, letter case ignored; all of them for an empty one. */
export function matchRows<T extends object>(rows: readonly T[], columns: readonly string[], term?: string | null): T[] {
  const wanted = wantedText(term);
  return wanted ? rows.filter(row => searchText(row, columns).includes(wanted)) : [...rows];
}
