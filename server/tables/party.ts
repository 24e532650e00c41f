export interface PartyTables {
  /** The stations and states that are allocated to each user. */
  areas?: Record<string, string[]>;
  /** The codes of renamed parties by their former names, in lower case. */
  formerNames?: Record<string, string>;
}
