import { SelectedPartyState } from '../../session/rows';
import { pickedParty, selectedParty } from '../../session/user/party';
import {
  clearedForm,
  formOfParty,
  formOfRecord,
  recordOfForm,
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
const queued = { shape: 'QUEUE' } as const;

describe("a party's record", () => {
  it('of a picked party holds all that was loaded, in both shapes', () => {
    const form = formOfParty(pickedParty(row, false));
    const online = recordOfForm(form, { shape: 'ONLINE' });
    expect(Object.keys(online)[0]).toBe('mydb');
    expect(online).toMatchObject({ party: 'Lotus Traders', partycode: '17', pincode: '411001', agent_name: 'AMIT' });
    expect(online).toMatchObject({
      pgrp: 'CUS',
      tag_baselocation: 'N',
      contact_table: [{ MODELNO: 'M1' }],
      partytype: '',
    });
    const offline = recordOfForm(form, queued);
    expect(Object.keys(online).filter(key => !(key in offline))).toEqual([
      'mobile',
      'territory_sub',
      'partytype',
      'zone_partycode',
    ]);
  });

  it('of a handed-over party leaves out what it lacks, so that nothing stored is emptied', () => {
    const record = recordOfForm(formOfParty(selectedParty(row)), { shape: 'ONLINE' });
    expect(record).toMatchObject({ partycode: '17', station: 'Pune' });
    const lacking = ['pincode', 'contact_table', 'phone2', 'mobile', 'zone_partycode'];
    expect(lacking.filter(key => key in record)).toEqual([]);
  });

  it('of a new party after a clear has every key', () => {
    const form = { ...clearedForm(), name: 'New', lat: 28.6, long: 77.2 };
    const record = recordOfForm(form, { ...queued, newBy: 'RAVI', withoutPlace: true });
    expect(Object.keys(record)).toHaveLength(45);
    expect(record).toMatchObject({ territory: 'Wholesaler', agent_name: 'RAVI', latitude: '', allowed_mtr: null });
  });

  it('of an attendance base stands at the office, and fills the form again as it was', () => {
    const form = formOfParty(pickedParty(row, false), 'Lotus Traders');
    const record = recordOfForm(form, queued);
    expect(record).toMatchObject({ state: 'OFFICE', station: '', tag_baselocation: 'Y' });
    expect(formOfRecord(record)).toMatchObject({ name: 'Lotus Traders', pincode: '411001', tag_attend: true });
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
