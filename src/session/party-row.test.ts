import { withParty } from './party-row';

it('adds a saved party to the master once, and keeps its number from the server', () => {
  const list = [{ PARTY: 'Adel', CODEC: '7', PHONE: '1' }, { PARTY: null }];
  expect(withParty(list, { PARTY: 'Adel', CODEC: '', PHONE: '2' })).toEqual([
    { PARTY: 'Adel', CODEC: '7', PHONE: '2' },
  ]);
  expect(withParty(list, { PARTY: 'Kapoor' }).map(({ PARTY }) => PARTY)).toEqual(['Adel', 'Kapoor']);
});
