import { getFormatDt } from '../src/platform/dates';
import { formSettings, hasPersonField } from '../src/parties/new-party-offline/form-settings';
import type { PartySaveRequest } from '../src/session/offline/entries';
import { rowOfRecord, text, tidyName } from '../src/session/party-row';
import type { PartyRow, VisitRow } from '../src/session/rows';
import type { Call } from './call';
import { seenRows } from './scripts/analysis-rows';

type OfCompany = Pick<Call, 'company'>;

/** The party that has this name now, in any case unless one is written just so. */
export function partyNamed({ company }: OfCompany, name: unknown): PartyRow | undefined {
  const wanted = tidyName(name).toLowerCase();
  const { parties } = company;
  return parties.find(({ PARTY }) => PARTY === name) ?? parties.find(({ PARTY }) => PARTY?.toLowerCase() === wanted);
}

/** The party that a name stands for. Devices that didn't hear of a new name go on with the old one. */
export function findParty(call: OfCompany, name: unknown): PartyRow | undefined {
  const { parties, formerNames = {} } = call.company;
  const former = tidyName(name).toLowerCase();
  const code = Object.hasOwn(formerNames, former) ? formerNames[former] : undefined;
  return partyNamed(call, name) ?? (code ? parties.find(({ CODE }) => CODE === code) : undefined);
}

/** The same among those that the caller may use. */
export function ownParty(call: Call, name: unknown): PartyRow | undefined {
  const party = findParty(call, name);
  return party && call.parties.includes(party) ? party : undefined;
}

/**
 * Who may not see all parties gets those of his stations and states, his own, and those at which days begin. Whoever never
 * had a place marked gets all.
 */
function isListed(call: Call): (party: PartyRow) => boolean {
  const { company, rights, user } = call;
  const marked = company.areas?.[user.USR];
  if (rights['viewallparty'] === 'Y' || !marked) return () => true;
  const areas = new Set(marked.map(area => area.toUpperCase()));
  const actions = call.settings('FOLLOWUP ACTION').map(({ PRODISC }) => PRODISC ?? '');
  const bases = [rights['base_location'] ?? '', ...actions].filter(Boolean).map(name => findParty(call, name));
  return party =>
    party.AGENT === user.USR ||
    [party.STATION, party.STATE].some(place => areas.has(place?.toUpperCase() ?? '')) ||
    bases.includes(party);
}

export const listedParties = (call: Call): PartyRow[] => call.parties.filter(isListed(call));

/** Nobody gets a party to see by what he changes of it, unless there is work there that he may see. */
function isTaken(call: Call, party: PartyRow, request: PartySaveRequest): boolean {
  const listed = isListed(call);
  const gets = request['tag_baselocation'] === 'Y' || listed({ ...party, ...rowOfRecord(request) });
  return gets && !listed(party) && !seenRows(call).some(({ PARTY }) => PARTY === party.PARTY);
}

/** The name under which a record is kept. What stands for no party may have one later: without blanks too many. */
export const presentName = (call: Call, name: string): string => findParty(call, name)?.PARTY ?? tidyName(name);

/** A tagged party is where the user's days begin, from the next login on, until its tag is taken away. */
export function tagBase({ user, rights }: Call, request: PartySaveRequest, { PARTY }: PartyRow): void {
  const tag = request['tag_baselocation'];
  if (tag !== 'Y' && !(tag === 'N' && rights['base_location'] === PARTY)) return;
  user.login = { ...user.login, base_location: tag === 'Y' ? (PARTY ?? '') : '' };
}

/** What the service itself writes into a new party, whatever its form says. */
export function newParty(call: Call, request: PartySaveRequest): PartyRow {
  const number = Number(call.next('PARTY'));
  const { tenant } = call.company;
  return {
    ...rowOfRecord(request),
    PARTY: tidyName(request.party),
    CODEC: String(1000 + number),
    CODE: `${tenant}${String(number).padStart(5, '0')}`,
    AGENT: call.user.USR,
    USR: call.user.USR,
    ENTDT: getFormatDt(Date.now()),
  };
}

/** Whether a new party needs the phone that it lacks. None is asked for where the company's form has no field for it. */
export function lacksPhone(call: Call, phone: unknown): boolean {
  if (phone || call.text('ALLOW_YN') !== 'Y') return false;
  const visible = call.settings('PARTY VISIBLE ON/OFF');
  return hasPersonField(formSettings({ rules: [], password: [], visible }), 'showphone');
}

/** Who may change parties: the company's users table and settings tell it. */
export function mayChange({ company, user, rights }: Call): boolean {
  // In sales nobody registers complaints, whatever the table says.
  const others = rights['complaint_allowed'] === 'Y' ? ['COMPLAINT', 'PROJECT'] : ['TASK'];
  const editions = ['DORVIK', 'MARKETING', ...others];
  return user.agent_dealer === 'ADMIN' || editions.includes(company.edition);
}

type Machine = Record<'MODELNO' | 'SERIALNO' | 'MREMARKS', unknown>;
const machinesIn = (contact_table: unknown) => rowOfRecord({ contact_table }).CONTACT as unknown as Machine[];
const isIn = (rows: Machine[], wanted: Machine): boolean => {
  const written = ({ MODELNO, SERIALNO, MREMARKS }: Machine) => JSON.stringify([MODELNO, SERIALNO, MREMARKS].map(text));
  return rows.some(row => written(row) === written(wanted));
};

/**
 * Forms send all machines of a party, and beside them those that they began with: what others have added or removed
 * since then stays so.
 */
function machinesOf(call: Call, { CODEC, CONTACT }: PartyRow, request: PartySaveRequest, key?: string): Machine[] {
  const now = machinesIn(request['contact_table']);
  const save = `MACHINES ${CODEC}`;
  // A save that comes again goes on from what its first time has written.
  const began = call.noted(save, key) ?? request['contact_table_was'];
  call.note(save, JSON.stringify(now), key);
  if (began === undefined) return now;
  const [held, was] = [CONTACT, began].map(machinesIn);
  const others = held.filter(row => !isIn(was, row) && !isIn(now, row));
  return [...now.filter(row => isIn(held, row) || !isIn(was, row)), ...others];
}

/** Writes a change into its party. What the form didn't know, and the numbers of the party, stay as they are. */
export function changeParty(call: Call, request: PartySaveRequest): PartyRow | undefined {
  const code = text(request['partycode']);
  const party = (code && call.parties.find(({ CODEC }) => CODEC === code)) || ownParty(call, request.party);
  if (!party || !mayChange(call) || isTaken(call, party, request)) return undefined;
  const { PARTY, CODEC, AGENT, PHONE } = party;
  const row = rowOfRecord(request);
  // Of an upload's changes each has a key of its own.
  const key = text(request['SAVE_KEY']) || undefined;
  const machines = 'CONTACT' in row && { CONTACT: machinesOf(call, party, request, key) };
  call.write<object>(party, `PARTY ${CODEC}`, { ...row, ...machines, PARTY, CODEC, AGENT: row.AGENT || AGENT }, key);
  // Its records hold the phone of their customer, which tells them from those of another party with its name.
  const isShared = call.company.parties.some(other => other !== party && other.PARTY === PARTY);
  const isOwn = (held: VisitRow): boolean => held.PARTY === PARTY && (!isShared || held.PHONE === PHONE);
  if ('PHONE' in row) for (const held of call.company.visits.filter(isOwn)) held.PHONE = party.PHONE;
  tagBase(call, request, party);
  return party;
}
