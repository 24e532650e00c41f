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
   * For free texts that may be long: the cell shows only the first lines until the user taps it. Don't set this in a
   * list whose rows can be picked, since that tap would also pick the row.
   */
  written?: boolean;
  /** A number or code that only identifies the row. */
  minor?: boolean;
  colour?: (row: AnyRow) => string | undefined;
  /** Shows a picture icon after the text, coloured if this returns true. */
  hasPicture?: (row: AnyRow) => boolean;
}
