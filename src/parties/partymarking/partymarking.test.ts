import { marksOf } from './partymarking.page';

it.each([
  ['Agra, Cantt,Kochi', ['Agra, Cantt', 'Kochi']],
  ['Kochi,Kerala,Agra', ['Kochi', 'Kerala', 'Agra']],
  ['Closed depot,Agra, Cantt', ['Closed depot', 'Agra, Cantt']],
  ['', []],
])('shows each place of "%s" in its own row', (STATE, places) => {
  const known = [
    { STATION: 'Agra, Cantt', STATE: 'Uttar Pradesh' },
    { STATION: 'Agra', STATE: 'Uttar Pradesh' },
    { STATION: 'Kochi', STATE: 'Kerala' },
  ];
  expect(marksOf({ AGENT: 'SUNIL', STATE }, known).map(mark => mark.STATE)).toEqual(places);
});
