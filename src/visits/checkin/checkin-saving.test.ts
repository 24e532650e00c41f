import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { localServer } from '../../../tests/local-server';
import { UserService } from '../../session/user/user.service';
import { MarkDay } from '../../shared/attendance/mark-day';
import { WorkingDay } from '../../shared/attendance/working-day';
import { PartyPosition } from '../../shared/party/party-position';
import { emptyEntry } from './checkin-entry';
import { CheckinLists } from './checkin-lists';
import { CheckinParty } from './checkin-party';
import { CheckinSaving } from './checkin-saving';

it('stores a second visit to the same party as a record of its own', async () => {
  const { company, interceptor } = localServer('MARKETING', 'SUNIL');
  const own = [CheckinLists, CheckinParty, CheckinSaving, MarkDay, PartyPosition, WorkingDay];
  TestBed.configureTestingModule({ providers: [...own, provideHttpClient(withInterceptors([interceptor]))] });
  Object.assign(TestBed.inject(UserService), { live_offline: 'LIVE', varUsr: 'SUNIL', showtoast: vi.fn() });
  const entry = { ...emptyEntry(), party: company.parties[0].PARTY ?? '', action: 'MEETING' };
  company.visits = [];
  for (const remark of ['Closed at noon', 'Met the owner']) {
    await TestBed.inject(CheckinSaving).post({ ...entry, remark }, '', vi.fn());
  }
  expect(company.visits.map(({ REMARKS }) => REMARKS)).toEqual(['Closed at noon', 'Met the owner']);
});
