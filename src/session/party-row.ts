import type { PartySaveRequest } from './offline/entries';
import type { PartyRow } from './rows';
import { pickedColumns } from './user/party';

/**
 * Each key of the party record that forms send, with the name of the form's field and the key of the party object that
 * pages pass around. A field that was neither loaded nor edited has no value and is left out of the record, so that the
 * server keeps what it has.
 */
export const recordKeys = {
  party: ['name', 'name'],
  partycode: ['party_code', 'code'],
  add1: ['add1', 'add'],
  add2: ['add2', 'list'],
  add3: ['add3', 'less'],
  add4: ['add4', 'for4'],
  station: ['station', 'station'],
  state: ['state', 'state'],
  remark: ['remark', 'remark'],
  territory: ['territory_s', 'type'],
  phone: ['phone', 'phone'],
  mobile: ['altmobile', 'mobile'],
  person: ['person', 'contact'],
  pgrp: ['smsgrp', 'pgrp'],
  terms: ['cl_days', 'terms'],
  email: ['e_mail', 'email'],
  tinno: ['statetin', 'previous_brand'],
  panno: ['pan_no', 'financial_status'],
  trdgroup: ['enquiry', 'enqry'],
  agent_name: ['agentname', 'agentname'],
  latitude: ['lat', 'latitude'],
  longitude: ['long', 'longitude'],
  allowed_mtr: ['allowed_mtr', 'allowed_mtr'],
  gstin: ['gstin', 'gstin'],
  aadharno: ['aadharno', 'newcode'],
  district: ['district', 'rangeadd'],
  pincode: ['pincode', 'pincode'],
  grpid: ['smsgrpid', 'groupid'],
  designation: ['designation', 'designation'],
  phone2: ['phone2', 'phone2'],
  phone3: ['phone3', 'phone3'],
  phone4: ['phone4', 'phone4'],
  person2: ['person2', 'person2'],
  person3: ['person3', 'person3'],
  person4: ['person4', 'person4'],
  desg2: ['designation2', 'desg2'],
  desg3: ['designation3', 'desg3'],
  desg4: ['designation4', 'desg4'],
  loanno: ['loan_no', 'workflg'],
  cifid: ['cif_id', 'tinno'],
  zone_partycode: ['zone_partycode', 'zone'],
} as const satisfies Record<string, [field: string, key: keyof typeof pickedColumns]>;

const columns = new Map<string, keyof PartyRow>([
  ...Object.entries(recordKeys).map(([name, [, key]]): [string, keyof PartyRow] => [name, pickedColumns[key]]),
  ['bgrp', 'BGRP'],
  ['contact_table', 'CONTACT'],
]);

const isFilled = (row: object): boolean => Object.values(row).some(Boolean);

/** Reads a party's machines, which forms send as rows or as JSON text, and drops the blank rows. */
function rows(value: unknown): unknown {
  try {
    const list: unknown = typeof value === 'string' ? JSON.parse(value || '[]') : value;
    return Array.isArray(list) ? list.filter(isFilled) : [];
  } catch {
    return [];
  }
}

/** Removes superfluous blanks from a name, as the server does: a search wouldn't find a name that contains them. */
export const tidyName = (name: unknown): string => text(name).trim().replace(/\s+/g, ' ');

export const text = (value: unknown): string =>
  typeof value === 'object' && value ? JSON.stringify(value) : `${value ?? ''}`;

function held(column: string, value: unknown): unknown {
  if (column === 'CONTACT') return rows(value);
  // A party without a position gets null, not an empty text, since check-ins measure the distance to it.
  return /^L(AT|ONG)ITUDE$/.test(column) && !value ? null : text(value);
}

/** Converts a party record that a form sent into a row of the party master. Keys that weren't sent are left out. */
export function rowOfRecord(request: PartySaveRequest): PartyRow {
  const known = Object.entries(request).flatMap(([key, value]) => {
    const column = columns.get(key);
    return column ? [[column, held(column, value)]] : [];
  });
  // The map of a day recognizes the user's base by this station.
  const base = request['tag_baselocation'] === 'Y' ? [['STATION', 'OFFICE']] : [];
  return Object.fromEntries([...known, ...base]) as PartyRow;
}

/** Whether two names or numbers are equal, even if one is a number and the other a text. */
export const isSameText = (one: unknown, other: unknown): boolean => one === other || text(one) === text(other);

/**
 * Whether a queued record belongs to this party. Several parties may share a name, so the server's number is compared,
 * too. New parties have none yet.
 */
export const isOf =
  ({ PARTY, CODEC }: PartyRow) =>
  ({ party, partycode }: PartySaveRequest): boolean =>
    isSameText(party, PARTY) && isSameText(partycode, CODEC);

/**
 * Returns the party's index in the list, or -1. A party that was created on this device has no number until the list is
 * downloaded again, so its name alone is enough.
 */
export function placeOf(rows: readonly PartyRow[], { PARTY, CODEC }: PartyRow): number {
  const place = rows.findIndex(row => isSameText(row.PARTY, PARTY) && isSameText(row.CODEC, CODEC));
  return place < 0 ? rows.findIndex(row => isSameText(row.PARTY, PARTY) && (!row.CODEC || !CODEC)) : place;
}

/**
 * Returns the party master with a saved party: added, or updated in its place. Rows without a name are dropped, because
 * nobody can pick them.
 */
export function withParty(list: PartyRow[], party: PartyRow): PartyRow[] {
  const rows = list.filter(({ PARTY }) => PARTY != null);
  const place = placeOf(rows, party);
  if (place < 0) return [...rows, party];
  // The server assigns the party's number, so a known one stays.
  rows[place] = { ...rows[place], ...party, CODEC: rows[place].CODEC || party.CODEC };
  return rows;
}

/** Applies queued changes to a list of parties. Returns the rows of these parties by their index in the list. */
export function changedRows(list: readonly PartyRow[], changes: PartySaveRequest[]): Map<number, PartyRow> {
  // Usually there are no changes, and going through the long list would take time.
  if (!changes.length) return new Map();
  const names = new Set(changes.map(({ party }) => text(party)));
  const places = [...list.keys()].filter(place => names.has(text(list[place].PARTY)));
  const rows = places.map(place => list[place]);
  for (const party of changes.map(rowOfRecord)) {
    const place = placeOf(rows, party);
    if (place < 0) continue;
    // In the editions that list work, a party has one row for each task or complaint.
    const { PARTY, CODEC } = rows[place];
    rows.forEach((row, i) => {
      if (isSameText(row.PARTY, PARTY) && isSameText(row.CODEC, CODEC)) [rows[i]] = withParty([row], party);
    });
  }
  return new Map(places.map((place, i) => [place, rows[i]]));
}
