import type { PartySaveRequest } from './offline/entries';
import type { PartyRow } from './rows';

/** Columns whose name differs from the key in which a party form sends them. */
const columns: Record<string, string> = {
  partycode: 'CODEC',
  tinno: 'STATETIN',
  panno: 'PANPAYEE',
  agent_name: 'AGENT',
  aadharno: 'NEWCODE',
  district: 'RANGEADD',
  grpid: 'MKTMGR',
  designation: 'DEPOALTNM',
  phone2: 'PAR2',
  phone3: 'PAR3',
  phone4: 'PAR4',
  person2: 'CODE2',
  person3: 'CODE3',
  person4: 'CODE4',
  desg2: 'BGRP2',
  desg3: 'BGRP3',
  desg4: 'BGRP4',
  loanno: 'WORKFLG',
  cifid: 'TINNO',
  contact_table: 'CONTACT',
  zone_partycode: 'ZONE',
};
const sameName = `party add1 add2 add3 add4 station state remark territory phone mobile person bgrp pgrp terms email
trdgroup latitude longitude allowed_mtr gstin pincode`.split(/\s+/);

const isFilled = (row: object): boolean => Object.values(row).some(Boolean);

/** The machines of a party, which forms send as rows or as their JSON text. Their last, blank row is nothing to keep. */
function rows(value: unknown): unknown {
  try {
    const list: unknown = typeof value === 'string' ? JSON.parse(value || '[]') : value;
    return Array.isArray(list) ? list.filter(isFilled) : [];
  } catch {
    return [];
  }
}

export const text = (value: unknown): string =>
  typeof value === 'object' && value ? JSON.stringify(value) : `${value ?? ''}`;

function held(column: string, value: unknown): unknown {
  if (column === 'CONTACT') return rows(value);
  // A check-in measures the distance to whatever stands here.
  return /^L(AT|ONG)ITUDE$/.test(column) && !value ? null : text(value);
}

/** A party as a form sent it, in the columns of the party master. Keys that weren't sent are left out. */
export function rowOfRecord(request: PartySaveRequest): PartyRow {
  const known = Object.entries(request).flatMap(([key, value]) => {
    const column = columns[key] ?? (sameName.includes(key) ? key.toUpperCase() : undefined);
    return column ? [[column, held(column, value)]] : [];
  });
  // The map of a day knows the user's base by this station.
  const base = request['tag_baselocation'] === 'Y' ? [['STATION', 'OFFICE']] : [];
  return Object.fromEntries([...known, ...base]) as PartyRow;
}

/** The party master with a party that was saved since: added, or changed where it stands. Nobody can pick a nameless row. */
export function withParty(list: PartyRow[], party: PartyRow): PartyRow[] {
  const rows = list.filter(({ PARTY }) => PARTY != null);
  const place = rows.findIndex(({ PARTY }) => PARTY === party.PARTY);
  if (place < 0) return [...rows, party];
  // The party's number is the service's.
  rows[place] = { ...rows[place], ...party, CODEC: rows[place].CODEC };
  return rows;
}
