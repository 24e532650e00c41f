import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { getDtTmNew } from '../../platform/dates';
import { UserService } from '../../session/user/user.service';
import { PartyPosition } from '../party/party-position';
import { DayEnd } from './day-end';
import { WorkingDay } from './working-day';

const minute = 60_000;

it.each([
  ['has just begun', -0.5, true, false],
  ['began by a clock that is a little ahead', 3, true, false],
  ['began by one that was hours ahead', 180, false, true],
  ['has lasted', -180, false, false],
])('a day that %s is ended, or its user told why not', async (_, minutes, mustWait, isAsked) => {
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
