import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { defer, of, throwError } from 'rxjs';
import { UserService } from '../../session/user/user.service';
import { Overlays } from '../../shared/picker/overlays.service';
import { NewestRequest } from '../../shared/request/newest-request';
import { ShownUser } from './shown-user';

const team = [{ USR: 'RAVI' }, { USR: 'MEENA' }];

function setUp() {
  const offered = vi.fn();
  const modal: Overlays['modal'] = async (_name, _props, _class, shared) => offered(shared?.userlist_m);
  TestBed.configureTestingModule({
    providers: [provideHttpClient(), { provide: Overlays, useValue: { modal } }, NewestRequest, ShownUser],
  });
  const user = TestBed.inject(UserService);
  return { user, offered, shown: TestBed.inject(ShownUser) };
}

it('offers the whole team, even after a failed load or a choice on another page', async () => {
  const { user, offered, shown } = setUp();
  const answers = [throwError(() => new Error()), of({ STATUS: 'success', DATA: team })];
  vi.spyOn(user, 'subadmin').mockImplementation(() => answers.shift() as never);
  await shown.getUserList();
  for (const left of [[{ USR: 'AMIT' }], []]) {
    user.userlist_m = left;
    await shown.choose(vi.fn());
    expect(offered).toHaveBeenLastCalledWith(team);
  }
});

it('offers a Retry instead of an empty list if the team fails to load', async () => {
  const { user, offered, shown } = setUp();
  const again = vi.fn();
  vi.spyOn(user, 'subadmin').mockReturnValue(throwError(() => new Error()));
  expect(await shown.choose(again)).toBe(false);
  expect(offered).not.toHaveBeenCalled();
  user.retryFailed();
  expect(again).toHaveBeenCalled();
});

it('repeats exactly the failed request on Retry', () => {
  const { user } = setUp();
  const request = TestBed.inject(NewestRequest);
  const show = vi.fn();
  let online = false;
  request.ask(
    defer(() => (online ? of('range') : throwError(() => new Error()))),
    show,
  );
  online = true;
  user.retryFailed();
  expect(show.mock.calls).toEqual([['range']]);
});
