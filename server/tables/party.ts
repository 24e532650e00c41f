/** The tables of this feature alone. */
export interface PartyTables {
  /** The stations and states that each user looks after. */
  areas?: Record<string, string[]>;
}
