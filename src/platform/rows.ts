/** Sorting and searching of the row lists that the service sends. */
import { readDate, DateLike } from './dates';
import { bare } from './money';

export type SortKind = 'string' | 'date' | 'number';
type Row = object;

/** Sorts the given list itself and returns it. Null values of the column are replaced in the rows. */
export function sort_data<T extends Row>(rows: T[], key: string | string[], kind: SortKind, ascending: unknown): T[] {
  const column = String(key);
  const turn = ascending === true || ascending === 1 ? 1 : -1;
  const read = sortValue[kind]();
  // Each value is read once: a comparison runs some sixteen times a row on a long list.
  const keyed = rows.map(row => {
    const value = read(row as Record<string, unknown>, column);
    // What can't be read goes last, either way: it compares with nothing and would spoil the order of the others.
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
    // A long list has few different days.
    const known = new Map<unknown, number>();
    return (row, column) => {
      const date = row[column];
      let time = known.get(date);
      if (time === undefined) known.set(date, (time = readDate(date as DateLike).getTime()));
      return time;
    };
  },
};

/** The rows of which a listed column holds the text, letter case ignored; without columns, the texts that hold it. */
export function filter<T>(list: T[], columns: string[] | undefined, text?: string | null): T[] {
  const wanted = wantedText(text);
  if (!wanted) return list;
  const holds = (value: unknown): boolean => foldText(value).includes(wanted);
  if (!columns?.length) return list.filter(element => element !== undefined && holds(element));
  return list.filter(row => columns.some(column => holds((row as Record<string, unknown>)[column])));
}

/** Nobody sees two blanks between words, nor that a keyboard wrote a Hindi letter and its sign as one character. */
export const asSeen = (text: string): string => text.normalize().replace(/ {2,}/g, ' ');

/** What makes a text look other than it is: an apostrophe, a sign that isn't ASCII, two blanks. Most have none. */
const special = /[^\n -&(-~]| {2}/;

/** A text as searches compare it. An apostrophe is a backquote in the service's lists, and a curved one on iPhones. */
export function foldText(text: unknown): string {
  const lower = String(text ?? '').toLowerCase();
  return special.test(lower) ? asSeen(lower).replace(/['‘’]/g, '`') : lower;
}

/** What the user searches for. The blanks that a phone's keyboard puts around a word don't count. */
export const wantedText = (term: unknown): string => foldText(term).trim();

/** What a row is searched for. The line breaks keep a term from matching across two columns. */
export const searchText = (row: Row, columns: readonly string[]): string =>
  foldText(columns.map(column => (row as Record<string, unknown>)[column] ?? '').join('\n'));

export const removeDuplicates = <T>(list: T[]): T[] => [...new Set(list)];
