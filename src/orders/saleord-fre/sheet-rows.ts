import type { AnyRow } from '../../session/rows';

/**
 * Reads the rows of a spreadsheet's first sheet, by the column names in its heading. There may be a title above it, and
 * blanks and small letters in the names. The library for this is loaded with the first file.
 */
export async function sheetRows(file: File): Promise<AnyRow[]> {
  const [{ read, utils }, content] = await Promise.all([import('@e965/xlsx'), file.arrayBuffer()]);
  const book = read(content);
  const first = book.Sheets[book.SheetNames[0]];
  const lines = utils.sheet_to_json<unknown[]>(first, { header: 1, defval: '' });
  const names = lines.map(cells => cells.map(cell => String(cell).replace(/\s/g, '').toUpperCase()));
  // The heading has a "QUANTITY", without which the server refuses each row, or at least a code. A PDF has neither.
  const heading = [/^QUANTITY$/, /^(ALT|C)?CODE$/]
    .map(name => names.findIndex(row => row.some(text => name.test(text))))
    .find(place => place >= 0);
  if (heading === undefined) return [];
  const rowOf = (cells: unknown[]): AnyRow => {
    const given = cells
      .map((cell, place) => [names[heading][place], cell])
      .filter(([name, cell]) => name && cell !== '');
    // If two columns have the same name, the first one counts.
    return Object.fromEntries(given.reverse());
  };
  return lines
    .slice(heading + 1)
    .map(rowOf)
    .filter(row => Object.keys(row).length);
}
