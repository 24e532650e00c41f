/** The service stores names with a backquote where people write an apostrophe; a search finds both. */
export const foldText = (text: unknown): string =>
  String(text ?? '')
    .toLowerCase()
    .replaceAll("'", '`');

/** A row's searched texts in one; the line breaks keep a term from matching across two columns. */
export const joinTexts = (row: object, columns: readonly string[]): string =>
  foldText(columns.map(column => (row as Record<string, unknown>)[column] ?? '').join('\n'));

/** The rows of which one of the columns holds the term, letter case ignored. */
export function matchRows<T extends object>(rows: readonly T[], columns: readonly string[], term?: string | null): T[] {
  const wanted = foldText(term);
  return wanted ? rows.filter(row => joinTexts(row, columns).includes(wanted)) : [...rows];
}
