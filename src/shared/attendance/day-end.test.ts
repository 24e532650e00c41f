import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { of } from 'rxjs';
import { getDtTmNew } from '../../platform/dates';
import { PartyMaster } from '../../session/party-master';
import { UserService } from '../../session/user/user.service';
import { PartyPosition } from '../party/party-position';
import { OpenVisits } from '../visit/open-visits.service';
import { DayEnd } from './day-end';
import { WorkingDay } from './working-day';

const minute = 60_000;

it.each([
  ['refuses to end a day that has just begun', -0.5, true, false],
  ['refuses to end a day whose start is minutes in the future', 3, true, false],
  ['asks before it ends a day whose start is hours in the future', 180, false, true],
  ['ends a day that began hours ago', -180, false, false],
])('%s', async (_, minutes, mustWait, isAsked) => {
  TestBed.configureTestingModule({ providers: [DayEnd, PartyPosition, WorkingDay, provideHttpClient()] });
  const user = TestBed.inject(UserService);
  const FULLDT = getDtTmNew(Date.now() + minutes * minute);
  const sent = vi.fn(() => of([{ FOLLOWACTION: 'ATTENDANCE', PARTY: 'Head Office', SNO: '1', FULLDT }]));
  const alert = { present: vi.fn(), onDidDismiss: () => ({ role: 'cancel' }) };
  const create = vi.spyOn(user.alertCtrl, 'create').mockResolvedValue(alert as unknown as HTMLIonAlertElement);
  Object.assign(user, { live_offline: 'LIVE', allowed_withoutgps: 'Y', servicecall: sent, showtoast: vi.fn() });
  await TestBed.inject(DayEnd).end();
  expect(vi.mocked(user.showtoast).mock.calls.flat().includes('Please wait for a moment...')).toBe(mustWait);
  expect(create.mock.calls.length > 0).toBe(isAsked);
  expect(sent.mock.calls.length > 1).toBe(!mustWait && !isAsked);
});

it.each([
  ['is sent with the distance to the party at which it began', 28, 'diffmtr=55590&'],
  ['is refused without a position, if the user needs one', undefined, undefined],
])('the end of a day %s', async (_, lat, distance) => {
  const rows = [{ PARTY: 'Head Office', LATITUDE: '28.5', LONGITUDE: '77' }];
  const parties = { provide: PartyMaster, useValue: { read: () => Promise.resolve({ rows }) } };
  TestBed.configureTestingModule({ providers: [DayEnd, PartyPosition, WorkingDay, provideHttpClient(), parties] });
  const [user, place] = [TestBed.inject(UserService), TestBed.inject(PartyPosition)];
  const FULLDT = getDtTmNew(Date.now() - 180 * minute);
  const sent = vi.fn((_body: string) => of([{ FOLLOWACTION: 'ATTENDANCE', PARTY: 'Head Office', SNO: '1', FULLDT }]));
  Object.assign(user, { live_offline: 'LIVE', allowed_gpssave: 'Y', servicecall: sent, showtoast: vi.fn() });
  place.bringUpToDate = () => Promise.resolve();
  // The page shows the distance to another party.
  Object.assign(place, { lat, long: 77, party_lat: '10', party_long: '77', got_location: lat ? 'YES' : 'NO' });
  await TestBed.inject(DayEnd).end();
  expect(sent.mock.calls[1]?.[0].match(/diffmtr=.*?&/)?.[0]).toBe(distance);
});

it('a day that began offline with a meter reading ends on the page that asks for the last one', async () => {
  TestBed.configureTestingModule({ providers: [DayEnd, PartyPosition, WorkingDay, provideHttpClient()] });
  Object.assign(TestBed.inject(UserService), { live_offline: 'OFFLINE', shwmeter: 'Y', allowed_withoutgps: 'Y' });
  const opened = vi.spyOn(TestBed.inject(NavController), 'navigateForward').mockResolvedValue(true);
  const dttm = getDtTmNew(Date.now() - 180 * minute);
  const day = { PARTY: 'Head Office', FOLLOWACTION: 'ATTENDANCE', SNO_LOCAL: 1, dttm, meter_reading: '1200' };
  await TestBed.inject(OpenVisits).startDay(day);
  await TestBed.inject(DayEnd).end();
  expect(opened).toHaveBeenCalledWith('/checkout-offline', expect.anything());
});
