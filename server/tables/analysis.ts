/** The distance to an entry from the one before it: measured in metres, or in kilometres as corrected by a manager. */
export interface Leg {
  metres?: number;
  manual?: string;
}

export interface AnalysisTables {
  /** By the number (SNO) of the entry at the end of each distance. */
  legs: Record<string, Leg>;
  /** Kilometres that a manager entered for a whole day, by user and day. */
  dayDistances: Record<string, string>;
}
