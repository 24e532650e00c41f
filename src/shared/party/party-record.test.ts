import { SelectedPartyState } from '../../session/rows';
import { pickedParty, selectedParty } from '../../session/user/party';
import {
  changeOfForm,
  clearedForm,
  formOfParty,
  formOfRecord,
  PartyForm,
  recordOfNew,
  selectedPartyOf,
  startOfDayRecord,
  writeBack,
} from './party-record';

const row = {
  PARTY: 'Lotus Traders',
  CODEC: '17',
  ADD1: '4 Mill Road',
  STATION: 'Pune',
  STATE: 'MH',
  PHONE: '9811',
  AGENT: 'AMIT',
  PINCODE: '411001',
  MOBILE: '9822',
  ZONE: 'W1',
  CONTACT: '[{"MODELNO":"M1","SERIALNO":"S1","MREMARKS":""}]',
};

describe("a party's record", () => {
  const machines = [{ MODELNO: 'M1', SERIALNO: 'S1', MREMARKS: '' }];
  const named = { mydb: 'O', homestate: 'PUNJAB', party: 'Lotus Traders', partycode: '17', bgrp: 'CUS', lgrp: 'CUS' };

  it.each<[string, Partial<PartyForm>, object]>([
    ['nothing', {}, {}],
    ['a new phone and an emptied remark', { phone: 9822, remark: '' }, { phone: 9822, remark: '' }],
    ['the default group instead of a removed SMS group', { smsgrp: '' }, { pgrp: 'CUS' }],
    ['the new attendance base', { tag_attend: true }, { state: 'OFFICE', station: '', tag_baselocation: 'Y' }],
    ['the removed attendance base', { tag_attend: false }, { state: 'MH', station: 'Pune', tag_baselocation: 'N' }],
    ['the machines before and after the change', { machines: [] }, { contact_table: [], contact_table_was: machines }],
  ])("for a change contains, besides the party's name, %s", (_, typed, sent) => {
    const began = formOfParty(pickedParty(row, false));
    expect(changeOfForm({ ...began, ...typed }, Object.keys(typed), began)).toEqual({ ...named, ...sent });
  });

  it('for a new party has all keys, some of them only online', () => {
    const form = { ...clearedForm(), name: 'New', lat: 28.6, long: 77.2 };
    const record = recordOfNew(form, { shape: 'QUEUE', newBy: 'RAVI', withoutPlace: true });
    expect(Object.keys(record)).toHaveLength(45);
    expect(record).toMatchObject({ territory: 'Wholesaler', agent_name: 'RAVI', latitude: '', allowed_mtr: null });
    const online = recordOfNew(form, { shape: 'ONLINE', newBy: 'RAVI' });
    expect(Object.keys(online)[0]).toBe('mydb');
    const only = Object.keys(online).filter(key => !(key in record));
    expect(only).toEqual(['mobile', 'territory_sub', 'partytype', 'zone_partycode']);
  });

  it('fills only those fields of the form that it contains', () => {
    const form = { ...formOfParty(pickedParty(row, false)), tag_attend: true };
    const [tag, phone] = [['tag_attend'], ['phone']].map(changed => formOfRecord(changeOfForm(form, changed, {})));
    expect(tag).toMatchObject({ name: 'Lotus Traders', state: 'OFFICE', tag_attend: true });
    expect([phone.phone, 'tag_attend' in phone, 'machines' in phone]).toEqual(['9811', false, false]);
  });

  it('for the start-of-day party has fewer keys', () =>
    expect([
      Object.keys(startOfDayRecord('RAVI', { lat: 1, long: 2 })).length,
      startOfDayRecord('RAVI', {})['terms'],
    ]).toEqual([25, 0]));
});

it.each<[string, SelectedPartyState]>([
  ['in "data"', { data: selectedParty(row) }],
  ['as a plain record', selectedParty(row)],
  ['in a list', [{ data: selectedParty(row) }]],
])('updates the selected party after a change if it is stored %s', (_, held) => {
  writeBack(held, { ...formOfParty(selectedParty(row)), add1: '5 Mill Road' });
  expect(selectedPartyOf(held)).toMatchObject({ name: 'Lotus Traders', add: '5 Mill Road' });
  writeBack(held, { ...formOfParty(selectedParty(row)), name: 'Another', add1: 'X' });
  expect(selectedPartyOf(held)?.add).toBe('5 Mill Road');
});

it('does not take visits for the selected party', () =>
  expect([selectedPartyOf([{ PARTY: 'Lotus', SNO: '1' }]), selectedPartyOf([])]).toEqual([undefined, undefined]));
