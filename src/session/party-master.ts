import { inject, Injectable } from '@angular/core';
import { AppStorage } from './storage';
import { bareNumbers } from '../platform/phone';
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
  'CUST_COMPLAINT_NO',
] as const satisfies (keyof PartyRow)[];

const slice = 5000;

/** A number is found by its digits, too, however it was written. */
function textOf(row: PartyRow): string {
  const written = [row.PHONE, row.MOBILE].filter(phone => phone && !/^\d{10}$/.test(phone));
  return [searchText(row, searched), ...written.flatMap(bareNumbers)].join('\n');
}

export const withTexts = (rows: readonly PartyRow[]): Parties => ({ rows, texts: rows.map(textOf) });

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
      this.held = value ? Promise.resolve(this.hold(rows)) : undefined;
      this.user.party_list = rows;
    });
  }

  read(): Promise<Parties> {
    this.held ??= this.load();
    return this.held;
  }

  /** In slices, since a slow phone would not answer a tap while it folds the texts of a long list. */
  private async load(): Promise<Parties> {
    const rows = (await this.storage.get<PartyRow[]>('PARTYLIST')) ?? [];
    if (rows.length) this.user.partycount = rows.length;
    const texts: string[] = [];
    for (let start = 0; start < rows.length; start += slice) {
      await new Promise(done => setTimeout(done));
      texts.push(...withTexts(rows.slice(start, start + slice)).texts);
    }
    return { rows, texts };
  }

  private hold(rows: PartyRow[]): Parties {
    if (rows.length) this.user.partycount = rows.length;
    return withTexts(rows);
  }
}
