import { matchRows } from './match-rows';

const rows = [
  { NAME: 'Adel Traders', STATION: 'Mumbai' },
  { NAME: 'Driver`s Rest', STATION: null },
  { NAME: "Owner's Club", STATION: 'Delhi' },
];

it.each([
  ['Traders ', ['Adel Traders']],
  ['DEL', ['Adel Traders', "Owner's Club"]],
  ["r's", ['Driver`s Rest', "Owner's Club"]],
  ['tradersmum', []],
  ['null', []],
  ['', rows.map(({ NAME }) => NAME)],
])('a search for "%s" in all columns finds %j', (term, names) =>
  expect(matchRows(rows, ['NAME', 'STATION'], term).map(({ NAME }) => NAME)).toEqual(names),
);
