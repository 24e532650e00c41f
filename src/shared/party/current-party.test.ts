import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { CurrentParty, openParties } from './current-party';

it.each([
  ['Y', 'N', ['Delta']],
  ['N', 'Y', ['Delta']],
  ['N', 'N', []],
])('with current party %s and mandatory check-out %s, the open visit is at %j', async (goesOn, endsFirst, known) => {
  const providers = [CurrentParty, provideHttpClient(), provideHttpClientTesting()];
  TestBed.configureTestingModule({ providers });
  await TestBed.inject(AppStorage).set('PARTYLIST', [{ PARTY: 'Gamma' }, { PARTY: 'Delta' }]);
  const user = TestBed.inject(UserService);
  user.live_offline = 'LIVE';
  user.current_party = goesOn;
  user.checkout_manadatory = endsFirst;
  const asked = TestBed.inject(CurrentParty).getcurrent_party();
  for (const request of TestBed.inject(HttpTestingController).match(() => true)) {
    request.flush('{"VISIT_DETAIL":{"PARTY":"delta"}}');
  }
  await asked;
  expect(openParties(user).map(({ PARTY }) => PARTY)).toEqual(known);
});

it('ignores a response that may lack the last visit, and asks again', async () => {
  const providers = [CurrentParty, provideHttpClient(), provideHttpClientTesting()];
  TestBed.configureTestingModule({ providers });
  const user = TestBed.inject(UserService);
  Object.assign(user, { live_offline: 'LIVE', current_party: 'Y' });
  const [current, service] = [TestBed.inject(CurrentParty), TestBed.inject(HttpTestingController)];
  const asked = current.getcurrent_party();
  await current.getcurrent_party();
  service.expectOne(() => true).flush('{"VISIT_DETAIL":{"PARTY":""}}');
  const newer = await vi.waitFor(() => service.expectOne(() => true));
  newer.flush('{"VISIT_DETAIL":{"PARTY":"Delta"}}');
  expect((await asked)?.VISIT_DETAIL?.PARTY).toBe('Delta');
});

it.each([
  ['has only a name if the party list lacks it', [{ PARTY: 'Gamma' }], [{ PARTY: 'Delta' }]],
  ['is not set before the party list is loaded', undefined, []],
])('the party of the open visit %s', async (_, list, known) => {
  const providers = [CurrentParty, provideHttpClient(), provideHttpClientTesting()];
  TestBed.configureTestingModule({ providers });
  const storage = TestBed.inject(AppStorage);
  await (list ? storage.set('PARTYLIST', list) : storage.remove('PARTYLIST'));
  const user = TestBed.inject(UserService);
  Object.assign(user, { live_offline: 'LIVE', current_party: 'Y' });
  const asked = TestBed.inject(CurrentParty).getcurrent_party();
  TestBed.inject(HttpTestingController)
    .expectOne(() => true)
    .flush('{"VISIT_DETAIL":{"PARTY":"Delta"}}');
  await asked;
  expect(openParties(user)).toEqual(known);
});
