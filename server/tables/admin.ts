import type { HelpVideoRow } from '../../src/session/rows/dashboard';

export interface AdminTables {
  /** The users whom each sub-admin leads. */
  subadmins: Record<string, string[]>;
  /** The users whose visits each leader is told about by messenger. */
  telegramMarks: Record<string, string[]>;
  videos: HelpVideoRow[];
  /** The address of each category's picture. */
  categoryPictures: Record<string, string>;
}
