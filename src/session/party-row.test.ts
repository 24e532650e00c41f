import { withParty } from './party-row';

it('a saved party joins the master once, and keeps the number that the service gave it', () => {
  const list = [{ PARTY: 'Adel', CODEC: '7', PHONE: '1' }, { PARTY: null }];
  expect(withParty(list, { PARTY: 'Adel', CODEC: '', PHONE: '2' })).toEqual([
    { PARTY: 'Adel', CODEC: '7', PHONE: '2' },
  ]);
  expect(withParty(list, { PARTY: 'Kapoor' }).map(({ PARTY }) => PARTY)).toEqual(['Adel', 'Kapoor']);
});
