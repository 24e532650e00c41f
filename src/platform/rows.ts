/** Sorting and searching of the row lists that the server sends. */
import { readDate, DateLike } from './dates';
import { bare } from './money';

export type SortKind = 'string' | 'date' | 'number';
type Row = object;

/** Sorts the given list itself and returns it. Null values of the column are replaced in the rows. */
export function sort_data<T extends Row>(rows: T[], key: string | string[], kind: SortKind, ascending: unknown): T[] {
  const column = String(key);
  const turn = ascending === true || ascending === 1 ? 1 : -1;
  const read = sortValue[kind]();
  // Each value is read once, not in every comparison: a long list takes some sixteen comparisons per row.
  const keyed = rows.map(row => {
    const value = read(row as Record<string, unknown>, column);
    // Unreadable values go last in both directions: NaN compares with nothing and would spoil the order of the others.
    return { row, value: Number.isNaN(value) ? turn * Infinity : value };
  });
  keyed.sort((a, b) => (a.value < b.value ? -turn : a.value > b.value ? turn : 0));
  keyed.forEach(({ row }, place) => (rows[place] = row));
  return rows;
}

type ReadValue = (row: Record<string, unknown>, column: string) => string | number;

const sortValue: Record<SortKind, () => ReadValue> = {
  string: () => (row, column) => {
    if (row[column] === null) row[column] = '';
    return String(row[column] ?? '').toLowerCase();
  },
  number: () => (row, column) => {
    if (row[column] === null) row[column] = ' ';
    return Number(bare(row[column]));
  },
  date: () => {
    // A long list has few different dates, so each one is parsed once.
    const known = new Map<unknown, number>();
    return (row, column) => {
      const date = row[column];
      let time = known.get(date);
      if (time === undefined) known.set(date, (time = readDate(date as DateLike).getTime()));
      return time;
    };
  },
};

/**
 * The rows with the text in one of the columns, letter case ignored. Without columns, the list consists of plain texts.
 */
export function filter<T>(list: T[], columns: string[] | undefined, text?: string | null): T[] {
  const wanted = wantedText(text);
  if (!wanted) return list;
  const holds = (value: unknown): boolean => foldText(value).includes(wanted);
  if (!columns?.length) return list.filter(element => element !== undefined && holds(element));
  return list.filter(row => columns.some(column => holds((row as Record<string, unknown>)[column])));
}

/**
 * Removes differences that nobody sees: double blanks, and Hindi letters whose signs are separate characters or not.
 */
export const asSeen = (text: string): string => text.normalize().replace(/ {2,}/g, ' ');

/**
 * Matches texts that need more than lower case to be compared: with apostrophes, double blanks or non-ASCII characters.
 */
const special = /[^\n -&(-~]| {2}/;

/**
 * A text in the form in which searches compare it. Apostrophes are backquotes in the server's lists, and curved on
 * iPhones.
 */
export function foldText(text: unknown): string {
  const lower = String(text ?? '').toLowerCase();
  return special.test(lower) ? asSeen(lower).replace(/['‘’]/g, '`') : lower;
}

/** The user's search term, without the blanks that phone keyboards put around a word. */
export const wantedText = (term: unknown): string => foldText(term).trim();

/** The text in which a row is searched. The line breaks keep a term from matching across two columns. */
export const searchText = (row: Row, columns: readonly string[]): string =>
  foldText(columns.map(column => (row as Record<string, unknown>)[column] ?? '').join('\n'));

export const removeDuplicates = <T>(list: T[]): T[] => [...new Set(list)];
