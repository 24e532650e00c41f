import { provideHttpClient } from '@angular/common/http';
import { createEnvironmentInjector, EnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { getDtTmNew } from '../../platform/dates';
import { UserService } from '../../session/user/user.service';
import { WorkingDay } from './working-day';

const day = 86_400_000;
const marked = (ago: number) => ({ status: 'Error', time: '8:00 PM', datetime: getDtTmNew(Date.now() - ago) });

beforeEach(() => void TestBed.configureTestingModule({ providers: [provideHttpClient()] }));
const page = () => createEnvironmentInjector([WorkingDay], TestBed.inject(EnvironmentInjector));

it.each([
  [0, '8:00 PM'],
  [day, '8:00 PM yesterday'],
])('shows the start of a day that began %i ms ago as "%s"', (ago, told) => {
  const shown = page().get(WorkingDay);
  shown.set_checkattend(marked(ago));
  expect(shown.attendancetime).toBe(told);
});

it('updates the open page after a closed one has marked the day', async () => {
  const asked = vi.spyOn(TestBed.inject(UserService), 'checkattend').mockReturnValue(of({ status: 'Success' }));
  const left = page();
  const saved = left.get(WorkingDay);
  left.destroy();
  const shown = page().get(WorkingDay);
  shown.set_checkattend(marked(0));
  await saved.checkattd();
  await vi.waitFor(() => expect(shown.attendancetime).toBe('MARK'));
  expect(asked).toHaveBeenCalledOnce();
});
