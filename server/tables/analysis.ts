/** The way to an entry from the one before it: metres as measured, and kilometres that a manager entered instead. */
export interface Leg {
  metres?: number;
  manual?: string;
}

/** The tables of this feature alone. */
export interface AnalysisTables {
  /** By the number of the entry that the way ended at. */
  legs: Record<string, Leg>;
  /** Kilometres that a manager entered for a whole day, by user and day. */
  dayDistances: Record<string, string>;
}
