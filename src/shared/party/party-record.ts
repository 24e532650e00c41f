import { PartySaveRequest } from '../../session/offline/entries';
import { isSameText, recordKeys, tidyName } from '../../session/party-row';
import { GentblRow, SelectedParty, SelectedPartyState, StationRow } from '../../session/rows';
import { PickedParty } from '../../session/user/party';
import { UserService } from '../../session/user/user.service';

export interface MachineRow {
  MODELNO: string;
  SERIALNO: string;
  MREMARKS: string;
}

type RecordKey = keyof typeof recordKeys;
type FieldName = (typeof recordKeys)[RecordKey][0];
const places = Object.entries(recordKeys) as [RecordKey, [FieldName, string]][];

/** A party as the two party pages hold it. */
export type PartyForm = { [Name in FieldName]?: string | number | null } & {
  /** Names the party where it is renamed. */
  party_ccode?: string | null;
  machines?: MachineRow[];
  /** The party is to be the user's attendance base. */
  tag_attend: boolean;
};

export const blankMachine = (): MachineRow => ({ MODELNO: '', SERIALNO: '', MREMARKS: '' });

/** The form for a new party, after a clear. */
export const clearedForm = (): PartyForm => ({
  ...Object.fromEntries(places.map(([, [field]]) => [field, ''])),
  territory_s: 'Wholesaler',
  lat: null,
  long: null,
  allowed_mtr: null,
  agentname: undefined,
  party_ccode: '',
  machines: [blankMachine()],
  tag_attend: false,
});

/** Rows come as a list or as its JSON text. The form gets its own: those of the party master are everybody's. */
export function machineRows(rows: unknown): MachineRow[] {
  try {
    const list = typeof rows === 'string' ? (JSON.parse(rows || '[]') as unknown) : rows;
    return Array.isArray(list) && list.length ? (list as MachineRow[]).map(row => ({ ...row })) : [blankMachine()];
  } catch {
    return [blankMachine()];
  }
}

// Loading a party

/** The party that the shared field holds, in whichever of its shapes; nothing where it holds visits or none. */
export function selectedPartyOf(held: SelectedPartyState): SelectedParty | undefined {
  const one = Array.isArray(held) ? held[0] : held;
  const party = one && 'data' in one ? one.data : one;
  return party && ('name' in party || 'party' in party) ? (party as SelectedParty) : undefined;
}

/** The form of a picked or handed-over party. A key that it lacks stays unset. */
export function formOfParty(party: SelectedParty | PickedParty, base_location = ''): PartyForm {
  const held = party as Record<string, string | null | undefined>;
  const known = places.filter(([, [, key]]) => key in held).map(([, [field, key]]) => [field, held[key]]);
  return {
    ...Object.fromEntries(known),
    party_ccode: held['codei'],
    machines: 'contact_info' in held ? machineRows(held['contact_info']) : undefined,
    tag_attend: !!base_location && base_location === held['name'],
  };
}

/** What the form has of a record that still waits for its upload: it is newer than any master. */
export function formOfRecord(record: PartySaveRequest): Partial<PartyForm> {
  const known = places.filter(([key]) => key in record).map(([key, [field]]) => [field, record[key]]);
  const { contact_table, tag_baselocation } = record;
  return {
    ...Object.fromEntries(known),
    ...(contact_table !== undefined && { machines: machineRows(contact_table) }),
    ...(tag_baselocation !== undefined && { tag_attend: tag_baselocation === 'Y' }),
  };
}

/** After a change the shared party, if it is this one, shows the new values to the next page. */
export function writeBack(held: SelectedPartyState, form: Partial<PartyForm>): void {
  const party = selectedPartyOf(held) as Record<string, unknown> | undefined;
  if (!party || !isSameText(party['name'], form.name)) return;
  if (party['code'] && form.party_code && !isSameText(party['code'], form.party_code)) return;
  for (const [, [field, key]] of places) if (form[field] !== undefined) party[key] = form[field];
  if ('contact_info' in party && form.machines) party['contact_info'] = form.machines;
}

// The record

/** Everything up to `longitude` is what a day-start party has; the queue leaves out four keys that only go online. */
const order =
  `mydb homestate party partycode add1 add2 add3 add4 station state remark territory phone mobile person bgrp
pgrp lgrp terms email tinno panno trdgroup agent_name latitude longitude allowed_mtr gstin aadharno district pincode grpid
tag_baselocation designation phone2 phone3 phone4 person2 person3 person4 desg2 desg3 desg4 loanno cifid contact_table
contact_table_was territory_sub partytype zone_partycode`.split(/\s+/);
const onlineOnly = ['mobile', 'territory_sub', 'partytype', 'zone_partycode'];
const constants = { mydb: 'O', homestate: 'PUNJAB', bgrp: 'CUS', lgrp: 'CUS' };

