import type { AnyRow, PartyRow } from '../src/session/rows';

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

/** The machines of a party, which forms send as rows or as their JSON text. */
function rows(value: unknown): unknown {
  try {
    return typeof value === 'string' ? JSON.parse(value || '[]') : value;
  } catch {
    return [];
  }
}

const text = (value: unknown): string =>
  typeof value === 'object' && value ? JSON.stringify(value) : `${value ?? ''}`;

/** A party as a form sent it, in the columns of the party master. Keys that weren't sent are left out. */
export function partyRow(request: AnyRow): PartyRow {
  const known = Object.entries(request).flatMap(([key, value]) => {
    const column = columns[key] ?? (sameName.includes(key) ? key.toUpperCase() : undefined);
    return column ? [[column, column === 'CONTACT' ? rows(value) : text(value)]] : [];
  });
  return Object.fromEntries(known) as PartyRow;
}
