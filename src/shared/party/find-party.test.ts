import { of } from 'rxjs';
import { PartyMaster } from '../../session/party-master';
import { PartyRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { findParty, ownParty } from './find-party';

it.each([
  ['lotus', 'Lotus Foods'],
  [' LOTUS TRADERS', 'Lotus Traders '],
  ['Regal', undefined],
  [' ', undefined],
])('the party "%s" is %s', (text, expected) => {
  const parties: PartyRow[] = [{}, ...['Lotus Foods', 'New Lotus Traders', 'Lotus Traders '].map(PARTY => ({ PARTY }))];
  expect(findParty(parties, text)?.PARTY).toBe(expected);
});

it.each([
  ['comes from the device', 'Y', ['Depot', 'Shop'], 'Depot'],
  ['is waited for where the device has none yet', 'Y', [], 'Late Depot'],
  ['is none where the user may choose', 'N', ['Depot'], undefined],
])("a user's only party %s", async (_, fix_party, stored, expected) => {
  const callpartyList = () => of({ data: [{ PARTY: 'Late Depot' }] });
  const user = { fix_party, callpartyList, forgetFailed: () => undefined } as unknown as UserService;
  const master = { read: () => Promise.resolve({ rows: stored.map(PARTY => ({ PARTY })) }) } as unknown as PartyMaster;
  expect((await ownParty(user, master, vi.fn()))?.PARTY).toBe(expected);
});
