import { getFormatDt } from '../src/platform/dates';
import type { PartySaveRequest } from '../src/session/offline/entries';
import type { AnyRow, PartyRow } from '../src/session/rows';
import type { Call } from './call';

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

const text = (value: unknown): string =>
  typeof value === 'object' && value ? JSON.stringify(value) : `${value ?? ''}`;

/** A party as a form sent it, in the columns of the party master. Keys that weren't sent are left out. */
export function partyRow(request: AnyRow): PartyRow {
  const known = Object.entries(request).flatMap(([key, value]) => {
    const column = columns[key] ?? (sameName.includes(key) ? key.toUpperCase() : undefined);
    return column ? [[column, column === 'CONTACT' ? rows(value) : text(value)]] : [];
  });
  // The map of a day knows the user's base by this station.
  const base = request['tag_baselocation'] === 'Y' ? [['STATION', 'OFFICE']] : [];
  return Object.fromEntries([...known, ...base]) as PartyRow;
}

export const tidy = (name: unknown): string => text(name).trim().replace(/\s+/g, ' ');

export function findParty({ company }: Call, name: unknown): PartyRow | undefined {
  const wanted = tidy(name).toLowerCase();
  return company.parties.find(({ PARTY }) => PARTY?.toLowerCase() === wanted);
}

/** A tagged party is where the user's days begin, from the next login on. */
export function tagBase({ user }: Call, request: PartySaveRequest, { PARTY }: PartyRow): void {
  if (request['tag_baselocation'] === 'Y') user.login = { ...user.login, base_location: PARTY ?? '' };
}

/** What the service itself writes into a new party, whatever its form says. */
export function newParty(call: Call, request: PartySaveRequest): PartyRow {
  const number = Number(call.next('PARTY'));
  const { tenant } = call.company;
  return {
    ...partyRow(request),
    PARTY: tidy(request.party),
    CODEC: String(1000 + number),
    CODE: `${tenant}${String(number).padStart(5, '0')}`,
    AGENT: call.user.USR,
    USR: call.user.USR,
    ENTDT: getFormatDt(Date.now()),
  };
}

/** Who may change parties: the company's users table and settings tell it. */
export function mayChange({ company, user }: Call): boolean {
  const { complaint_allowed } = { ...company.login, ...user.login };
  const editions = complaint_allowed === 'Y' ? ['COMPLAINT', 'PROJECT'] : ['DORVIK', 'TASK', 'MARKETING'];
  return user.agent_dealer === 'ADMIN' || editions.includes(company.edition);
}

/** Writes a change into its party. What the form didn't know, and the numbers of the party, stay as they are. */
export function changeParty(call: Call, request: PartySaveRequest): PartyRow | undefined {
  const code = text(request['partycode']);
  const { parties } = call.company;
  const party = (code && parties.find(({ CODEC }) => CODEC === code)) || findParty(call, request.party);
  if (!party || !mayChange(call)) return undefined;
  const { PARTY, CODEC, AGENT } = party;
  const row = partyRow(request);
  Object.assign(party, row, { PARTY, CODEC, AGENT: row.AGENT || AGENT });
  tagBase(call, request, party);
  return party;
}
