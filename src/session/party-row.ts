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

/**
 * Whether both rows are of one party. Several may have one name: the service's number tells them apart. What was made here
 * has none yet.
 */
export const isOneParty = (one: PartyRow, other: PartyRow): boolean =>
  one.PARTY === other.PARTY && (!one.CODEC || !other.CODEC || one.CODEC === other.CODEC);

/** Whether a record that waits here is of this party. */
export const isOf =
  (party: PartyRow) =>
  ({ party: PARTY, partycode }: PartySaveRequest): boolean =>
    isOneParty(party, { PARTY, CODEC: text(partycode) });

/** The party master with a party that was saved since: added, or changed where it stands. Nobody can pick a nameless row. */
export function withParty(list: PartyRow[], party: PartyRow): PartyRow[] {
  const rows = list.filter(({ PARTY }) => PARTY != null);
  const place = rows.findIndex(row => isOneParty(row, party));
  if (place < 0) return [...rows, party];
  // The party's number is the service's.
  rows[place] = { ...rows[place], ...party, CODEC: rows[place].CODEC };
  return rows;
}
