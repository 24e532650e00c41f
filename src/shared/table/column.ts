import type { AnyRow } from '../../session/rows';

/** A column of a list: what heads it, and what it shows of a row. */
export interface Column {
  heading: string;
  /** The row's column, or what the cell makes of the row. Without it the cell counts the rows from 1. */
  show?: string | ((row: AnyRow) => unknown);
  number?: boolean;
  /** What people write, in a list that is only shown. */
  written?: boolean;
  /** A number or code that only tells rows apart. */
  minor?: boolean;
  colour?: (row: AnyRow) => string | undefined;
  /** Draws a picture sign after the text, in the accent where this holds. */
  hasPicture?: (row: AnyRow) => boolean;
}
