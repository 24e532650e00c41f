import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular';
import { Session } from '../../session/session.service';
import { UserService } from '../../session/user/user.service';
import { AppOptPage } from './app-opt.page';

it('sends requests for the current company until the new edition is loaded', async () => {
  TestBed.configureTestingModule({
    providers: [provideHttpClient(), provideHttpClientTesting(), { provide: NavController, useValue: {} }],
  });
  const user = TestBed.inject(UserService);
  const present = { varCstr: 'OWN', varCusr: 'own', app_type: 'TASK', sale_order: 'Y', live_offline: 'LIVE' };
  Object.assign(user, present, { showLoading: vi.fn() });
  const resume = vi.spyOn(TestBed.inject(Session), 'resume').mockResolvedValue();
  const page = TestBed.runInInjectionContext(() => new AppOptPage());
  const edition = { APP_TYPE: 'DORVIK', CONNSTR: 'OTHER', CONNUSR: 'other' };
  Object.assign(page, { waiting: false, comp_appdetail: [edition] });
  await user.storage.set('PARTYLIST', [{ PARTY: 'Delta' }]);
  const change = page.set_apptype({ NAME: 'DORVIK' });

  const http = TestBed.inject(HttpTestingController);
  const answer = async (script: string, rows: object[]): Promise<void> => {
    const request = await vi.waitFor(() => http.expectOne(({ url }) => url.endsWith(script)));
    expect(String(request.request.body)).toContain('CNSTR=OTHER&USR=other');
    expect(user).toMatchObject(present);
    expect(user.getvarParam()).toContain('CNSTR=OWN&USR=own');
    request.flush(JSON.stringify(rows));
  };
  await answer('compinfo.php', [{ NAME: 'Other' }]);
  await answer('P_item_list.php', [{ NAME: 'Rice' }]);
  await change;
  expect(resume).toHaveBeenCalledTimes(1);
  // The other company has its own parties.
  expect(await user.storage.get('PARTYLIST')).toBeNull();
});
