import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { getFormatDt, readDate } from '../../platform/dates';
import { today } from '../../platform/today';
import { UserService } from '../../session/user/user.service';
import { renewTask } from './stored-task';

it('updates all columns of a row from the stored task, and reports if that is gone', async () => {
  TestBed.configureTestingModule({ providers: [provideHttpClient()] });
  const user = TestBed.inject(UserService);
  const row = { SNO: '7', FOLLOWUPDT: '05-JAN-2026', SHOW_TARGETDT: '09-JAN-2026', DD: '9 AM', CHAT_CNT: '2' };
  const stored = { SNO: '7', FOLLOWDT: '06-JAN-2026', TARGET_DT: '08-JAN-2026', FOLLOW_TM: '14:30:00' };
  user.p_getvisitbysno = vi.fn(() => of([stored]));
  expect(await renewTask(user, row)).toBe(true);
  const shown = { FOLLOWUPDT: '06-JAN-2026', SHOW_FOLLOWUPDT: '06-JAN-2026', SHOW_TARGETDT: '08-JAN-2026' };
  expect(row).toMatchObject({ ...shown, DD: '2 PM', CHAT_CNT: '2' });

  // Updates `today`, which another test may have set.
  document.dispatchEvent(new Event('visibilitychange'));
  const day = (distance: number) => getFormatDt(readDate(today()).getTime() + distance * 86_400_000);
  Object.assign(row, { F_OVER_DAYS: '17', T_PENDING_DAYS: '4' });
  user.p_getvisitbysno = () => of([{ SNO: '7', FOLLOWDT: day(3), TARGET_DT: day(-2) }]);
  await renewTask(user, row);
  expect(row).toMatchObject({ F_PENDING_DAYS: '3', F_OVER_DAYS: undefined });
  expect(row).toMatchObject({ T_PENDING_DAYS: undefined, T_OVER_DAYS: '2' });

  user.p_getvisitbysno = () => of([]);
  expect(await renewTask(user, row)).toBe(false);
});
