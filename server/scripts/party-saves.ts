import type { PartySaveRequest } from '../../src/session/offline/entries';
import { rowOfRecord, tidyName } from '../../src/session/party-row';
import type { PartyRow, StatusReply } from '../../src/session/rows';
import { Call, changes, Scripts } from '../call';
import { changeParty, findParty, lacksPhone, mayChange, newParty, partyNamed, tagBase } from '../party-table';

const refused = (MESSAGE: string): StatusReply => ({ STATUS: 'error', MESSAGE });

class NameTaken extends Error {}

/** Every device may make the party at which days begin; the company keeps one. */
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

/** Visits, orders, collections and milestones hold their party by its name; beats and bills call the column otherwise. */
const nameColumns = ['PARTY', 'PARTYNM', 'party'];

const renamed: StatusReply = { STATUS: 'success', MESSAGE: 'Party name changed.' };

/** Gives a party another name, in every record that carries it. */
function rename(call: Call): StatusReply {
  const { company, user, text } = call;
  const [old, name] = [text('old_party'), tidyName(text('new_party'))];
  if (user.agent_dealer !== 'ADMIN') return refused('Only an administrator can rename a party.');
  const party = company.parties.find(({ CODE }) => CODE === text('code'));
  // The answer to the first time got lost.
  if (party?.PARTY === name && name !== old) return renamed;
  if (party?.PARTY !== old) return refused('This party was not found.');
  if (!name) return refused('Please enter the new name.');
  const same = partyNamed(call, name);
  if (same && same !== party) return refused(`There is a party ${same.PARTY} already.`);
  // The settings name the party at which the company's days begin.
  for (const row of call.settings('FOLLOWUP ACTION')) if (findParty(call, row.PRODISC) === party) row.PRODISC = name;
  // What names its party by a name that two parties have may be of either: it stays.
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

/** Parties as they are saved with a network, and what their forms want to know. */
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
