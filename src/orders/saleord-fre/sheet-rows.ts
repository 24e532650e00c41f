import type { AnyRow } from '../../session/rows';

/**
 * The rows of a spreadsheet's first sheet, by the texts of its heading. People put a title above that, and write "Code "
 * or "Quantity". The reader is fetched with the first file.
 */
export async function sheetRows(file: File): Promise<AnyRow[]> {
  const [{ read, utils }, content] = await Promise.all([import('@e965/xlsx'), file.arrayBuffer()]);
  const book = read(content);
  const first = book.Sheets[book.SheetNames[0]];
  const lines = utils.sheet_to_json<unknown[]>(first, { header: 1, defval: '' });
  const names = lines.map(cells => cells.map(cell => String(cell).replace(/\s/g, '').toUpperCase()));
  // Without quantities the service refuses each row. What is no sheet, as a PDF, has none of these names.
  const heading = [/^QUANTITY$/, /^(ALT|C)?CODE$/]
    .map(name => names.findIndex(row => row.some(text => name.test(text))))
    .find(place => place >= 0);
  if (heading === undefined) return [];
  const rowOf = (cells: unknown[]): AnyRow => {
    const given = cells
      .map((cell, place) => [names[heading][place], cell])
      .filter(([name, cell]) => name && cell !== '');
    // Of two columns with one name the first one counts.
    return Object.fromEntries(given.reverse());
  };
  return lines
    .slice(heading + 1)
    .map(rowOf)
    .filter(row => Object.keys(row).length);
}
