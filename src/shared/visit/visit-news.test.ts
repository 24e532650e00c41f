import { UserService } from '../../session/user/user.service';
import { distanceTo } from '../party/distance';
import { distanceLabel, leaveNews, visitTexts } from './visit-news';

const now = new Date(2026, 2, 5, 9, 7);
const user = { varUsr: 'RAVI', tele_compname: 'Velmora', allowed_withoutgps: 'N', api_key: 'k' } as UserService;

it.each([
  [{ distancem: 460, allowed_mtr: '500' }, '460 mtr'],
  [{ distancem: 500, allowed_mtr: '500' }, undefined],
  [{ distancem: 460, allowed_mtr: '' }, undefined],
  [{ distancem: 460, allowed_mtr: 0 }, '460 mtr'],
  [{ distancem: 1000, allowed_mtr: '500' }, undefined],
  [{ distancem: 1230, distancekm: 1.23 }, '1.23 km'],
  [{}, undefined],
  [{ ...distanceTo(null, null, { latitude: 28.6, longitude: 77.2 }), allowed_mtr: '500' }, undefined],
])('shows the distance in %o as %s', (place, label) => expect(distanceLabel(place)).toBe(label));

it('the messages about a leave contain its dates, and the places if the distance is known', () => {
  const news = leaveNews('R&D', '05-MAR-2026', '06-MAR-2026', now);
  const text = '[Velmora] \nRAVI has marked Leave from 05-MAR-2026 to 06-MAR-2026 on 05-MAR-2026 at 9:7';
  expect(visitTexts(user, news, {})).toEqual([text]);
  const place = { distancem: 460, allowed_mtr: 500, lat: 28.6, long: 77.2, party_lat: '28.5', party_long: '77.1' };
  const [main, own] = visitTexts(user, news, place);
  expect(main.startsWith(`${text}\n \n Base Location (R&D)\nhttps://`)).toBe(true);
  expect(own).toMatch(/^\[Velmora\] \nRAVI Leave marking Location\(460 mtr\) \nhttps:.*28.6,77.2&key=k$/);
});