const inOrder = (values: Record<string, unknown>, keys = order): PartySaveRequest =>
  Object.fromEntries(keys.filter(key => values[key] !== undefined).map(key => [key, values[key]]));

/** The blank that a phone's keyboard puts behind a word belongs to no value. */
const typed = (value: unknown): unknown => (typeof value === 'string' ? value.trim() : value);

/** The attendance base stands at the office, whatever its form shows. */
const areaOf = ({ tag_attend, station, state }: PartyForm) =>
  tag_attend
    ? { station: '', state: 'OFFICE', tag_baselocation: 'Y' }
    : { station: typed(station), state: typed(state), tag_baselocation: 'N' };

export interface RecordOptions {
  /** "ONLINE" posts the full record, "QUEUE" keeps it on the device. */
  shape: 'ONLINE' | 'QUEUE';
  /** The user who makes the party. */
  newBy: string;
  /** The company keeps no positions: a new party then goes out with empty ones. */
  withoutPlace?: boolean;
}

/** The whole record of a new party. */
export function recordOfNew(form: PartyForm, { shape, newBy, withoutPlace }: RecordOptions): PartySaveRequest {
  const values = {
    ...constants,
    ...Object.fromEntries(places.map(([key, [field]]) => [key, typed(form[field])])),
    party: tidyName(form.name),
    ...areaOf(form),
    ...(withoutPlace && { latitude: '', longitude: '' }),
    pgrp: form.smsgrp || 'CUS',
    agent_name: newBy,
    contact_table: form.machines,
    mobile: form.altmobile ?? '',
    zone_partycode: form.zone_partycode ?? '',
    territory_sub: '',
    partytype: [],
  };
  return inOrder(values, shape === 'ONLINE' ? order : order.filter(key => !onlineOnly.includes(key)));
}

/**
 * The change of a party: what names it, and the fields that its user has changed. The service keeps all the others. The
 * machines go out whole, so beside them stand those with which the form began: others may have added some since.
 */
export function changeOfForm(form: PartyForm, changed: string[], began: Partial<PartyForm>): PartySaveRequest {
  const own = places.filter(([, [field]]) => changed.includes(field));
  return inOrder({
    ...constants,
    party: form.name,
    partycode: form.party_code,
    ...Object.fromEntries(own.map(([key, [field]]) => [key, typed(form[field])])),
    ...(changed.includes('smsgrp') && { pgrp: form.smsgrp || 'CUS' }),
    ...(changed.includes('tag_attend') && areaOf(form)),
    ...(changed.includes('machines') && { contact_table: form.machines, contact_table_was: began.machines }),
  });
}

/** The party at which days begin where the company has named none. */
export function startOfDayRecord(
  user: string,
  { lat, long }: { lat?: number | string; long?: number | string },
  place = { station: '', state: 'OFFICE' },
): PartySaveRequest {
  const empty = Object.fromEntries(order.slice(0, order.indexOf('allowed_mtr')).map(key => [key, '']));
  delete empty['mobile'];
  const own = { party: ' Start of Day', territory: 'Wholesaler', pgrp: 'CUS', terms: 0, agent_name: user };
  return { ...empty, ...constants, ...own, ...place, latitude: lat, longitude: long };
}

// Who may do what

/** Who may update a party. */
export function mayChangeParty({ complaint_allowed, app_type, agent_dealer }: UserService): boolean {
  const byComplaint = complaint_allowed === 'Y' && ['COMPLAINT', 'PROJECT'].includes(app_type);
  const byField = complaint_allowed === 'N' && ['DORVIK', 'TASK', 'MARKETING'].includes(app_type);
  return byComplaint || byField || agent_dealer === 'ADMIN';
}

/** Whether the company's "DEFAULT BRANCH" rows tie the user's new parties to the user's own station. */
export const hasDefaultBranch = ({ agent_dealer }: UserService, rows: GentblRow[]): boolean =>
  agent_dealer !== 'ADMIN' && rows.some(({ NAME, PRODISC }) => NAME === 'BRANCH' && PRODISC === 'Y');

/** The user's own station with its state, for a new party. */
export const defaultBranch = ({ designation }: UserService, stations: StationRow[]) => ({
  station: designation,
  state: stations.findLast(({ STATION }) => STATION === designation)?.STATE ?? '',
});
