import { changedRows, rowOfRecord, withParty } from '../party-row';
import { PartyRow } from '../rows';
import { joined, withChange } from './party-changes';

it('a change adds to the one that waits for the same party, and leaves the others alone', () => {
  const queue = [{ party: 'Delta', phone: '1', STATUS: 'ERROR', MESSAGE: 'Busy' }, { party: 'Lotus', phone: '2' }, {}];
  const changed = withChange(queue, { party: 'Delta', remark: 'Opens at six' });
  const SAVE_KEY = expect.any(String) as string;
  expect(changed).toEqual([
    { party: 'Lotus', phone: '2' },
    { party: 'Delta', phone: '1', remark: 'Opens at six', SAVE_KEY },
  ]);
  expect(withChange(changed, { party: 'Delta' })).toEqual(changed);
});

it('two parties of one name keep their own changes', () => {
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
  ['whose number is a text here and a number there', { partycode: '5002' }, { CODEC: 5002 }],
  ['that waits for its upload, and not the one of a colleague', { partycode: null }, { CODEC: null }],
  ['that got its number since', { partycode: '' }, { CODEC: '5002' }, []],
])('a change is written into the party %s', (_, change, party, others: object[] = [{ CODEC: '5001' }]) => {
  const rows = [...others, party].map(row => ({ PARTY: 'Sharma Traders', PHONE: '1', ...row })) as PartyRow[];
  const changed = changedRows(rows, [{ party: 'Sharma Traders', phone: '2', ...change }]);
  expect(rows.map((row, place) => changed.get(place)?.PHONE)).toEqual([...others.map(() => '1'), '2']);
});

it('a change is written into every row of its party: a list of work has one for each task', () => {
  const rows = ['5001', '5002', '5001'].map(CODEC => ({ PARTY: 'Sharma Traders', CODEC, PHONE: '1' }));
  const changed = changedRows(rows, [{ party: 'Sharma Traders', partycode: '5001', phone: '2' }]);
  expect(rows.map((_, place) => changed.get(place)?.PHONE)).toEqual(['2', '1', '2']);
});

it.each([
  ['those of the first change', [{ contact_table: 'AB', contact_table_was: 'A' }], 'A'],
  ['its own, where the first had none', [{ phone: '1' }], 'AB'],
  ['none, where the first told none', [{ contact_table: 'AB' }], undefined],
])('joined changes of machines began with %s', (_, waiting, contact_table_was) => {
  const queue = waiting.map(change => ({ party: 'Delta', ...change }));
  const joint = joined(queue, { party: 'Delta', contact_table: 'ABC', contact_table_was: 'AB' });
  expect(joint).toMatchObject({ contact_table: 'ABC', contact_table_was });
});
