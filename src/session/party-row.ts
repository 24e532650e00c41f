import type { PartySaveRequest } from './offline/entries';
import type { PartyRow } from './rows';
import { pickedColumns } from './user/party';

/**
 * The record that forms send of a party, key by key: the form's field, and the key of the party that pages pass around.
 * What was never loaded, typed or cleared has no value, and no key in the record either: the service keeps what it has.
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

/** The machines of a party, which forms send as rows or as their JSON text. Their last, blank row is nothing to keep. */
function rows(value: unknown): unknown {
  try {
    const list: unknown = typeof value === 'string' ? JSON.parse(value || '[]') : value;
    return Array.isArray(list) ? list.filter(isFilled) : [];
  } catch {
    return [];
  }
}

/** A name as the service writes it, which nobody can search under a blank too many. */
export const tidyName = (name: unknown): string => text(name).trim().replace(/\s+/g, ' ');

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
    const column = columns.get(key);
    return column ? [[column, held(column, value)]] : [];
  });
  // The map of a day knows the user's base by this station.
  const base = request['tag_baselocation'] === 'Y' ? [['STATION', 'OFFICE']] : [];
  return Object.fromEntries([...known, ...base]) as PartyRow;
}

/** Whether two names or numbers are the same, also where one came as a number and the other one as a text. */
export const isSameText = (one: unknown, other: unknown): boolean => one === other || text(one) === text(other);

/**
 * Whether a record that waits here is of this party. Several may have one name: the service's number tells them apart, and
 * a new one has none.
 */
export const isOf =
  ({ PARTY, CODEC }: PartyRow) =>
  ({ party, partycode }: PartySaveRequest): boolean =>
    isSameText(party, PARTY) && isSameText(partycode, CODEC);

/** Where a party stands in a list, or -1. What was made here gets its number only when the list comes anew. */
export function placeOf(rows: readonly PartyRow[], { PARTY, CODEC }: PartyRow): number {
  const place = rows.findIndex(row => isSameText(row.PARTY, PARTY) && isSameText(row.CODEC, CODEC));
  return place < 0 ? rows.findIndex(row => isSameText(row.PARTY, PARTY) && (!row.CODEC || !CODEC)) : place;
}

/** The party master with a party that was saved since: added, or changed where it stands. Nobody can pick a nameless row. */
export function withParty(list: PartyRow[], party: PartyRow): PartyRow[] {
  const rows = list.filter(({ PARTY }) => PARTY != null);
  const place = placeOf(rows, party);
  if (place < 0) return [...rows, party];
  // The party's number is the service's.
  rows[place] = { ...rows[place], ...party, CODEC: rows[place].CODEC || party.CODEC };
  return rows;
}

/** The rows of these parties as the changes leave them, by their places in the list. */
export function changedRows(list: readonly PartyRow[], changes: PartySaveRequest[]): Map<number, PartyRow> {
  // Mostly nothing waits, and the list is long.
  if (!changes.length) return new Map();
  const names = new Set(changes.map(({ party }) => text(party)));
  const places = [...list.keys()].filter(place => names.has(text(list[place].PARTY)));
  const rows = places.map(place => list[place]);
  for (const party of changes.map(rowOfRecord)) {
    const place = placeOf(rows, party);
    if (place < 0) continue;
    // Where work is listed, a party has a row for each task or complaint.
    const { PARTY, CODEC } = rows[place];
    rows.forEach((row, i) => {
      if (isSameText(row.PARTY, PARTY) && isSameText(row.CODEC, CODEC)) [rows[i]] = withParty([row], party);
    });
  }
  return new Map(places.map((place, i) => [place, rows[i]]));
}
