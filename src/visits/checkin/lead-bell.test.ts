import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { UserService } from '../../session/user/user.service';
import { LeadBell } from './lead-bell';

it.each([
  ['success', null, '0'],
  ['error', null, '2'],
  ['success', [{}], '1'],
])('after a response with "%s" and %j, the number of calls is %s', async (STATUS, DATA, count) => {
  const user = { lead_bell: 'Y', service_count: '2', p_service: () => of({ STATUS, DATA }) };
  TestBed.configureTestingModule({ providers: [LeadBell, { provide: UserService, useValue: user }] });
  const bell = TestBed.inject(LeadBell);
  bell.start();
  await new Promise(done => setTimeout(done));
  bell.stop();
  expect(user.service_count).toBe(count);
});
