import { inject, Injectable } from '@angular/core';
import { AppStorage } from './storage';
import { bareNumbers } from '../platform/phone';
import { searchText } from '../platform/rows';
import { PartyRow } from './rows';
import { UserService } from './user/user.service';

/** Parties with their search texts, which are built only once. All readers share the rows, so nobody may edit them. */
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

/** Phone numbers that aren't stored as ten bare digits are added in that form, too, so that a search finds both. */
function textOf(row: PartyRow): string {
  const written = [row.PHONE, row.MOBILE].filter(phone => phone && !/^\d{10}$/.test(phone));
  return [searchText(row, searched), ...written.flatMap(bareNumbers)].join('\n');
}

export const withTexts = (rows: readonly PartyRow[]): Parties => ({ rows, texts: rows.map(textOf) });

/** Keeps the party master in memory, once for all readers. Each write of `PARTYLIST` to the storage replaces it. */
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

  /** Builds the search texts in slices, so that a slow phone still reacts to taps while it prepares a long list. */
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
