/** The tables of this feature alone. */
export interface PartyTables {
  /** The stations and states that each user looks after. */
  areas?: Record<string, string[]>;
  /** The code of the party that had a name before, by that name in small letters. */
  formerNames?: Record<string, string>;
}
