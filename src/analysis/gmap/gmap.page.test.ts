import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular';
import { localServer } from '../../../tests/local-server';
import { UserService } from '../../session/user/user.service';
import { GmapPage } from './gmap.page';

it('saves a typed distance, and leaves the total that a colleague has entered meanwhile', async () => {
  const { company, interceptor } = localServer('DORVIK', 'ADMIN');
  TestBed.configureTestingModule({
    providers: [provideHttpClient(withInterceptors([interceptor])), provideIonicAngular()],
  });
  const user = TestBed.inject(UserService);
  vi.spyOn(user, 'showtoast').mockReturnValue();
  const DT = '05-FEB-2020';
  const gmap_list = ['d0', 'd1'].map(SNO => ({ SNO, DT, PARTY: SNO, DX_DISTANCE: '5.0 km' }));
  Object.assign(company, { visits: gmap_list.map(({ SNO }) => ({ SNO, DT, USR: 'PRIYA' })), legs: {} });
  Object.assign(user, { gmap_list, gmap_usr: 'PRIYA', varUsr: 'ADMIN', agent_dealer: 'ADMIN' });
  const fixture = TestBed.createComponent(GmapPage);
  fixture.autoDetectChanges();
  const page = fixture.nativeElement as HTMLElement;
  page.querySelector<HTMLElement>('[aria-expanded=false]')?.click();
  await fixture.whenStable();
  const field = page.querySelector<HTMLInputElement>('input[name=manual1]');
  Object.assign(field ?? {}, { value: '4.5' });
  field?.dispatchEvent(new Event('input'));
  company.dayDistances = { [`PRIYA/${DT}`]: '60' };
  page.querySelector<HTMLElement>('.main-action')?.click();
  await vi.waitFor(() => expect(company.legs['d1']).toEqual({ manual: '4.5' }), 10_000);
  expect(company.dayDistances).toEqual({ [`PRIYA/${DT}`]: '60' });
});
