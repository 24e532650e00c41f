import { tidyName } from '../src/session/party-row';
import type { PartyRow } from '../src/session/rows';
import type { Call } from './call';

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
export function isListed(call: Call): (party: PartyRow) => boolean {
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

/** Returns the present name of a party. An unknown name is only tidied, so that it matches a party added later. */
export const presentName = (call: Call, name: string): string => findParty(call, name)?.PARTY ?? tidyName(name);
