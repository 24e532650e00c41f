import { changedRows, rowOfRecord, withParty } from '../party-row';
import { PartyRow } from '../rows';
import { joined, withChange } from './party-changes';

it('merges a change with the queued one of the same party, and no other', () => {
  const queue = [{ party: 'Delta', phone: '1', STATUS: 'ERROR', MESSAGE: 'Busy' }, { party: 'Lotus', phone: '2' }, {}];
  const changed = withChange(queue, { party: 'Delta', remark: 'Opens at six' });
  const SAVE_KEY = expect.any(String) as string;
  expect(changed).toEqual([
    { party: 'Lotus', phone: '2' },
    { party: 'Delta', phone: '1', remark: 'Opens at six', SAVE_KEY },
  ]);
  expect(withChange(changed, { party: 'Delta' })).toEqual(changed);
});

it('separates the changes of two parties with the same name', () => {
  const [delhi, pune] = ['5001', '5002'].map(partycode => ({ party: 'Sharma Traders', partycode }));
  const queue = withChange(withChange([], { ...delhi, phone: '1' }), { ...pune, remark: 'Opens at ten' });
  expect(queue).toMatchObject([delhi, pune]);
  expect(queue.map(({ phone, remark }) => [phone, remark])).toEqual([
    ['1', undefined],
    [undefined, 'Opens at ten'],
  ]);
  expect(withParty([{ PARTY: 'Sharma Traders', CODEC: '5001' }], rowOfRecord(queue[1]))).toHaveLength(2);
});

it.each([
  ['whose number is text in one record, numeric in the other', { partycode: '5002' }, { CODEC: 5002 }],
  ['that is not uploaded yet, not to its namesake', { partycode: null }, { CODEC: null }],
  ['that got its number after the change', { partycode: '' }, { CODEC: '5002' }, []],
])('applies a change to the party %s', (_, change, party, others: object[] = [{ CODEC: '5001' }]) => {
  const rows = [...others, party].map(row => ({ PARTY: 'Sharma Traders', PHONE: '1', ...row })) as PartyRow[];
  const changed = changedRows(rows, [{ party: 'Sharma Traders', phone: '2', ...change }]);
  expect(rows.map((row, place) => changed.get(place)?.PHONE)).toEqual([...others.map(() => '1'), '2']);
});

it('applies a change to every row of its party', () => {
  const rows = ['5001', '5002', '5001'].map(CODEC => ({ PARTY: 'Sharma Traders', CODEC, PHONE: '1' }));
  const changed = changedRows(rows, [{ party: 'Sharma Traders', partycode: '5001', phone: '2' }]);
  expect(rows.map((_, place) => changed.get(place)?.PHONE)).toEqual(['2', '1', '2']);
});

it.each([
  ['from the first change', [{ contact_table: 'AB', contact_table_was: 'A' }], 'A'],
  ['from the second if the first changed none', [{ phone: '1' }], 'AB'],
  ['missing if the first change lacks it', [{ contact_table: 'AB' }], undefined],
])('merges changes of machines, with their previous list %s', (_, waiting, contact_table_was) => {
  const queue = waiting.map(change => ({ party: 'Delta', ...change }));
  const joint = joined(queue, { party: 'Delta', contact_table: 'ABC', contact_table_was: 'AB' });
  expect(joint).toMatchObject({ contact_table: 'ABC', contact_table_was });
});
