import type { AnyRow } from '../../session/rows';

/** A column of a list: its heading, and how each row's cell is made. */
export interface Column {
  heading: string;
  /**
   * The name of the row's column, or a function that makes the cell's text. Without it, the cell shows the row's
   * number.
   */
  show?: string | ((row: AnyRow) => unknown);
  number?: boolean;
  /**
   * A free text that may be long. It is cut, and a tap shows the whole, so only for lists whose rows can't be picked.
   */
  written?: boolean;
  /** A number or code that only identifies the row. */
  minor?: boolean;
  colour?: (row: AnyRow) => string | undefined;
  /** Shows a picture icon after the text, coloured if this returns true. */
  hasPicture?: (row: AnyRow) => boolean;
}
