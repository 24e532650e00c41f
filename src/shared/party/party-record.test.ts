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
    ['a phone and an emptied remark', { phone: 9822, remark: '' }, { phone: 9822, remark: '' }],
    ['no SMS group any more', { smsgrp: '' }, { pgrp: 'CUS' }],
    ['the attendance base', { tag_attend: true }, { state: 'OFFICE', station: '', tag_baselocation: 'Y' }],
    ['no base any more', { tag_attend: false }, { state: 'MH', station: 'Pune', tag_baselocation: 'N' }],
    ['a machine, beside those that were there', { machines: [] }, { contact_table: [], contact_table_was: machines }],
  ])('of a change names the party and holds %s', (_, typed, sent) => {
    const began = formOfParty(pickedParty(row, false));
    expect(changeOfForm({ ...began, ...typed }, Object.keys(typed), began)).toEqual({ ...named, ...sent });
  });

  it('of a new party has every key after a clear, and some only go online', () => {
    const form = { ...clearedForm(), name: 'New', lat: 28.6, long: 77.2 };
    const record = recordOfNew(form, { shape: 'QUEUE', newBy: 'RAVI', withoutPlace: true });
    expect(Object.keys(record)).toHaveLength(45);
    expect(record).toMatchObject({ territory: 'Wholesaler', agent_name: 'RAVI', latitude: '', allowed_mtr: null });
    const online = recordOfNew(form, { shape: 'ONLINE', newBy: 'RAVI' });
    expect(Object.keys(online)[0]).toBe('mydb');
    const only = Object.keys(online).filter(key => !(key in record));
    expect(only).toEqual(['mobile', 'territory_sub', 'partytype', 'zone_partycode']);
  });

  it('that waits fills the form with what it holds, and with nothing else', () => {
    const form = { ...formOfParty(pickedParty(row, false)), tag_attend: true };
    const [tag, phone] = [['tag_attend'], ['phone']].map(changed => formOfRecord(changeOfForm(form, changed, {})));
    expect(tag).toMatchObject({ name: 'Lotus Traders', state: 'OFFICE', tag_attend: true });
    expect([phone.phone, 'tag_attend' in phone, 'machines' in phone]).toEqual(['9811', false, false]);
  });

  it('of the day-start party is the short one', () =>
    expect([
      Object.keys(startOfDayRecord('RAVI', { lat: 1, long: 2 })).length,
      startOfDayRecord('RAVI', {})['terms'],
    ]).toEqual([25, 0]));
});

it.each<[string, SelectedPartyState]>([
  ['with data', { data: selectedParty(row) }],
  ['bare', selectedParty(row)],
  ['as a list', [{ data: selectedParty(row) }]],
])('the shared party %s is found and takes a change over', (_, held) => {
  writeBack(held, { ...formOfParty(selectedParty(row)), add1: '5 Mill Road' });
  expect(selectedPartyOf(held)).toMatchObject({ name: 'Lotus Traders', add: '5 Mill Road' });
  writeBack(held, { ...formOfParty(selectedParty(row)), name: 'Another', add1: 'X' });
  expect(selectedPartyOf(held)?.add).toBe('5 Mill Road');
});

it('visits that the shared field holds are no party', () =>
  expect([selectedPartyOf([{ PARTY: 'Lotus', SNO: '1' }]), selectedPartyOf([])]).toEqual([undefined, undefined]));
