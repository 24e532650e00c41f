import { getFormatDt } from '../../src/platform/dates';
import { formSettings, hasPersonField } from '../../src/parties/new-party-offline/form-settings';
import type { PartySaveRequest } from '../../src/session/offline/entries';
import { rowOfRecord, text, tidyName } from '../../src/session/party-row';
import type { PartyRow, StatusReply, VisitRow } from '../../src/session/rows';
import { Call, changes, Scripts } from '../call';
import { findParty, isListed, ownParty, partyNamed } from '../party-table';
import { seenRows } from './analysis-rows';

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
function mayChange({ company, user, rights }: Call): boolean {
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
 * Merges the machines that a form sends for a party with the stored ones. The form also sends those that it was opened
 * with, so that what others have added or removed since then is kept.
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

/** Whether a change would make a hidden party visible to the user. It is then refused, unless they see work there. */
function wouldReveal(call: Call, party: PartyRow, request: PartySaveRequest): boolean {
  const listed = isListed(call);
  const gets = request['tag_baselocation'] === 'Y' || listed({ ...party, ...rowOfRecord(request) });
  return gets && !listed(party) && !seenRows(call).some(({ PARTY }) => PARTY === party.PARTY);
}

/** Writes a change into its party. The party's name and number stay, and so do columns that the form didn't send. */
export function changeParty(call: Call, request: PartySaveRequest): PartyRow | undefined {
  const code = text(request['partycode']);
  const party = (code && call.parties.find(({ CODEC }) => CODEC === code)) || ownParty(call, request.party);
  if (!party || !mayChange(call) || wouldReveal(call, party, request)) return undefined;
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

const refused = (MESSAGE: string): StatusReply => ({ STATUS: 'error', MESSAGE });

class NameTaken extends Error {}

/** Every device may create the party "Start of Day", where days begin, but the company has only one. */
const isStartOfDay = (name: string): boolean => name.toUpperCase() === 'START OF DAY';

function save(call: Call): StatusReply & { DATA?: PartyRow[] } {
  const request = call.json<PartySaveRequest | null>('data') ?? {};
  const name = tidyName(request.party);
  if (!name) return refused('Project / Department Name is missing');
  if (lacksPhone(call, request.phone)) return refused('Please enter the phone number.');
  const taken = partyNamed(call, name);
  if (taken && isStartOfDay(name)) return { STATUS: 'success', DATA: [taken] };
  try {
    const party = call.once(call.company.parties, 'CODEC', () => {
      if (taken) throw new NameTaken();
      return newParty(call, request);
    });
    if (taken && taken !== party) throw new NameTaken();
    const { CODEC, AGENT } = party;
    call.write(party, 'PARTY', { ...rowOfRecord(request), PARTY: name, CODEC, AGENT });
    tagBase(call, request, party);
    return { STATUS: 'success', DATA: [party] };
  } catch (failure) {
    if (failure instanceof NameTaken) return refused(`There is a party ${taken?.PARTY} already.`);
    throw failure;
  }
}

function change(call: Call): StatusReply {
  const request = call.json<PartySaveRequest | null>('data') ?? {};
  if (!mayChange(call)) return refused('You may not change parties.');
  return changeParty(call, request) ? { STATUS: 'success' } : refused(`There is no party ${tidyName(request.party)}.`);
}

/** The columns with a party's name: PARTYNM in beats, `party` in bills and PARTY in all other records. */
const nameColumns = ['PARTY', 'PARTYNM', 'party'];

const renamed: StatusReply = { STATUS: 'success', MESSAGE: 'Party name changed.' };

/** Renames a party in all records that hold its name. */
function rename(call: Call): StatusReply {
  const { company, user } = call;
  const [old, name] = [call.text('old_party'), tidyName(call.text('new_party'))];
  if (user.agent_dealer !== 'ADMIN') return refused('Only an administrator can rename a party.');
  const party = company.parties.find(({ CODE }) => CODE === call.text('code'));
  // This is a repeated save: the party was renamed, but the response got lost.
  if (party?.PARTY === name && name !== old) return renamed;
  if (party?.PARTY !== old) return refused('This party was not found.');
  if (!name) return refused('Please enter the new name.');
  const same = partyNamed(call, name);
  if (same && same !== party) return refused(`There is a party ${same.PARTY} already.`);
  // The settings hold the name of the party where the company's days begin.
  for (const row of call.settings('FOLLOWUP ACTION')) if (findParty(call, row.PRODISC) === party) row.PRODISC = name;
  // If another party has the old name, too, the records may belong to either one, so they keep it.
  if (company.parties.some(row => row !== party && row.PARTY === old)) {
    party.PARTY = name;
    return renamed;
  }
  for (const table of Object.values(company).filter(Array.isArray) as Record<string, unknown>[][]) {
    for (const row of table) for (const column of nameColumns) if (row[column] === old) row[column] = name;
  }
  for (const { login } of company.users) if (login?.['base_location'] === old) login['base_location'] = name;
  company.formerNames = { ...company.formerNames, [old.toLowerCase()]: party.CODE ?? '' };
  return renamed;
}

/** Scripts that save parties online, and return the settings for their forms. */
export const partySaveScripts: Scripts = {
  'acsmaster_wbdlr.php': changes(save),
  'acs_modification.php': changes(change),
  'renameparty.php': changes(rename),

  'ctg.php': ({ settings }) => [{ TYPE: settings('WEBDEALER CTG') }],
  'comp_gentbl.php': ({ settings }) => ({
    status: 'success',
    CHECKFORCOMPANY: settings('CHECK FOR COMPANY'),
    PASSWORD_FOR_ATTENDANCE: settings('PASSWORD FOR ATTENDANCE'),
    PARTYVISIBLEFORCOMPANY: settings('PARTY VISIBLE ON/OFF'),
    DEFAULT_BRANCH: settings('DEFAULT BRANCH'),
  }),
};
