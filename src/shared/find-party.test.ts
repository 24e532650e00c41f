import { PartyRow } from '../session/rows';
import { findParty } from './find-party';

it.each([
  ['lotus', 'Lotus Foods'],
  [' LOTUS TRADERS', 'Lotus Traders '],
  ['Regal', undefined],
  [' ', undefined],
])('the party "%s" is %s', (text, expected) => {
  const parties: PartyRow[] = [{}, ...['Lotus Foods', 'New Lotus Traders', 'Lotus Traders '].map(PARTY => ({ PARTY }))];
  expect(findParty(parties, text)?.PARTY).toBe(expected);
});
