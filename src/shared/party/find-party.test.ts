import { of } from 'rxjs';
import { PartyMaster } from '../../session/party-master';
import { PartyRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { findParty, ownParty, partyNamed, partyOfVisit } from './find-party';

it.each([
  ['lotus', 'Lotus Foods'],
  [' LOTUS TRADERS', 'Lotus Traders '],
  ['Regal', undefined],
  ['Ravi’s  Sweets', "Ravi's Sweets"],
  ['\u0958लम', '\u0915\u093cलम'],
  [' ', undefined],
])('a search for "%s" finds the party: %s', (text, expected) => {
  const parties: PartyRow[] = [
    {},
    ...['Lotus Foods', 'New Lotus Traders', 'Lotus Traders ', "Ravi's Sweets", '\u0915\u093cलम'].map(PARTY => ({
      PARTY,
    })),
  ];
  expect(findParty(parties, text)?.PARTY).toBe(expected);
});

it('tells parties of the same name apart by number or position', () => {
  const rows = [
    { PARTY: 'Sharma', CODEC: '1', LATITUDE: '28.6', LONGITUDE: '77.2' },
    { PARTY: 'Sharma', CODEC: '2', LATITUDE: '18.5', LONGITUDE: '73.8' },
  ];
  expect(partyNamed(rows, 'Sharma', { CODEC: '2' })?.CODEC).toBe('2');
  expect(partyOfVisit(rows, { PARTY: 'Sharma', LATI: 18.501, LNG: 73.8 })?.CODEC).toBe('2');
  expect(partyOfVisit(rows, { PARTY: 'Sharma' })?.CODEC).toBe('1');
});

it.each([
  ['is read from the device', 'Y', ['Depot', 'Shop'], 'Depot'],
  ['is loaded from the server if the device has none', 'Y', [], 'Late Depot'],
  ['is undefined if the user may choose', 'N', ['Depot'], undefined],
])("a user's fixed party %s", async (_, fix_party, stored, expected) => {
  const callpartyList = () => of({ data: [{ PARTY: 'Late Depot' }] });
  const user = { fix_party, callpartyList, forgetFailed: () => undefined } as unknown as UserService;
  const master = { read: () => Promise.resolve({ rows: stored.map(PARTY => ({ PARTY })) }) } as unknown as PartyMaster;
  expect((await ownParty(user, master, vi.fn()))?.PARTY).toBe(expected);
});
