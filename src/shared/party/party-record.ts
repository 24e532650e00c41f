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

/** The fields of a party, as both party pages have them. */
export type PartyForm = { [Name in FieldName]?: string | number | null } & {
  /** The code that identifies the party when it is renamed. */
  party_ccode?: string | null;
  machines?: MachineRow[];
  /** Whether the party becomes the user's attendance base. */
  tag_attend: boolean;
};

export const blankMachine = (): MachineRow => ({ MODELNO: '', SERIALNO: '', MREMARKS: '' });

/** An empty form for a new party. */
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

/** The machines from a list or its JSON text. The form gets copies, since the rows of the party master are shared. */
export function machineRows(rows: unknown): MachineRow[] {
  try {
    const list = typeof rows === 'string' ? (JSON.parse(rows || '[]') as unknown) : rows;
    return Array.isArray(list) && list.length ? (list as MachineRow[]).map(row => ({ ...row })) : [blankMachine()];
  } catch {
    return [blankMachine()];
  }
}

// Loading a party

/** The party in `user.selected_party`, which has several shapes. Undefined if the field holds visits or nothing. */
export function selectedPartyOf(held: SelectedPartyState): SelectedParty | undefined {
  const one = Array.isArray(held) ? held[0] : held;
  const party = one && 'data' in one ? one.data : one;
  return party && ('name' in party || 'party' in party) ? (party as SelectedParty) : undefined;
}

/** Fills a form from a picked or handed-over party. Fields that the party lacks stay unset. */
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

/** The form's values from a record that waits for upload, which is newer than the party master. */
export function formOfRecord(record: PartySaveRequest): Partial<PartyForm> {
  const known = places.filter(([key]) => key in record).map(([key, [field]]) => [field, record[key]]);
  const { contact_table, tag_baselocation } = record;
  return {
    ...Object.fromEntries(known),
    ...(contact_table !== undefined && { machines: machineRows(contact_table) }),
    ...(tag_baselocation !== undefined && { tag_attend: tag_baselocation === 'Y' }),
  };
}

/** After a change, updates `user.selected_party` if it is this party, so that the next page shows the new values. */
export function writeBack(held: SelectedPartyState, form: Partial<PartyForm>): void {
  const party = selectedPartyOf(held) as Record<string, unknown> | undefined;
  if (!party || !isSameText(party['name'], form.name)) return;
  if (party['code'] && form.party_code && !isSameText(party['code'], form.party_code)) return;
  for (const [, [field, key]] of places) if (form[field] !== undefined) party[key] = form[field];
  if ('contact_info' in party && form.machines) party['contact_info'] = form.machines;
}

// The record

/**
 * The keys of a record in their order. The party for the start of a day has those up to `longitude`; the upload queue
 * leaves out the four in `onlineOnly`.
 */
const order =
  `mydb homestate party partycode add1 add2 add3 add4 station state remark territory phone mobile person bgrp
pgrp lgrp terms email tinno panno trdgroup agent_name latitude longitude allowed_mtr gstin aadharno district pincode grpid
tag_baselocation designation phone2 phone3 phone4 person2 person3 person4 desg2 desg3 desg4 loanno cifid contact_table
contact_table_was territory_sub partytype zone_partycode`.split(/\s+/);
const onlineOnly = ['mobile', 'territory_sub', 'partytype', 'zone_partycode'];
const constants = { mydb: 'O', homestate: 'PUNJAB', bgrp: 'CUS', lgrp: 'CUS' };

const inOrder = (values: Record<string, unknown>, keys = order): PartySaveRequest =>
  Object.fromEntries(keys.filter(key => values[key] !== undefined).map(key => [key, values[key]]));

/** Removes the blank that a phone's keyboard adds after a word. */
const typed = (value: unknown): unknown => (typeof value === 'string' ? value.trim() : value);

/** The attendance base always has the state "OFFICE" and no station, whatever the form shows. */
const areaOf = ({ tag_attend, station, state }: PartyForm) =>
  tag_attend
    ? { station: '', state: 'OFFICE', tag_baselocation: 'Y' }
    : { station: typed(station), state: typed(state), tag_baselocation: 'N' };

export interface RecordOptions {
  /** "ONLINE" posts the full record, "QUEUE" keeps it on the device. */
  shape: 'ONLINE' | 'QUEUE';
  /** The user who creates the party. */
  newBy: string;
  /** Leaves the coordinates empty, for companies that keep no positions. */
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
 * The record for a changed party: what identifies it, and the fields that the user has changed. The server keeps all
 * others. Machines are sent as a whole list, together with the list that the form began with, since others may have
 * added some meanwhile.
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

/** The record of the fallback party, at which days begin if the base party is missing. */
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

/** Whether the user may change parties. */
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
