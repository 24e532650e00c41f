import { inject, Injectable } from '@angular/core';
import { AppStorage } from '../platform/storage';
import { searchText } from '../platform/rows';
import { PartyRow } from './rows';
import { UserService } from './user/user.service';

/** Rows with their searched texts, joined and folded once. Nobody edits the rows: all readers share them. */
export interface Parties {
  readonly rows: readonly PartyRow[];
  readonly texts: readonly string[];
}

const searched = [
  'PARTY',
  'STATE',
  'STATION',
  'PERSON',
  'MOBILE',
  'PHONE',
  'WORKFLG',
  'TINNO',
  'COMPLAINT_NO',
] as const satisfies (keyof PartyRow)[];

export const withTexts = (rows: readonly PartyRow[]): Parties => ({
  rows,
  texts: rows.map(row => searchText(row, searched)),
});

/**
 * The stored party master, once in memory for all who read it. Whoever stores another `PARTYLIST` replaces it here too.
 */
@Injectable({ providedIn: 'root' })
export class PartyMaster {
  private readonly storage = inject(AppStorage);
  private readonly user = inject(UserService);
  private held?: Promise<Parties>;

  constructor() {
    this.storage.written.subscribe(({ key, value }) => {
      if (key !== 'PARTYLIST') return;
      const rows = (value ?? []) as PartyRow[];
      this.held = value ? Promise.resolve(withTexts(rows)) : undefined;
      this.user.party_list = rows;
    });
  }

  read(): Promise<Parties> {
    this.held ??= this.storage.get<PartyRow[]>('PARTYLIST').then(rows => withTexts(rows ?? []));
    return this.held;
  }
}
