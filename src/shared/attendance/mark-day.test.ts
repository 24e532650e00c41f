import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { UserService } from '../../session/user/user.service';
import { PartyPosition } from '../party/party-position';
import { MarkDay } from './mark-day';
import { WorkingDay } from './working-day';

it.each([
  ['', ' Start of Day'],
  ['Head Office', undefined],
])('an offline day whose base party "%s" is not listed begins at: %s', async (base_location, party) => {
  TestBed.configureTestingModule({ providers: [MarkDay, PartyPosition, WorkingDay, provideHttpClient()] });
  Object.assign(TestBed.inject(UserService), { live_offline: 'OFFLINE', base_location });
  const begun = await TestBed.inject(MarkDay).base('ATTENDANCE', () => Promise.resolve(undefined));
  expect(begun?.PARTY).toBe(party);
});
