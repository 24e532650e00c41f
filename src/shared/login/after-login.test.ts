import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular';
import { localServer } from '../../../tests/local-server';
import { giveQueuesTo } from '../../session/queues';
import { Session } from '../../session/session.service';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { AfterLogin } from './after-login';

describe('the requests after a login', () => {
  const team = (asked: string[]): number => asked.filter(script => script.includes('subadmin')).length;

  it('are sent once for all waiting pages, and again after a reload', async () => {
    const server = localServer('DORVIK', 'MEENA');
    TestBed.configureTestingModule({
      providers: [provideHttpClient(withInterceptors([server.interceptor])), { provide: NavController, useValue: {} }],
    });
    const user = TestBed.inject(UserService);
    Object.assign(user, { varUsr: 'MEENA', live_offline: 'LIVE', showtoast: vi.fn() });
    await giveQueuesTo('db/MEENA', TestBed.inject(AppStorage), { SUBADMININFO: undefined });
    const after = TestBed.inject(AfterLogin);
    const again = vi.fn();
    const known = [after.knowsTeam(again), after.knowsTeam(again)];
    await after.begin();
    expect(await Promise.all(known)).toEqual([true, true]);
    expect([user.SUBADMINYN, user.SUBUSERS, team(server.asked)]).toEqual(['Y', "'AMIT','SUNIL'", 1]);
    await vi.waitFor(() => expect(user.startdate).toBeTruthy());
    const dates = vi.spyOn(user, 'getdates').mockImplementationOnce(failed => failed?.());
    TestBed.inject(Session).reloaded.next();
    await vi.waitFor(() => expect(team(server.asked)).toBe(2));
    // A request that failed is repeated on the next page.
    await after.begin();
    await after.begin();
    expect(dates).toHaveBeenCalledTimes(2);
  });
});
