import { withChange } from './party-changes';

it('a change adds to the one that waits for the same party, and leaves the others alone', () => {
  const queue = [{ party: 'Delta', phone: '1', STATUS: 'ERROR', MESSAGE: 'Busy' }, { party: 'Lotus', phone: '2' }, {}];
  expect(withChange(queue, { party: 'Delta', remark: 'Opens at six' })).toEqual([
    { party: 'Lotus', phone: '2' },
    { party: 'Delta', phone: '1', remark: 'Opens at six' },
  ]);
});
