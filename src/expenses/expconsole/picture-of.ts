import { ExpenseConsoleRow } from '../../session/rows/expenses';

export interface Picture {
  src: string;
  /** Whether a tap shows it large. */
  opens: boolean;
}

/** What older apps stored for a bill that nobody photographed. */
const none = 'data:image/jpeg;base64,undefine';

/** The picture of an entry's bill. Some companies keep pictures as files beside the table. */
export function pictureOf(
  { IMG, IMG_PATH1, FLAT_IMG_EXISTS }: ExpenseConsoleRow,
  { db_typ, flat_filepath }: { db_typ: string; flat_filepath: string },
): Picture | undefined {
  if (db_typ !== 'P') return IMG && IMG !== none ? { src: IMG, opens: true } : undefined;
  return FLAT_IMG_EXISTS === 'Y' ? { src: (flat_filepath ?? '') + (IMG_PATH1 ?? ''), opens: false } : undefined;
}
