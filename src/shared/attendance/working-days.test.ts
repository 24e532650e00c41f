import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { UserService } from '../../session/user/user.service';
import { GivenDays, HandedDays } from './working-days';

it('reloads the days after a distance was stored, and keeps the old ones on failure', () => {
  const day = { DATE: '05-MAR-2026', DISTANCE_AMT: 40 };
  const handed: HandedDays = { calledfrom: 'VODASHDET', attend: [day], distance_saves: 1 };
  history.replaceState(handed, '');
  const days = { DATA: [{ USER: 'IMRAN', USERDET: [{ ...day, DISTANCE_AMT: 240 }] }] };
  const p_service = vi.fn(() => of(days)).mockReturnValueOnce(throwError(() => new Error('No network.')) as never);
  const user = { partyusr: 'IMRAN', distance_saves: 1, p_service };
  TestBed.configureTestingModule({ providers: [GivenDays, { provide: UserService, useValue: user }] });
  const given = TestBed.inject(GivenDays);
  const paid = () => given.handOver.attend.map(({ DISTANCE_AMT }) => DISTANCE_AMT);

  given.renew();
  expect(p_service).not.toHaveBeenCalled();
  user.distance_saves++;
  given.renew();
  expect(paid()).toEqual([40]);
  given.renew();
  expect(paid()).toEqual([240]);
  given.renew();
  expect(p_service).toHaveBeenCalledTimes(2);
});
