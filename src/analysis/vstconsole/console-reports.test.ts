import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { UserService } from '../../session/user/user.service';
import { ConsoleReports, Covered } from './console-reports';

it('opens a day-end report without distances synchronously on "Yes"', async () => {
  const close = vi.fn();
  vi.spyOn(window, 'open').mockReturnValue({ close, location: { href: '' } } as unknown as Window);
  const create = vi.fn().mockResolvedValue({
    present: () => Promise.resolve(),
    // The window has to open within the tap, before the question is closed. So this question never closes.
    onDidDismiss: () => new Promise(() => undefined),
  });
  const user = {
    agent_dealer: 'ADMIN',
    alertCtrl: { create },
    distance_report: vi.fn(),
    forgetFailedSave: vi.fn(),
    whileSaving: <T>(answer: T) => answer,
    giveWay: vi.fn(),
    p_service: () => of({ DATA: [{ USR: 'RAVI', USRDET: [{ DT: '05-JAN-2026', DETAILS: [{ DIST_MTR: 0 }] }] }] }),
  };
  TestBed.configureTestingModule({ providers: [ConsoleReports, { provide: UserService, useValue: user }] });
  const covered = { shwfdt: '05-JAN-2026', shwtdt: '05-JAN-2026', usernm: '' } as Covered;
  void TestBed.inject(ConsoleReports).run('R2', covered);
  await vi.waitFor(() => expect(create).toHaveBeenCalled());
  expect([close.mock.calls.length, user.distance_report.mock.calls.length]).toEqual([1, 0]);
  const [{ buttons }] = create.mock.calls[0] as [{ buttons: { text: string; handler?: () => void }[] }];
  buttons.find(({ text }) => text === 'Yes')?.handler?.();
  expect(user.distance_report).toHaveBeenCalledOnce();
});
