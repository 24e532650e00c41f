import type { HelpVideoRow } from '../../src/session/rows/dashboard';

/** The tables of this feature alone. */
export interface AdminTables {
  /** The users whom each sub-admin leads. */
  subadmins: Record<string, string[]>;
  /** Whose work each user hears of by messenger. */
  telegramMarks: Record<string, string[]>;
  videos: HelpVideoRow[];
  /** The address of each category's picture. */
  categoryPictures: Record<string, string>;
}
