import { ExpenseConsoleRow } from '../../session/rows/expenses';

export interface Picture {
  src: string;
  /** Whether a tap enlarges the picture. */
  opens: boolean;
}

/** The value that older releases stored for a bill without a photo. */
const none = 'data:image/jpeg;base64,undefine';

/** The picture of an entry's bill. Depending on the company, it is stored in the entry itself or as a file. */
export function pictureOf(
  { IMG, IMG_PATH1, FLAT_IMG_EXISTS }: ExpenseConsoleRow,
  { db_typ, flat_filepath }: { db_typ: string; flat_filepath: string },
): Picture | undefined {
  if (db_typ !== 'P') return IMG && IMG !== none ? { src: IMG, opens: true } : undefined;
  return FLAT_IMG_EXISTS === 'Y' ? { src: (flat_filepath ?? '') + (IMG_PATH1 ?? ''), opens: false } : undefined;
}
