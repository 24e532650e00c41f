import type { AnyRow } from '../../session/rows';

/** The rows of a spreadsheet's first sheet, by the texts of its first row. The reader is fetched with the first file. */
export async function sheetRows(file: File): Promise<AnyRow[]> {
  const [{ read, utils }, content] = await Promise.all([import('@e965/xlsx'), file.arrayBuffer()]);
  const book = read(content);
  return utils.sheet_to_json<AnyRow>(book.Sheets[book.SheetNames[0]]);
}
