import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { UserService } from '../../session/user/user.service';
import { DayEnd } from '../../shared/attendance/day-end';
import { MarkDay } from '../../shared/attendance/mark-day';
import { WorkingDay } from '../../shared/attendance/working-day';
import { PartyPosition } from '../../shared/party/party-position';
import { Overlays } from '../../shared/picker/overlays.service';
import { DayMarks } from './day-marks';
import { DayState } from './day-state';
import { DashboardStart } from './start-up';

it('opens Sync Data once on an offline tap, also while the day reloads', async () => {
  const day = { provide: WorkingDay, useExisting: DayState };
  const unused = [DashboardStart, Overlays].map(provide => ({ provide, useValue: {} }));
  const providers = [DayMarks, DayState, day, unused, DayEnd, MarkDay, PartyPosition, provideHttpClient()];
  TestBed.configureTestingModule({ providers });
  Object.assign(TestBed.inject(UserService), { live_offline: 'OFFLINE', showtoast: vi.fn() });
  const forward = vi.spyOn(TestBed.inject(NavController), 'navigateForward').mockResolvedValue(true);
  void TestBed.inject(DayState).checkattd();
  const marks = TestBed.inject(DayMarks);
  await Promise.all([marks.attendance(), marks.attendance()]);
  expect(forward).toHaveBeenCalledExactlyOnceWith('/syncdata');
});
