import type { PartySaveRequest } from '../../src/session/offline/entries';
import { rowOfRecord, tidyName } from '../../src/session/party-row';
import type { PartyRow, StatusReply } from '../../src/session/rows';
import { Call, changes, Scripts } from '../call';
import { changeParty, findParty, lacksPhone, mayChange, newParty, partyNamed, tagBase } from '../party-table';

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
  const { company, user, text } = call;
  const [old, name] = [text('old_party'), tidyName(text('new_party'))];
  if (user.agent_dealer !== 'ADMIN') return refused('Only an administrator can rename a party.');
  const party = company.parties.find(({ CODE }) => CODE === text('code'));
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
