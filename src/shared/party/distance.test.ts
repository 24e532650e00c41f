import { distanceText, distanceTo } from './distance';

const delhi = { latitude: 28.6139, longitude: 77.209 };
const nowhere = { distancekm: 0, distancem: 0, location_msg: 'Location is not defined with party.' };
const away = (distancekm: number, distancem: number) => ({ distancekm, distancem, location_msg: '' });

describe('the distance to a party', () => {
  it.each([
    ['is 0 at the same place', 28.6139, 77.209, away(0, 0)],
    ['accepts coordinates as texts', '19.0760', '72.8777', away(1148.04, 1148040)],
    ['is rounded to whole metres', 28.631977, 77.209, away(2.01, 2010)],
    ['accepts 0 as a latitude', 0, 77.209, away(3181.57, 3181570)],
    ['is not defined for an empty text', '', 77.209, nowhere],
    ['is not defined for the text "undefined"', 28.6139, 'undefined', nowhere],
    ['is not defined without coordinates', null, undefined, nowhere],
  ])('%s', (_, latitude, longitude, distance) => {
    expect(distanceTo(latitude, longitude, delhi)).toEqual(distance);
  });
});

it.each([
  [{}, '300', ''],
  [away(0.25, 250), null, '250 mtr'],
  [away(0.25, 250), '300', 'Inside (250 mtr)'],
  [away(0.45, 450), '300', '450 mtr away'],
  [away(1.23, 1230), '300', '1.23 km away'],
  [nowhere, '300', 'Location is not defined with party.'],
])('shows %j with %s metres allowed as "%s"', (distance, allowed, expected) => {
  expect(distanceText(distance, allowed)).toBe(expected);
});
