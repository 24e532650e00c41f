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

it.each([
  ['those of the first change', [{ contact_table: 'AB', contact_table_was: 'A' }], 'A'],
  ['its own, where the first had none', [{ phone: '1' }], 'AB'],
  ['none, where the first told none', [{ contact_table: 'AB' }], undefined],
])('joined changes of machines began with %s', (_, waiting, contact_table_was) => {
  const queue = waiting.map(change => ({ party: 'Delta', ...change }));
  const joint = joined(queue, { party: 'Delta', contact_table: 'ABC', contact_table_was: 'AB' });
  expect(joint).toMatchObject({ contact_table: 'ABC', contact_table_was });
});
