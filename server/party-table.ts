import { getFormatDt } from '../src/platform/dates';
import { formSettings, hasPersonField } from '../src/parties/new-party-offline/form-settings';
import type { PartySaveRequest } from '../src/session/offline/entries';
import { rowOfRecord, text, tidyName } from '../src/session/party-row';
import type { PartyRow, VisitRow } from '../src/session/rows';
import type { Call } from './call';
import { seenRows } from './scripts/analysis-rows';

type OfCompany = Pick<Call, 'company'>;

/** Finds a party by its present name. An exact match comes before one that ignores upper and lower case. */
export function partyNamed({ company }: OfCompany, name: unknown): PartyRow | undefined {
  const wanted = tidyName(name).toLowerCase();
  const { parties } = company;
  return parties.find(({ PARTY }) => PARTY === name) ?? parties.find(({ PARTY }) => PARTY?.toLowerCase() === wanted);
}

/** Finds a party by its present or a former name, since devices may not know yet that it was renamed. */
export function findParty(call: OfCompany, name: unknown): PartyRow | undefined {
  const { parties, formerNames = {} } = call.company;
  const former = tidyName(name).toLowerCase();
  const code = Object.hasOwn(formerNames, former) ? formerNames[former] : undefined;
  return partyNamed(call, name) ?? (code ? parties.find(({ CODE }) => CODE === code) : undefined);
}

/** Like `findParty`, but only among the parties that the user may use. */
export function ownParty(call: Call, name: unknown): PartyRow | undefined {
  const party = findParty(call, name);
  return party && call.parties.includes(party) ? party : undefined;
}

/**
 * Tells which parties the user sees. Without the right `viewallparty`, these are the parties in the stations and states
 * allocated to them, the ones assigned to them, and those where days begin. Users who were never allocated a place see
 * all.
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

/** Whether a change would make a hidden party visible to the user. It is then refused, unless they see work there. */
function isTaken(call: Call, party: PartyRow, request: PartySaveRequest): boolean {
  const listed = isListed(call);
  const gets = request['tag_baselocation'] === 'Y' || listed({ ...party, ...rowOfRecord(request) });
  return gets && !listed(party) && !seenRows(call).some(({ PARTY }) => PARTY === party.PARTY);
}

/** Returns the present name of a party. An unknown name is only tidied, so that it matches a party added later. */
export const presentName = (call: Call, name: string): string => findParty(call, name)?.PARTY ?? tidyName(name);

/**
 * Makes a tagged party the place where the user's days begin, or undoes that. The app learns of it at the next login.
 */
export function tagBase({ user, rights }: Call, request: PartySaveRequest, { PARTY }: PartyRow): void {
  const tag = request['tag_baselocation'];
  if (tag !== 'Y' && !(tag === 'N' && rights['base_location'] === PARTY)) return;
  user.login = { ...user.login, base_location: tag === 'Y' ? (PARTY ?? '') : '' };
}

/** Makes the row of a new party. Its numbers, user and date come from the server, whatever the form sends. */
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

/** Whether a new party lacks a required phone. None is required if the company hides that field of the form. */
export function lacksPhone(call: Call, phone: unknown): boolean {
  if (phone || call.text('ALLOW_YN') !== 'Y') return false;
  const visible = call.settings('PARTY VISIBLE ON/OFF');
  return hasPersonField(formSettings({ rules: [], password: [], visible }), 'showphone');
}

/** Whether the user may change parties, which depends on their role, the edition and the right `complaint_allowed`. */
export function mayChange({ company, user, rights }: Call): boolean {
  // In the sales editions everybody may: nobody registers complaints there, so that right says nothing.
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
 * Merges the machines of a party that a form sends with the stored ones. The form also sends the machines that it was
 * opened with, so that what others added or removed since then is kept.
 */
function machinesOf(call: Call, { CODEC, CONTACT }: PartyRow, request: PartySaveRequest, key?: string): Machine[] {
  const now = machinesIn(request['contact_table']);
  const save = `MACHINES ${CODEC}`;
  // A repeated save is compared with what the attempt before sent, not with what the form was opened with.
  const began = call.noted(save, key) ?? request['contact_table_was'];
  call.note(save, JSON.stringify(now), key);
  if (began === undefined) return now;
  const [held, was] = [CONTACT, began].map(machinesIn);
  const others = held.filter(row => !isIn(was, row) && !isIn(now, row));
  return [...now.filter(row => isIn(held, row) || !isIn(was, row)), ...others];
}

/** Writes a change into its party. The party's name and number stay, and so do columns that the form didn't send. */
export function changeParty(call: Call, request: PartySaveRequest): PartyRow | undefined {
  const code = text(request['partycode']);
  const party = (code && call.parties.find(({ CODEC }) => CODEC === code)) || ownParty(call, request.party);
  if (!party || !mayChange(call) || isTaken(call, party, request)) return undefined;
  const { PARTY, CODEC, AGENT, PHONE } = party;
  const row = rowOfRecord(request);
  // Changes that are uploaded together have a save key each.
  const key = text(request['SAVE_KEY']) || undefined;
  const machines = 'CONTACT' in row && { CONTACT: machinesOf(call, party, request, key) };
  call.write<object>(party, `PARTY ${CODEC}`, { ...row, ...machines, PARTY, CODEC, AGENT: row.AGENT || AGENT }, key);
  // Visits hold the phone of their party. It tells whose they are if another party has the same name.
  const isShared = call.company.parties.some(other => other !== party && other.PARTY === PARTY);
  const isOwn = (held: VisitRow): boolean => held.PARTY === PARTY && (!isShared || held.PHONE === PHONE);
  if ('PHONE' in row) for (const held of call.company.visits.filter(isOwn)) held.PHONE = party.PHONE;
  tagBase(call, request, party);
  return party;
}
